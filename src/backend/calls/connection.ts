/*
 * Serves one window's socket in a call, from its ticket to its close. The first message has to be
 * a join with a valid ticket; only then is there a `caller`, and later messages are handled on its
 * behalf. A heartbeat runs beside this, ends sockets that have gone silent, and sends the list of
 * participants. Leaving the room happens on close alone, however the socket came to its end.
 */
import { CALL_HEARTBEAT_MS, type CallMessage, type CallRefusal, type CallRequest, type CallSignal } from "api/calls";
import { announce, type Caller, enter, leave, participantsOf, passOn } from "backend/calls/rooms";
import { readTicket } from "backend/calls/tickets";
import type { Backend } from "backend/context";
import { logFailure } from "backend/log";
import type { WebSocket } from "ws";
import { z } from "zod";

/**
 * The count goes up before it is compared, so the fourth beat in a row without a pong ends the
 * socket.
 */
const maxSilentBeats = 3;
/** What piles up for a window that doesn't read. */
const maxBufferedBytes = 1024 * 1024;

const callRequest: z.ZodType<CallRequest> = z.discriminatedUnion("type", [
  z.object({ type: z.literal("join"), token: z.string() }),
  // What windows tell each other is theirs to check.
  z.object({ type: z.literal("signal"), to: z.string(), signal: z.custom<CallSignal>() }),
  z.object({ type: z.literal("media"), audio: z.boolean(), video: z.boolean(), screen: z.boolean() }),
  z.object({ type: z.literal("leave") }),
]);

function parseRequest(text: string): CallRequest | undefined {
  try {
    // Valid JSON of the wrong shape has no `data`, and broken JSON throws: both come out as
    // `undefined`.
    return callRequest.safeParse(JSON.parse(text)).data;
  } catch {
    return undefined;
  }
}

export function serveCaller(backend: Backend, socket: WebSocket): void {
  let caller: Caller | undefined;
  let silentBeats = 0;

  function send(message: CallMessage): void {
    // A window that reads too slowly is cut off, as its messages would otherwise pile up in
    // memory.
    if (socket.bufferedAmount > maxBufferedBytes) socket.terminate();
    else socket.send(JSON.stringify(message));
  }

  function refuse(reason: CallRefusal): void {
    send({ type: "error", reason });
    socket.close();
  }

  function join(request: CallRequest | undefined): void {
    const ticket = request?.type === "join" ? readTicket(backend, request.token) : undefined;
    // Everything is off until the window sends its first "media".
    caller = ticket && { ...ticket, media: { audio: false, video: false, screen: false }, send, refuse };
    if (caller) enter(backend, caller);
    else refuse("token");
  }

  function receive(caller: Caller, request: CallRequest | undefined): void {
    if (request?.type === "signal") passOn(backend, caller, request.to, request.signal);
    // Closing is enough, as the close handler takes the caller out of the room.
    if (request?.type === "leave") socket.close();
    if (request?.type === "media") {
      const { audio, video, screen } = request;
      // Set before `announce`, so that the others are told of the new state.
      caller.media = { audio, video, screen };
      announce(backend, caller.documentId);
    }
  }

  /** A page never sees a ping, so the list is its sign that we are still there. */
  function beat(): void {
    silentBeats += 1;
    // Before a join no ping is sent, so a window that doesn't join in time is ended here as well.
    if (silentBeats > maxSilentBeats) socket.terminate();
    if (!caller) return;
    socket.ping();
    send(participantsOf(backend, caller.documentId));
  }

  const heartbeat = setInterval(beat, CALL_HEARTBEAT_MS);
  socket.on("pong", () => {
    silentBeats = 0;
  });
  socket.on("error", () => socket.terminate());
  socket.on("close", () => {
    clearInterval(heartbeat);
    if (caller) leave(backend, caller);
  });
  socket.on("message", (message) => {
    // An error in handling one message is logged and leaves the socket open for the next.
    try {
      const request = parseRequest(String(message));
      if (caller) receive(caller, request);
      else join(request);
    } catch (error) {
      logFailure("A message of a call could not be handled", error);
    }
  });
}
