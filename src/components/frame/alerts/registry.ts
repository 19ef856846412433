/*
 * Maps each alert type to the view that draws it, filled as feature modules load and read when an
 * alert is drawn.
 */
import type { Alert } from "app/frame/alerts/core";
import type { Alerts } from "store/registry";
import type { View } from "views";

const views = new Map<keyof Alerts, unknown>();

/** The feature that raises a type gives its view. */
export function registerAlert<Type extends keyof Alerts>(
  type: Type,
  view: View<{ alert: Extract<Alert, { readonly type: Type }> }>,
): void {
  // Registering a type again replaces its earlier view.
  views.set(type, view);
}

export function alertView(type: keyof Alerts): View<{ alert: Alert }> | undefined {
  // The cast drops the link between type and view, so callers must pass an alert of this same
  // type.
  return views.get(type) as View<{ alert: Alert }> | undefined;
}
