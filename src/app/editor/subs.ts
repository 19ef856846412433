import type { PresentUser } from "app/collaboration/presence/core";
import { t } from "app/editor/texts";
import type { TextSelection } from "app/text/editor/core";
import type { IconName } from "components/kit/icon/types";
import type { TableBorder } from "model/table/core";
import type { BlockType, CellAddress, EdgeRect, EditorId, ResolvedBlock, SlideStatus } from "model/types";

/** Which design panel shows. */
export type SelectionKind = "slide" | "background-image" | "mixed" | "group" | "block-and-group" | BlockType;

export type SelectionAction =
  "align" | "distribute" | "group" | "ungroup" | "set-background" | "unset-background" | "reset-style";

export interface TableEditState {
  readonly selected: readonly CellAddress[];
  /** Where Shift starts from. */
  readonly anchor?: CellAddress;
  /** The end that moves. */
  readonly focus?: CellAddress;
  readonly editing?: CellAddress;
  /** Of the present stay in a cell. */
  readonly writing?: {
    readonly key: string;
    /** Stands in place of the cell's text from the start. */
    readonly typed?: string;
    /** All that is in the cell is selected from the start. */
    readonly whole?: boolean;
    /** Where the person was in the text when it was deleted under their hands, and came back. */
    readonly caret?: Pick<TextSelection, "index" | "length">;
    /** To which the row goes back when the text gets shorter. */
    readonly rowHeight: number;
    /** Whether nothing was below the row when the person came into it, or only what others had begun. */
    readonly isLastRow: boolean;
  };
  /** A press on the one selected cell: its click edits it. */
  readonly pendingEdit: boolean;
  readonly dragging: boolean;
  readonly wantsFocus: boolean;
  /** Under the pointer. */
  readonly border?: TableBorder;
}

export interface Assignee {
  readonly editorId: EditorId;
  readonly name: string;
  readonly picture?: string;
  readonly color?: string;
}

export interface SlideInfo {
  /** From 1; skipped slides have none. */
  readonly number?: number;
  readonly skipped: boolean;
  /** No longer in the document's list. */
  readonly deleted: boolean;
  readonly status: SlideStatus;
  readonly assignee?: Assignee;
  readonly recorded: boolean;
}

/** Selected slides in a row: the first and the last of them are marked. */
export interface SlideSelectionState {
  readonly current: boolean;
  readonly selected: boolean;
  readonly selectionBeginning: boolean;
  readonly selectionEnd: boolean;
}

export interface PresentSelections {
  readonly selections: readonly { readonly user: PresentUser; readonly blocks: readonly ResolvedBlock[] }[];
  readonly boxes: readonly { readonly box: EdgeRect; readonly users: readonly PresentUser[] }[];
}

export function slideStatusLabel(status: SlideStatus): string {
  if (["none", "todo", "in-progress", "done"].includes(status)) return t(`slide-status/${status}`);
  // A newer version may know more of them.
  const words = String(status).replaceAll("-", " ");
  return words.charAt(0).toUpperCase() + words.slice(1);
}

/** In lists and on slides: a bare tick would say that something is chosen. */
export const slideStatusIcon = (status: SlideStatus): IconName => (status === "done" ? "done-status" : status);
