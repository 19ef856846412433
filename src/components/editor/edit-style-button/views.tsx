import { translator } from "app/services/l10n";
import { Button } from "components/kit/controls/button/views";
import { dispatch } from "store/events";
import { isRegistered } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";

const t = translator({ "style/edit": "Edit style" });

interface Props {
  /** Where it stands, for the reports. */
  readonly source: string;
  readonly className?: string;
}

const StyleButton: View<Props> = ({ source, className }) => {
  const styleId = useSub("styles/current");
  const blockType = useSub("styles/selected-block-type");
  function edit(): void {
    dispatch(["popover/close"]);
    dispatch(styleId ? ["styles/edit", styleId, source, blockType] : ["styles/create"]);
  }
  return (
    <Button className={["transparent small quiet-action", className]} testId="edit-style-button" onClick={edit}>
      {t("style/edit")}
    </Button>
  );
};

/** From a picker to the style editor, on the current slide's style or a new one. */
export const EditStyleButton: View<Props> = (props) =>
  isRegistered("styles/current") ? <StyleButton {...props} /> : null;
