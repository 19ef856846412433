/*
 * Puts the window together: an error boundary, and within it the page with the bars, menus,
 * dialogs and alerts around it. The page comes in as a component, while the overlays beside it
 * read from the store whether to show. If rendering throws, the boundary replaces all of this with
 * an error page, the error is reported, and the application shuts down. From there the way on is a
 * reload.
 */
import { pageContext } from "app/frame/page/core";
import { t } from "app/services/l10n";
import { shutdown } from "app/services/shutdown";
import { Alerts } from "components/frame/alerts/views";
import { AppBar } from "components/frame/app-bar/views";
import { ContextMenu } from "components/frame/context-menu/views";
import { ErrorDialogHost } from "components/frame/dialogs/error-dialog";
import { ConfirmationHost } from "components/frame/dialogs/views";
import { ErrorPageLayout } from "components/frame/error-page/views";
import { LeaveConfirmationModal } from "components/frame/leave-confirmation/views";
import { ApplicationMenu } from "components/frame/menu/views";
import { lazyView } from "components/frame/page/pieces";
import { RegisteredViews } from "components/frame/registered-views/views";
import { useResourceTiming, useWindowShortcuts } from "components/frame/root/services";
import { useSessionRecording } from "components/frame/root/session-recording";
import { ConfirmModal } from "components/kit/overlays/confirm/views";
import { classes } from "headless/attributes";
import { useChangeGuard } from "headless/double-click";
import { watchClicks } from "headless/focus/return";
import { ErrorBoundary } from "headless/views";
import { entry } from "lib/config";
import { errorData, errorMessage } from "lib/error";
import { buildPath, type RouteState, routeParam } from "lib/router";
import { type DragEvent, useEffect, useLayoutEffect } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";
import "./styles.css";

const Nothing = () => null;
/**
 * The banner and the dialog share this import. A module is loaded once however often it is
 * imported, so whichever shows first fetches it for both.
 */
const updateViews = () => import("components/frame/update/views");
const UpdateBannerHost = lazyView(async () => (await updateViews()).UpdateBannerHost, Nothing);
const UpdateDialogHost = lazyView(async () => (await updateViews()).InAppUpdateDialog, Nothing);
const HelpMenuToggle = lazyView(async () => (await import("components/frame/help-menu/views")).HelpMenuToggle, Nothing);

/** Tab bar and update banner. */
export const WindowOverlays: View = () => {
  // Read ahead of the conditions below, because a hook inside them would be skipped on some
  // platforms. The tab bar needs a desktop platform, the tabs setting and no suppression; the
  // banner depends on none of these.
  const suppressed = useSub("app-bar/suppressed");
  return (
    <>
      {["linux", "mac", "win"].includes(entry("platform-ui")) && entry("desktop-tabs") && !suppressed && <AppBar />}
      {useSub("update-banner/shown") && <UpdateBannerHost />}
    </>
  );
};

const UpdateDialog: View = () => useSub("update-dialog/shown") && <UpdateDialogHost />;

const HelpButton: View = () => {
  // Read on its own line, since after the && it would be skipped in smaller windows, and React
  // needs the same hooks in the same order on each render.
  const hidden = useSub("help-menu/hidden");
  return useSub("window/size-class") === "desktop" && !hidden && <HelpMenuToggle />;
};

/** The browser would show a file that is dropped beside its target, in place of the application. */
function keepFilesOut(event: DragEvent) {
  // Needed for dragging over as well as for dropping, as a browser accepts a drop only where the
  // drag was prevented too. Dragged text and elements carry no "Files" type and are left alone.
  if (event.dataTransfer.types.includes("Files")) event.preventDefault();
}

/** The slides of one presentation are one place. */
function placeOf(route: RouteState | undefined): string | undefined {
  const documentId = routeParam(route, "documentId");
  // With a document the place is page context and id, so another slide keeps it, while another
  // context for the same document changes it. Other routes count by their whole path, and without
  // a route there is no place.
  return documentId ? `${pageContext(route)} ${documentId}` : route && buildPath(route);
}

const PagePlace: View<{ children: Children }> = ({ children }) => {
  // The layout effect below consists of a clean-up only. React runs it when the place changes or
  // the component goes, before the browser paints, so the old selection never shows on the new
  // page.
  const place = placeOf(useSub("page/shown-route"));
  // Text that was selected on one page, on the dashboard unseen, would mark all of the next, and be what is copied there.
  // biome-ignore lint/correctness/useExhaustiveDependencies: ends with the place
  useLayoutEffect(() => () => document.getSelection()?.removeAllRanges(), [place]);
  return (
    <div ref={useChangeGuard(place)} className="app-page">
      {children}
    </div>
  );
};

const App: View<{ page: View }> = ({ page: Page }) => {
  useWindowShortcuts();
  useResourceTiming();
  useSessionRecording();
  useEffect(() => watchClicks(document), []);
  const sizeClass = useSub("window/size-class");
  // In a phone-sized window every context but the workspace counts as reading, including one that
  // isn't set.
  const phoneReader = useSub("page/context") !== "workspace" && sizeClass === "phone";
  const className = classes(
    "app",
    entry("platform-ui"),
    useSub("app/appearance-class"),
    `size-class-${sizeClass}`,
    phoneReader && "phone-reader",
  );
  // The overlays stand beside the page's own element, not inside it, so they stay mounted when the
  // page changes. The drag handlers are on the outermost element and so also cover what is dropped
  // on an overlay.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: takes nothing, only turns files away
    <div className={className} onDragOver={keepFilesOut} onDrop={keepFilesOut}>
      <WindowOverlays />
      <RegisteredViews />
      {entry("desktop-app") && <ApplicationMenu />}
      {!entry("native-context-menus") && <ContextMenu />}
      <UpdateDialog />
      <PagePlace>
        <Page />
      </PagePlace>
      <HelpButton />
      <ConfirmModal />
      <LeaveConfirmationModal />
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

/**
 * Called by the boundary with whatever was thrown. The report prefers the error's kind: one of
 * kind "not-found" is reported by that word, and an error without a kind by its message.
 */
function giveUp(error: unknown): void {
  dispatch([
    "app/report-error",
    { source: "app-error", message: String(errorData(error).kind ?? errorMessage(error)) },
  ]);
  // Comes after the report, so that the event is dispatched before the application begins to let
  // go of its resources. Nothing waits for the result.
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
