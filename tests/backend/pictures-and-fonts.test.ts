/*
 * Runs a real backend and checks how it serves uploaded pictures and fonts. A test stores bytes
 * through `upload`, asks for a variant of them through `sized`, and decodes the answer with
 * `opened`, so that it judges real pixels and sizes rather than headers alone. Fonts go through
 * `/process-font`, whose stored result is fetched and unpacked again. The backend, mara's session
 * and one photo are made once and shared, so tests add uploads of their own and leave the photo as
 * it is.
 */
import { randomUUID } from "node:crypto";
import { readFileSync } from "node:fs";
import sharp from "sharp";
import { startBackend, type TestBackend } from "tests/support/backend";
import { type Client, statusOf } from "tests/support/client";
import { shareInTests } from "tests/support/tries";
import { expect, it } from "vitest";
import woff2 from "wawoff2";

let backend: TestBackend;
let mara: Client;
let photo: string;

/**
 * Gets a writable address from the backend, puts the bytes there under the same type it announced,
 * and returns the address without its query, which is the form that `sized` and `/process-font`
 * are given.
 */
async function upload(bytes: Uint8Array | string, type: string): Promise<string> {
  const body = Buffer.from(bytes);
  const { url } = await mara.call("/asset/upload-url", {
    assetId: randomUUID(),
    type,
    size: body.length,
    filename: "file",
  });
  await fetch(url, { method: "PUT", headers: { "content-type": type }, body });
  return url.replace(/\?.*/, "");
}

/**
 * Pictures are sized under a sibling path, so the stored address only needs that one segment
 * swapped. `accept` matters for `auto=format`, which picks the format by what the browser takes.
 */
const sized = (stored: string, query: string, accept = "*/*") =>
  fetch(`${stored.replace("/ostrel-assets/", "/ostrel-asset-images/")}?${query}`, { headers: { accept } });
const opened = async (answer: Promise<Response>) => sharp(await (await answer).arrayBuffer());

/** White, 800 × 400, with a red ring in its right half. */
const DRAWING = `<svg xmlns="http://www.w3.org/2000/svg" width="800" height="400"><path d="M0 0h800v400H0z" fill="#fff"/>
  <circle cx="600" cy="200" r="100" fill="#fff" stroke="#f00" stroke-width="60"/></svg>`;

shareInTests(
  async () => {
    backend = await startBackend();
    mara = await backend.signIn("mara");
    photo = await upload(await sharp(Buffer.from(DRAWING)).jpeg({ quality: 100 }).toBuffer(), "image/jpeg");
  },
  () => backend.stop(),
);

// The photo is 2:1. With `fit=max` a box of 200 × 200 gives 200 × 100, and a width of 2000 leaves
// it at 800. Without `fit=max` it is enlarged, but 99999 ends at 4000 × 2000. The `rect` starts at
// half the width and asks for 0.6 more, which runs over the edge, so 0.5 is left: 400 × 400, or
// 100 × 100 at `h=100`.
it.each([
  ["ostrel-bytes=1", "*/*", "jpeg 800×400"],
  ["w=200&h=200&fit=max", "*/*", "jpeg 200×100"],
  ["w=2000&fit=max&auto=format", "image/webp,*/*", "webp 800×400"],
  ["w=2000&fit=max&auto=format", "*/*", "jpeg 800×400"],
  ["w=99999", "*/*", "jpeg 4000×2000"],
  ["rect=0.5,0,0.6,1&h=100", "*/*", "jpeg 100×100"],
])("sizes a picture by %s for a browser that takes %s", async (query, accept, expected) => {
  const { format, width, height } = await (await opened(sized(photo, query, accept))).metadata();
  expect(`${format} ${width}×${height}`).toBe(expected);
});

it("cuts a photo as it is seen, not as the camera stored it", async () => {
  // Orientation 6 means a quarter turn: stored as 800 × 400, seen as 400 × 800. Three quarters of
  // the seen height are 600; a cut made before turning would keep 300 of the stored 400 rows
  // instead.
  const turned = await upload(
    await sharp(Buffer.from(DRAWING)).withMetadata({ orientation: 6 }).jpeg().toBuffer(),
    "image/jpeg",
  );
  expect(await (await opened(sized(turned, "rect=0,0,1,0.75"))).metadata()).toMatchObject({ width: 400, height: 600 });
});

it("sizes what there is of a photo whose download broke off, as browsers draw it", async () => {
  const whole = await sharp(Buffer.from(DRAWING)).jpeg({ quality: 100 }).toBuffer();
  // Keeps the first 70% of the bytes, so the header with the full size is there while the lower
  // rows are missing. The answer still has the proportions of the whole.
  const cut = await upload(whole.subarray(0, whole.length * 0.7), "image/jpeg");
  expect(await (await opened(sized(cut, "w=200"))).metadata()).toMatchObject({ width: 200, height: 100 });
});

it("clears the colour that touches the edges, and not the same colour inside", async () => {
  // One byte per pixel, so row 200 starts at 200 × 800. In that row x = 100 is white outside the
  // ring, 500 lies in the stroke (470 to 530), and 600 is the white centre, which the ring cuts
  // off from the edges.
  const alpha = await (await opened(sized(photo, "bg-remove=true"))).extractChannel("alpha").raw().toBuffer();
  expect([100, 500, 600].map((x) => alpha[200 * 800 + x])).toEqual([0, 255, 255]);
});

it("passes an SVG on as it is, and refuses what it can't size", async () => {
  expect(await (await sized(await upload(DRAWING, "image/svg+xml"), "w=10")).text()).toBe(DRAWING);
  // The order matches the list of statuses below. In the last address the slashes are written
  // `%2f`, since `fetch` would resolve plain `../` steps itself before sending.
  const answers = [
    sized(photo, "fm=mp4"),
    sized(await upload("no picture", "image/png"), "w=10"),
    sized(photo, "rect=a,b"),
    sized(photo.replace(/[^/]+$/, randomUUID()), "w=10"),
    fetch(`${backend.addresses.files}/app-assets/..%2f..%2f..%2fpackage.json`),
  ];
  expect((await Promise.all(answers)).map(({ status }) => status)).toEqual([415, 415, 400, 404, 404]);
});

const lato = (name: string) => readFileSync(`node_modules/@fontsource/lato/files/lato-latin-${name}`);

it.each([
  ["WOFF2", async () => lato("700-italic.woff2")],
  ["WOFF", async () => lato("700-italic.woff")],
  ["TrueType", () => woff2.decompress(lato("700-italic.woff2"))],
])("reads a %s font's own names and stores it as WOFF2", async (_, file) => {
  // Both the upload and this call say `font/ttf` for each of the three formats, so the font has to
  // be recognised by its bytes.
  const face = await mara.call("/process-font", {
    contentType: "font/ttf",
    url: await upload(await file(), "font/ttf"),
  });
  expect(face).toMatchObject({
    fontFamily: "Lato",
    styleName: "Bold Italic",
    italic: true,
    weight: 700,
    format: "woff2",
  });
  // Unpacking the stored file shows that it really is WOFF2, and its length that the glyphs came
  // along and not just the names.
  const stored = Buffer.from(await (await fetch(face.url)).arrayBuffer());
  expect((await woff2.decompress(stored)).length).toBeGreaterThan(20_000);
});

it("refuses a font that declares a table of 1 GB, without unpacking it", async () => {
  // A header that announces one table, followed by that table's entry. Its size is written in base
  // 128, seven bits a byte: 4 × 128⁴ = 1,073,741,824 bytes. No table data follows, so the refusal
  // has to come from the declared size.
  const header = Buffer.alloc(48);
  header.write("wOF2");
  header.writeUInt16BE(1, 12);
  const url = await upload(Buffer.concat([header, Buffer.from([5, 0x84, 0x80, 0x80, 0x80, 0])]), "font/woff2");
  expect(await statusOf(mara.call("/process-font", { contentType: "font/woff2", url }))).toBe(413);
});

it("takes a picture for what its bytes are, and doesn't blow an animation up", async () => {
  // The bytes are an SVG under a PNG's type. It is neither passed on as an SVG nor sized.
  expect((await sized(await upload(DRAWING, "image/png"), "w=4000")).status).toBe(415);
  // 2 × 400 pixels cut into pages 2 high make 200 frames of 2 × 2. The changing values keep
  // neighbouring frames different. Enlarged to 4000, each frame would have 16 million pixels, so
  // the width has to stay 2.
  const pixels = Buffer.from(Array.from({ length: 2 * 400 * 3 }, (_, index) => (index * 7) % 251));
  const gif = await sharp(pixels, { raw: { width: 2, height: 400, channels: 3, pageHeight: 2 } })
    .gif()
    .toBuffer();
  const answer = sized(await upload(gif, "image/gif"), "w=4000&auto=format", "image/webp");
  expect(await (await opened(answer)).metadata()).toMatchObject({ width: 2, format: "webp" });
});

it("processes only fonts, and only the caller's own uploads", async () => {
  const other = await backend.signUp("somebody@elsewhere.example");
  const marasFont = await upload(lato("400-normal.woff2"), "font/woff2");
  // In order: an upload of mara's that is no font, an address that is no upload, and a real font
  // asked for by somebody who didn't upload it.
  const calls = [
    mara.call("/process-font", { contentType: "font/ttf", url: photo }),
    mara.call("/process-font", { contentType: "font/ttf", url: "http://127.0.0.1:1/font.ttf" }),
    other.call("/process-font", { contentType: "font/woff2", url: marasFont }),
  ];
  expect(await Promise.all(calls.map(statusOf))).toEqual([400, 404, 403]);
});

it("serves bundled web fonts to any page, and an empty sheet for other families", async () => {
  const address = `${backend.url}/fonts/css?family=Open+Sans:400,700i,100`;
  const sheet = await (await fetch(address)).text();
  // Weight 100 was asked for and is missing from the sheet, which lists just what there is. A set,
  // because several rules may repeat the same weight and style.
  expect(new Set(sheet.match(/font-(?:weight|style): \w+/g))).toEqual(
    new Set(["font-weight: 400", "font-style: normal", "font-weight: 700", "font-style: italic"]),
  );
  // Older packages write their addresses in quotes.
  const quoted = await (await fetch(`${backend.url}/fonts/css?family=Wendy+One`)).text();
  for (const text of [sheet, quoted]) {
    // Takes the first font address in the sheet and resolves it against the sheet's own, as a
    // browser would. Browsers load fonts of another origin only with the header checked below.
    const file = await fetch(new URL(/url\(['"]?(.*?)['"]?\)/.exec(text)?.[1] ?? "", address));
    expect([file.status, file.headers.get("access-control-allow-origin")]).toEqual([200, "*"]);
  }
  expect(await (await fetch(`${backend.url}/fonts/css?family=Unknown|../ws:400`)).text()).toBe("");
});
