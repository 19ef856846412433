import type { CallSignal } from "api/calls";
import { type Medium, media, type Tracks } from "app/collaboration/live-collab/core";
import { logger } from "lib/logging";

const log = logger("app/collaboration/live-collab/peer");

interface PeerOptions {
  /** One of the two does, so that offers never cross. */
  readonly offers: boolean;
  readonly tracks: () => Tracks;
  readonly signal: (signal: CallSignal) => void;
  readonly onChange: () => void;
}

/** From 0 to 1: the loudest of the last moments, so that a short word isn't missed between two looks. */
async function levelOf(end: RTCRtpReceiver | RTCRtpSender | undefined, type: RTCStatsType): Promise<number> {
  const reports = [...((await end?.getStats())?.values() ?? [])];
  return reports.find((report) => report.type === type)?.audioLevel ?? 0;
}

/** The connection to one other window. It has a line for each medium from the start, so switching one needs no talk. */
export class Peer {
  readonly #connection = new RTCPeerConnection();
  readonly #options: PeerOptions;
  #steps: Promise<unknown> = Promise.resolve();

  constructor(options: PeerOptions) {
    this.#options = options;
    const connection = this.#connection;
    connection.onicecandidate = ({ candidate }) => candidate && options.signal({ candidate: candidate.toJSON() });
    connection.ontrack = options.onChange;
    connection.onconnectionstatechange = () => {
      if (connection.connectionState === "failed" && options.offers) connection.restartIce();
      options.onChange();
    };
    if (!options.offers) return;
    connection.onnegotiationneeded = () => this.#step(() => this.#describe());
    for (const medium of media) connection.addTransceiver(medium === "audio" ? "audio" : "video");
    this.send();
  }

  get isBroken(): boolean {
    return ["disconnected", "failed"].includes(this.#connection.connectionState);
  }

  #line(medium: Medium): RTCRtpTransceiver | undefined {
    return this.#connection.getTransceivers()[media.indexOf(medium)];
  }

  /** One after the other; what the other side got wrong costs only that step. */
  #step(work: () => Promise<unknown>): void {
    const isClosed = () => this.#connection.signalingState === "closed";
    this.#steps = this.#steps
      .then(() => isClosed() || work())
      .catch((error) => isClosed() || log.warn("A step of a call's connection failed", error));
  }

  async #describe(): Promise<void> {
    await this.#connection.setLocalDescription();
    const description = this.#connection.localDescription?.toJSON();
    if (description) this.#options.signal({ description });
  }

  #attach(): Promise<unknown> {
    const tracks = this.#options.tracks();
    return Promise.all(media.map((medium) => this.#line(medium)?.sender.replaceTrack(tracks[medium] ?? null)));
  }

  /** This window's tracks as they are now. */
  send(): void {
    this.#step(() => this.#attach());
  }

  receive(signal: CallSignal): void {
    this.#step(async () => {
      if ("candidate" in signal) return this.#connection.addIceCandidate(signal.candidate);
      await this.#connection.setRemoteDescription(signal.description);
      if (signal.description.type !== "offer") return;
      for (const line of this.#connection.getTransceivers()) line.direction = "sendrecv";
      await this.#attach();
      await this.#describe();
    });
  }

  /** It is there also while the other side sends nothing on it. */
  track(medium: Medium): MediaStreamTrack | undefined {
    return this.#line(medium)?.receiver.track;
  }

  /** Of the other side. */
  heardLevel(): Promise<number> {
    return levelOf(this.#line("audio")?.receiver, "inbound-rtp");
  }

  /** Of this side. */
  sentLevel(): Promise<number> {
    return levelOf(this.#line("audio")?.sender, "media-source");
  }

  close(): void {
    this.#connection.close();
  }
}
