// Rooms and signalling. Sound and pictures go from window to window, and never pass here.
import { channelName } from "api/realtime";
import { serveCaller } from "backend/calls/connection";
import { reviewCallers } from "backend/calls/rooms";
import { mayCall, writeTicket } from "backend/calls/tickets";
import { type Backend, perBackend } from "backend/context";
import { openDocument } from "backend/documents/rights";
import type { Feature } from "backend/feature";
import { endpoint } from "backend/http/endpoint";
import type { SocketRoute } from "backend/http/route";
import { textual, uuid } from "backend/http/schemas";
import { subscribersOf } from "backend/realtime/hub";
import { forbidden } from "backend/refusal";
import type { UserId } from "model/types";
import { WebSocketServer } from "ws";
import { z } from "zod";

/**
 * That is 131,072 bytes for one message; ws closes a connection that sends a larger one.
 */
const maxMessageBytes = 128 * 1024;

/**
 * Made at the backend's first use of it. With `noServer` it listens on no port and gets its
 * connections only through `handleUpgrade`.
 */
const serverOf = perBackend(() => new WebSocketServer({ noServer: true, maxPayload: maxMessageBytes }));

const socket: SocketRoute = {
  path: "/calls",
  upgrade(backend, { incoming }, stream, head) {
    serverOf(backend).handleUpgrade(incoming, stream, head, (webSocket) => serveCaller(backend, webSocket));
  },
};

const joinRoom = endpoint({
  path: "/join-room",
  params: z.object({
    editorId: uuid,
    documentId: uuid,
    clientId: textual(z.string().min(1).max(100)),
    create: z.literal(true),
  }),
  handle(backend, { documentId, clientId }, { person: { userId } }) {
    openDocument(backend, documentId, userId);
    const ticket = { documentId, userId, clientId };
    if (!mayCall(backend, ticket)) throw forbidden("This call is not open to you.");
    // Callers are named after the window that has their id.
    const present = subscribersOf(backend, channelName(["presence-manager", "document", documentId]));
    // The same person may join again under their own client id, for instance after a lost
    // connection; the id is refused only while a subscriber with another user id holds it.
    if (present.some(({ member }) => member?.clientId === clientId && member.userId !== userId))
      throw forbidden("This client id is somebody else's.");
    return { url: backend.addresses.app.replace(/^http/, "ws") + socket.path, token: writeTicket(backend, ticket) };
  },
});

function reviewPerson(backend: Backend, userId: UserId): void {
  // Waiting for the commit means that a change which is rolled back puts nobody out of a call.
  backend.db.afterCommit(() => reviewCallers(backend, (caller) => caller.userId === userId));
}

export const calls: Feature = {
  endpoints: [joinRoom],
  sockets: [socket],
  on: {
    "document-changed": (backend, { document }) =>
      backend.db.afterCommit(() => reviewCallers(backend, (caller) => caller.documentId === document.documentId)),
    "keyspace-changed"(backend, { keyspace: [scope, id] }) {
      // In this keyspace the second part is the user id, so it can be passed on as it is.
      if (scope === "user-vspace") reviewPerson(backend, id);
    },
    "folder-access-changed": (backend, { userId }) => reviewPerson(backend, userId),
    "person-leaving": (backend, { userId }) => reviewPerson(backend, userId),
  },
  stop(backend) {
    // `terminate` cuts the connection without waiting for the other side to answer a close.
    for (const client of serverOf(backend).clients) client.terminate();
  },
};
