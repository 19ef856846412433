import { openVersionHistory } from "app/collaboration/version-history/opening";
import { t } from "app/editor/slides/texts";
import { ToastAlert } from "components/frame/alerts/pieces";
import { registerAlert } from "components/frame/alerts/registry";
import { useEffect } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";

registerAlert("slides/taken-away", function TakenSlide({ alert: { type: id, slideIds } }) {
  const order = useSub("document/slide-ids");
  const areBack = slideIds.every((slideId) => order.includes(slideId));
  useEffect(() => {
    if (areBack) dispatch(["alerts/close", id]);
  }, [areBack, id]);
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
  useEffect(() => {
    if (!isNewest) dispatch(["alerts/close", id]);
  }, [isNewest, id]);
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
