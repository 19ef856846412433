import { join } from "node:path";
import type { PlaybackId } from "api/ids";
import type { VideoRecord } from "api/uploads";
import type { Backend } from "backend/context";
import { filesFolder } from "backend/files/storage";
import type { UserId } from "model/types";

export interface Video extends VideoRecord {
  /** Who uploaded it. */
  readonly userId: UserId;
}

/** What the folder of a video holds. The playlist names ranges of the one media file; pictures are added when asked for. */
export const videoFiles = {
  playlist: "stream.m3u8",
  media: "video.mp4",
  animation: "animated.gif",
  still: (seconds: number) => `still-${Math.round(seconds * 1000)}.jpg`,
};

/** A fault of the file, which trying again won't mend. The message is for its uploader. */
export class Unplayable extends Error {}

export function videoFolder(backend: Backend, playbackId: PlaybackId): string {
  return join(filesFolder(backend, "videos"), playbackId);
}

export function findVideo({ db }: Backend, playbackId: PlaybackId): Video | undefined {
  return db.get<Video>("SELECT * FROM videos WHERE playbackId = ?", playbackId);
}

export function addVideo({ db }: Backend, video: Video): void {
  db.insert("videos", { ...video });
}

/** When the frame begins that shows at a time, so that times within one frame share a picture. Not given: the middle. */
export function frameTime(
  { duration, frameRate }: Pick<VideoRecord, "duration" | "frameRate">,
  seconds = duration / 2,
): number {
  const lastFrame = Math.max(0, Math.round(duration * frameRate) - 1);
  return Math.min(Math.floor(seconds * frameRate + 1e-6), lastFrame) / frameRate;
}
