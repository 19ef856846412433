// These functions run in the decoder's page, where they arrive as text: they can use nothing but their arguments and
// the browser, and may give no name to a function inside them, since tsx would wrap that in a helper of its own.
import type * as Mediabunny from "mediabunny";

export interface OpenFile {
  readonly library: typeof Mediabunny;
  readonly input: Mediabunny.Input;
}

/** What a track needs before a browser can stream it. */
export type Fitness = "streams" | "needs-encoding" | "unplayable";

export function openChosenFile(library: typeof Mediabunny): OpenFile {
  const source = new library.BlobSource(document.querySelector("input")?.files?.[0] ?? new Blob());
  return { library, input: new library.Input({ source, formats: library.ALL_FORMATS }) };
}

/** Of the picture, and of the sound if there is any. */
export async function judgeTracks({ input }: OpenFile): Promise<Fitness[]> {
  const tracks = [await input.getPrimaryVideoTrack(), await input.getPrimaryAudioTrack()];
  return Promise.all(
    tracks.map(async (track) => {
      if (!track) return "streams";
      if (!(await track.canDecode())) return "unplayable";
      // A file that was trimmed without encoding still holds its cut beginning, and a stream would show it.
      if ((await track.getFirstTimestamp()) < -0.25) return "needs-encoding";
      const type = `${track.type}/mp4; codecs="${await track.getCodecParameterString()}"`;
      return MediaSource.isTypeSupported(type) ? "streams" : "needs-encoding";
    }),
  );
}

/** Posts an MP4 file to "/pieces", piece by piece. False: it can't be made. */
export async function encodeTracks(
  { library, input }: OpenFile,
  [picture, sound]: readonly Fitness[],
): Promise<boolean> {
  const pieces = new WritableStream<Uint8Array<ArrayBuffer>>({
    async write(body) {
      await fetch("/pieces", { method: "POST", body });
    },
  });
  const conversion = await library.Conversion.init({
    input,
    output: new library.Output({
      format: new library.Mp4OutputFormat({ fastStart: "fragmented" }),
      target: new library.AppendOnlyStreamTarget(pieces),
    }),
    tracks: "primary",
    video: picture === "streams" ? {} : { forceTranscode: true, codec: "vp9", keyFrameInterval: 2 },
    audio: sound === "streams" ? {} : { forceTranscode: true, codec: "opus", sampleRate: 48_000 },
  });
  if (conversion.discardedTracks.some(({ reason }) => reason !== "discarded_by_user")) return false;
  return conversion.execute().then(
    () => true,
    () => false,
  );
}

/** JPEG files in base64, one for each of the rising times. Nothing: a frame can't be decoded. */
export async function grabFrames(
  { library, input }: OpenFile,
  { times, maxSide }: { readonly times: readonly number[]; readonly maxSide: number },
): Promise<string[] | undefined> {
  const track = await input.getPrimaryVideoTrack();
  if (!track) return undefined;
  const [width, height] = [await track.getDisplayWidth(), await track.getDisplayHeight()];
  const sink = new library.CanvasSink(track, {
    width: Math.ceil(width * Math.min(1, maxSide / Math.max(width, height))),
    poolSize: 1,
  });
  // The sound may begin before the picture. The millisecond makes up for rounded times.
  const first = await track.getFirstTimestamp();
  const frames: string[] = [];
  try {
    for await (const frame of sink.canvasesAtTimestamps(times.map((time) => Math.max(first, time + 0.001)))) {
      if (!(frame?.canvas instanceof HTMLCanvasElement)) return undefined;
      frames.push(frame.canvas.toDataURL("image/jpeg", 0.88).replace(/^.*,/, ""));
    }
  } catch {
    return undefined;
  }
  return frames;
}
