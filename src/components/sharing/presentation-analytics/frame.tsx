/*
 * Wraps the analytics content in a modal with a fixed size, an error boundary and a substitute
 * page for phones. The boundary sits inside the Modal, so a crash in the content replaces just the
 * inside while the box and its closing keep working. Callers choose the id, the size and the
 * children.
 */
import { Hero } from "components/kit/display/hero/views";
import { Modal } from "components/kit/overlays/modal/views";
import { useClosingWithDocument } from "components/sharing/closing";
import { Placeholder, StickyHeader } from "components/sharing/presentation-analytics/pieces";
import { t } from "components/sharing/presentation-analytics/texts";
import { ErrorBoundary } from "headless/views";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";
import "./styles.css";

interface Props {
  /**
   * Goes both to the Modal and to the closing hook, so the two act on the same modal.
   */
  readonly id: "presentation-analytics" | "presentation-analytics-modal";
  readonly size: readonly [width: number, height: number];
  readonly children: Children;
}

const Page: View<{ children: Children }> = ({ children }) => (
  <div className="presentation-analytics-v2--content">
    <StickyHeader title={t("analytics/title")} />
    {children}
  </div>
);

/**
 * Brings its own Page because the fallback takes the place of the children, their header included.
 * The boundary supplies retry, which the button calls.
 */
const crashed = (_error: unknown, _info: unknown, retry: () => void) => (
  <Page>
    <Hero
      className="app-error presentation-analytics-v2--placeholder"
      title={t("analytics/crashed")}
      description={t("analytics/crashed-text")}
      action={{ label: t("common/try-again"), onClick: retry }}
    />
  </Page>
);

/** The box of both modals. */
export const AnalyticsFrame: View<Props> = ({ id, size: [width, height], children }) => {
  // On a phone the children are not mounted at all, so loading that they would start on mounting
  // does not happen.
  const isPhone = useSub("window/size-class") === "phone";
  // The useSub call in the argument is a hook too, so this line has to stay unconditional.
  useClosingWithDocument(id, useSub("presentation-analytics/available"));
  return (
    <Modal
      {...{ id, width, height }}
      styled={false}
      dim="light"
      className="presentation-analytics-v2--modal"
      aria-label={t("analytics/title")}
      onClose={(reason) =>
        dispatch([
          "presentation-analytics/close-modal",
          reason === "escape" ? { via: "keyboard" } : { via: "click", source: "outside" },
        ])
      }
    >
      <div className="presentation-analytics-v2" data-test-id="presentation-analytics-modal-container">
        <ErrorBoundary fallback={crashed}>
          {isPhone ? (
            <Page>
              <Placeholder icon="desktop" title={t("analytics/phone")} text={t("analytics/phone-text")} />
            </Page>
          ) : (
            children
          )}
        </ErrorBoundary>
      </div>
    </Modal>
  );
};
