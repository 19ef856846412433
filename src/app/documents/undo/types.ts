import type { Orders } from "app/documents/undo/list-orders";
import type { FormatsByChart } from "model/entities/chart-replay";
import type { BlockId, DocumentId, EdgeRect, EntityId, GroupId, Op, SlideId, Transaction } from "model/types";
import type { AppEvent } from "store/registry";

/** What the editor shows again when the entry is applied. */
export interface HistoryContext {
  readonly currentSlideId?: SlideId;
  readonly selectedSlideIds: ReadonlySet<SlideId>;
  readonly blockSelection: readonly BlockId[];
  readonly groupSelection: readonly GroupId[];
  /** What was on the slide. */
  readonly children?: readonly EntityId[];
  /** Where all on the slide lay when something was deleted, which comes back beside the rest. */
  readonly places?: Places;
  /** Of the lists that the step has changed, after it, and once it was undone also before it. */
  readonly orders?: Orders;
  readonly formerOrders?: Orders;
  /** In which the figures of the step are written. */
  readonly formats?: FormatsByChart;
}

export type Places = Readonly<Record<EntityId, EdgeRect>>;

export interface TransactionEntry extends Transaction {
  readonly action?: undefined;
  readonly context: HistoryContext;
  readonly originEvent: AppEvent;
  /** Once it is undone: as it had been done, while the ops are the way back from what others had made of it. */
  readonly made?: readonly Op[];
  /** It couldn't be undone, and the person knows. Among what can be redone it only waits to go back. */
  readonly refused?: boolean;
}

/** Undo only moves it; redo deletes the document again. */
export interface DocumentDeletionEntry {
  readonly action: "document-deleted";
  readonly document: { readonly documentId: DocumentId };
  readonly context: HistoryContext;
}

export type HistoryEntry = TransactionEntry | DocumentDeletionEntry;

/** Newest last. */
export interface HistoryStacks {
  readonly undoStack: readonly HistoryEntry[];
  readonly redoStack: readonly HistoryEntry[];
}
