import type { ClientId } from "api/ids";
import type { CallMedia, CallState } from "app/collaboration/live-collab/core";
import type { DocumentId } from "model/types";

declare module "app/state" {
  interface AppState {
    /** Absent: this window hasn't been in a call. */
    readonly call?: {
      readonly documentId: DocumentId;
      readonly state: CallState;
      /** With this window. */
      readonly participants: Readonly<Record<ClientId, CallMedia>>;
    };
  }
}
