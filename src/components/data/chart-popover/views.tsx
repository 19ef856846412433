/*
 * Shows the sources of chart data in a sidebar and the panel of the selected one beside it, for a
 * new chart or for new data in an existing one. ChartPopover works out which sources are on offer
 * and which is shown, and Panel picks the view by source, network, token and connection. The chart
 * id travels as the target through the panels into the events they dispatch; without it a new
 * chart is meant. The selected category and the token live in the popover's state in the store.
 */
import "./styles.css";
import type { ChartSource, ImportTarget } from "app/data/chart/data-import";
import { t } from "app/data/sources/texts";
import { ChartMogulConnectPanel, ChartMogulPanel } from "components/data/chart-popover/chartmogul";
import { GoogleAnalyticsPanel } from "components/data/chart-popover/google-analytics";
import { helpAddress, SourcePanel, sourceIcons } from "components/data/chart-popover/pieces";
import { ChartPreviews } from "components/data/chart-popover/previews";
import { Button } from "components/kit/controls/button/views";
import { FileInputButton } from "components/kit/controls/file-input/views";
import { Link } from "components/kit/controls/link/views";
import { LoadingView } from "components/kit/display/spinner/views";
import { SvgIcon } from "components/kit/icon/views";
import { Category, PickerColumns } from "components/kit/layout/picker/views";
import { Modal, useModalProps } from "components/kit/overlays/modal/views";
import { classes } from "headless/attributes";
import { type DragEvent, useEffect, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const OWN_SOURCES = ["csv", "google-sheets", "google-analytics"] as const;
/** The workspace keeps these, so they are for its members. */
const CONNECTIONS = ["chartmogul", "google-analytics-integration"] as const;

const CsvPanel: View<ImportTarget> = (target) => {
  const [isOver, setOver] = useState(false);
  // Takes the first file and ignores the rest. With an empty list, as when text is dropped, file
  // is undefined and nothing is dispatched.
  const choose = ([file]: readonly File[]) => file && dispatch(["chart-popover/csv-file-chosen", file, target]);
  // Serves dragover, dragleave and drop alike. Cancelling dragover is what makes the browser allow
  // a drop here, and cancelling drop keeps it from opening the file.
  function dragged(event: DragEvent): void {
    // The canvas behind would take the file for a picture.
    event.preventDefault();
    event.stopPropagation();
    // Set on dragover and cleared by both leaving and dropping.
    setOver(event.type === "dragover");
    if (event.type === "drop") choose([...event.dataTransfer.files]);
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the button does the same
    <div
      className={classes("csv-drop-zone", isOver && "file-over")}
      onDragOver={dragged}
      onDragLeave={dragged}
      onDrop={dragged}
    >
      <SourcePanel source="csv" description={t("sources/csv-text")}>
        <FileInputButton
          className="action"
          accept=".csv,.tsv,.txt"
          inputTestId="chart-popover-upload-csv-input"
          onFiles={choose}
        >
          {t("sources/csv-button")}
        </FileInputButton>
      </SourcePanel>
    </div>
  );
};

type GoogleId = "google-sheets" | "google-analytics" | "google-analytics-integration";

/**
 * The workspace's integration borrows the texts of "google-analytics" and adds a note that it is
 * for the workspace. Its button asks for authorization, while the other two dispatch an event
 * named after the source, such as "chart-popover/choose-google-sheets".
 */
const ConnectPanel: View<{ source: GoogleId; target: ImportTarget }> = ({ source, target }) => {
  const isShared = source === "google-analytics-integration";
  const name = isShared ? "google-analytics" : source;
  function connect(): void {
    if (isShared) dispatch(["integrations/authorize", source, target]);
    else dispatch([`chart-popover/choose-${source}`, target]);
  }
  return (
    <SourcePanel
      source={source}
      description={`${t(`sources/${name}-text`)} ${isShared ? t("sources/for-workspace") : ""}`}
    >
      <Button className="action" testId="chart-popover-connect-integration-button" onClick={connect}>
        {t(`sources/${name}-button`)}
      </Button>
    </SourcePanel>
  );
};

const ConnectionPanel: View<{ source: (typeof CONNECTIONS)[number]; target: ImportTarget }> = ({ source, target }) => {
  const connected = useSub("integrations/connected", source);
  // Undefined means the check has not answered yet, unlike false, which means not connected.
  // Without this case the connect panel would show first for a workspace that is connected.
  if (connected === undefined) return <LoadingView />;
  if (source === "chartmogul") return connected ? <ChartMogulPanel {...target} /> : <ChartMogulConnectPanel />;
  return connected ? <GoogleAnalyticsPanel {...target} /> : <ConnectPanel {...{ source, target }} />;
};

/**
 * The order of the tests matters. Samples and CSV files come before the offline test and so stay
 * usable without a network; the sources after it get a panel with no button to start. A stored
 * token then skips the connect step for "google-analytics", and what is left are the workspace's
 * connections.
 */
const Panel: View<{ source: ChartSource; target: ImportTarget }> = ({ source, target }) => {
  const offline = useSub("app/offline");
  const token = useSub("chart-popover/state").analyticsToken;
  if (source === "charts") return <ChartPreviews />;
  if (source === "csv") return <CsvPanel {...target} />;
  if (offline)
    return <SourcePanel source={source} description={t("sources/offline", { integration: t(`sources/${source}`) })} />;
  if (source === "google-analytics" && token) return <GoogleAnalyticsPanel {...target} token={token} />;
  if (source === "google-sheets" || source === "google-analytics") return <ConnectPanel {...{ source, target }} />;
  // The key makes React mount a fresh panel when the person moves from one connection to the
  // other.
  return <ConnectionPanel key={source} {...{ source, target }} />;
};

/** Where a chart comes from, or the new data of one that is there. */
export const ChartPopover: View<ImportTarget> = ({ chartId }) => {
  // Compared with false, so a workspace that is not there yet counts as no membership, and its
  // connections stay hidden.
  const isMember = useSub("workspace/current")?.guest === false;
  const offline = useSub("app/offline");
  const sources: readonly ChartSource[] = isMember ? [...OWN_SOURCES, ...CONNECTIONS] : OWN_SOURCES;
  const { category } = useSub("chart-popover/state");
  // "charts" is not among the sources, so it falls to the second test: it shows for a new chart,
  // but with a chartId the panel is "csv". A connection still selected by someone who is not a
  // member falls back the same way.
  const shown = sources.includes(category) ? category : chartId ? "csv" : "charts";
  // Runs on mounting and again when membership or the network changes, so coming back online
  // checks the connections anew. ConnectionPanel reads the outcome.
  useEffect(() => {
    if (isMember && !offline) for (const id of CONNECTIONS) dispatch(["integrations/check-connection", id]);
  }, [isMember, offline]);
  const item = (source: ChartSource) => (
    <Category
      key={source}
      label={t(`sources/${source}`)}
      icon={<SvgIcon name={sourceIcons[source]} />}
      testId={`chart-popover-category-${source === "charts" ? source : t(`sources/${source}`)}`}
      selected={source === shown}
      onClick={() => dispatch(["chart-popover/select-category", source])}
    />
  );
  // Sample charts and the heading that sets the sources apart are left out when a chart is getting
  // new data.
  const sidebar = (
    <>
      {!chartId && item("charts")}
      {!chartId && <h3 className="sources-heading">{t("sources/heading")}</h3>}
      {sources.map(item)}
      <p className="source-note">
        {t("sources/footer")}{" "}
        <Link href={helpAddress()} target="_blank">
          {t("sources/footer-link")}
        </Link>
      </p>
    </>
  );
  return (
    <PickerColumns className="chart-sources" sidebar={sidebar}>
      <Panel source={shown} target={{ chartId }} />
    </PickerColumns>
  );
};

/**
 * Gives the same view a modal of its own, titled for replacing data, with the target chart taken
 * from the modal's props.
 */
export const ChartPopoverModal: View = () => (
  <Modal id="chart-popover" dim="light" title={t("sources/replace")} width={662} height={500} className="picker-modal">
    <ChartPopover {...useModalProps("chart-popover")} />
  </Modal>
);
