/*
 * Types the developer panel's events, its state subscription and two alerts by merging them into
 * the store's registry; the imports are types too, so nothing here runs.
 */
import type { DevPanelState, DevPanelTab } from "app/developer/panel/core";
import type { TemplateCheckReport } from "app/templates/core";
import type { EntityId } from "model/types";

declare module "store/registry" {
  interface Events {
    "dev-panel/toggle": [];
    "dev-panel/toggle-minimized": [];
    "dev-panel/select-tab": [tab: DevPanelTab];
    /** Opens the panel on a block, group or slide. */
    "dev-panel/inspect-entity": [id: EntityId];
  }

  interface Subs {
    "dev-panel/state": [[], DevPanelState];
  }

  interface Alerts {
    "template-check": TemplateCheckReport;
    "template-exported": {};
  }
}
