// The one stream of camera and microphone that the studio records.
import type { DeviceKind } from "app/collaboration/live-collab/core";
import {
  deviceConstraints,
  enumerateDevices,
  getUserMedia,
  rememberedDevices,
} from "app/collaboration/live-collab/devices";
import { initRecorder, stopRecording } from "components/media/clip/recorder";
import { isIdle, type MediaState, type Resolution, type Studio } from "components/media/clip/studio";
import { logger } from "lib/logging";

const log = logger("components/media/clip/media");

/**
 * The order is relied on: requestStream and warningsFor map over it and unpack the results as
 * audio, then video.
 */
export const deviceKinds = ["audio", "video"] as const;
export const resolutions: Readonly<Record<Resolution, { readonly width: number; readonly height: number }>> = {
  "2160p": { width: 3840, height: 2160 },
  "1440p": { width: 2560, height: 1440 },
  "1080p": { width: 1920, height: 1080 },
  "720p": { width: 1280, height: 720 },
  "480p": { width: 858, height: 480 },
};

type Choice = MediaState["selected"];

/** The last request of each studio: an earlier one that answers later is let go. */
const requests = new WeakMap<Studio, symbol>();

/**
 * Merges one level deep, so a nested record such as selected is replaced whole, and callers must
 * spread its old values themselves.
 */
const changeMedia = (studio: Studio, changes: Partial<MediaState>) =>
  studio.change({ media: { ...studio.get().media, ...changes } });

/**
 * The device that really delivers, which may differ from the one asked for; undefined without a
 * stream or a track of that kind.
 */
const deviceOf = (stream: MediaStream | undefined, kind: DeviceKind) =>
  stream
    ?.getTracks()
    .find((track) => track.kind === kind)
    ?.getSettings().deviceId;

/**
 * Stopping a track from code fires no ended event, so releasing a stream here doesn't set off
 * lose.
 */
export function releaseStream(stream: MediaStream | undefined): void {
  for (const track of stream?.getTracks() ?? []) track.stop();
}

async function listDevices(): Promise<MediaState["devices"]> {
  const { audioInputs, videoInputs } = await enumerateDevices();
  return { audio: audioInputs, video: videoInputs };
}

async function requestStream(wanted: Choice, resolution: Resolution): Promise<MediaStream | undefined> {
  const devices = await listDevices();
  // Asking for a device that is gone would fail.
  const [audio, video] = deviceKinds.map((kind) =>
    deviceConstraints(devices[kind].find(({ deviceId }) => deviceId === wanted[kind])?.deviceId),
  );
  // A device constraint of true has no fields to merge, so only the size remains; an object adds
  // its device to the size. For 720p that asks for 1280 by 720, and resizeMode none asks for a
  // size the camera has itself instead of a scaled one.
  const size = { ...resolutions[resolution], resizeMode: "none" };
  return getUserMedia({ audio, video: { ...size, ...(video !== true && video) } });
}

/** A browser that doesn't know the permission leaves it open. */
function isDenied(kind: DeviceKind): Promise<boolean> {
  return navigator.permissions.query({ name: kind === "audio" ? "microphone" : "camera" }).then(
    ({ state }) => state === "denied",
    () => false,
  );
}

/** A refusal doesn't say which device it was for: where nothing else does, both are named. */
async function warningsFor(devices: MediaState["devices"]): Promise<MediaState["warnings"]> {
  // A denied permission wins over an empty list, so a blocked camera isn't reported as missing.
  const warningFor = async (kind: DeviceKind) =>
    (await isDenied(kind)) ? "blocked" : devices[kind].length === 0 ? "missing" : undefined;
  const [audio, video] = await Promise.all(deviceKinds.map(warningFor));
  // A denied microphone beside a listed camera gives a warning for audio alone.
  return audio || video ? { audio, video } : { audio: "blocked", video: "blocked" };
}

function lose(studio: Studio, stream: MediaStream): void {
  // When both tracks end, the first call has already cleared the stream through openStream, so the
  // second stops here, as does an event from a replaced stream.
  if (studio.get().media.stream !== stream) return;
  // Checked before stopRecording, while the state still tells whether a take was running.
  if (studio.get().recording) studio.change({ notice: "device-lost" });
  stopRecording(studio);
  // A device that is gone is no longer found in the list, so the request falls back to another
  // one.
  void openStream(studio, studio.get().media.selected);
}

/**
 * Replaces the studio's stream: the old one is stopped and cleared, a new one requested, then the
 * result is stored with its devices and warnings. The recorder is initialised both without a
 * stream and with the outcome, but only while idle, so a running take isn't reset. Failure to get
 * a stream doesn't reject; it ends in warnings.
 */
async function openStream(studio: Studio, wanted: Choice): Promise<void> {
  const request = Symbol();
  requests.set(studio, request);
  releaseStream(studio.get().media.stream);
  changeMedia(studio, { stream: undefined });
  if (isIdle(studio.get())) initRecorder(studio);

  const stream = await requestStream(wanted, studio.get().media.resolution).catch((error) => {
    log.warn("Errr while fetching media.", error);
    return undefined;
  });
  // Listed again after the request, since browsers withhold device labels until access is granted.
  // If listing fails, the earlier list stays.
  const devices = await listDevices().catch(() => studio.get().media.devices);
  const warnings = stream ? {} : await warningsFor(devices);
  // The studio may have closed or asked again during the waits. The late stream must then be
  // stopped, or the camera would stay on with nobody holding it.
  if (studio.get().closed || requests.get(studio) !== request) return releaseStream(stream);

  for (const track of stream?.getTracks() ?? []) track.addEventListener("ended", () => stream && lose(studio, stream));
  // Gives an id only if the delivering device is also in the list, so the selection never points
  // at an entry the picker lacks.
  const listed = (kind: DeviceKind) =>
    devices[kind].find(({ deviceId }) => deviceId === deviceOf(stream, kind))?.deviceId;
  changeMedia(studio, {
    stream,
    devices,
    warnings,
    loaded: true,
    selected: { audio: listed("audio"), video: listed("video") },
  });
  if (isIdle(studio.get())) initRecorder(studio);
}

/** With the devices chosen last; gives the kinds for which another one answered. */
export async function fetchMedia(studio: Studio): Promise<readonly DeviceKind[]> {
  const wanted = { audio: rememberedDevices.get("audio"), video: rememberedDevices.get("video") };
  await openStream(studio, wanted);
  const { stream } = studio.get().media;
  // A kind with nothing remembered counts too: wanted is undefined there, which differs from the
  // id that answered.
  return stream ? deviceKinds.filter((kind) => deviceOf(stream, kind) !== wanted[kind]) : [];
}

/** Something was plugged in or pulled out, or the person may have allowed a device meanwhile. */
export async function refreshMedia(studio: Studio): Promise<void> {
  // With an open stream only the list is renewed, which leaves a running take alone. Without one
  // the devices are requested again, but not before the first request has finished.
  const { stream, loaded } = studio.get().media;
  if (stream) changeMedia(studio, { devices: await listDevices() });
  else if (loaded) await fetchMedia(studio);
}

export async function selectDevice(studio: Studio, kind: DeviceKind, deviceId: string): Promise<void> {
  const { stream, selected } = studio.get().media;
  // Compared with the stream and not with selected, so a device that was chosen but never
  // delivered can be tried again.
  if (deviceId !== deviceOf(stream, kind)) {
    // Stored first, so that openStream gets the new device together with the current choice for
    // the other kind.
    changeMedia(studio, { selected: { ...selected, [kind]: deviceId } });
    await openStream(studio, studio.get().media.selected);
  }
  rememberedDevices.set(kind, deviceId);
}

export function selectResolution(studio: Studio, resolution: Resolution): Promise<void> {
  // Must precede openStream, which reads the resolution from the state.
  changeMedia(studio, { resolution });
  return openStream(studio, studio.get().media.selected);
}
