// The videos that come with the backend, ready to stream. scripts/videos films them.
import { resourcePath } from "backend/settings";

/** `stills`: the seconds at which a picture is at hand without a browser; the middle is the poster. */
function sample(title: string, [width, height]: [number, number], duration: number, stills = [duration / 2]) {
  return { title, stills, measures: { width, height, aspectRatio: width / height, duration, frameRate: 25 } };
}

export const samples = {
  viaduct: sample("Night train on the viaduct", [1280, 720], 8),
  breakfast: sample("Breakfast by the window", [720, 720], 6),
  mara: sample("Mara speaks", [640, 480], 15, [0, 5, 7.5, 10]),
};

export type SampleName = keyof typeof samples;

export function isSample(name: string | undefined): name is SampleName {
  return name !== undefined && Object.hasOwn(samples, name);
}

export function sampleFolder(name: SampleName): string {
  return resourcePath("videos", name);
}
