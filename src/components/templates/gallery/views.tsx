/*
 * Shows a template's details in a modal, opened and closed through the store. Details starts the
 * loading, reads the template and the loading state back from the store, and hands them to the
 * header, the media area and the footer. Loading is asked for again when the connection or the
 * published version changes. Header and footer don't wait for the slides; only the media area
 * reflects how loading stands.
 */
import { hasAllSlides, type ListedTemplate, type TemplateDetailsState } from "app/templates/core";
import { loadTemplateDetails } from "app/templates/fx";
import { IconButton } from "components/kit/controls/button/views";
import { Hero } from "components/kit/display/hero/views";
import { SvgIcon } from "components/kit/icon/views";
import { Modal, useModalProps } from "components/kit/overlays/modal/views";
import { DetailsFooter } from "components/templates/gallery/footer";
import { TemplateDetailsHeader } from "components/templates/gallery/header";
import { GalleryPlayer } from "components/templates/gallery/player";
import { TemplateFailure } from "components/templates/pieces";
import { t } from "components/templates/texts";
import type { DocumentId } from "model/types";
import { useEffect, useRef } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

const ID = "template-details";
const WIDTH = 1300;

/**
 * Goes through the store's own event for these details, and serves the close button, the modal and
 * useCloseWhenGone alike.
 */
const close = () => dispatch(["template-details/close"]);

/**
 * The order of the cases matters: slides that are complete win over any status, so a later failed
 * or offline attempt doesn't take them off the screen.
 */
const Media: View<Pick<TemplateDetailsState, "templateId" | "status"> & { template?: ListedTemplate }> = (props) => {
  const { templateId, status, template } = props;
  // The key is the time of the last change, so a new version starts the player afresh at its first
  // slide. A change of template is covered by the key on Details.
  if (template && hasAllSlides(template)) return <GalleryPlayer key={template.updatedAt} template={template} />;
  if (status === "error") {
    return <TemplateFailure title={t("details/failed")} onRetry={() => loadTemplateDetails(templateId)} />;
  }
  // What remains is loading, shown as a placeholder. "missing" doesn't get here, since Details
  // returns earlier for it.
  if (status !== "offline")
    return <div className="gallery-player-slide placeholder" role="progressbar" aria-label={t("kit/loading")} />;
  return (
    <Hero
      illustration={<SvgIcon name="offline" />}
      title={t("details/offline")}
      description={t("details/offline-text")}
      action={{ label: t("common/try-again"), className: "medium", onClick: () => loadTemplateDetails(templateId) }}
    />
  );
};

/** The details of one that is deleted while they show close by themselves. */
function useCloseWhenGone(isListed: boolean): void {
  // Remembers the value of the previous run, because only the step from listed to not listed
  // counts. A template that was never listed stays open: false, false does nothing, while false,
  // true, false closes at the last step.
  const was = useRef(isListed);
  useEffect(() => {
    if (was.current && !isListed) close();
    was.current = isListed;
  }, [isListed]);
}

const Details: View<{ templateId: DocumentId }> = ({ templateId }) => {
  const details = useSub("template-details/state");
  const template = useSub("templates/template", templateId);
  // The store holds one state for details, which may still belong to the template shown before. It
  // is then read as loading, so that another template's error doesn't show here.
  const status = details?.templateId === templateId ? details.status : "loading";
  // Joined into one string so that the effect compares by value. Going from "true,7" to "false,7"
  // means the connection is back, and "false,8" a new version; each runs the effect again. An
  // undefined part becomes empty text.
  const reasons = [useSub("app/offline"), useSub("templates/published", templateId)?.seqId].join();
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new version, and the connection's return, ask again
  useEffect(() => void loadTemplateDetails(templateId), [templateId, reasons]);
  // Only a workspace's template has an entry, so one without it is not closed by this.
  useCloseWhenGone(template?.entry !== undefined);
  // Has to come after the hooks, which must run on every render.
  if (status === "missing") {
    return (
      <Modal id={ID} width={400} dim="medium" title={t("details/missing")} onClose={close}>
        {t("details/missing-text")}
      </Modal>
    );
  }
  return (
    <Modal id={ID} width={WIDTH} dim="medium" styled={false} animation="modal" onClose={close}>
      <div className="template-details-body" data-test-id="template-details-modal-body">
        <IconButton
          name="revoke-rounded"
          className="template-details-close-button"
          testId="template-details-close-button"
          title={t("common/close")}
          onClick={close}
        />
        <div className="gallery-player">
          <Media {...{ templateId, status, template }} />
        </div>
        <TemplateDetailsHeader template={template} />
        <DetailsFooter templateId={templateId} entry={template?.entry} />
      </div>
    </Modal>
  );
};

/** The modal "template-details": all slides of a template, and the button that makes a presentation of it. */
export const TemplateDetails: View = () => {
  // The key remounts Details for another template. Without it, going from a listed template to one
  // without an entry would look like a deletion and close the modal.
  const props = useModalProps(ID);
  return props && <Details key={props.templateId} {...props} />;
};
