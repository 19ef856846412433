/*
 * Shows a modal that leads from an export to the share dialog. The host takes the format from the
 * modal's props, builds the texts from it and passes them on with the callbacks, so the content
 * itself dispatches nothing. Every way out runs through one function of the host, which closes the
 * modal, tracks the closing and then sends the event that belongs to the choice, if there is one.
 */
import { t } from "app/services/l10n";
import { Button } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { Modal, useModalProps } from "components/kit/overlays/modal/views";
import { Footer, Header, PopoverOneColumn } from "components/kit/overlays/popover-one-column/views";
import { dispatch } from "store/events";
import type { AppEvent } from "store/registry";
import type { View } from "views";
import "./styles.css";

export interface IncentiveTexts {
  readonly title: string;
  readonly headline: string;
  readonly rows: readonly [string, string, string];
}

/**
 * The format goes into two of the keys: "pdf" gives "incentive/pdf-title" and
 * "incentive/pdf-look". The other texts are the same for both formats.
 */
export function incentiveTexts(format: "pdf" | "pptx"): IncentiveTexts {
  return {
    title: t(`incentive/${format}-title`),
    headline: t("incentive/headline"),
    rows: [t("incentive/current"), t("incentive/together"), t(`incentive/${format}-look`)],
  };
}

/**
 * Paired with the rows of the texts by index, so order and length must match: "tidy-new" stands
 * beside the text about the format's look.
 */
const icons = ["sync", "members", "tidy-new"] as const;

interface IncentiveProps {
  readonly texts: IncentiveTexts;
  readonly onClose: () => void;
  readonly onDismiss: () => void;
  readonly onShare: () => void;
}

/** What the modal "export-incentive" shows. */
export const ExportIncentiveModal: View<IncentiveProps> = ({ texts, onClose, onDismiss, onShare }) => (
  <PopoverOneColumn width={420} height={385} testId="export-pptx-link-incentive-modal">
    <Header onClose={onClose}>{null}</Header>
    <div className="modal-body export-link-incentive">
      <span className="export-link-incentive--title">{texts.title}</span>
      <span className="export-link-incentive--headline">{texts.headline}</span>
      {icons.map((icon, index) => (
        <span key={icon} className="export-link-incentive--row">
          <SvgIcon name={icon} className="action" />
          {texts.rows[index]}
        </span>
      ))}
    </div>
    <Footer>
      <Button className="action medium full" onClick={onShare}>
        {t("incentive/share")}
      </Button>
      <Button className="medium full" onClick={onDismiss}>
        {t("incentive/dismiss")}
      </Button>
    </Footer>
  </PopoverOneColumn>
);

export const ExportIncentiveHost: View = () => {
  // Without props or a format the texts are still built, with "pdf" standing in.
  const format = useModalProps("export-incentive")?.format ?? "pdf";
  function end(source: string, then?: AppEvent) {
    dispatch(["modal/close", "export-incentive"]);
    dispatch(["analytics/track-event", "export-incentive/closed", { format, via: "click", source }]);
    // Comes after the closing, so the share dialog is asked for once this modal has been told to
    // close. A dismissal names its format, as in "export-incentive-pptx", which keeps the hints of
    // the two formats apart. The close button passes nothing here.
    if (then) dispatch(then);
  }
  return (
    <Modal
      id="export-incentive"
      className="export-incentive"
      aria-label={t("incentive/headline")}
      dim="light"
      onClose={() => end("close-button")}
    >
      <ExportIncentiveModal
        texts={incentiveTexts(format)}
        onClose={() => end("close-button")}
        onShare={() => end("share-button", ["share-dialog/open", { tab: "external", source: "export-incentive" }])}
        onDismiss={() => end("dismiss-button", ["preferences/dismiss-hint", `export-incentive-${format}`])}
      />
    </Modal>
  );
};
