/*
 * Turns call events into effects on this window's one call, and keeps in the state what the call
 * reports back. An event handler decides from the state and returns effects; the effects near the
 * end hand over to the manager, which dispatches the call state and the participants in its turn.
 * So the state follows the call and doesn't steer it. Apart from this circle, a watcher ends a
 * call that has been abandoned.
 */
import "app/collaboration/live-collab/db";
import type { CallState, LocalTracks, Medium } from "app/collaboration/live-collab/core";
import { joinCall, leaveCall, ownMedia } from "app/collaboration/live-collab/manager";
import type { Participants } from "app/collaboration/live-collab/room";
import type { RoomAddress } from "app/collaboration/live-collab/signalling";
import { t } from "app/collaboration/live-collab/texts";
import type { DocumentId } from "model/types";
import { regFx } from "store/effects";
import { dispatch, regEventDb, regEventFx } from "store/events";
import { getState } from "store/state";
import { watchSub } from "store/subs";

declare module "store/registry" {
  interface Events {
    "live-collab/set-call-state": [documentId: DocumentId, state: CallState];
    "live-collab/set-participants": [participants: Participants];
    /** Inside the click, and says so. */
    "live-collab/copy-link": [link: string];
  }
  interface Effects {
    "live-collab/join": readonly [address: RoomAddress, tracks: LocalTracks];
    "live-collab/hang-up": true;
    /** Without `on`: the other way than it is. */
    "live-collab/switch": readonly [medium: Medium, on?: boolean];
  }
}

const NOTICE_MS = 4000;
const FAILURE_MS = 10_000;

// The order of the spreads matters: the empty participants serve only a first call, those already
// there survive a step such as "joining" to "joined", and document and state are replaced each
// time.
regEventDb("live-collab/set-call-state", (db, documentId, state) => ({
  ...db,
  call: { participants: {}, ...db.call, documentId, state },
}));

// Before a first call state there is no call to put participants into, and the report is dropped.
regEventDb("live-collab/set-participants", (db, participants) => ({
  ...db,
  call: db.call && { ...db.call, participants },
}));

// The effect gets no state, so the whole address is put together here. What is left of the
// argument without the document id are the tracks, which belong to the call from then on.
regEventFx("live-collab/local-media-ready", ({ db, read }, { documentId, ...tracks }) => {
  if (read("live-collab/call-state") === "unavailable") return undefined;
  const address = { documentId, editorId: read("workspace/current-editor-id") ?? "", clientId: db.sources.clientId };
  return { "live-collab/join": [address, tracks], dispatch: ["popover/close", "live-session/join-hint"] };
});

// Asks first whether this window is in that document's call, so that a needless leave shows no
// notice and isn't tracked.
regEventFx("live-collab/leave", ({ read }, documentId) =>
  read("live-collab/in-call", documentId)
    ? {
        "live-collab/hang-up": true,
        dispatch: ["alerts/show", { type: "live-collab/leave", timeout: NOTICE_MS }],
        "analytics/track": ["live-collab/left", { documentId }],
      }
    : undefined,
);

regEventFx("live-collab/set-camera", (_, on) => ({ "live-collab/switch": ["video", on] }));
regEventFx("live-collab/toggle-microphone", () => ({ "live-collab/switch": ["audio"] }));
regEventFx("live-collab/toggle-screen-share", () => ({ "live-collab/switch": ["screen"] }));

regEventFx("live-collab/prejoin-opened", (_, documentId) => ({
  "analytics/track": ["live-collab/prejoin-opened", { documentId }],
}));
regEventFx("live-collab/prejoin-closed", () => ({ "analytics/track": ["live-collab/prejoin-closed"] }));

// The notice isn't shown from here, but by the event that is handed along with the write.
regEventFx("live-collab/copy-link", (_, text) => ({
  "clipboard/write": { text, event: ["live-collab/live-link-copied"] },
}));
regEventFx("live-collab/live-link-copied", () => ({
  dispatch: ["alerts/show", { type: "live-collab/live-link-copied", timeout: NOTICE_MS }],
  "analytics/track": ["live-collab/live-link-copied"],
}));

regFx("live-collab/join", ([address, tracks]) => joinCall(address, tracks));
regFx("live-collab/hang-up", leaveCall);

regFx("live-collab/switch", ([medium, on]) => {
  const own = ownMedia();
  // `??` lets an explicit false through and fills in only what is absent. With the microphone on,
  // `isWanted` is true, so the wish becomes false and `put` without a track stops it. A device
  // still being opened counts as wanted, so a second click takes the wish back. Outside a call
  // there is no `own`, and nothing happens.
  if (on ?? !own?.isWanted(medium)) void own?.turnOn(medium);
  else own?.put(medium);
});

/** Whoever goes to another page has been asked. Who loses the right to edit has done nothing. */
function tellWhoMayOnlyView(): void {
  const { call, document } = getState();
  // Speaks only if the call's document is still the open one and writing is plainly refused.
  // Without meta the permission is undefined, not false, and nothing is said.
  if (call?.documentId !== document?.id || document?.meta?.permissions.has("document:write") !== false) return;
  dispatch(["alerts/show", { type: "error", message: t("call/view-only"), timeout: FAILURE_MS }]);
}

/** No camera runs on a page that has no button to stop it. Gives the way to stop watching. */
export function endCallsOutsideTheEditor(): () => void {
  return watchSub("live-collab/abandoned", [], (isAbandoned) => {
    if (!isAbandoned) return;
    tellWhoMayOnlyView();
    leaveCall();
  });
}
