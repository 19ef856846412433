import type { HistoryEntry, TransactionEntry } from "app/documents/undo/types";
import type { AppState } from "app/state";
import type { RunFormats, TextEditorId, TextEditorKind, TextSelection } from "app/text/editor/core";
import type { LastBegun } from "model/rich-html/letters";
import type { Op, RichTextHtml } from "model/types";

/** What an editor has told of itself last. Plain data: reading it needs no editing engine. */
export interface EditorReport {
  readonly kind: TextEditorKind;
  readonly selection: TextSelection;
  /** Each way in which selected text is formatted, once. */
  readonly formats: readonly RunFormats[];
}

/** A text as a colleague has just changed it. */
export interface ForeignText {
  readonly id: TextEditorId;
  readonly before: RichTextHtml | undefined;
  readonly after: RichTextHtml | undefined;
  /** One's own when these words reach the backend after the colleague's. */
  readonly lastBegun: LastBegun;
}

export interface TextEditors {
  readonly reports: Readonly<Record<TextEditorId, EditorReport>>;
  /** The one that has the focus, or had it last. */
  readonly activeId?: TextEditorId;
  readonly focused?: boolean;
  /** The newest in it. */
  readonly foreign?: ForeignText;
  /** The step of undo that the next save joins. */
  readonly openStep?: TransactionEntry;
  /** The ops that it had when it held the most words. */
  readonly fullest?: readonly Op[];
  /** The step before the open one, which has led back to the words that were there before both. */
  readonly detour?: TransactionEntry | undefined;
  /** The steps of redo that were undone in a text. */
  readonly undoneSteps?: readonly HistoryEntry[];
}

declare module "app/state" {
  interface AppState {
    /** Absent: none has been open. */
    readonly textEditors?: TextEditors;
  }
}

export function textEditors(state: AppState): TextEditors {
  return state.textEditors ?? { reports: {} };
}

export function activeReport({ textEditors: editors }: AppState): EditorReport | undefined {
  return editors?.activeId === undefined ? undefined : editors.reports[editors.activeId];
}

export function updateTextEditors(state: AppState, changes: Partial<TextEditors>): AppState {
  return { ...state, textEditors: { ...textEditors(state), ...changes } };
}
