/*
 * Serves one WebSocket client: it parses the frames that come in, subscribes the client to
 * channels through the hub, and passes presence changes on to the other subscribers. `open` wires
 * the socket's events; from there each message goes through `#receive` to `#subscribe`, `leave` or
 * `#passOn`. A heartbeat ends connections that have gone silent. Presence changes above the rate
 * limit wait in `#putOff`, one for each channel, until a timer hands them to `#passOn` again.
 */
import { randomInt } from "node:crypto";
import type { ChannelAuth, ChannelName, PresenceChange, ServerFrame } from "api/realtime";
import type { Backend } from "backend/context";
import { logFailure } from "backend/log";
import { holderOf } from "backend/realtime/authorization";
import { rightsOn, subjectOf } from "backend/realtime/channels";
import { broadcast, join, type Listener, leave, refuse, type Subscription } from "backend/realtime/hub";
import { SECOND } from "lib/time";
import type { WebSocket } from "ws";
import { z } from "zod";

const pingEvery = 2 * SECOND;
/** Ten seconds. Counted in pings, so that a pause of the backend itself isn't held against anybody. */
const maxUnansweredPings = 5;
const maxEventsPerSecond = 30;
const maxEventBytes = 64 * 1024;
/** What piles up for a client that doesn't read. */
const maxBufferedBytes = 8 * 1024 * 1024;

/**
 * Any string passes; whether it names a real channel is decided in `subjectOf`. Unsubscribing from
 * an unknown name or sending a change to it finds no subscription and does nothing.
 */
const channel = z.custom<ChannelName>((name) => typeof name === "string");
const clientFrame = z.discriminatedUnion("event", [
  z.object({ event: z.enum(["pusher:ping", "pusher:pong"]) }),
  z.object({
    event: z.literal("pusher:subscribe"),
    data: z.object({ channel, auth: z.string().optional(), channel_data: z.string().optional() }),
  }),
  z.object({ event: z.literal("pusher:unsubscribe"), data: z.object({ channel }) }),
  // What members tell each other is theirs to check.
  z.object({ event: z.literal("client-change"), channel, data: z.custom<PresenceChange>() }),
]);

function parseFrame(text: string) {
  try {
    return clientFrame.safeParse(JSON.parse(text)).data;
  } catch {
    // Broken JSON ends like a frame that fails the schema: `#receive` answers both with an error
    // frame and the connection stays open.
    return undefined;
  }
}

export class Connection implements Listener {
  /**
   * Filled and emptied by the hub's `join` and `leave`, never directly from here.
   */
  readonly subscriptions = new Map<ChannelName, Subscription>();
  /**
   * Two numbers around a dot, the form this protocol gives a socket id. `randomInt` takes only
   * ranges below 2 ** 48.
   */
  readonly #socketId = `${randomInt(2 ** 47)}.${randomInt(2 ** 47)}`;
  readonly #backend: Backend;
  readonly #socket: WebSocket;
  #unansweredPings = 0;
  #recentEvents: readonly number[] = [];
  /** The latest of each channel that came when there had been too many. */
  readonly #putOff = new Map<ChannelName, PresenceChange>();
  #passesOnLater?: NodeJS.Timeout;

  constructor(backend: Backend, socket: WebSocket) {
    this.#backend = backend;
    this.#socket = socket;
  }

  open(): void {
    const heartbeat = setInterval(() => this.#ping(), pingEvery);
    this.#socket.on("error", () => this.#socket.terminate());
    this.#socket.on("pong", () => {
      this.#unansweredPings = 0;
    });
    // Both timers refer to this object and would go on working for a dead socket. `leave` removes
    // each channel from the very map that is walked, hence the copy of its keys.
    this.#socket.on("close", () => {
      clearInterval(heartbeat);
      clearTimeout(this.#passesOnLater);
      for (const channel of [...this.subscriptions.keys()]) leave(this.#backend, this, channel);
    });
    this.#socket.on("message", (message) => {
      // An error thrown inside an event listener would otherwise surface as an uncaught exception
      // of the whole process.
      try {
        this.#receive(String(message));
      } catch (error) {
        logFailure("A realtime frame could not be handled", error);
      }
    });
    const data = JSON.stringify({ socket_id: this.#socketId, activity_timeout: 10 });
    this.send({ event: "pusher:connection_established", data });
  }

  send(frame: ServerFrame): void {
    // Ending the connection frees the buffer; queueing further would let one slow client take ever
    // more memory.
    if (this.#socket.bufferedAmount > maxBufferedBytes) this.#socket.terminate();
    else this.#socket.send(JSON.stringify(frame));
  }

  /** The browser answers, also for a page that is too busy to. */
  #ping(): void {
    // Counted before the ping goes out: with a client silent from the start, pings leave after 2,
    // 4, 6 and 8 seconds, and the fifth tick, at 10, terminates instead.
    this.#unansweredPings += 1;
    if (this.#unansweredPings >= maxUnansweredPings) this.#socket.terminate();
    else this.#socket.ping();
  }

  #receive(text: string): void {
    // Any message is a sign of life, even one that turns out not to be understood.
    this.#unansweredPings = 0;
    const frame = parseFrame(text);
    switch (frame?.event) {
      case "pusher:ping":
        this.send({ event: "pusher:pong", data: "{}" });
        break;
      case "pusher:subscribe":
        this.#subscribe(frame.data.channel, frame.data);
        break;
      case "pusher:unsubscribe":
        leave(this.#backend, this, frame.data.channel);
        break;
      case "client-change":
        if (Buffer.byteLength(text) <= maxEventBytes) this.#passOn(frame.channel, frame.data);
        break;
      case undefined:
        this.send({ event: "pusher:error", data: JSON.stringify({ message: "This frame is not understood." }) });
    }
  }

  /** The right is looked at again: it may have gone since the subscription was signed. */
  #subscribe(channel: ChannelName, authorization: Partial<ChannelAuth>): void {
    const backend = this.#backend;
    if (channel === "global") {
      join(backend, { listener: this, channel });
      return;
    }
    const subject = subjectOf(channel);
    const userId = holderOf(backend, this.#socketId, channel, authorization);
    const rights = subject && userId ? rightsOn(backend, subject, userId) : undefined;
    if (!subject || !userId || rights === undefined) {
      refuse(this, channel, "This channel is not open to you.");
      return;
    }
    // Read only after the checks above. Without `channel_data` there is no member, and `#passOn`
    // then ignores what this subscription sends.
    const member = authorization.channel_data ? JSON.parse(authorization.channel_data).user_info : undefined;
    join(backend, { listener: this, channel, grant: { subject, userId, rights }, member });
  }

  #passOn(channel: ChannelName, change: PresenceChange): void {
    const { member, grant } = this.subscriptions.get(channel) ?? {};
    if (!member) return;
    const now = Date.now();
    // A sliding window over all channels of the connection. If 30 events came at 0 ms, one at 400
    // ms is put off and the timer fires at 1400 ms, when the window is empty again.
    const recent = this.#recentEvents.filter((time) => time > now - SECOND);
    if (recent.length >= maxEventsPerSecond) {
      this.#putOff.set(channel, change);
      // One timer serves all waiting channels; a running one is not restarted, or steady traffic
      // would push it back for ever.
      this.#passesOnLater ??= setTimeout(() => this.#passOnLatest(), SECOND);
      return;
    }
    this.#recentEvents = [...recent, now];
    // A waiting change is older than this one. Left in place, it would be sent later and overwrite
    // the newer state.
    this.#putOff.delete(channel);
    // What a running drag shows is drawn on everybody's canvas, like a change that is stored.
    const mayDraw = grant?.rights.includes("document:write") ?? false;
    // `JSON.stringify` omits undefined fields, so that `transient` doesn't reach the others at
    // all. The rights are those `reviewRights` last stored, not those of the moment of joining.
    const data = mayDraw ? change : { ...change, data: { ...change?.data, transient: undefined } };
    broadcast(this.#backend, { event: "client-change", channel, data, user_id: member.clientId }, this);
  }

  /** Each change tells all of its sender's state, so that the last one must not be lost. */
  #passOnLatest(): void {
    // Emptied first: `#passOn` may put a change off again, and its `??=` starts a new timer only
    // when none is noted.
    this.#passesOnLater = undefined;
    // Copied and cleared before the loop, because clearing afterwards would lose whatever
    // `#passOn` puts back.
    const latest = [...this.#putOff];
    this.#putOff.clear();
    for (const [channel, change] of latest) this.#passOn(channel, change);
  }
}
