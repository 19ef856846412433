/*
 * Offers a button that opens a dialog explaining workspaces. Opening and closing go through store
 * events rather than local state, so the dialog's id is the link between button and modal. The
 * explanation itself is a plain view that gets all its texts as props and can be shown without the
 * dialog.
 */
import { t } from "app/account/onboarding/texts";
import { Button } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { Modal } from "components/kit/overlays/modal/views";
import { dispatch } from "store/events";
import type { View } from "views";

interface ExplainerProps {
  readonly header: string;
  readonly text: string;
  readonly subheading: string;
  /**
   * Each text is also its React key, so no two points may be equal.
   */
  readonly points: readonly string[];
}

/** Tells what a workspace is. */
export const WorkspaceExplainer: View<ExplainerProps> = ({ header, text, subheading, points }) => (
  <div className="workspace-modal">
    <h2 className="workspace-modal-header">{header}</h2>
    <div className="workspace-modal-content">
      <p className="mtm mbms">{text}</p>
      <h3>{subheading}</h3>
      <ul>
        {points.map((point) => (
          <li key={point}>{point}</li>
        ))}
      </ul>
    </div>
  </div>
);

/**
 * The id in the "modal/open" event must equal the `id` of the modal, or the click opens nothing
 * here. The numbers are `as const` so that the text keys have literal types such as
 * `onboarding/explainer-point-1`; a fifth point needs both a number and a text.
 */
export const ExplainerButton: View = () => {
  const header = t("onboarding/explainer-header");
  return (
    <>
      <Button
        className="transparent full has-icon workspace-explainer-button"
        onClick={() => dispatch(["modal/open", "workspace-explainer"])}
      >
        <SvgIcon name="info" />
        {header}
      </Button>
      <Modal
        id="workspace-explainer"
        aria-label={header}
        dim="light"
        width={440}
        footer={
          <Button className="medium" onClick={() => dispatch(["modal/close"])}>
            {t("common/close")}
          </Button>
        }
      >
        <WorkspaceExplainer
          header={header}
          text={t("onboarding/explainer-text")}
          subheading={t("onboarding/explainer-subheading")}
          points={([1, 2, 3, 4] as const).map((number) => t(`onboarding/explainer-point-${number}`))}
        />
      </Modal>
    </>
  );
};
