import { shiftHistory } from "app/entities/history";
import type { Block, DocumentDeletionEntry, GroupEntity, GroupId, ResolvedSlide } from "app/entities/types";
import type { AppState } from "app/state";
import type { EffectMap } from "store/effects";
import type { AppEvent } from "store/registry";

export { invertOp, invertOpKind } from "app/entities/inverse";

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
