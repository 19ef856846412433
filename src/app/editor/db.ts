import type { Gesture, Handle, InteractionMode, Pointer, SwapState } from "app/editor/canvas/interaction";
import type { Guide } from "app/editor/canvas/snapping";
import type { Merging } from "app/editor/operations/mergings";
import type { Arrangement } from "app/editor/operations/resting";
import type { AppState } from "app/state";
import { without } from "lib/collections";
import { isEqual } from "lib/equal";
import type { BlockId, BlockType, CanvasRect, EntityId, EntityMap, GroupId, SlideId } from "model/types";

/** Ids in the order of selection. A member of a group stands in `blocks` when it was chosen on its own. */
export interface Selection {
  readonly blocks: readonly BlockId[];
  readonly groups: readonly GroupId[];
}

/** How far presses have brought an entity. "cells": the cells of a table are being selected. "editing": a text or cell is typed in, an image cropped, an embed takes the pointer. */
export type EntityActivity = "idle" | "active" | "cells" | "editing";

/** Typed in a text before its editor was there, which takes them when it comes: also when the text has been left. */
export interface EarlyWords {
  readonly text: string;
  /** Where a key has put the caret before that; without one all is selected. */
  readonly at?: "start" | "end";
  /** Escape has followed: writing ends once they are taken. */
  readonly ended?: true;
}

/** What a text's words lay on before somebody wrote in it. They are meant to, also while they are few. */
export interface CoveredThings {
  /** Of the text: it is looked at anew where it is moved to. */
  readonly xStart: number;
  /** Each with the place where it began. */
  readonly things: ReadonlySet<string>;
}

/** Of one open document. */
export interface EditorState {
  readonly currentSlideId?: SlideId;
  /** Chosen in the slide list, beside the current slide. */
  readonly selectedSlideIds: ReadonlySet<SlideId>;
  readonly selection: Selection;
  /** As it was when the running gesture began; undo brings it back. */
  readonly selectionBefore?: Selection;
  /** When what was chosen vanished, if nothing was since: Delete and Cut don't mean the slide, nor at once the table around lost cells. */
  readonly selectionLost?: number;
  /** Absent: idle. */
  readonly activities: Readonly<Record<EntityId, EntityActivity>>;
  /** A press whose release may still change the selection. */
  readonly press: "idle" | "touched" | "active-and-touched";
  readonly mode: InteractionMode;
  /** What the next click places, in the mode "inserting". */
  readonly insertType?: BlockType;
  readonly gesture?: RunningGesture;
  /** Drawn in place of the document's entities, or beside them, and stored nowhere: gestures, previews, embeds still loading. */
  readonly preview: EntityMap;
  /** By a slider, a colour or a field that is still being changed. */
  readonly previewedByControl?: boolean;
  readonly guides: readonly Guide[];
  readonly earlyWords?: Readonly<Record<BlockId, EarlyWords>>;
  /** Of each slide's texts that have made way for one that grew: they find back by it. */
  readonly arrangements?: Readonly<Record<SlideId, Arrangement>>;
  /** Of slides on which others' changes have met own ones, until all has found its room. */
  readonly mergings?: Readonly<Record<SlideId, Merging | undefined>>;
  /** Of texts that were written in. */
  readonly coveredThings?: Readonly<Record<BlockId, CoveredThings>>;
  /** The name that the document has got here from what was typed on its first slide. */
  readonly givenName?: string;
  /** One that stood beside another title, so somebody chose it. */
  readonly chosenName?: string;
  /** Block and address of each embed whose page has been asked for its title; none is asked twice. */
  readonly askedEmbeds?: readonly string[];
  readonly hoveredImageId?: BlockId;
  /** By the list of layers. */
  readonly highlightedId?: EntityId;
  /** `held`: long enough to show that a drop replaces the picture. */
  readonly mediaDropTarget?: { readonly id: BlockId; readonly held: boolean };
  /** The rotater stays on its side while a block is turned, and for a moment afterwards. */
  readonly heldRotater?: { readonly id: BlockId; readonly side: Handle };
  /** On the way to their new places after a swap. */
  readonly animatedIds?: ReadonlySet<EntityId>;
  /** The part of the canvas that is in view, in its pixels. */
  readonly visibleRect?: readonly [x: number, y: number, width: number, height: number];
}

/** Each step is computed from the document and the whole way since the press, never from the step before. */
export interface RunningGesture {
  readonly gesture: Gesture;
  readonly slideId?: SlideId;
  readonly start: Pointer;
  readonly pointer: Pointer;
  /** Frame around several that are being resized. */
  readonly box?: CanvasRect;
  /** What it has put into the preview; the rest of that isn't its own. */
  readonly previewedIds?: readonly EntityId[];
  readonly swap?: SwapState;
}

/** Nothing chosen, and no gesture under way. */
export const restingEditor: EditorState = {
  selectedSlideIds: new Set(),
  selection: { blocks: [], groups: [] },
  activities: {},
  press: "idle",
  mode: "idle",
  preview: {},
  guides: [],
};

/** Of the open document. */
export function editorState(state: AppState): EditorState | undefined {
  return state.document && state.editors[state.document.id];
}

/** The same state when nothing differs, or no document is open. */
export function updateEditor(state: AppState, changes: Partial<EditorState>): AppState {
  const id = state.document?.id;
  if (!id) return state;
  const editor = state.editors[id] ?? restingEditor;
  const differing = Object.entries(changes).filter(([key, value]) => !isEqual(editor[key as keyof EditorState], value));
  if (differing.length === 0) return state;
  return { ...state, editors: { ...state.editors, [id]: { ...editor, ...Object.fromEntries(differing) } } };
}

export function selectedIds({ blocks, groups }: Selection): readonly EntityId[] {
  return [...blocks, ...groups];
}

/**
 * Keys not given become empty. What leaves the selection is idle again, and only a block on its own is edited. Whoever
 * works on a block is done with the slides that they had chosen together.
 */
export function setSelection(state: AppState, { blocks = [], groups = [] }: Partial<Selection>): AppState {
  const ids = new Set([...blocks, ...groups]);
  const kept = Object.entries(editorState(state)?.activities ?? {}).filter(([id]) => ids.has(id));
  const activities = Object.fromEntries(
    kept.map(([id, activity]) => [id, ids.size > 1 ? "active" : activity] as const),
  );
  const selectedSlideIds = ids.size === 0 ? editorState(state)?.selectedSlideIds : undefined;
  return updateEditor(state, {
    selection: { blocks, groups },
    selectedSlideIds: selectedSlideIds ?? new Set(),
    activities,
    selectionLost: undefined,
  });
}

export function activityOf(state: AppState, id: EntityId): EntityActivity {
  return editorState(state)?.activities[id] ?? "idle";
}

export function setActivity(state: AppState, id: EntityId, activity: EntityActivity): AppState {
  const others = without(editorState(state)?.activities ?? {}, id);
  const activities = activity === "idle" ? others : { ...others, [id]: activity };
  return updateEditor(state, { activities, selectionLost: undefined });
}

export function earlyWords(state: AppState, id: BlockId): EarlyWords {
  return editorState(state)?.earlyWords?.[id] ?? { text: "" };
}

export function setEarlyWords(state: AppState, id: BlockId, words?: EarlyWords): AppState {
  const others = without(editorState(state)?.earlyWords ?? {}, id);
  return updateEditor(state, { earlyWords: words ? { ...others, [id]: words } : others });
}

/** The block that is written in or cropped, or whose page takes the pointer. */
export function editingBlockId(state: AppState): BlockId | undefined {
  return editorState(state)?.selection.blocks.find((id) => activityOf(state, id) === "editing");
}

/** The selected slides, else the current one. */
export function targetSlideIds(state: AppState): readonly SlideId[] {
  const { selectedSlideIds, currentSlideId } = editorState(state) ?? restingEditor;
  if (selectedSlideIds.size > 0) return [...selectedSlideIds];
  return currentSlideId ? [currentSlideId] : [];
}

/** The table whose cells are selected or written in. */
export function tableInUse(state: AppState): BlockId | undefined {
  return editorState(state)?.selection.blocks.find((id) => {
    const block = state.document?.entities[id];
    return block?.kind === "block" && block.type === "table" && ["cells", "editing"].includes(activityOf(state, id));
  });
}
