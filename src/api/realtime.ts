import type { ClientId, Time } from "api/ids";
import type { Keyspace, KeyspaceScope } from "api/objects";
import type { BlockId, CellAddress, DocumentId, EditorId, EntityMap, GroupId, SlideId, UserId } from "model/types";

/** "global" needs no right. */
export type ChannelName =
  | "global"
  | `private-document-${DocumentId}`
  | `private-objects-${KeyspaceScope}-${string}`
  | `presence-document-${DocumentId}`
  | `presence-slide-${DocumentId}-${SlideId}`;

/** A resource that has a channel. */
export type ChannelSubject =
  | readonly ["document-manager", DocumentId]
  | readonly ["object-manager", ...Keyspace]
  | readonly ["presence-manager", "document", DocumentId]
  | readonly ["presence-manager", "slide", readonly [DocumentId, SlideId]];

export function channelName(subject: ChannelSubject): ChannelName {
  if (subject[0] === "document-manager") return `private-document-${subject[1]}`;
  if (subject[0] === "object-manager") return `private-objects-${subject[1]}-${subject[2]}`;
  if (subject[1] === "document") return `presence-document-${subject[2]}`;
  return `presence-slide-${subject[2][0]}-${subject[2][1]}`;
}

/** Event: its payload. */
export interface ChannelEvents {
  /** To everyone on the channel, the writer too: pull. After each accepted write and each change of rights. */
  update: { readonly version: number };
  /** On "global": channels that begin so sync within 30 s. Sent by the operator. */
  "prefix-update": { readonly prefix: string };
  /** From a member to the others, at most ten a second for each channel. */
  "client-change": PresenceChange;
}

/** The sender's whole data; older event ids are dropped. It is sent again when somebody joins. */
export interface PresenceChange {
  readonly eventId: number;
  readonly data: DocumentPresence | SlidePresence;
}

export interface DocumentPresence {
  readonly slideId?: SlideId;
  readonly timestamp?: Time;
  /** In the live call. */
  readonly live?: boolean;
  /** Leads the presentation since then; the latest wins. */
  readonly leadingSince?: Time;
  /** In the player only: whose slides it shows. Its own id when it follows nobody. */
  readonly talkOf?: ClientId;
}

export interface SlidePresence {
  readonly blockSelection?: readonly BlockId[];
  readonly groupSelection?: readonly GroupId[];
  readonly typing?: boolean;
  /** Of the selected table: where the person writes. */
  readonly cell?: CellAddress;
  /** Both divided by the canvas width. */
  readonly cursor?: readonly [x: number, y: number];
  readonly viewport?: {
    readonly documentId: DocumentId;
    readonly slideId: SlideId;
    readonly viewport: readonly [x: number, y: number, width: number, height: number];
  };
  /** Entities as a running drag shows them; only the changed ones. */
  readonly transient?: EntityMap;
}

/** A member is a window: its id is the client id. The backend gives the data with the authorisation. */
export interface PresenceMember {
  readonly clientId: ClientId;
  readonly userId: UserId;
  readonly editorId: EditorId;
  /** Never an e-mail address: guests see it too. */
  readonly displayName: string;
  readonly picture?: string;
  /** "#" and six digits; one person, one colour. */
  readonly color: string;
}

/** In the realtime client's own spelling; `channel_data` is JSON text of {user_id, user_info}, for presence channels. */
export interface ChannelAuth {
  readonly auth: string;
  readonly channel_data?: string;
}

export interface SubscriptionRefusal {
  readonly type: "AuthError";
  readonly error: string;
  readonly status: 403;
  /** The person has lost every right to what the channel tells of. */
  readonly closed?: true;
}

export type ServerFrame =
  | { event: "pusher:connection_established" | "pusher:error" | "pusher:ping" | "pusher:pong"; data?: string }
  | {
      event:
        | "pusher_internal:subscription_succeeded"
        | "pusher:subscription_error"
        | "pusher_internal:member_added"
        | "pusher_internal:member_removed";
      channel: ChannelName;
      data: string;
    }
  | { event: "update" | "prefix-update"; channel: ChannelName; data: string }
  | { event: "client-change"; channel: ChannelName; data: PresenceChange; user_id: ClientId };
