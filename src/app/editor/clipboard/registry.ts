import type { TrackingDetails } from "app/services/analytics/tracking";
import type { EntityId, WorkspaceId } from "model/types";

declare module "app/state" {
  interface AppState {
    /** Of the slides that this window copied last: who works on them holds in that workspace only. */
    readonly lastCopy?: { readonly firstId: EntityId; readonly workspaceId?: WorkspaceId };
  }
}

declare module "store/registry" {
  interface Events {
    /** The second half of a cut, once the clipboard has them. */
    "editor/delete-entities": [ids: readonly EntityId[], tracking?: TrackingDetails];
  }

  interface Effects {
    /** Sends "clipboard/paste" with what the clipboard holds, or says that it can't be read. */
    "editor/read-clipboard": true;
  }

  interface Effects {
    /** Sends "paste/rich-text" with it. */
    "editor/read-foreign-text": { readonly text: string; readonly format?: "html" };
  }

  interface Alerts {
    "paste/refused": {};
    /** Nothing on the clipboard can go on a slide. */
    "paste/nothing": {};
  }
}
