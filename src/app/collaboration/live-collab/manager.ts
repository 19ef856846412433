// The one call of this window: opened, switched and closed one step after the other.
import { MAX_CALLERS } from "api/calls";
import { type CallFailure, type CallState, type LocalTracks, media } from "app/collaboration/live-collab/core";
import { OwnMedia } from "app/collaboration/live-collab/own-media";
import { type Participants, Room } from "app/collaboration/live-collab/room";
import { failureOf, type RoomAddress } from "app/collaboration/live-collab/signalling";
import { t } from "app/collaboration/live-collab/texts";
import { putUpdates } from "app/collaboration/presence/manager";
import { reportError } from "app/services/error-reporting";
import { createSingleResourceManager } from "lib/async/single-resource-manager";
import { AppError } from "lib/error";
import type { Resource } from "lib/resource-proxy";
import { dispatch } from "store/events";

const FAILURE_MS = 10_000;
const BACK_MS = 4000;
const CONNECTION_ALERT = "live-collab/network-connection";
const STATE_AFTER = { full: "error", connection: "error", access: "not-found", unsupported: "unsupported" } as const;

interface Wish {
  readonly address: RoomAddress;
  readonly own: OwnMedia;
}

/** Of the call that is wanted now. It is there before the room is, so that a leave puts out the light at once. */
let wanted: Wish | undefined;

function setState({ documentId }: RoomAddress, state: CallState): void {
  const live = state === "joining" || state === "joined" || undefined;
  putUpdates({ scope: "document", id: documentId, updates: { live } });
  dispatch(["live-collab/set-call-state", documentId, state]);
}

function sayFailure(failure: CallFailure): void {
  const message = failure === "full" ? t("call/failed-full", { max: MAX_CALLERS }) : t(`call/failed-${failure}`);
  dispatch(["alerts/show", { type: "error", id: "live-collab/failure", message, timeout: FAILURE_MS }]);
}

/** Tracks can only be told apart by their identity, and most reports bring nothing new. */
function participantsReporter(): (participants: Participants) => void {
  let last: readonly unknown[] = [];
  return (participants) => {
    const facts = Object.entries(participants).flatMap(([id, one]) => [
      id,
      one.speaking,
      one.opening,
      ...media.map((kind) => one[kind]),
    ]);
    if (facts.length === last.length && facts.every((fact, index) => fact === last[index])) return;
    last = facts;
    dispatch(["live-collab/set-participants", participants]);
  };
}

async function startRoom(wish: Wish): Promise<Resource> {
  const { address, own } = wish;
  let failure: CallFailure | undefined;
  const room = new Room(address, own, {
    onParticipants: participantsReporter(),
    onConnection: (good) =>
      dispatch(["alerts/show", { type: CONNECTION_ALERT, good, timeout: good ? BACK_MS : undefined }]),
    onFailure(reason) {
      failure = reason;
      leaveCall();
    },
  });

  function end(): void {
    room.close();
    own.stop();
    dispatch(["live-collab/set-participants", {}]);
    dispatch(["alerts/close", CONNECTION_ALERT]);
    setState(address, failure ? STATE_AFTER[failure] : "left-call");
    if (failure) sayFailure(failure);
  }

  setState(address, "joining");
  try {
    if (!("RTCPeerConnection" in window)) {
      const data = { reason: "unsupported", kind: "unsupported-browser", userAgentString: navigator.userAgent };
      throw new AppError("Live sessions not supported in this browser", data);
    }
    await room.join();
  } catch (error) {
    failure = failureOf(error);
    if (failure === "connection") reportError("A call could not be joined", {}, error);
    leaveCall();
    end();
    throw error;
  }
  setState(address, "joined");
  dispatch(["analytics/track-event", "live-collab/joined", { documentId: address.documentId }]);
  return {
    async close() {
      setState(address, "leaving");
      end();
    },
  };
}

const manager = createSingleResourceManager(startRoom);

export const ownMedia = (): OwnMedia | undefined => wanted?.own;

/** In the call already, the tracks take the place of those that it has. */
export function joinCall(address: RoomAddress, { audioTrack, videoTrack }: LocalTracks): void {
  if (wanted?.address.documentId !== address.documentId) {
    wanted?.own.stop();
    wanted = { address, own: new OwnMedia() };
    // An id of its own: the same document's room may still be closing, with the media of that time.
    manager.send("open-requested", { id: crypto.randomUUID(), opts: wanted });
  }
  if (audioTrack) wanted.own.put("audio", audioTrack);
  if (videoTrack) wanted.own.put("video", videoTrack);
}

export function leaveCall(): void {
  wanted?.own.stop();
  wanted = undefined;
  manager.send("close-requested");
}
