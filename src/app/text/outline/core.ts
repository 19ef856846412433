import type { Preference } from "api/objects";
import { hasTexts } from "lib/storage/local";
import type { Uuid } from "model/types";

/** Headlines and paragraphs from which a presentation can be made. */
export interface Outline {
  readonly id: Uuid;
  readonly title: string;
  /** The engine's JSON; foreign when read. */
  readonly editorState?: unknown;
  /** ms */
  readonly updatedAt: number;
}

/** Begins the names of the settings that hold them. */
export const OUTLINE_KEY = "outline-";

const isOutline = hasTexts<Outline>("id", "title");

/** Nothing where it can't be read. */
export function outlineOf({ value }: Preference): Outline | undefined {
  try {
    const saved: unknown = JSON.parse(String(value));
    return isOutline(saved) ? saved : undefined;
  } catch {
    return undefined;
  }
}

/** What an outline says, block by block. */
export interface OutlineLine {
  readonly type: "headline" | "paragraph";
  readonly text: string;
}

const childrenOf = (node: unknown): readonly unknown[] => {
  const content = (node as { content?: unknown } | undefined)?.content;
  return Array.isArray(content) ? content : [];
};

/** Without empty lines. Reads the stored form as it is, so that listing outlines needs no editor. */
export function outlineLines({ editorState }: Pick<Outline, "editorState">): readonly OutlineLine[] {
  return childrenOf((editorState as { doc?: unknown } | undefined)?.doc).flatMap((block) => {
    const pieces = childrenOf(block).map((node) => (node as { text?: unknown } | null)?.text);
    const text = pieces
      .filter((piece) => typeof piece === "string")
      .join("")
      .trim();
    return text ? [{ type: (block as { type?: unknown }).type === "headline" ? "headline" : "paragraph", text }] : [];
  });
}

/** Its title, else what it begins with. Nothing while it is empty. */
export const outlineName = (outline: Pick<Outline, "title" | "editorState">): string | undefined =>
  outline.title.trim() || outlineLines(outline)[0]?.text;
