/*
 * Registers, once on import, the banners for a take's progress and failure. The plain ones look up
 * their text by the alert's own type; a failed take's banner also offers a retry or a confirmed
 * drop, both sent as store events.
 */
import { t } from "app/media/clip/texts";
import { AlertBanner, registerAlert } from "components/frame/alerts/views";
import { Button } from "components/kit/controls/button/views";
import type { ClipId } from "model/types";
import { dispatch } from "store/events";

for (const type of ["take/saved", "take/slide-gone", "take/uploading", "take/not-stored", "take/no-slides"] as const)
  registerAlert(type, () => <AlertBanner info={t(type)} />);

function askToDrop(id: ClipId): void {
  const props = {
    message: t("studio/delete-take-question"),
    comment: t("studio/delete-take-comment"),
    confirmLabel: t("studio/delete-confirm"),
    confirmClassName: "error",
  };
  // The drop event travels in the dialog's payload, so clicking discard opens the question and
  // drops nothing by itself.
  dispatch(["confirmation-dialog/open", { props, event: ["take/drop", id] }]);
}

registerAlert("take/failed", ({ alert: { takeId } }) => (
  <AlertBanner title={t("take/failed")} info={t("take/failed-advice")}>
    <Button className="small transparent" onClick={() => dispatch(["take/retry", takeId])}>
      {t("common/try-again")}
    </Button>
    <Button className="small transparent" onClick={() => askToDrop(takeId)}>
      {t("studio/discard")}
    </Button>
  </AlertBanner>
));
