// Why an operation was refused, and what came of one.
import { findPlaced, idsOf } from "app/editor/operations/edit";
import { t } from "app/editor/operations/texts";
import { isMac } from "app/frame/shortcuts/keyboard";
import { blockLabel } from "app/slides/block/label";
import { ToastAlert, useAlertEnd } from "components/frame/alerts/pieces";
import { registerAlert } from "components/frame/alerts/registry";
import type { BlockType } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";

/**
 * Pairs of alert type and text key, for warnings that need neither data nor an action. `as const`
 * keeps the literal types that `registerAlert` and `t` are called with.
 */
const WARNINGS = [
  ["group/contains-groups", "operations/contains-groups"],
  ["group/locked-blocks", "operations/locked-blocks"],
  ["ungroup/locked-groups", "operations/locked-groups"],
  ["duplicate/refused", "operations/duplicate-refused"],
  ["blocks/video-gone", "operations/video-gone"],
  ["blocks/picture-failed", "operations/picture-failed"],
  ["paste/nothing", "operations/paste-nothing"],
  ["history/not-undone", "operations/not-undone"],
  ["history/not-redone", "operations/not-redone"],
] as const;

// Registering happens on import, so this module has to be loaded before such an alert is shown.
// The text is looked up inside the view, when it is drawn.
for (const [type, text] of WARNINGS) registerAlert(type, () => <ToastAlert icon="warning" title={t(text)} />);

// Both names serve as the end of the alert type and of the text key, and both texts mention the
// type of block.
for (const name of ["partly-grouped", "unsupported-block"] as const) {
  registerAlert(`group/${name}`, ({ alert }) => (
    <ToastAlert icon="warning" title={t(`operations/${name}`, { type: blockLabel(alert.blockType as BlockType) })} />
  ));
}

// An alert without an id of its own is addressed by its type, hence the default.
registerAlert("blocks/taken-away", function TakenBlocks({ alert: { type, id = type, slideId, blocks } }) {
  const isThere = useSub("document/slide-ids").includes(slideId);
  const slide = useSub("slide/resolved", slideId);
  // The offer lasts until the last of the blocks is back: with three taken and two found on the
  // slide, 2 is not 3 and it stays; the third ends it. It ends too if the slide is gone or can't
  // be resolved.
  const ids = blocks.map((block) => block.id);
  // Without their slide, also in another presentation, they would come onto the one shown.
  const isSettled = !isThere || !slide || findPlaced(slide, ids).length === ids.length;
  useAlertEnd(isSettled);
  return (
    <ToastAlert
      icon="warning"
      title={t("operations/taken-away")}
      actionLabel={t("operations/bring-back")}
      onAction={() => {
        dispatch(["alerts/close", id]);
        // Has to come before the blocks are brought back, because they go onto the slide that is
        // shown.
        dispatch(["editor/go-to-slide", slideId]);
        dispatch(["editor/bring-back", blocks]);
      }}
    />
  );
});

// The shortcut is written as on the user's platform.
registerAlert("paste/refused", () => (
  <ToastAlert icon="warning" title={t("operations/paste-refused", { keys: isMac() ? "⌘V" : "Ctrl+V" })} />
));

// The picker has closed, and the link with it.
registerAlert("embed/resolve-failed", ({ alert: { type, url } }) => (
  <ToastAlert
    icon="warning"
    title={t("operations/embed-failed", { url })}
    actionLabel={t("common/try-again")}
    onAction={() => {
      // Closed by its type before the same link is tried again.
      dispatch(["alerts/close", type]);
      dispatch(["editor/insert-embed", { url }]);
    }}
  />
));

// A plain notice, without the warning icon or an action.
registerAlert("blocks/clip-deleted", () => <ToastAlert title={t("operations/clip-deleted")} />);

registerAlert("group/created-notice", function SimilarGroups({ alert: { groups } }) {
  // The ids among the slide's direct children. Without a settled slide the list is empty, and the
  // offer ends.
  const loose = idsOf(useSub("editor/settled-slide")?.children ?? []);
  // Another slide is shown, or somebody has grouped or deleted them.
  useAlertEnd(!groups.flat().every((id) => loose.includes(id)));
  // All groups are offered together: if one block of any group is no longer loose, the whole offer
  // ends, not just that group.
  return (
    <ToastAlert
      icon="command-group"
      title={t("operations/similar-groups", { count: groups.length })}
      actionLabel={t("operations/group-similar", { count: groups.length })}
      onAction={() => dispatch(["editor/create-detected-groups", groups])}
    />
  );
});
