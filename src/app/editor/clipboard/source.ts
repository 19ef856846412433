// Which program a paste comes from, by the marks that each leaves on the clipboard.
import { readOwnContent } from "app/editor/clipboard/own-content";
import { arrivingText } from "app/services/clipboard";

/**
 * The same shape comes from a paste event, from text that arrives some other way and from the
 * clipboard read for a menu, so code that takes a paste needn't know which it was.
 */
export interface PasteInfo {
  readonly files: readonly File[];
  /** By type, such as "text/html". */
  readonly texts: Readonly<Record<string, string>>;
  readonly source: "google-docs" | "own-content" | "figma" | "powerpoint" | "html-images" | "keynote" | "rtf" | "other";
}

type Texts = PasteInfo["texts"];

/** Browsers put a line break before a table. */
export const plainOf = (texts: Texts): string => texts["text/plain"]?.replace(/^\r?\n/, "") ?? "";
export const htmlOf = (texts: Texts): string => texts["text/html"] ?? "";
export const hasRichText = (texts: Texts): boolean => Boolean(texts["text/rtf"]);

/**
 * "powerpoint-html" needs both a mark in the HTML and plain text that isn't blank. Marked HTML
 * with blank text goes on to the test for "ppt/slides", and gives undefined without it.
 */
export function powerpointKind(texts: Texts): "powerpoint-html" | "powerpoint-slides" | undefined {
  const isMarked = /powerpoint\.slide|content="microsoft powerpoint/i.test(htmlOf(texts));
  if (isMarked && plainOf(texts).trim()) return "powerpoint-html";
  return texts["ppt/slides"] ? "powerpoint-slides" : undefined;
}

/**
 * The first match wins, so the order decides for content with several marks: HTML with both
 * "docs-internal-guid" and an embedded SVG is "google-docs", not "html-images".
 */
function sourceOf(texts: Texts): PasteInfo["source"] {
  const html = htmlOf(texts);
  if (html.includes("docs-internal-guid")) return "google-docs";
  if (readOwnContent(plainOf(texts))) return "own-content";
  if (html.includes("figmeta")) return "figma";
  if (powerpointKind(texts)) return "powerpoint";
  if (/data:image\/jpg|data:image\/svg\+xml|data-usefontface=/i.test(html)) return "html-images";
  // From here on there is rich text, so "CocoaVersion" in HTML that comes without any gives
  // "other", not "keynote".
  if (!hasRichText(texts)) return "other";
  return html.includes('name="CocoaVersion"') ? "keynote" : "rtf";
}

export function pasteInfo(texts: Texts, files: readonly File[] = []): PasteInfo {
  return { files, texts, source: sourceOf(texts) };
}

/** Only while the event runs. */
export function readPaste({ clipboardData }: Pick<ClipboardEvent, "clipboardData">): PasteInfo {
  const arriving = arrivingText();
  // Arriving text takes the place of the event's own data, and no files come with it. The test is
  // for undefined, so an empty text counts as arrived.
  if (arriving !== undefined) return pasteInfo({ "text/plain": arriving });
  // "Files" stands in the list of types but has no text to get; the files themselves are read
  // below.
  const types = (clipboardData?.types ?? []).filter((type) => type !== "Files");
  const texts = Object.fromEntries(types.map((type) => [type, clipboardData?.getData(type) ?? ""]));
  return pasteInfo(texts, [...(clipboardData?.files ?? [])]);
}

/** For menus, which bring no paste event. Rejects when the browser or the person doesn't allow it. */
export async function readClipboard(): Promise<PasteInfo> {
  const texts: Record<string, string> = {};
  const files: File[] = [];
  for (const item of await navigator.clipboard.read()) {
    for (const type of item.types) {
      const blob = await item.getType(type);
      // When several items have the same text type, the last one stays. Other types become files
      // named after the type: "image/png" gives "image.png".
      if (type.startsWith("text/")) texts[type] = await blob.text();
      else files.push(new File([blob], type.replace("/", "."), { type }));
    }
  }
  return pasteInfo(texts, files);
}
