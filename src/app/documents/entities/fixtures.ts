/*
 * Builds a small state around the given entities for tests, with a fixed clock and predictable
 * ids.
 */
import type { AppState } from "app/state";
import { documentId, id, idsFrom } from "model/entities/fixtures";
import type { EntityMap } from "model/types";

/** As much of the state as the documents' code reads. */
export function stateWith(entities: EntityMap): AppState {
  const sources = { now: () => 100, newId: idsFrom(900_000), clientId: id(2), appVersion: "1.2.3" };
  const state: Partial<AppState> = {
    sources,
    document: { id: documentId, entities },
    histories: {},
    editors: {},
    liveQueries: {},
  };
  // The cast hides the absent parts: code that reads others gets undefined.
  return state as AppState;
}
