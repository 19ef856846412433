import type { Html } from "api/ids";
import { sanitizeRichHtml } from "model/rich-html";
import type { EditorId } from "model/types";
import sanitizeHtml from "sanitize-html";

const MESSAGE_MARKUP: sanitizeHtml.IOptions = {
  allowedTags: ["p", "br", "b", "strong", "i", "em", "a", "span"],
  allowedAttributes: { a: ["href", "target", "rel"], span: ["data-editor-id"] },
  allowedClasses: { span: ["mention"] },
};

/** The gate for messages: paragraphs, bold, italic, links and mentions, nothing else. */
export function sanitizeMessage(html: Html): Html {
  return sanitizeHtml(sanitizeRichHtml(html), MESSAGE_MARKUP);
}

/** The sanitiser's time grows with the square of the tags that are open, and everybody would wait for it. */
const MAX_TAGS = 10_000;
/** Letters: they fit into one stored object, in any script. */
const MAX_LENGTH = 300_000;

/** The backend doesn't keep such a message. */
export function isTooLong(message: Html): boolean {
  return message.length > MAX_LENGTH || message.split("<").length > MAX_TAGS;
}

export function findMentions(message: Html): readonly EditorId[] {
  // Sanitised text holds no "<" but that of a tag.
  const mentions = sanitizeMessage(message).matchAll(/<span [^>]*data-editor-id="([0-9a-f-]{36})"/g);
  return [...new Set([...mentions].flatMap(([, editorId]) => editorId ?? []))];
}

/** A message in one line, without its markup. */
export function messageText(message: Html): string {
  const escaped = sanitizeMessage(message)
    .replace(/<\/p>|<br \/>/g, " ")
    .replace(/<[^>]*>/g, "");
  return escaped.replaceAll("&lt;", "<").replaceAll("&gt;", ">").replaceAll("&amp;", "&").replace(/\s+/g, " ").trim();
}

export type ReactionType = "thumbs-up" | "heart" | "clap" | "tada" | "laugh" | "surprised";

/** In the order shown, each with its emoji. Other types in a document are passed by. */
export const reactionTypes: ReadonlyMap<ReactionType, string> = new Map([
  ["thumbs-up", "👍"],
  ["heart", "❤️"],
  ["clap", "👏"],
  ["tada", "🎉"],
  ["laugh", "😂"],
  ["surprised", "😮"],
]);
