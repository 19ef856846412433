/*
 * Asks over HTTP for a room's socket address and token, then opens a WebSocket and keeps watch
 * over it. The token goes out as soon as the socket opens, and the first message that isn't an
 * error counts as being let in: onOpen gets the line, onMessage the message, and the promise
 * resolves. From then on an error message, a closed socket or too long a silence goes to onLost;
 * before that moment the same three reject the promise.
 */
import { CALL_HEARTBEAT_MS, type CallMessage, type CallRequest } from "api/calls";
import type { Endpoints } from "api/endpoints";
import type { CallFailure } from "app/collaboration/live-collab/core";
import { request } from "app/services/api-client";
import { AppError, errorData } from "lib/error";

/**
 * With a message due at each heartbeat, three in a row can fail to come before the line is given
 * up. The join request has the same limit.
 */
const PATIENCE_MS = 3.5 * CALL_HEARTBEAT_MS;

export type RoomAddress = Omit<Endpoints["/join-room"]["params"], "create">;

export interface Line {
  send(request: CallRequest): void;
  /** Its listeners hear nothing more. */
  close(): void;
}

export interface LineListeners {
  /** Before the first message. */
  readonly onOpen: (line: Line) => void;
  readonly onMessage: (message: Exclude<CallMessage, { type: "error" }>) => void;
  readonly onLost: (failure: CallFailure) => void;
}

export function failureOf(error: unknown): CallFailure {
  const { status, reason } = errorData(error);
  // The status goes first: a 403 or 404 is "access" whatever reason came with it.
  if (status === 403 || status === 404) return "access";
  return reason === "full" || reason === "access" || reason === "unsupported" ? reason : "connection";
}

/** Resolves when the room has let this window in. */
export async function openLine(address: RoomAddress, listeners: LineListeners): Promise<void> {
  const params = { ...address, create: true } as const;
  const { url, token } = await request({ path: "/join-room", params, signal: AbortSignal.timeout(PATIENCE_MS) });
  const socket = new WebSocket(url);
  return new Promise((resolve, reject) => {
    let isIn = false;
    let silence = setTimeout(lose, PATIENCE_MS);
    const line: Line = {
      send: (sent) => socket.readyState === socket.OPEN && socket.send(JSON.stringify(sent)),
      close() {
        clearTimeout(silence);
        line.send({ type: "leave" });
        // The handlers come off before the socket closes, or its close event would run lose and
        // report a call left on purpose as lost.
        Object.assign(socket, { onopen: null, onmessage: null, onclose: null }).close();
      },
    };

    function lose(reason: CallFailure = "connection"): void {
      line.close();
      if (isIn) listeners.onLost(reason);
      else reject(new AppError("The call could not be joined", { reason }));
    }

    socket.onopen = () => line.send({ type: "join", token });
    socket.onclose = () => lose();
    socket.onmessage = ({ data }) => {
      const message: CallMessage = JSON.parse(data);
      if (message.type === "error") return lose(message.reason === "token" ? "connection" : message.reason);
      clearTimeout(silence);
      silence = setTimeout(lose, PATIENCE_MS);
      if (!isIn) listeners.onOpen(line);
      isIn = true;
      listeners.onMessage(message);
      resolve();
    };
  });
}
