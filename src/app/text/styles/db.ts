import type { AppState } from "app/state";
import type { StyleEditorState } from "app/text/styles/core";
import { without } from "lib/collections";
import type { DocumentId, SlideId, StyleEntity, StyleId } from "model/types";

/** What the style editor holds of one document. */
export interface StyleDraft extends Pick<StyleEditorState, "current" | "selected" | "overlay" | "overview"> {
  readonly styles: Readonly<Record<StyleId, StyleEntity>>;
  /** As they were when it opened; one that is missing here is new. */
  readonly originals: Readonly<Record<StyleId, StyleEntity>>;
  /** The new ones as they began. */
  readonly beginnings: Readonly<Record<StyleId, StyleEntity>>;
  /** The slides that are to get a new style. */
  readonly assign: Readonly<Record<SlideId, StyleId>>;
}

declare module "app/state" {
  interface AppState {
    /** A document that is missing here shows its slides. Going to another tab loses nothing. */
    readonly styleDrafts?: Readonly<Record<DocumentId, StyleDraft>>;
  }
}

export function styleDraft({ document, styleDrafts }: AppState): StyleDraft | undefined {
  return document && styleDrafts?.[document.id];
}

export function withStyleDraft(state: AppState, draft: StyleDraft | undefined): AppState {
  if (!state.document) return state;
  const others = without(state.styleDrafts ?? {}, state.document.id);
  return { ...state, styleDrafts: draft ? { ...others, [state.document.id]: draft } : others };
}
