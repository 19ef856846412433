import type { Alert } from "app/frame/alerts/core";
import { AlertIdContext } from "components/frame/alerts/pieces";
import { alertView } from "components/frame/alerts/registry";
import { classes } from "headless/attributes";
import { useCallback } from "react";
import { dispatchSync } from "store/events";
import { useAreas, useSub } from "store/views";
import type { Ref, View } from "views";
import "./styles.css";

/** Any alert, drawn by its type's view. */
export const AlertView: View<{ alert: Alert }> = ({ alert }) => {
  useAreas();
  const Kind = alertView(alert.type);
  return <AlertIdContext value={alert.id ?? alert.type}>{Kind && <Kind alert={alert} />}</AlertIdContext>;
};

export const Alerts: View = () => {
  const queue = useSub("alerts/queue");
  const marginBottom = useSub("alerts/bottom-offset");
  const inPlayer = useSub("page/context") === "player";
  // Screen readers only tell of changes in a region that was there before.
  return (
    <div role="status" aria-atomic="false">
      {queue.length > 0 && (
        <div className={classes("alerts", inPlayer ? "alerts-player slide-down" : "slide-up")} style={{ marginBottom }}>
          {queue.map((alert) => (
            <AlertView key={alert.id} alert={alert} />
          ))}
        </div>
      )}
    </div>
  );
};

/** For what covers the window's bottom edge: alerts stay above the element with this ref. */
export function useAlertsHeight(): Ref {
  return useCallback((element: HTMLElement | null) => {
    if (!element) return undefined;
    const report = () => dispatchSync(["alerts/set-bottom-offset", element.getBoundingClientRect().height]);
    const observer = new ResizeObserver(report);
    observer.observe(element);
    report();
    return () => {
      observer.disconnect();
      dispatchSync(["alerts/clear-bottom-offset"]);
    };
  }, []);
}
