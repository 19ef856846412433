/*
 * Opens the speaker view in a second window and draws it there through a portal, so that it stays
 * part of this page's React tree. `open` asks for the window and puts it into state; the effect
 * that depends on that window reports the opening, watches both windows and, in its cleanup,
 * closes the popup and reports the closing. When the browser refuses the window, an alert offers
 * the same `open` again.
 */
import { t } from "app/presenting/texts";
import { startMeasure } from "app/services/performance";
import { send } from "app/services/shell-ipc";
import { ToastAlert } from "components/frame/alerts/pieces";
import { registerAlert } from "components/frame/alerts/registry";
import { RegisteredViews } from "components/frame/registered-views/views";
import { type Place, SpeakerView } from "components/presenting/speaker-view/views";
import { openSpeakerWindow, type SpeakerWindow } from "components/presenting/speaker-view/window";
import { listen } from "headless/listen";
import { useEventCallback } from "headless/refs";
import { WindowProvider } from "headless/window";
import { useEffect, useState, useSyncExternalStore } from "react";
import { createPortal } from "react-dom";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";

const BLOCKED = "speaker-view/blocked";

registerAlert(BLOCKED, ({ alert }) => (
  <ToastAlert
    id={alert.id}
    icon="warning"
    title={t("speaker/blocked")}
    actionLabel={t("speaker/open")}
    onAction={alert.open}
  />
));

/**
 * Stands outside the component to keep its identity: useSyncExternalStore subscribes again
 * whenever it is given another function.
 */
function watchVisibility(listener: () => void): () => void {
  document.addEventListener("visibilitychange", listener);
  return () => document.removeEventListener("visibilitychange", listener);
}

/**
 * `document` is that of the opening page, although the notice itself is drawn in the popup.
 */
const ParentHiddenInfo: View = () =>
  useSyncExternalStore(watchVisibility, () => document.hidden) && (
    <div className="popup-parent-hidden-info" role="alert">
      <p>{t("speaker/parent-hidden")}</p>
    </div>
  );

interface PopupProps extends Place {
  readonly onOpened?: () => void;
  readonly onClosed?: () => void;
  /**
   * Draws the control that calls `open`; it stays in this window, outside the portal.
   */
  readonly children: (open: () => void) => Children;
}

/** Keeps the second window, drawn from this one; `open` brings it to the front when it is there, and needs the person's gesture. */
export const SpeakerViewPopup: View<PopupProps> = ({ onOpened, onClosed, children, ...place }) => {
  // An empty object means that no window is open.
  const [{ popup, page }, setOpened] = useState<Partial<SpeakerWindow>>({});
  const title = useSub("document/title") ?? "";
  // The effect below depends on these two: if they changed with the parent's callbacks, its
  // cleanup would close the popup.
  const opened = useEventCallback(() => onOpened?.());
  const closed = useEventCallback(() => onClosed?.());

  const open: () => void = useEventCallback(() => {
    if (popup && !popup.closed) {
      popup.focus();
      return send(["speaker-view/focus"]);
    }
    // SpeakerView ends this measure under the same name once it is mounted.
    startMeasure("measure/open-speaker-view", "speaker-view-shown", { data: { version: 2 } });
    const next = openSpeakerWindow();
    // A success also takes away the alert of an earlier, refused try.
    dispatch(next ? ["alerts/close", BLOCKED] : ["alerts/show", { type: BLOCKED, open, timeout: 8000 }]);
    setOpened(next ?? {});
  });

  // The alert holds this component's `open`, so it goes when the component does.
  useEffect(() => () => dispatch(["alerts/close", BLOCKED]), []);

  useEffect(() => {
    if (popup) popup.document.title = title;
  }, [popup, title]);

  useEffect(() => {
    if (!popup) return;
    opened();
    // Closing or reloading the popup empties the state, which runs the cleanup. When this page
    // goes, the popup goes too, since it is drawn from here.
    const stops = [listen(popup, { pagehide: () => setOpened({}) }), listen(window, { pagehide: () => popup.close() })];
    return () => {
      for (const stop of stops) stop();
      // After a reload of that window too: it would stay empty.
      popup.close();
      closed();
    };
  }, [popup, opened, closed]);

  return (
    <>
      {children(open)}
      {popup &&
        page &&
        createPortal(
          <WindowProvider window={popup}>
            <ParentHiddenInfo />
            <RegisteredViews />
            <SpeakerView {...place} />
          </WindowProvider>,
          page,
        )}
    </>
  );
};
