import type { EntityId } from "model/types";

/** In the order of the tabs. "resource-registry" the `entries` of "lib/resource-proxy" as they are */
export type DevPanelTab =
  | "data-inspector"
  | "entity-tree"
  | "subs-inspector"
  | "logging"
  | "feature-flags"
  | "misc"
  | "icons"
  | "intercom-tours"
  | "xss"
  | "doc-crate"
  | "user-info-inspector"
  | "layout-augmentation"
  | "resource-registry"
  | "resource-registry-explorer"
  | "text-editor-v2"
  | "template-diagnostics"
  | "teleports"
  | "charts"
  | "speaker-notes"
  | "resize"
  | "suggestions";

export interface DevPanelState {
  readonly open: boolean;
  readonly minimized: boolean;
  readonly tab: DevPanelTab;
  /** px */
  readonly size: { readonly width: number; readonly height: number };
  /** What "entity-tree" shows. */
  readonly entityId?: EntityId;
}
