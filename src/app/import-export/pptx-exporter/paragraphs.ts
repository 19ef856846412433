// Stored rich text as a flat list of paragraphs, each run with the formatting of all elements around it.
import { formatOfStyle, sanitizeRichHtml } from "model/rich-html";
import type { RichTextHtml, TextAttributes } from "model/types";

/** Where a run differs from its block. */
export interface RunFormat extends TextAttributes {
  /** Times the block's size. */
  readonly fontSize?: number;
  readonly href?: string;
}

export type Run = { readonly text: string; readonly format: RunFormat } | "line-break";

export interface ListPlace {
  /** From 1. */
  readonly level: number;
  /** None for the further paragraphs of an item. */
  readonly marker?: "bullet" | "number" | "checked" | "unchecked";
  readonly start?: number;
}

export interface Paragraph {
  readonly runs: Run[];
  readonly list?: ListPlace;
}

const BY_TAG = new Map<string, RunFormat>([
  ["b", { fontWeight: 700 }],
  ["strong", { fontWeight: 700 }],
  ["i", { fontStyle: "italic" }],
  ["em", { fontStyle: "italic" }],
  ["u", { textDecoration: "underline" }],
  ["s", { textDecoration: "line-through" }],
]);

function formatInside(element: Element, around: RunFormat): RunFormat {
  const own = formatOfStyle(element.getAttribute("style") ?? "");
  const href = element.getAttribute("href");
  return {
    ...around,
    // A link has the theme's colour unless it brings its own.
    ...(href && { href, textColor: undefined }),
    ...BY_TAG.get(element.localName),
    ...own,
    ...(own.fontSize && { fontSize: own.fontSize * (around.fontSize ?? 1) }),
  };
}

function placeOf(item: Element, around: ListPlace | undefined): ListPlace {
  const list = item.parentElement;
  // Older texts nest by a class on the item.
  const level = (around?.level ?? 0) + 1 + Number(/indent-(\d)/.exec(item.className)?.[1] ?? 0);
  if (list?.localName === "ol") return { level, marker: "number", start: Number(list.getAttribute("start") ?? 1) };
  const checked = list?.getAttribute("data-checked");
  if (!checked) return { level, marker: "bullet" };
  return { level, marker: checked === "true" ? "checked" : "unchecked" };
}

/** At least one. */
export function readParagraphs(html: RichTextHtml | "" | null | undefined): readonly Paragraph[] {
  const paragraphs: Paragraph[] = [];
  const marked = new Set<ListPlace>();
  let open: Paragraph | undefined;

  function begin(place: ListPlace | undefined): Paragraph {
    open = { runs: [], list: place && marked.has(place) ? { level: place.level } : place };
    if (place) marked.add(place);
    paragraphs.push(open);
    return open;
  }

  function visit(node: Node, format: RunFormat, place?: ListPlace): void {
    if (node.nodeType === node.TEXT_NODE) {
      const text = node.textContent ?? "";
      if (!open && !text.trim()) return;
      const lines = text.split("\n").flatMap((line): Run[] => ["line-break", { text: line, format }]);
      (open ?? begin(place)).runs.push(...lines.slice(1).filter((run) => run === "line-break" || run.text));
      return;
    }
    const element = node as Element;
    const tag = element.localName;
    if (tag === "br") (open ?? begin(place)).runs.push("line-break");
    const isBlock = ["p", "ul", "ol", "li"].includes(tag);
    const inner = tag === "li" ? placeOf(element, place) : place;
    if (isBlock) open = undefined;
    if (tag === "p") begin(place);
    const inside = formatInside(element, format);
    for (const child of element.childNodes) visit(child, inside, inner);
    if (isBlock) open = undefined;
  }

  visit(new DOMParser().parseFromString(sanitizeRichHtml(html ?? ""), "text/html").body, {});
  // A page draws no line after a break at a paragraph's end.
  for (const { runs } of paragraphs) if (runs.at(-1) === "line-break") runs.pop();
  return paragraphs.length > 0 ? paragraphs : [{ runs: [] }];
}
