/*
 * Brings the sample videos into the demonstration: their files are copied to where the backend
 * keeps videos, each is recorded as Mara's, and two are listed in the library of a workspace. The
 * records are worked out when the module loads, with ids made from the sample names, so demoClip
 * can refer to a video before seedVideos has stored it.
 */
import { cpSync } from "node:fs";
import type { VideoRecord } from "api/uploads";
import type { Backend } from "backend/context";
import { setObject } from "backend/objects/store";
import { seedObjectId } from "backend/seed/acting";
import { demoPeople, demoWorkspaces, seedId } from "backend/seed/cast";
import { daysAgo } from "backend/seed/time";
import { isSample, type SampleName, sampleFolder, samples } from "backend/videos/samples";
import { addVideo, videoFolder } from "backend/videos/videos";
import { SECOND } from "lib/time";
import type { ClipVideo } from "model/types";

function demoVideo(name: SampleName): VideoRecord {
  return { ...samples[name].measures, assetId: seedId("video", name), playbackId: seedId("playback", name) };
}

export const demoVideos = { viaduct: demoVideo("viaduct"), breakfast: demoVideo("breakfast"), mara: demoVideo("mara") };

/** Mara speaks over three slides. `times`: when each appears, and the end, in ms. */
export const demoClip = {
  camera: {
    mediaKind: "mux",
    playbackId: demoVideos.mara.playbackId,
    assetId: demoVideos.mara.assetId,
    uploadId: seedId("upload", "mara"),
    duration: demoVideos.mara.duration * SECOND,
  } satisfies ClipVideo,
  times: [0, 5000, 10_000, 15_000] as const,
};

function addToLibrary(backend: Backend, name: SampleName, createdAt: number): void {
  // The library entry knows the video's asset id as videoId; the rest of the record is copied in
  // as it is.
  const { assetId: videoId, ...video } = demoVideos[name];
  const library = ["workspace", demoWorkspaces.vesper.workspaceId] as const;
  setObject(backend, library, "library-asset", seedObjectId("library-asset", "video", name), {
    ...video,
    videoId,
    mediaKind: "video",
    name: samples[name].title,
    contentType: "video/mp4",
    createdAt,
    updatedAt: createdAt,
  });
}

export function seedVideos(backend: Backend): void {
  // Object.keys gives plain strings, and isSample narrows them to names that can index demoVideos.
  for (const name of Object.keys(demoVideos).filter(isSample)) {
    // The files come first: if copying throws, no record is left that points to a missing folder.
    cpSync(sampleFolder(name), videoFolder(backend, demoVideos[name].playbackId), { recursive: true });
    addVideo(backend, { ...demoVideos[name], userId: demoPeople.mara.userId });
  }
  addToLibrary(backend, "viaduct", daysAgo(34));
  addToLibrary(backend, "breakfast", daysAgo(12));
}
