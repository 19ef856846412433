/*
 * Registers two toasts about slides that are gone. Both work out from live state whether their
 * offer still holds and hand the answer to useAlertEnd.
 */
import { openVersionHistory } from "app/collaboration/version-history/opening";
import { t } from "app/editor/slides/texts";
import { ToastAlert, useAlertEnd } from "components/frame/alerts/pieces";
import { registerAlert } from "components/frame/alerts/registry";
import { dispatch } from "store/events";
import { useSub } from "store/views";

registerAlert("slides/taken-away", function TakenSlide({ alert: { type: id, slideIds } }) {
  const order = useSub("document/slide-ids");
  // With one of two slides still missing this stays false. An empty slideIds counts as back, since
  // every is true for an empty list.
  const areBack = slideIds.every((slideId) => order.includes(slideId));
  useAlertEnd(areBack);
  function showDeleted(): void {
    dispatch(["alerts/close", id]);
    openVersionHistory("deleted-slides", id);
  }
  return (
    <ToastAlert
      icon="warning"
      title={t("slides/taken-away")}
      actionLabel={t("slides/show-deleted")}
      onAction={showDeleted}
    />
  );
});

registerAlert("slides/deleted", function DeletedSlides({ alert }) {
  const { type: id, count, steps } = alert;
  // After another change, undo would take that one back.
  const isNewest = useSub("undo/count", useSub("document/current-id") ?? "") === steps;
  const isShownToOthers = useSub("page/context") === "player";
  // Either reason is enough: the player is showing, or the undo count has moved away from steps,
  // as 6 or 4 would be against 5.
  useAlertEnd(!isNewest || isShownToOthers);
  return (
    <ToastAlert
      id={id}
      icon="trash"
      title={t("slides/deleted", { count })}
      actionLabel={t("slides/undo")}
      onAction={() => dispatch(["history/undo", { via: "click", source: "alert" }])}
    />
  );
});
