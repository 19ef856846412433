/*
 * Defines how a person is described and which label stands for them.
 */
import type { EditorId } from "model/types";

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

/**
 * An empty name still wins over the email, as `??` skips only null and undefined.
 */
export const nameOf = (person: Person | undefined): string | undefined => person?.name ?? person?.email;
