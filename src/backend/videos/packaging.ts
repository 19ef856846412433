import { mkdir, writeFile } from "node:fs/promises";
import { join } from "node:path";
import type { VideoRecord } from "api/uploads";
import { Unplayable, videoFiles } from "backend/videos/videos";
import { errorCode } from "lib/system/files/node";
import {
  Conversion,
  FilePathSource,
  FilePathTarget,
  HlsOutputFormat,
  Input,
  Logging,
  LogLevel,
  MATROSKA,
  MP4,
  MPEG_TS,
  Mp4OutputFormat,
  NullTarget,
  Output,
  PathedTarget,
  QTFF,
  WEBM,
} from "mediabunny";

export type Measures = Omit<VideoRecord, "assetId" | "playbackId">;

// It would write of every odd file into the backend's log; uploaders are told instead.
Logging.level = LogLevel.Silent;

/** No playlists: they would have us read other files. */
const formats = [MP4, QTFF, WEBM, MATROSKA, MPEG_TS];

async function reading<Result>(path: string, work: (input: Input) => Promise<Result>): Promise<Result> {
  const input = new Input({ source: new FilePathSource(path), formats });
  try {
    return await work(input);
  } catch (error) {
    // Only the system's own failures, such as a full disk, have a code.
    if (error instanceof Unplayable || errorCode(error)) throw error;
    throw new Unplayable("This file is damaged, or is no MP4, MOV or WebM video.", { cause: error });
  } finally {
    input.dispose();
  }
}

/** As the video shows: turned, and with square pixels. */
export function measure(path: string): Promise<Measures> {
  return reading(path, async (input) => {
    const track = await input.getPrimaryVideoTrack();
    const { packetCount = 0, averagePacketRate = 0 } = (await track?.computePacketStats()) ?? {};
    if (!track || packetCount === 0) throw new Unplayable("This file holds no moving picture.");
    const [width, height] = [await track.getDisplayWidth(), await track.getDisplayHeight()];
    const duration = (await input.computeDuration()) - Math.max(0, await input.getFirstTimestamp());
    if (!(duration > 0)) throw new Unplayable("This video is damaged: it has no length.");
    return {
      width,
      height,
      aspectRatio: width / height,
      duration: Math.round(duration * 1000) / 1000,
      frameRate: Math.round(averagePacketRate * 100) / 100 || 1 / duration,
    };
  });
}

/** Copies picture and sound, as they are encoded, into a new folder with a stream of one level. */
export async function writeStream(path: string, folder: string): Promise<void> {
  await mkdir(folder, { recursive: true });
  let playlist = "";
  const output = new Output({
    format: new HlsOutputFormat({
      segmentFormat: new Mp4OutputFormat({ fastStart: "fragmented" }),
      targetDuration: 4,
      singleFilePerPlaylist: true,
      mediaTimestampBase: 0,
      getSegmentPath: () => videoFiles.media,
      onPlaylist(text) {
        playlist = text;
      },
    }),
    // One level needs no list of levels.
    target: new PathedTarget("levels.m3u8", (file) =>
      file.path === videoFiles.media ? new FilePathTarget(join(folder, file.path)) : new NullTarget(),
    ),
  });
  await reading(path, async (input) => {
    const conversion = await Conversion.init({
      input,
      output,
      tracks: "primary",
      copy: { mode: "forced", shiftTolerance: Number.POSITIVE_INFINITY },
      // A phone notes where it filmed.
      tags: {},
    });
    if (conversion.discardedTracks.some(({ reason }) => reason !== "discarded_by_user")) {
      throw new Unplayable("The picture or the sound of this video can't be streamed.");
    }
    await conversion.execute();
  });
  await writeFile(join(folder, videoFiles.playlist), playlist);
}
