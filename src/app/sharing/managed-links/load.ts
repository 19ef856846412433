/*
 * Fetches a document's managed links, moving the list from "pending" to "ready" or "error". Both
 * outcomes dispatch "managed-links/loaded"; a failure omits the data.
 */
import { request } from "app/services/api-client";
import "app/sharing/calls";
import { askingFor, withList } from "app/sharing/db";
import { regEventDb, regEventFx } from "store/events";

regEventFx("managed-links/load", ({ db }, documentId) => ({
  db: withList(db, "managedLinks", documentId, { state: "pending" }),
  "sharing/call": {
    send: async () => [
      [
        "managed-links/loaded",
        documentId,
        await request({ path: "/fetch-managed-links", params: askingFor(db, documentId) }),
      ],
    ],
    failed: [["managed-links/loaded", documentId]],
  },
}));

// An empty array is truthy, so a document without links becomes "ready".
regEventDb("managed-links/loaded", (db, documentId, data) =>
  withList(db, "managedLinks", documentId, data ? { state: "ready", data } : { state: "error" }),
);
