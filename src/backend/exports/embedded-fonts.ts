// The bundled web fonts in the form in which PowerPoint files carry fonts: Embedded OpenType, without compression.
import { readFile } from "node:fs/promises";
import { createRequire } from "node:module";
import { join } from "node:path";
import { unpackWoff } from "backend/fonts/font-files";
import { packageFolder } from "backend/fonts/web-fonts";
import type { Route } from "backend/http/route";
import { notFound } from "backend/refusal";

const faces = new Map([
  ["regular", "400-normal"],
  ["bold", "700-normal"],
  ["italic", "400-italic"],
  ["boldItalic", "700-italic"],
]);

/**
 * Looks a table up in the font's directory: entries of 16 bytes from byte 12 on, so three tables
 * stand at 12, 28 and 44. The result shares the font's memory and runs on to the end of the file,
 * not of the table, so read it at fixed offsets only.
 */
function tableOf(font: Buffer, tag: string): Buffer {
  for (let entry = 12; entry < 12 + 16 * font.readUInt16BE(4); entry += 16) {
    if (font.toString("latin1", entry, entry + 4) === tag) return font.subarray(font.readUInt32BE(entry + 8));
  }
  throw new Error(`The font has no table "${tag}".`);
}

/** With the padding before it and its length. */
function nameField(name: string): Buffer {
  const text = Buffer.from(name, "utf16le");
  const field = Buffer.concat([Buffer.alloc(4), text]);
  // The length counts bytes, not characters: "Arial" gives 10, in a field of 14 bytes.
  field.writeUInt16LE(text.length, 2);
  return field;
}

/** The header repeats what the font's own tables say, with the bytes the other way round. */
function embeddedOpenType(font: Buffer, names: readonly string[]): Buffer {
  const metrics = tableOf(font, "OS/2");
  const header = Buffer.alloc(80);
  const rootString = "";
  const fields = Buffer.concat([...names, rootString].map(nameField));
  // The total covers header, names and font, so the names have to be packed before it can be
  // written.
  header.writeUInt32LE(header.length + fields.length + font.length, 0);
  header.writeUInt32LE(font.length, 4);
  header.writeUInt32LE(0x00020001, 8);
  // These are single bytes, which have no order to turn round.
  metrics.copy(header, 16, 32, 42);
  header.writeUInt8(1, 26);
  header.writeUInt8(metrics.readUInt16BE(62) & 1, 27);
  header.writeUInt32LE(metrics.readUInt16BE(4), 28);
  header.writeUInt16LE(metrics.readUInt16BE(8), 32);
  header.writeUInt16LE(0x504c, 34);
  // The six numbers fill bytes 36 to 59 without a gap: the fifth is read at 78 and written at 36 +
  // 4 * 4 = 52.
  const unicodeAndCodePageRanges = [42, 46, 50, 54, 78, 82];
  for (const [index, offset] of unicodeAndCodePageRanges.entries())
    header.writeUInt32LE(metrics.readUInt32BE(offset), 36 + 4 * index);
  header.writeUInt32LE(tableOf(font, "head").readUInt32BE(8), 60);
  return Buffer.concat([header, fields, font]);
}

/** "open-sans" for "OpenSans" */
function packageName(family: string): string | undefined {
  // Only families among the installed dependencies are found. Other packages split into no second
  // piece and never match.
  const { dependencies } = createRequire(import.meta.url)("../../../package.json");
  return Object.keys(dependencies)
    .map((name) => name.split("@fontsource/")[1])
    .find((name) => name?.replaceAll("-", "") === family.toLowerCase());
}

const noFile = () => notFound("There is no such font to embed.");

/** "OpenSans-boldItalic.fntdata" */
export const embeddedFont: Route = {
  method: "GET",
  path: "/app-assets/pptx-exporter/fntdata/:file",
  // A file name of another form leaves family and variant empty and ends as not found.
  async handle(_backend, { params }) {
    const [, family = "", variant = ""] = /^(\w+)-(\w+)\.fntdata$/.exec(params.file ?? "") ?? [];
    const name = packageName(family);
    const folder = name && packageFolder(name);
    if (!folder || !faces.has(variant)) throw noFile();
    // Not every family has every face, so a file that can't be read counts as a missing font. The
    // bold italic of "OpenSans" is open-sans-latin-700-italic.woff.
    const woff = await readFile(join(folder, "files", `${name}-latin-${faces.get(variant)}.woff`)).catch(() => {
      throw noFile();
    });
    const file = unpackWoff(woff);
    // Loaded on demand, so that a backend which embeds no fonts doesn't load fontkit.
    const font = (await import("fontkit")).create(file);
    // A program finds an embedded font by the name inside it, and some files have that of another weight there.
    if ("fonts" in font || font.familyName?.replaceAll(" ", "") !== family) throw noFile();
    const names = [font.familyName, font.subfamilyName, font.version, font.fullName];
    const body = embeddedOpenType(
      file,
      names.map((text) => String(text ?? "")),
    );
    return { status: 200, headers: { "content-type": "application/x-fontdata" }, body };
  },
};
