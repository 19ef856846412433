import { shiftHistory } from "app/documents/undo/history";
import type { DocumentDeletionEntry } from "app/documents/undo/types";
import type { AppState } from "app/state";
import type { Block, GroupEntity, GroupId, ResolvedSlide } from "model/types";
import type { EffectMap } from "store/effects";
import type { AppEvent } from "store/registry";

export interface GroupingContext {
  readonly groupId: GroupId;
  readonly groupable: readonly Block[];
  /** Embeds, clips, the slide's background. */
  readonly notGroupable: readonly Block[];
  readonly groups: readonly GroupEntity[];
  readonly slide: ResolvedSlide;
}

/** A deleted document doesn't come back by undo: the entry only moves. */
export function skipUndo(state: AppState, entry: DocumentDeletionEntry): EffectMap {
  return { db: shiftHistory("undo", state, entry) };
}

export function skipRedo(state: AppState, entry: DocumentDeletionEntry): EffectMap {
  return { db: shiftHistory("redo", state, entry), dispatch: ["dashboard/delete-document", entry.document.documentId] };
}

/** What follows a deletion of slides, done or done again; `ids` as in its meta. */
export function slideDeletionEvents(ids: string): readonly AppEvent[] {
  return [["slides/leave-deleted", ids.split(" ")]];
}
