import type { Uuid } from "model/types";

/** Id of a keyspace object: a typed UUID, or a fixed word for the few objects that exist once. */
export type ObjectId = string;

export type AssetId = Uuid;

/** The video service's id of what is played. */
export type PlaybackId = string;

export type ShareLinkId = Uuid;

export type ManagedLinkId = Uuid;

export type InvitationId = Uuid;

export type JobId = Uuid;

/** One window of the application. */
export type ClientId = Uuid;

/** A browser that nobody is signed in to. */
export type VisitorId = Uuid;

/** Number of an accepted transaction in its document: 1, 2, 3 and so on without gaps. */
export type SeqId = number;

/** Milliseconds since the epoch. */
export type Time = number;

/** HTML from other people: through the sanitiser before it is shown. */
export type Html = string;
