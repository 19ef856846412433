import type { DocumentId } from "model/types";

declare module "app/state" {
  interface AppState {
    /** Absent: closed. `notice`: it was asked for in a window that can't record. `unkept`: it holds a take to lose. */
    readonly studio?: { readonly openFor?: DocumentId; readonly notice?: boolean; readonly unkept?: boolean };
  }
}
