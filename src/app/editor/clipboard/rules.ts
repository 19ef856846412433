// A clipboard offers the same thing in several forms. These rules choose one.
import { readOwnContent } from "app/editor/clipboard/own-content";
import { hasRichText, htmlOf, type PasteInfo, plainOf, powerpointKind } from "app/editor/clipboard/source";
import { dataUrlFile } from "app/editor/operations/picture-source";
import { svgSize } from "lib/dom";
import { wholeSlide } from "model/slide-size";
import type { Entity, TableBlock } from "model/types";
import type { AppEvent } from "store/registry";

/** The blank belongs to it. */
const JPEG_LINE = /data:image\/jpg;base64, .*/g;

function dataUrlImages(texts: readonly string[]): readonly File[] {
  const urls = new Set(texts.flatMap((text) => text.match(JPEG_LINE) ?? []));
  return [...urls].flatMap((url) => dataUrlFile(url) ?? []);
}

/** Of a picture that was copied out of a page on its own; beside words it is only their illustration. */
function imageSource(html: string): string | undefined {
  if (!/<img\b/i.test(html)) return undefined;
  const { body } = new DOMParser().parseFromString(html, "text/html");
  const sources = [...body.querySelectorAll("img")].map((image) => image.getAttribute("src") ?? "");
  return body.textContent.trim() ? undefined : sources.find((source) => /^(?:https?:\/\/|data:image\/)/i.test(source));
}

function imagesEvent({ files, texts }: PasteInfo): AppEvent | undefined {
  if (files.some(({ type }) => /^(?:image|video)\//.test(type))) return ["paste/image-files", files];
  const source = imageSource(htmlOf(texts));
  if (source) return ["paste/image-at", source, wholeSlide];
  const decoded = dataUrlImages(Object.values(texts));
  return decoded.length > 0 ? ["paste/image-files", decoded] : undefined;
}

/** Rows of a spreadsheet: two or more, each with the same number of tabs, and not merely indented. */
export function isTableText(text: string): boolean {
  // A cell in quotes may hold line breaks.
  const bare = text.replace(/(?<=^|[\t\n])"[^"]*(?:""[^"]*)*"(?=[\t\r\n]|$)/g, "cell");
  const rows = bare.replace(/\r?\n$/, "").split(/\r?\n/);
  const [width = 0, ...others] = rows.map((row) => row.split("\t").length);
  const isIndented = rows.every((row) => row.startsWith("\t"));
  return width > 1 && others.length > 0 && others.every((count) => count === width) && !isIndented;
}

const isSvg = (text: string) => /^\s*(?:<[?!][^<>]*>\s*)*<svg[\s>]/i.test(text) && svgSize(text)[0] > 0;

function ownEvent(entities: readonly Entity[] | undefined): AppEvent | undefined {
  return entities && [entities[0]?.kind === "slide" ? "paste/slides" : "paste/entities", entities];
}

/** For a paste on the canvas. */
export function pasteEvent(paste: PasteInfo): AppEvent | undefined {
  const { texts, files } = paste;
  const [plain, html] = [plainOf(texts), htmlOf(texts)];
  const content = readOwnContent(plain);
  // A copied block may itself speak of data addresses.
  const images = imagesEvent(content ? { ...paste, texts: {} } : paste);
  if (images) return images;
  if (powerpointKind(texts) === "powerpoint-html" || hasRichText(texts)) return ["paste/text", plain];
  if (isTableText(plain)) return ["modal/open", "spreadsheet-importer", { source: "clipboard", text: plain }];
  if (content) return ownEvent(content);
  if (html) return ["paste/text", html, "html"];
  if (isSvg(plain)) return ["paste/image-at", plain, wholeSlide];
  // Files that no slide takes: the person is told so.
  if (files.length > 0) return ["paste/image-files", files];
  return plain.trim() ? ["paste/text", plain] : undefined;
}

/** Cells that were copied here, or a whole table. */
export function copiedTable(text: string): TableBlock | undefined {
  const [own] = readOwnContent(text) ?? [];
  return own?.kind === "block" && own.type === "table" ? own : undefined;
}

/** A line for each paragraph of the copied texts: for notes and comments, which hold no blocks. */
export function copiedWords({ texts }: PasteInfo): string | undefined {
  const bodies = readOwnContent(plainOf(texts))?.flatMap((one) => ("body" in one && one.body) || []);
  const { body } = new DOMParser().parseFromString(
    bodies?.join("").replace(/<br[^>]*>|<\/p>/g, "\n") ?? "",
    "text/html",
  );
  return body.textContent.trim() || undefined;
}

/** For a paste while cells of a table are selected. They take text and other cells; the rest goes onto the slide. */
export function cellPasteEvent(paste: PasteInfo): AppEvent | undefined {
  const plain = plainOf(paste.texts);
  const table = copiedTable(plain);
  if (table) return ["table/paste-cells", table];
  if (readOwnContent(plain) || !plain.trim()) return pasteEvent(paste);
  return ["table/paste-cells", plain];
}

/** For a paste into a component that takes text and images itself: it has no use for the editor's own content. */
export function structuredPasteEvent({ texts }: PasteInfo): AppEvent | undefined {
  return ownEvent(hasRichText(texts) ? undefined : readOwnContent(plainOf(texts)));
}
