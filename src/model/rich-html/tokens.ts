// A stored text as a row of words, for comparing and joining texts where there is no page.
import { TEXT_PROPERTIES, type TextProperty } from "model/rich-html/inline-style";
import type { RichTextHtml } from "model/types";

/** A word, a sign, a blank or a line break; `PARAGRAPH` begins a paragraph. */
export interface Token {
  readonly text: string;
  /** The opening tags around it: formats around a word, lists around a paragraph. */
  readonly look: string;
  /** One word with what stands before it, as the rest of a word that is half bold. */
  readonly isJoined?: boolean;
}

const PARAGRAPH = "\n";
const LINE_BREAK = "<br>";

/** Their words have no blanks between them, so every letter counts as one. */
const UNSPACED = "\\p{sc=Han}\\p{sc=Hiragana}\\p{sc=Katakana}\\p{sc=Thai}\\p{sc=Lao}\\p{sc=Khmer}\\p{sc=Myanmar}";
const WORD = `(?:(?![${UNSPACED}])[\\p{L}\\p{N}\\p{M}])+`;
const SIGN = "[^](?:\\u200d[^]|[\\p{M}\\p{Emoji_Modifier}\\ufe0f])*";
const PARTS = new RegExp(`${WORD}|${SIGN}`, "gu");
const HTML_PARTS = new RegExp(`<[^<>]*>|&#?\\w+;|${PARTS.source}`, "gu");
const IS_WORD = new RegExp(`^${WORD}$`, "u");

/** A plain text into its words, signs and blanks. */
export const splitWords = (text: string): readonly string[] => text.match(PARTS) ?? [];

export const isLine = ({ text }: Token): boolean => text === PARAGRAPH;
export const isWord = ({ text }: Token): boolean => IS_WORD.test(text);

/** A figure has none. */
export const hasLetter = (text: string): boolean => /\p{L}/u.test(text);

const nameOf = (tag: string) => /^<\/?([a-z]+)/i.exec(tag)?.[1]?.toLowerCase() ?? "";
export const tagsOf = (look: string): readonly string[] => look.match(/<[^<>]*>/g) ?? [];

/** The tags around a word, by what they set. */
export type Formats = ReadonlyMap<string, string>;

export const formatsOf = (look: string): Formats =>
  new Map(tagsOf(look).map((tag) => [/^<span style="([a-z-]+):/.exec(tag)?.[1] ?? nameOf(tag), tag]));

/** The editor writes them one in the other, in this order. */
export const rankOf = (format: string): number => TEXT_PROPERTIES.indexOf(format as TextProperty);

export function readTokens(html: string): readonly Token[] {
  const tokens: Token[] = [];
  const lists: string[] = [];
  const formats: string[] = [];
  let isInParagraph = false;

  function begin(): void {
    if (!isInParagraph) tokens.push({ text: PARAGRAPH, look: lists.join("") });
    isInParagraph = true;
  }
  function end(): void {
    // Browsers give no line to a break that ends a paragraph.
    if (isInParagraph && tokens.at(-1)?.text === LINE_BREAK) tokens.pop();
    isInParagraph = false;
  }
  function close(open: string[], name: string): void {
    const index = open.findLastIndex((tag) => nameOf(tag) === name);
    if (index >= 0) open.splice(index, 1);
  }
  function add(part: string): void {
    const [name, closes] = part.startsWith("<") ? [nameOf(part), part.startsWith("</")] : [""];
    if (!name || name === "br") {
      begin();
      const [before, token] = [tokens.at(-1), { text: name ? LINE_BREAK : part, look: formats.join("") }];
      const isJoined = before && before.look !== token.look && isWord(before) && isWord(token);
      tokens.push(isJoined ? { ...token, isJoined } : token);
    } else if (["p", "li", "ul", "ol"].includes(name)) {
      end();
      if (name === "p" && !closes) begin();
      if (name.endsWith("l") && closes) close(lists, name);
      else if (name.endsWith("l")) lists.push(part);
    } else if (closes) close(formats, name);
    else formats.push(part);
  }
  for (const part of html.match(HTML_PARTS) ?? []) add(part);
  end();
  return tokens.length > 0 ? tokens : [{ text: PARAGRAPH, look: "" }];
}

/** Opens and closes what differs between one place and the next. */
function change(open: string[], wanted: readonly string[], closing: (tag: string) => string): string {
  const differing = open.findIndex((tag, index) => tag !== wanted[index]);
  const closed = differing < 0 ? [] : open.splice(differing).reverse();
  const opened = wanted.slice(open.length);
  open.push(...opened);
  return closed.map(closing).join("") + opened.join("");
}

const closingTag = (tag: string) => `</${nameOf(tag)}>`;

function writeParagraph(tokens: readonly Token[]): string {
  const open: string[] = [];
  const words = tokens.map(({ text, look }) => change(open, tagsOf(look), closingTag) + text);
  const lastBreak = tokens.at(-1)?.text === LINE_BREAK ? LINE_BREAK : "";
  return `<p>${words.join("")}${lastBreak}${change(open, [], closingTag)}</p>`;
}

/** An item of a list goes on until the next one at its depth or above, and holds the deeper ones. */
export function writeTokens(tokens: readonly Token[]): RichTextHtml {
  const [first] = tokens;
  // Its own line can have gone with what stood before it.
  if (first && !isLine(first)) return writeTokens([{ text: PARAGRAPH, look: "" }, ...tokens]);
  const open: string[] = [];
  let html = "";
  const starts = tokens.flatMap(({ text }, index) => (text === PARAGRAPH ? [index] : []));
  for (const [index, start] of starts.entries()) {
    // Where the line above a deeper one has gone, no level may be left out.
    const lists = tagsOf(tokens[start]?.look ?? "").slice(0, open.length + 1);
    const isNext = lists.length > 0 && lists.every((tag, depth) => open[depth] === tag);
    html += change(open, lists, (tag) => `</li>${closingTag(tag)}`);
    if (isNext) html += "</li>";
    if (lists.length > 0) html += "<li>";
    html += writeParagraph(tokens.slice(start + 1, starts[index + 1]));
  }
  return (html + change(open, [], (tag) => `</li>${closingTag(tag)}`)) as RichTextHtml;
}

/** With their formats, and the lists that begin. Blanks and plain lines don't count. */
export const wordsOf = (html: string): readonly string[] =>
  readTokens(html).flatMap(({ text, look }) => (text === " " || look + text === PARAGRAPH ? [] : look + text));

/** Each goes with the blank before it, or behind it at the start of a line. `before`: the word that only this blank parts it from. */
export function withoutWords(html: string, isSurplus: (word: string, before: string | undefined) => boolean) {
  const tokens = readTokens(html);
  const isGone = tokens.map(
    (token, at) =>
      isWord(token) && isSurplus(token.text, tokens[at - 1]?.text === " " ? tokens[at - 2]?.text : undefined),
  );
  if (!isGone.includes(true)) return html;
  const rest: Token[] = [];
  for (const [at, token] of tokens.entries()) {
    const isFirst = rest.slice(-1).every(isLine);
    const isBesideGone = token.text === " " && (isGone[at + 1] || (isFirst && isGone[at - 1]));
    if (!isGone[at] && !isBesideGone) rest.push(token);
  }
  return writeTokens(rest);
}
