import type { Connection } from "api/identity";
import { hasTexts, stored } from "lib/storage/local";
import type { EditorId, UserId } from "model/types";

/** Whose data lie on this device: what a start without network has to know of them. */
export interface KnownPerson {
  readonly personalEditorId: EditorId;
  /** The identity provider's name for the person. */
  readonly sub: string;
  readonly connection: Connection;
  /** Once the person's data are there. */
  readonly userId?: UserId;
}

export const knownPerson = stored("ostrel/person", hasTexts<KnownPerson>("personalEditorId", "sub", "connection"));

export const signedInAt = stored("ostrel/signed-in-at", (value) => typeof value === "number");
