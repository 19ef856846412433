/*
 * Shows the state of an app update, either as a dialog or as a banner. useUpdate reads the store
 * and gives props, or undefined when there is nothing to show; the two hosts pass them on to views
 * that know nothing of subscriptions. Dialog and banner share status and progress, but each has
 * its own shown flag and its own close event. The banner takes most of its texts from the
 * dialog's.
 */
import type { UpdateStatus } from "app/frame/db";
import { displayVersion } from "app/frame/update/version";
import { t } from "app/services/l10n";
import { Button, IconButton } from "components/kit/controls/button/views";
import { ProgressBar } from "components/kit/display/progress/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import { entry } from "lib/config";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

export interface UpdateProps {
  readonly status: UpdateStatus;
  /** 0 to 100 */
  readonly progress: number;
  readonly version: string;
  readonly onInstall: () => void;
  readonly onClose: () => void;
}

/**
 * There is no default case: with strict null checks, a status added to UpdateStatus fails to
 * compile here until it has a text. At a progress of 100 the download reads as finishing, though
 * the status is still "download-progress".
 */
function dialogTexts({ status, progress, version }: UpdateProps): readonly [title: string, description?: string] {
  switch (status) {
    case "checking-for-update":
      return [t("update/checking")];
    case "download-progress":
      return [t(progress < 100 ? "update/downloading" : "update/finishing")];
    case "update-downloaded":
      return [t("update/ready"), t("update/ready-text")];
    case "update-not-available":
      return [t("update/current"), t("update/current-version", { version })];
  }
}

/**
 * The banner has one line, so it uses the dialog's title except in two cases: the version when
 * nothing is new, and the percentage during a download. A progress of 42.6 shows as 43; from 100
 * on, the dialog's finishing text takes over.
 */
function bannerText(props: UpdateProps): string {
  const { status, progress, version } = props;
  if (status === "update-not-available") return t("update/current-version", { version });
  if (status !== "download-progress" || progress >= 100) return dialogTexts(props)[0];
  return t("update/downloading-progress", { progress: Math.round(progress) });
}

/**
 * ProgressBar gets a fraction, so 40 becomes 0.4; while checking it gets no progress, as none is
 * known. Once the update is downloaded, the "later" button takes the place of the close icon, and
 * both call onClose.
 */
export const AutoUpdaterDialog: View<UpdateProps & { className?: string }> = (props) => {
  const { status, progress, onInstall, onClose } = props;
  const [title, description] = dialogTexts(props);
  return (
    <div role="status" className={classes("auto-updater-dialog", props.className)}>
      <img
        className="auto-updater-dialog--cogs-image"
        src={`${entry("resources-url")}images/auto-updater/cogs.png`}
        alt=""
      />
      <div className="auto-updater-dialog--text">
        <div className="auto-updater-dialog--title">{title}</div>
        {description && <div className="auto-updater-dialog--description">{description}</div>}
        {status === "checking-for-update" && <ProgressBar />}
        {status === "download-progress" && <ProgressBar progress={progress / 100} />}
      </div>
      {status === "update-downloaded" ? (
        <div className="auto-updater-dialog--actions">
          <Button className="action medium full" onClick={onInstall}>
            {t("update/install")}
          </Button>
          <Button className="medium full" onClick={onClose}>
            {t("update/later")}
          </Button>
        </div>
      ) : (
        <IconButton name="close-small" className="small" aria-label={t("common/close")} onClick={onClose} />
      )}
    </div>
  );
};

/**
 * The close button stays in every status, also beside the install button.
 */
export const UpdateBanner: View<UpdateProps> = (props) => (
  <div role="status" className="update-banner">
    <div className="update-banner-message">
      {bannerText(props)}
      {props.status === "update-downloaded" && (
        <Button className="action small" onClick={props.onInstall}>
          {t("update/install")}
        </Button>
      )}
    </div>
    <Tooltip label={t("common/close")}>
      <IconButton name="revoke" size="small" aria-label={t("common/close")} onClick={props.onClose} />
    </Tooltip>
  </div>
);

function useUpdate(kind: "update-dialog" | "update-banner"): UpdateProps | undefined {
  const shown = useSub(`${kind}/shown`);
  const status = useSub("update-dialog/status");
  const progress = useSub("update-dialog/progress");
  // Stands after the subscriptions so that their order is kept. The shown flag alone isn't enough:
  // without a status there would be no text to pick.
  if (!shown || !status) return undefined;
  return {
    status,
    progress,
    version: displayVersion(entry("version")),
    onInstall: () => dispatch(["update-dialog/install"]),
    // Closes only the view it was made for; installing is the same event for both.
    onClose: () => dispatch([`${kind}/close`]),
  };
}

export const InAppUpdateDialog: View = () => {
  const update = useUpdate("update-dialog");
  return update && <AutoUpdaterDialog {...update} className="auto-updater-dialog-in-app" />;
};

export const UpdateBannerHost: View = () => {
  const update = useUpdate("update-banner");
  return update && <UpdateBanner {...update} />;
};
