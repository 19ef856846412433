/*
 * Assembles the window: the page, the overlays around it, and an error boundary around them all.
 * `Root` renders `App`, which starts the window-wide hooks, puts platform, appearance and size
 * classes on the outermost element and mounts the page among the overlays. When rendering fails,
 * `giveUp` reports the error and starts the shutdown, while the boundary shows `AppError` in place
 * of the whole tree. From there the user is offered a reload, not a return to the old state.
 */
import { t } from "app/l10n";
import { shutdown } from "app/shutdown";
import { Alerts } from "components/alerts/views";
import { useResourceTiming, useWindowShortcuts } from "components/app/services";
import { useSessionRecording } from "components/app/session-recording";
import { AppBar } from "components/app-bar/views";
import { InAppUpdateDialog, UpdateBannerHost } from "components/auto-updater/views";
import { ConfirmModal } from "components/confirm/views";
import { ErrorDialogHost } from "components/confirmation-dialog/error-dialog";
import { ConfirmationHost } from "components/confirmation-dialog/views";
import { ContextMenu } from "components/context-menu/views";
import { ErrorPageLayout } from "components/error-page/views";
import { ExportIncentiveHost } from "components/export-incentive/views";
import { HelpMenuToggle } from "components/help-menu/views";
import { LeaveConfirmationModal } from "components/leave-confirmation/views";
import { ApplicationMenu } from "components/menu/views";
import { RegisteredViews } from "components/registry/views";
import { classes } from "headless/attributes";
import { ErrorBoundary } from "headless/views";
import { entry } from "lib/config";
import { errorData, errorMessage } from "lib/error";
import type { DragEvent } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

export { ExternalLinkGuard } from "components/app/link-guard";

/** Tab bar, update banner, help button. */
export const WindowOverlays: View = () => {
  // The bar depends on two things: the configured platform must be linux, mac or win, and nothing
  // may have suppressed it. The help button has its own pair of conditions, a desktop size class
  // and not being hidden.
  const suppressed = useSub("app-bar/suppressed");
  const helpHidden = useSub("help-menu/hidden");
  const desktopSize = useSub("window/size-class") === "desktop";
  return (
    <>
      {["linux", "mac", "win"].includes(entry("platform-ui")) && !suppressed && <AppBar />}
      <UpdateBannerHost />
      {desktopSize && !helpHidden && <HelpMenuToggle />}
    </>
  );
};

/** The browser would show a file that is dropped beside its target, in place of the application. */
function keepFilesOut(event: DragEvent) {
  // Needed on both events: cancelling `dragover` makes the element accept a drop, and cancelling
  // `drop` stops the browser from opening the file. `types` can be read during the drag, when the
  // files themselves cannot. Other drags, such as selected text, keep their default behaviour.
  if (event.dataTransfer.types.includes("Files")) event.preventDefault();
}

const App: View<{ page: View }> = ({ page: Page }) => {
  useWindowShortcuts();
  useResourceTiming();
  useSessionRecording();
  const sizeClass = useSub("window/size-class");
  // On a phone-sized window outside the workspace context, the element gets both
  // `size-class-phone` and `phone-reader`; within the workspace it gets only the first.
  const phoneReader = useSub("page/context") !== "workspace" && sizeClass === "phone";
  // The appearance class is a subscription made inside the argument list. It must stay
  // unconditional, like any hook.
  const className = classes(
    "app",
    entry("platform-ui"),
    useSub("app/appearance-class"),
    `size-class-${sizeClass}`,
    phoneReader && "phone-reader",
  );
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: takes nothing, only turns files away
    <div className={className} onDragOver={keepFilesOut} onDrop={keepFilesOut}>
      <WindowOverlays />
      <RegisteredViews />
      {entry("desktop-app") && <ApplicationMenu />}
      {!entry("native-context-menus") && <ContextMenu />}
      <InAppUpdateDialog />
      <div className="app-page">
        <Page />
      </div>
      <ConfirmModal />
      <LeaveConfirmationModal />
      <ExportIncentiveHost />
      <Alerts />
      <ConfirmationHost />
      <ErrorDialogHost />
    </div>
  );
};

/** For good: the application has let go of its resources. */
export const AppError: View = () => (
  <ErrorPageLayout
    className="app-error"
    content={{
      headline: t("frame/failed"),
      description: (
        <>
          {t("frame/failed-safe")}
          <br />
          {t("frame/failed-next")}
        </>
      ),
    }}
    action={{ label: t("frame/reload"), handler: () => location.reload() }}
  />
);

function giveUp(error: unknown): void {
  // Dispatched before the shutdown begins, while the store can still be expected to handle it. A
  // `kind` in the error's data is preferred to its message.
  dispatch([
    "app/report-error",
    { source: "app-error", message: String(errorData(error).kind ?? errorMessage(error)) },
  ]);
  // `void` because nothing waits for the end of the shutdown; the fallback is shown regardless.
  void shutdown();
}

/** Mounted for the life of the window: error boundary, page, and every overlay that belongs to no page. */
export const Root: View<{ page: View }> = ({ page }) => (
  <ErrorBoundary
    onError={giveUp}
    fallback={() => (
      <div className="app">
        <AppError />
      </div>
    )}
  >
    <App page={page} />
  </ErrorBoundary>
);
