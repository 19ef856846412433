// Cameras and microphones, for calls and for recording.
import type { DeviceKind } from "app/collaboration/live-collab/core";
import { errorMessage } from "lib/error";
import { logger } from "lib/logging";
import { dispatch } from "store/events";

const log = logger("app/collaboration/live-collab/devices");
const ERROR_MS = 8000;

export interface Devices {
  readonly audioInputs: readonly MediaDeviceInfo[];
  readonly videoInputs: readonly MediaDeviceInfo[];
}

/** They have ids and names only once the person has allowed one of their kind. */
export async function enumerateDevices(): Promise<Devices> {
  try {
    const devices = await navigator.mediaDevices.enumerateDevices();
    const ofKind = (wanted: MediaDeviceKind) => devices.filter(({ kind }) => kind === wanted);
    return { audioInputs: ofKind("audioinput"), videoInputs: ofKind("videoinput") };
  } catch (error) {
    log.error("Error while enumeratig devices:", error);
    throw error;
  }
}

/** Nothing when neither sound nor picture is asked for. */
export async function getUserMedia(constraints: MediaStreamConstraints): Promise<MediaStream | undefined> {
  const asked = { audio: Boolean(constraints.audio), video: Boolean(constraints.video) };
  if (!asked.audio && !asked.video) return undefined;
  dispatch(["analytics/track-event", "live-collab/media-requested", asked]);
  try {
    return await navigator.mediaDevices.getUserMedia(constraints);
  } catch (error) {
    dispatch(["analytics/track-event", "live-collab/media-request-failed", { ...asked, message: errorMessage(error) }]);
    throw error;
  }
}

const storageKey = (kind: DeviceKind) => `selected-${kind}-device-id`;

/** The devices chosen last, on this machine. */
export const rememberedDevices = {
  get: (kind: DeviceKind): string | undefined => localStorage.getItem(storageKey(kind)) || undefined,
  set: (kind: DeviceKind, deviceId: string | undefined): void => localStorage.setItem(storageKey(kind), deviceId ?? ""),
};

/** The remembered one if it is there, else the first. */
export function preferredDevice(kind: DeviceKind, devices: Devices): MediaDeviceInfo | undefined {
  const inputs = devices[`${kind}Inputs`];
  return inputs.find(({ deviceId }) => deviceId === rememberedDevices.get(kind)) ?? inputs[0];
}

/** A mere wish for a device is passed by in favour of the browser's own choice. */
export function deviceConstraints(deviceId: string | undefined): MediaTrackConstraints | true {
  return deviceId ? { deviceId: { exact: deviceId } } : true;
}

/** Without a message: that access failed, with the way to the help. */
export function sayDeviceError(message?: string): void {
  dispatch(["alerts/show", { type: "camera-error", message, timeout: message ? ERROR_MS : undefined }]);
}
