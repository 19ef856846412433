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
