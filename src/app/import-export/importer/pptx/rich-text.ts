import { rgba } from "app/import-export/importer/pptx/colors";
import { typefaceToFont } from "app/import-export/importer/pptx/fonts";
import { linkAddress } from "app/import-export/importer/pptx/links";
import type { Paragraph, Run, RunProperties, TextBody } from "app/import-export/importer/pptx/text-body";
import type { ImportContext } from "app/import-export/importer/pptx/types";
import { isEqual } from "lib/equal";
import { escapeHtml } from "lib/text/format";
import { sanitizeRichHtml } from "model/rich-html";
import type { RichTextHtml } from "model/types";

/** Titles are spaced by hundredths: in tenths they would lose it, and break into other lines than in the file. */
const em = (ratio: number) => `${ratio.toFixed(3)}em`;

function runStyle({ own, properties }: Run, around: RunProperties | undefined, context: ImportContext): string {
  // What a run only inherits is left to the block, so that it follows the presentation's style.
  function said<Key extends keyof RunProperties>(key: Key): RunProperties[Key] | undefined {
    const stands = own[key] !== undefined || (around && !isEqual(properties[key], around[key]));
    return stands ? (properties as RunProperties)[key] : undefined;
  }
  const [color, typeface, size] = [properties.link ? own.color : said("color"), said("typeface"), said("size")];
  const declarations = {
    color: color && rgba(color),
    "font-weight": said("bold") && "700",
    "font-style": said("italic") && "italic",
    "text-decoration": said("struck") ? "line-through" : said("underline") && "underline",
    "letter-spacing": properties.spacing && em(properties.spacing / properties.size),
    "font-size": size && around?.size && em(size / around.size),
    "text-transform": said("caps") && "uppercase",
    "font-family": typeface && `"${typefaceToFont(typeface, context.fonts)}"`,
  };
  return Object.entries(declarations)
    .flatMap(([property, value]) => (value ? `${property}:${value}` : []))
    .join(";");
}

function runHtml(run: Run, around: RunProperties | undefined, context: ImportContext): string {
  if (run.text === "\n") return "<br>";
  const style = `style="${escapeHtml(runStyle(run, around, context))}"`;
  const href = linkAddress(run.properties.link, context);
  const text = escapeHtml(run.text);
  return href ? `<a href="${escapeHtml(href)}" ${style}>${text}</a>` : `<span ${style}>${text}</span>`;
}

interface Line extends Pick<Paragraph, "level" | "startAt"> {
  readonly list: NonNullable<Paragraph["list"]>;
  readonly html: string;
}

function openingTag({ list, startAt = 1 }: Line): string {
  if (list === "ol") return startAt > 1 ? `<ol start="${startAt}">` : "<ol>";
  return list === "ul" ? "<ul>" : `<ul data-checked="${list === "checked"}">`;
}

const closingTag = (list: Line["list"]) => (list === "ol" ? "</ol>" : "</ul>");

/** Each item of a list takes in the deeper items that follow it. */
function linesHtml(lines: readonly Line[]): string {
  let html = "";
  let open: Line["list"] = "p";
  for (let index = 0; index < lines.length; ) {
    const line = lines[index++] as Line;
    const from = index;
    const isNested = (next?: Line) => next && next.list !== "p" && line.list !== "p" && next.level > line.level;
    while (isNested(lines[index])) index++;
    if (line.list !== open) {
      if (open !== "p") html += closingTag(open);
      if (line.list !== "p") html += openingTag(line);
      open = line.list;
    }
    html += open === "p" ? line.html : `<li>${line.html}${linesHtml(lines.slice(from, index))}</li>`;
  }
  return open === "p" ? html : html + closingTag(open);
}

/** `around`: the look that its block gives the text. Without one, as in speaker notes, runs have no sizes and inherit nothing. */
export function textToHtml({ paragraphs }: TextBody, context: ImportContext, around?: RunProperties): RichTextHtml {
  const lines = paragraphs.map(({ level, list = "p", startAt, runs }) => ({
    level,
    startAt,
    // An empty line shows no bullet.
    list: runs.length > 0 ? list : "p",
    html: `<p>${runs.map((run) => runHtml(run, around, context)).join("") || "<br>"}</p>`,
  }));
  return sanitizeRichHtml(linesHtml(lines));
}
