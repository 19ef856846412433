import type { DeviceKind, Medium, Tracks } from "app/collaboration/live-collab/core";
import { media } from "app/collaboration/live-collab/core";
import {
  deviceConstraints,
  enumerateDevices,
  getUserMedia,
  preferredDevice,
  sayDeviceError,
} from "app/collaboration/live-collab/devices";
import { t } from "app/collaboration/live-collab/texts";
import { reportError } from "app/services/error-reporting";
import { dispatch } from "store/events";

const CAMERA_SIZE = { width: 640, height: 480 };

async function openDevice(kind: DeviceKind): Promise<MediaStream | undefined> {
  try {
    const device = preferredDevice(kind, await enumerateDevices());
    if (!device) {
      sayDeviceError(t(`call/no-${kind}-device`));
      return undefined;
    }
    const stream = await getUserMedia({ [kind]: deviceConstraints(device.deviceId) });
    dispatch(["alerts/close", "camera-error"]);
    return stream;
  } catch (error) {
    reportError("Camera or microphone error", { kind }, error);
    sayDeviceError();
    return undefined;
  }
}

async function openScreen(): Promise<MediaStream | undefined> {
  try {
    return await navigator.mediaDevices.getDisplayMedia({ video: true });
  } catch (error) {
    // Closing the browser's question is no failure; the system's refusal has the same name.
    const isDeclined =
      error instanceof DOMException && error.name === "NotAllowedError" && !/system/i.test(error.message);
    if (!isDeclined) sayDeviceError(t("call/screen-failed"));
    return undefined;
  }
}

/** What this window sends. Off means stopped: no light stays on, and nothing is listened to. */
export class OwnMedia {
  tracks: Tracks = {};
  onChange = (): void => {};
  /** Those that are being asked for; a wish that is taken back loses its mark. */
  opening: ReadonlyMap<Medium, symbol> = new Map();

  isWanted(medium: Medium): boolean {
    return this.tracks[medium] !== undefined || this.opening.has(medium);
  }

  put(medium: Medium, track?: MediaStreamTrack): void {
    this.opening = new Map([...this.opening].filter(([one]) => one !== medium));
    this.tracks[medium]?.stop();
    this.tracks = { ...this.tracks, [medium]: track?.readyState === "live" ? track : undefined };
    // A camera that can't be that small sends what it has.
    if (medium === "video") track?.applyConstraints(CAMERA_SIZE).catch(() => {});
    track?.addEventListener("ended", () => {
      if (this.tracks[medium] !== track) return;
      this.put(medium);
      if (medium !== "screen") sayDeviceError(t(`call/${medium}-gone`));
    });
    this.onChange();
  }

  async turnOn(medium: Medium): Promise<void> {
    if (this.isWanted(medium)) return;
    const wish = Symbol(medium);
    this.opening = new Map(this.opening).set(medium, wish);
    this.onChange();
    const [track] = (await (medium === "screen" ? openScreen() : openDevice(medium)))?.getTracks() ?? [];
    if (this.opening.get(medium) === wish) this.put(medium, track);
    else track?.stop();
  }

  stop(): void {
    for (const medium of media) this.put(medium);
  }
}
