import type { Html, ObjectId } from "api/ids";
import type { Place } from "app/events";

export interface CommentsState {
  /** The thread that is marked. */
  readonly activeId?: ObjectId;
  readonly showResolved?: boolean;
  /** The field for a new thread is in use. */
  readonly isWriting?: boolean;
  /** By `fieldKey`; a copy of what the browser keeps. */
  readonly unsent?: Readonly<Record<string, Html>>;
}

declare module "app/state" {
  interface AppState {
    /** Absent: nothing is marked or typed. */
    readonly comments?: CommentsState;
  }
}

export const commentsPlace: Place<CommentsState> = {
  get: (db) => db.comments ?? {},
  set: (db, comments) => ({ ...db, comments }),
};
