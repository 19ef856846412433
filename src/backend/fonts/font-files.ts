import { inflateSync } from "node:zlib";
import type { FontFace } from "api/uploads";

/** Unpacked; a small file must not be able to fill the memory. */
const LARGEST_FONT = 120_000_000;
export const TOO_LARGE = "This font is too large: unpacked, a font can have at most 120 MB.";

export interface ConvertedFont {
  readonly face: Omit<FontFace, "url" | "format">;
  /** WOFF2 */
  readonly bytes: Uint8Array;
}

/** The first WOFF is the same tables as a TrueType or OpenType file, each one deflated. */
export function unpackWoff(woff: Buffer): Buffer {
  const count = woff.readUInt16BE(12);
  const directory = Buffer.alloc(12 + 16 * count);
  const power = Math.floor(Math.log2(count));
  woff.copy(directory, 0, 4, 8);
  for (const [index, value] of [count, 16 * 2 ** power, power, 16 * (count - 2 ** power)].entries()) {
    directory.writeUInt16BE(value, 4 + 2 * index);
  }
  let position = directory.length;
  const tables = Array.from({ length: count }, (_, index) => {
    const field = (offset: number) => woff.readUInt32BE(44 + 20 * index + offset);
    const [tag, start, packedLength, length, checksum] = [field(0), field(4), field(8), field(12), field(16)];
    if (position + length > LARGEST_FONT) throw new RangeError(TOO_LARGE);
    const packed = woff.subarray(start, start + packedLength);
    const table = Buffer.alloc(Math.ceil(length / 4) * 4);
    (packedLength < length ? inflateSync(packed, { maxOutputLength: length }) : packed).copy(table);
    for (const [slot, value] of [tag, checksum, position, length].entries())
      directory.writeUInt32BE(value, 12 + 16 * index + 4 * slot);
    position += table.length;
    return table;
  });
  return Buffer.concat([directory, ...tables]);
}

/** What a WOFF2 says that its tables unpack to; readers set that much memory aside before they look. */
function declaredSize(woff2: Buffer): number {
  let position = 48;
  function readNumber(): number {
    for (let value = 0; ; ) {
      const byte = woff2.readUInt8(position++);
      value = value * 128 + (byte & 127);
      if (byte < 128) return value;
    }
  }
  let total = 0;
  for (let left = woff2.readUInt16BE(12); left > 0; left--) {
    const flags = woff2.readUInt8(position++);
    const known = flags & 63;
    const tag = known === 63 ? woff2.toString("latin1", position, position + 4) : undefined;
    if (tag !== undefined) position += 4;
    const isOutline = known === 10 || known === 11 || tag === "glyf" || tag === "loca";
    const isTransformed = isOutline === (flags >> 6 === 0);
    total += Math.max(readNumber(), isTransformed ? readNumber() : 0);
  }
  return total;
}

/** Throws for what is no single font, and a RangeError with `TOO_LARGE` for one that would unpack to too much. */
export async function convertFont(upload: Buffer): Promise<ConvertedFont> {
  const signature = upload.toString("latin1", 0, 4);
  if (signature === "wOF2" && declaredSize(upload) > LARGEST_FONT) throw new RangeError(TOO_LARGE);
  const file = signature === "wOFF" ? unpackWoff(upload) : upload;
  return { face: await describeFont(file), bytes: signature === "wOF2" ? file : await toWoff2(file) };
}

async function toWoff2(file: Buffer): Promise<Uint8Array> {
  const { default: woff2 } = await import("wawoff2");
  // The result is a view of the converter's own memory, which its next use overwrites.
  return Uint8Array.from(await woff2.compress(file));
}

/** From the file's own tables. Throws for what is no single font. */
async function describeFont(file: Buffer): Promise<ConvertedFont["face"]> {
  const font = (await import("fontkit")).create(file);
  if ("fonts" in font) throw new TypeError("A collection of fonts is no single font.");
  // The plain names group at most four faces, and so call a weight a family of its own: "Lato Black".
  const fontFamily = font.getName("preferredFamily", "en") ?? font.familyName;
  const styleName = font.getName("preferredSubfamily", "en") ?? font.subfamilyName ?? "Regular";
  if (!fontFamily) throw new TypeError("The font has no name.");
  const metrics: Partial<(typeof font)["OS/2"]> = font["OS/2"] ?? {};
  const italic = Boolean(metrics.fsSelection?.italic) || /italic|oblique/i.test(styleName);
  return { fontFamily, styleName, italic, weight: metrics.usWeightClass || undefined };
}
