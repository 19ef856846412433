import { t } from "components/dashboard/library/texts";
import { cssValue } from "lib/css";
import { fontFamilyCss } from "model/theme/core";
import type { View } from "views";
import "./styles.css";

/** In the uploaded font of that id, or in the file of that upload. */
export const FontSample: View<{ id: string; face?: { style: string; weight: number }; size?: number }> = (props) => {
  const style = {
    fontFamily: fontFamilyCss(`font-${props.id}`),
    fontStyle: cssValue("font-style", props.face?.style),
    fontWeight: cssValue("font-weight", props.face?.weight),
    fontSize: props.size,
  };
  return (
    <div className="font-sample" style={style}>
      {t("library/sample")}
    </div>
  );
};
