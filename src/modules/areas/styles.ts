// Applying, sharing and editing presentation styles.
import "app/text/styles/editor-fx";
import "app/text/styles/fx";
import "app/text/styles/others";
import "app/text/styles/subs";
import { registerView } from "components/frame/registered-views/views";
import { useAskBeforeLeaving } from "headless/leaving";
import { useSub } from "store/views";

// Hooks need a mounted component, hence a view that draws nothing. Each render hands the guard the
// current unsaved value.
registerView("unsaved-style-guard", () => {
  useAskBeforeLeaving(useSub("style-editor/unsaved"));
  return null;
});
