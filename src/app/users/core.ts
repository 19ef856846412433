import type { EditorId } from "app/entities/types";

/** Somebody, beside what they did. */
export interface Person {
  readonly editorId: EditorId;
  readonly name?: string;
  readonly email?: string;
  readonly picture?: string;
  readonly color: string;
  /** Has left. */
  readonly retired: boolean;
}
