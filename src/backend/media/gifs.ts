// Stands in for the GIF service: each coloured drawing, set in motion when it is first asked for.
import { existsSync } from "node:fs";
import { mkdir, rename, writeFile } from "node:fs/promises";
import { join } from "node:path";
import type { GifPage } from "api/media";
import { perBackend } from "backend/context";
import { filesFolder, temporaryPath } from "backend/files/storage";
import { publicEndpoint } from "backend/http/endpoint";
import type { Route } from "backend/http/route";
import { cachedForAYear, fileReply } from "backend/http/send-file";
import { centered, choiceFor, type Drawing, paletteFor, svg, things, titleOf } from "backend/media/drawings";
import { paging, query } from "backend/media/requests";
import { search } from "backend/media/words";
import { notFound } from "backend/refusal";
import { createQueue } from "lib/async/task-queue";
import { z } from "zod";

/**
 * Both sizes are 4:3, so strip can scale by width alone. The loop of 1200 ms gives 60 ms a frame
 * here and 100 ms in the small size, both whole hundredths of a second, the unit in which GIF
 * stores delays.
 */
const FULL = { width: 480, height: 360, frames: 20 };
const SMALL = { width: 200, height: 150, frames: 12 };
/**
 * The keys are the file names gifSearch puts into its addresses. A rendition missing here is
 * answered as not found.
 */
const RENDITIONS = new Map([
  ["giphy", FULL],
  ["giphy_s", { ...FULL, frames: 1 }],
  ["200w_d", SMALL],
]);
const LOOP_MS = 1200;

/**
 * Names from the collection of things, put at the head of the list that is searched. A name that
 * is not in the collection is skipped.
 */
const REACTIONS = (
  "party-popper clapping-hands thumbs-up rocket waving-hand face-with-tears-of-joy fire star-struck red-heart trophy " +
  "exploding-head thinking-face light-bulb raising-hands partying-face hundred-points eyes hot-beverage"
).split(" ");

type Motion = (turn: number) => string;
/**
 * The turn runs from 0 towards a full circle, and a motion must end where it began or the loop
 * would jump. The first rises from 14 to -30 and falls back, the second swings 14 degrees about a
 * point below the middle, the third swells between 0.9 and 1.1.
 */
const MOTIONS: readonly [Motion, ...Motion[]] = [
  (turn) => `translate(0 ${14 - 44 * Math.sin(turn / 2)})`,
  (turn) => `rotate(${14 * Math.sin(turn)} 0 60)`,
  (turn) => `scale(${1 + 0.1 * Math.sin(turn)})`,
];

/** All frames, one below the other. */
function strip(drawing: Drawing, { width, height, frames }: typeof FULL): string {
  const { strong, soft } = paletteFor(drawing.name);
  const move = choiceFor(drawing.name, MOTIONS);
  const frame = (_: unknown, index: number) => {
    // Stays below 1, since a frame at 1 would repeat the first and make the loop halt for a
    // moment.
    const time = index / frames;
    // Starts hidden behind the white disc of the same radius, then grows and fades. It stays under
    // 175, less than half the frame height of 360, so it can't spill into the neighbouring frame.
    const ring = `<circle r="${130 + 45 * time}" fill="${strong}" opacity="${0.25 * (1 - time)}"/>`;
    const thing = `<g transform="${move(2 * Math.PI * time)}">${centered(drawing, 0, 0, 180)}</g>`;
    // Moves to the middle of this frame's part of the strip: at full size, frame 1 is centred at
    // 1.5 * 360 = 540.
    const place = `translate(${width / 2} ${(index + 0.5) * height}) scale(${width / FULL.width})`;
    return `<g transform="${place}">${ring}<circle r="130" fill="#fff"/>${thing}</g>`;
  };
  const ground = `<rect width="100%" height="100%" fill="${soft}"/>`;
  return svg(width, height * frames, ground + Array.from({ length: frames }, frame).join(""));
}

async function animate(drawing: Drawing, size: typeof FULL, format: string): Promise<Buffer> {
  const { default: sharp } = await import("sharp");
  const { width, height, frames } = size;
  // The strip is rendered once as raw pixels. These carry no dimensions, so the next step must
  // state them: 480 by 7200 with 4 channels at full size. There pageHeight cuts the strip into
  // frames.
  const pixels = await sharp(Buffer.from(strip(drawing, size)))
    .raw()
    .toBuffer();
  const film = sharp(pixels, { raw: { width, height: height * frames, channels: 4, pageHeight: height } });
  // A loop of 0 means without end.
  const timing = { loop: 0, delay: Array<number>(frames).fill(LOOP_MS / frames), effort: 1 };
  return (format === "gif" ? film.gif({ ...timing, dither: 0 }) : film.webp({ ...timing, quality: 90 })).toBuffer();
}

export const gifSearch = publicEndpoint({
  path: "/media/giphy/search",
  method: "GET",
  params: z.object({ query, ...paging }),
  handle({ addresses }, { query, offset = 0, limit = 25 }): GifPage {
    const all = things();
    // The set keeps a drawing's first place, so the reactions lead and don't appear twice.
    const found = search([...new Set([...REACTIONS.flatMap((name) => all.get(name) ?? []), ...all.values()])], query);
    const data = found.slice(offset, offset + limit).map(({ name }) => {
      const rendition = (file: string, { width, height }: typeof FULL) => ({
        url: `${addresses.files}/gifs/${name}/${file}.gif`,
        width: String(width),
        height: String(height),
      });
      const images = { original: rendition("giphy", FULL), fixed_width_downsampled: rendition("200w_d", SMALL) };
      return { id: name, title: titleOf(name), images };
    });
    return { data, pagination: { offset, count: data.length, total_count: found.length } };
  },
});

/**
 * At most two animations are made at once for a backend, as rendering a strip is heavy on
 * processor and memory.
 */
const animator = perBackend(() => createQueue({ concurrency: 2 }));

export const gifRoute: Route = {
  method: "GET",
  path: "/gifs/:name/:file",
  async handle(backend, request) {
    // A file name that doesn't fit leaves the rendition empty, which no key matches, so it ends as
    // not found.
    const [, rendition = "", format = ""] = /^(\w+)\.(gif|webp)$/.exec(request.params.file ?? "") ?? [];
    const drawing = things().get(request.params.name ?? "");
    const size = RENDITIONS.get(rendition);
    if (!drawing || !size) throw notFound("There is no such animation.");
    const folder = filesFolder(backend, "animations");
    // Built from a known drawing, a known rendition and one of two formats, not from the raw
    // request. A file once made is served as it is, so changes to strip or animate don't reach it.
    const path = join(folder, `${drawing.name}-${rendition}.${format}`);
    const make = async () => {
      // Checked again inside the queue, because an earlier task may have made the same file while
      // this one waited.
      if (existsSync(path)) return;
      const temporary = temporaryPath(backend);
      await mkdir(folder, { recursive: true });
      await writeFile(temporary, await animate(drawing, size, format));
      // Renaming comes last, so that a request never finds a half-written file at the final path.
      await rename(temporary, path);
    };
    if (!existsSync(path)) await animator(backend).enqueue(make);
    return fileReply(request, path, { "content-type": `image/${format}`, "cache-control": cachedForAYear });
  },
};
