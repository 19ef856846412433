/*
 * Opens the camera and microphone ahead of a call, holds at most one live track per kind, and
 * passes state changes to a callback. Start-up, device choices and the hand-over run through one
 * promise chain, so each finds the state that the one before has left. Tracks are stopped here
 * when they are replaced or on closing, until handOver gives them away. Whoever opens a preview
 * has to end it with one of these two, or the devices stay in use.
 */
import type { DeviceKind, LocalTracks } from "app/collaboration/live-collab/core";
import {
  type Devices,
  deviceConstraints,
  enumerateDevices,
  getUserMedia,
  preferredDevice,
  rememberedDevices,
  sayDeviceError,
} from "app/collaboration/live-collab/devices";
import { t } from "app/collaboration/live-collab/texts";
import { logger } from "lib/logging";

const log = logger("components/collaboration/live-collab/preview");
const KINDS = ["audio", "video"] as const;

export interface PreviewState extends Devices {
  readonly loaded: boolean;
  /** Absent: off. */
  readonly audio?: MediaStreamTrack;
  readonly video?: MediaStreamTrack;
  /** Why nothing shows. */
  readonly problem?: string;
}

export const NOT_LOADED: PreviewState = { loaded: false, audioInputs: [], videoInputs: [] };

/** A camera that another program uses doesn't keep the microphone away. */
async function openDevices(kinds: readonly DeviceKind[]): Promise<readonly MediaStreamTrack[]> {
  const open = async (...asked: readonly DeviceKind[]) =>
    (await getUserMedia({ audio: asked.includes("audio"), video: asked.includes("video") }))?.getTracks() ?? [];
  try {
    return await open(...kinds);
  } catch (error) {
    // NotAllowedError is the browser's word for a refused permission. Asking again kind by kind
    // could then bring up the question a second time.
    const isRefused = error instanceof DOMException && error.name === "NotAllowedError";
    // With a busy camera and a free microphone, the joint request fails; asked for alone, video is
    // rejected, audio is fulfilled, and its one track is returned.
    const opened = isRefused ? [] : await Promise.allSettled(kinds.map((kind) => open(kind)));
    const tracks = opened.flatMap((result) => (result.status === "fulfilled" ? result.value : []));
    // When neither kind opens alone, the caller gets the error of the joint request.
    if (tracks.length === 0) throw error;
    return tracks;
  }
}

/** Camera and microphone before a call. Its steps run one after the other. */
export function openPreview(onChange: (state: PreviewState) => void) {
  let state = NOT_LOADED;
  let steps = Promise.resolve();
  let isClosed = false;

  function step(work: () => Promise<void> | void): void {
    // Looks at isClosed when the turn comes, not when the step is queued, so work waiting behind a
    // hand-over or a close is dropped. A rejected step would make the chain skip all later ones,
    // so device errors are caught inside the steps.
    steps = steps.then(() => (isClosed ? undefined : work()));
  }

  function change(changes: Partial<PreviewState>): void {
    state = { ...state, ...changes };
    onChange(state);
  }

  function put(kind: DeviceKind, track?: MediaStreamTrack): void {
    // Calling put without a track switches the kind off. stop() fires no "ended" event, so the
    // listener below reports a device that went away by itself, and ignores a track that has been
    // replaced since.
    state[kind]?.stop();
    // The person may answer the browser's question long after the panel has gone.
    if (isClosed) track?.stop();
    track?.addEventListener(
      "ended",
      () => state[kind] === track && change({ [kind]: undefined, problem: t(`call/${kind}-gone`) }),
    );
    change({ [kind]: track });
  }

  async function switchTo(kind: DeviceKind, deviceId: string): Promise<void> {
    // Frees the old device before the new one is asked for. If that request fails, the kind stays
    // off.
    put(kind);
    put(kind, (await getUserMedia({ [kind]: deviceConstraints(deviceId) }))?.getTracks()[0]);
  }

  async function startUp(): Promise<void> {
    const found = await enumerateDevices();
    // Kinds without a listed device are left out, because getUserMedia fails as a whole when one
    // of the kinds asked for can't be found.
    const kinds = KINDS.filter((kind) => found[`${kind}Inputs`].length > 0);
    for (const track of await openDevices(kinds)) put(track.kind as DeviceKind, track);
    // Both kinds listed but only an audio track opened: busy is "video", and the text is
    // call/video-busy.
    const busy = kinds.find((kind) => !state[kind]);
    const problem = busy ? t(`call/${busy}-busy`) : kinds.length === 0 ? t("call/preview-nothing") : undefined;
    // Listed a second time because browsers hold back device names and ids until access is
    // granted, and the comparison below needs the ids.
    change({ ...(await enumerateDevices()), problem });
    for (const kind of KINDS) {
      const [wanted, track] = [preferredDevice(kind, state)?.deviceId, state[kind]];
      // The first request named no device, so the browser may have opened another than the
      // preferred one.
      if (wanted && track && !isClosed && wanted !== track.getSettings().deviceId) await switchTo(kind, wanted);
    }
  }

  step(async () => {
    await startUp().catch((error) => {
      log.warn("Errr while fetching media.", error);
      change({ problem: t("call/preview-failed") });
    });
    // Also set after a failure: it means that start-up is over, not that it worked.
    change({ loaded: true });
  });

  return {
    /** Nothing: off. */
    choose(kind: DeviceKind, deviceId?: string): void {
      // Remembered outside the queue, so the choice is kept even when the device fails to open or
      // the preview closes first.
      rememberedDevices.set(kind, deviceId);
      step(async () => {
        try {
          if (deviceId === undefined) put(kind);
          else await switchTo(kind, deviceId);
          change({ ...(await enumerateDevices()), problem: undefined });
        } catch (error) {
          log.warn("Device Picker stream activation error:", error);
          sayDeviceError(t("call/preview-failed"));
        }
      });
    },

    /** The tracks are the taker's from then on. */
    handOver(take: (tracks: LocalTracks) => void): void {
      // Waits for start-up and earlier choices, so the taker gets the tracks they left. After a
      // close, take is not called.
      step(() => {
        const { audio: audioTrack, video: videoTrack } = state;
        // Emptied before the tracks are taken, so a later close() finds nothing to stop and the
        // call keeps its devices.
        state = { ...state, audio: undefined, video: undefined };
        isClosed = true;
        take({ audioTrack, videoTrack });
      });
    },

    /** False when it has been handed over. */
    close(): boolean {
      const wasOpen = !isClosed;
      isClosed = true;
      for (const kind of KINDS) state[kind]?.stop();
      return wasOpen;
    },
  };
}
