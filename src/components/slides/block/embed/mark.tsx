import { SvgIcon } from "components/kit/icon/views";
import type { View } from "views";
import "./styles.css";

const MARKS = import.meta.glob<string>("./marks/*.svg", { eager: true, import: "default" });

/** Of whoever the page comes from, in the colour of the text around it; any other page has the sign for embeds. */
export const ProviderMark: View<{ provider: string }> = ({ provider }) => {
  const mark = MARKS[`./marks/${provider}.svg`];
  return mark ? (
    <div className="provider-mark" style={{ maskImage: `url("${mark}")` }} />
  ) : (
    <SvgIcon name={provider === "any" ? "link" : "embed"} />
  );
};
