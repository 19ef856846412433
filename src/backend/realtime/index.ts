import { channelName } from "api/realtime";
import { type Backend, perBackend } from "backend/context";
import type { DocumentRow } from "backend/documents/documents";
import type { Command, Feature } from "backend/feature";
import type { SocketRoute } from "backend/http/route";
import { authorizeChannel } from "backend/realtime/authorization";
import { documentIdOf } from "backend/realtime/channels";
import { Connection } from "backend/realtime/connection";
import { announceVersion, broadcast, refreshMember, reviewRights, subscribersOf } from "backend/realtime/hub";
import type { UserId } from "model/types";
import { WebSocketServer } from "ws";

/** A larger frame ends its connection; events above their own, lower limit are only dropped. */
const maxFrameBytes = 16 * 1024 * 1024;

const serverOf = perBackend(() => new WebSocketServer({ noServer: true, maxPayload: maxFrameBytes }));

const socket: SocketRoute = {
  // The client library puts "/app/" and its key after the configured path.
  path: "/realtime/*",
  upgrade(backend, { incoming }, stream, head) {
    serverOf(backend).handleUpgrade(incoming, stream, head, (webSocket) => new Connection(backend, webSocket).open());
  },
};

const announce: Command = {
  name: "announce",
  argument: "PREFIX",
  description: "Makes clients sync every channel whose name begins so",
  run(backend, prefix) {
    broadcast(backend, { event: "prefix-update", channel: "global", data: JSON.stringify({ prefix }) });
    return `Connections told: ${subscribersOf(backend, "global").length}.`;
  },
};

function announceDocument(backend: Backend, { documentId, seqId }: DocumentRow): void {
  announceVersion(backend, channelName(["document-manager", documentId]), seqId);
}

function reviewPerson(backend: Backend, userId: UserId): void {
  backend.db.afterCommit(() => reviewRights(backend, (grant) => grant.userId === userId));
}

export const realtime: Feature = {
  endpoints: [authorizeChannel],
  sockets: [socket],
  commands: [announce],
  on: {
    "transaction-accepted": (backend, { document }) =>
      backend.db.afterCommit(() => announceDocument(backend, document)),
    "document-changed"(backend, { document }) {
      backend.db.afterCommit(() => {
        reviewRights(backend, ({ subject }) => documentIdOf(subject) === document.documentId);
        announceDocument(backend, document);
      });
    },
    "keyspace-changed"(backend, { keyspace, version }) {
      // When whoever has lost access by the same change is off the channel: they could only be refused.
      queueMicrotask(() => announceVersion(backend, channelName(["object-manager", ...keyspace]), version));
      // Joining, leaving and a new role all show in the person's own keyspace.
      if (keyspace[0] === "user-vspace") reviewPerson(backend, keyspace[1]);
    },
    "folder-access-changed": (backend, { userId }) => reviewPerson(backend, userId),
    "person-changed": (backend, { userId }) => backend.db.afterCommit(() => refreshMember(backend, userId)),
    "person-leaving": (backend, { userId }) => reviewPerson(backend, userId),
  },
  stop(backend) {
    for (const client of serverOf(backend).clients) client.terminate();
  },
};
