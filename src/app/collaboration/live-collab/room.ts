/*
 * Holds one window's part in a call: a line to the backend and a peer connection to each other
 * participant. The roster from the backend drives it: peers are opened and closed to match, and
 * signals go to the peer of their sender. Changes of the line, the peers or the own media end in a
 * report of everybody to the listeners. A lost line takes the peers with it and is tried again
 * after growing pauses. Closing is final.
 */
import type { CallParticipant } from "api/calls";
import type { ClientId } from "api/ids";
import { type CallFailure, type CallMedia, media } from "app/collaboration/live-collab/core";
import type { OwnMedia } from "app/collaboration/live-collab/own-media";
import { Peer } from "app/collaboration/live-collab/peer";
import { failureOf, type Line, openLine, type RoomAddress } from "app/collaboration/live-collab/signalling";

/**
 * Together 31.5 seconds of waiting before the failure is passed on. A line lost later starts again
 * from the first delay.
 */
const REJOIN_DELAYS_MS = [500, 1000, 2000, 4000, 8000, 8000, 8000];
const LISTEN_EVERY_MS = 200;
const SPEAKING_LEVEL = 0.03;
/** The pauses between words don't end it. */
const SPEAKING_HOLD_MS = 800;

export type Participants = Readonly<Record<ClientId, CallMedia>>;

export interface RoomListeners {
  readonly onParticipants: (participants: Participants) => void;
  readonly onConnection: (good: boolean) => void;
  /** The room is of no more use, and has to be closed. */
  readonly onFailure: (failure: CallFailure) => void;
}

/** This window in a call: a line to the backend, which says who is there, and a connection to each of them. */
export class Room {
  readonly #peers = new Map<ClientId, Peer>();
  /**
   * By `performance.now()`, when each window was last loud enough; this window's own id is among
   * them.
   */
  readonly #heardAt = new Map<ClientId, number>();
  #roster: readonly CallParticipant[] = [];
  #line?: Line;
  #isGood = true;
  #isClosed = false;
  #listening?: ReturnType<typeof setInterval>;
  #rejoining?: ReturnType<typeof setTimeout>;

  constructor(
    readonly address: RoomAddress,
    readonly own: OwnMedia,
    readonly listeners: RoomListeners,
  ) {}

  async join(): Promise<void> {
    // A first failure goes to the caller and isn't tried again. Changes of the own media are
    // followed only from here on; what was switched before goes out when the line opens.
    await this.#connect();
    this.own.onChange = () => this.#sendMedia();
    this.#listening = setInterval(() => this.#listen(), LISTEN_EVERY_MS);
  }

  /** Nothing is heard of it afterwards. */
  close(): void {
    // Comes first: reports, rosters and further tries stop at this flag, and a line that opens
    // late is hung up at once.
    this.#isClosed = true;
    clearInterval(this.#listening);
    clearTimeout(this.#rejoining);
    this.#hangUp();
  }

  #connect(): Promise<void> {
    return openLine(this.address, {
      onOpen: (line) => {
        this.#line = line;
        if (this.#isClosed) this.#hangUp();
        else this.#sendMedia();
      },
      onMessage: (message) => {
        // Peers come only from the roster, so a signal from a window that has none is dropped.
        if (message.type === "signal") this.#peers.get(message.from)?.receive(message.signal);
        else if (!this.#isClosed) this.#meet(message.participants);
      },
      onLost: (failure) => {
        this.#hangUp();
        // Hanging up reports nothing by itself, so this is what tells the listeners that the
        // others are gone and the connection is bad.
        this.#report();
        this.#rejoin(failure, REJOIN_DELAYS_MS);
      },
    });
  }

  /**
   * Each try uses up one delay and passes on the rest: after 500 fails, 1000 is next. With none
   * left `delay` is undefined and the failure is told. One that isn't about the connection, such
   * as a full call, is told without waiting.
   */
  #rejoin(failure: CallFailure, [delay, ...later]: readonly number[]): void {
    if (this.#isClosed) return;
    const again = () => this.#connect().catch((error) => this.#rejoin(failureOf(error), later));
    if (failure === "connection" && delay) this.#rejoining = setTimeout(again, delay);
    else this.listeners.onFailure(failure);
  }

  #hangUp(): void {
    this.#line?.close();
    // Has to go before the peers do, as `#meet` reports only while there is a line.
    this.#line = undefined;
    this.#meet([]);
  }

  /**
   * Peers that are in both the old and the new roster stay untouched, so their connections go on.
   */
  #meet(roster: readonly CallParticipant[]): void {
    const { clientId: self } = this.address;
    this.#roster = roster.filter(({ clientId }) => clientId !== self);
    for (const [id, peer] of this.#peers) {
      if (roster.some(({ clientId }) => clientId === id)) continue;
      peer.close();
      this.#peers.delete(id);
    }
    for (const { clientId: to } of this.#roster) {
      if (this.#peers.has(to)) continue;
      // Both windows compare the same two ids, so exactly one offers: between "a" and "b" it is
      // "a", as "b" < "a" is false in the other window.
      const peer = new Peer({
        offers: self < to,
        // A function, because `own.tracks` is a new object after each change.
        tracks: () => this.own.tracks,
        signal: (signal) => this.#line?.send({ type: "signal", to, signal }),
        onChange: () => this.#report(),
      });
      this.#peers.set(to, peer);
    }
    if (this.#line) this.#report();
  }

  #sendMedia(): void {
    const { audio, video, screen } = this.own.tracks;
    this.#line?.send({ type: "media", audio: Boolean(audio), video: Boolean(video), screen: Boolean(screen) });
    for (const peer of this.#peers.values()) peer.send();
    this.#report();
  }

  #listen(): void {
    const note = (id: ClientId, measured: Promise<number>) =>
      measured.then(
        (level) => level > SPEAKING_LEVEL && this.#heardAt.set(id, performance.now()),
        // It has been closed meanwhile.
        () => {},
      );
    for (const [id, peer] of this.#peers) note(id, peer.heardLevel());
    // One peer is enough to measure this window's sound, as all are sent the same track. Without a
    // microphone or another participant there is nothing to measure.
    const [anyPeer] = this.own.tracks.audio ? this.#peers.values() : [];
    if (anyPeer) note(this.address.clientId, anyPeer.sentLevel());
    // The levels arrive after this report, so they show in a later one, as a rule 200 ms on.
    this.#report();
  }

  #mediaOf(id: ClientId, tracks: Omit<CallMedia, "speaking">): readonly [ClientId, CallMedia] {
    // Never heard counts as silent for ever. Heard 300 ms ago is still speaking, 900 ms ago is
    // not, and without sound nobody is, even within the hold.
    const silentFor = performance.now() - (this.#heardAt.get(id) ?? -Infinity);
    return [id, { ...tracks, speaking: tracks.audio !== undefined && silentFor < SPEAKING_HOLD_MS }];
  }

  #report(): void {
    if (this.#isClosed) return;
    // What the others say they send decides, since a peer has a track for each medium even while
    // nothing comes on it.
    const others = this.#roster.map(({ clientId, ...sent }) => {
      const peer = this.#peers.get(clientId);
      return this.#mediaOf(
        clientId,
        Object.fromEntries(media.map((one) => [one, sent[one] ? peer?.track(one) : undefined])),
      );
    });
    const { tracks, opening } = this.own;
    const self = this.#mediaOf(this.address.clientId, { ...tracks, opening });
    this.listeners.onParticipants(Object.fromEntries([...others, self]));

    const isGood = this.#line !== undefined && ![...this.#peers.values()].some(({ isBroken }) => isBroken);
    // Only a change is told. It starts as good, so a call that begins well says nothing.
    if (isGood !== this.#isGood) this.listeners.onConnection(isGood);
    this.#isGood = isGood;
  }
}
