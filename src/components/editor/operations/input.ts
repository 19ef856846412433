// The keys and the clipboard's events, for as long as a presentation can be edited.

import { opensOnRelease } from "app/editor/canvas/presses";
import {
  copiedTable,
  copiedWords,
  isTableText,
  type PasteInfo,
  readPaste,
  structuredPasteEvent,
} from "app/editor/clipboard";
import { editorState, restingEditor, selectedIds } from "app/editor/db";
import { editorKeys } from "app/editor/shortcuts";
import { isAsking } from "app/frame/modal/core";
import { bindPageKeys, isTyping } from "app/frame/shortcuts/dom";
import { installFontFaces } from "app/slides/fonts/dom";
import { editorView } from "app/text/editor/core";
import { textEditors } from "app/text/editor/db";
import { hasLeftSlides } from "components/editor/canvas/whereabouts";
import { useEffect } from "react";
import { dispatch, dispatchSync } from "store/events";
import { getState } from "store/state";
import { readSub, watchSub } from "store/subs";

/** Whatever lies over the page, or floats beside it and has the focus, keeps keys and pastes to itself. */
function isCovered(): boolean {
  const state = getState();
  return (
    isAsking(state) ||
    state.studio?.openFor !== undefined ||
    Boolean(document.activeElement?.closest("[role=dialog], [role=alertdialog]"))
  );
}

const PRESSED_BY_KEY =
  "button, a[href], summary, [role=button], [role=checkbox], [role=switch], [role=tab], [role=radio]";
/** Held down, or pressed by somebody who was writing elsewhere, they would take a whole slide. */
const DELETING = ["backspace", "delete", "mod+x"];

const hasSelection = () => selectedIds((editorState(getState()) ?? restingEditor).selection).length > 0;

/** A colleague has deleted the cells, and the table is left. */
const hasLostCells = () => hasSelection() && editorState(getState())?.selectionLost !== undefined;

const PAUSE_MS = 1500;
/** When a letter, and when any key, was last meant for cells that had gone. */
let [lastLetter, lastKey] = [0, 0];

/** Whoever was writing there writes on, and means no shortcuts. After a pause, other keys are for the table that is framed. */
function isForLostCells(combo: string): boolean {
  const { selection, selectionLost = 0 } = editorState(getState()) ?? restingEditor;
  const now = getState().sources.now();
  if (combo === "*") lastLetter = now;
  const isWriting = combo === "*" || (DELETING.includes(combo) && lastLetter > selectionLost);
  if (isWriting || now - Math.max(lastKey, selectionLost) < PAUSE_MS) {
    lastKey = now;
    return true;
  }
  dispatchSync(["editor/select", selection]);
  return false;
}

function rests(combo: string, press: KeyboardEvent): boolean {
  if (combo === "mod+k" || combo === "mod+e") return false;
  if (isCovered() || getState().contextMenu) return true;
  if (hasLostCells() && combo !== "escape" && isForLostCells(combo)) return true;
  if (combo === "enter" || combo === "space") return Boolean(document.activeElement?.matches(PRESSED_BY_KEY));
  return DELETING.includes(combo) && (press.repeat || (hasLeftSlides() && !hasSelection()));
}

/**
 * Rows of a spreadsheet fill the table from a cell on that is open for writing, unless they would take words away that
 * have just been written there.
 */
function fillsTable({ texts }: PasteInfo): boolean {
  const id = readSub("editor/editing-block") ?? "";
  const block = readSub("editor/block", id);
  const isTable = block?.kind === "block" && block.type === "table";
  const { doc, selection } = editorView(id)?.state ?? {};
  const isReplaced = doc && selection && doc.textBetween(selection.from, selection.to) === doc.textContent;
  const isUntouched = !textEditors(getState()).openStep?.ops.length;
  return isTable && (isReplaced || isUntouched) && isTableText(texts["text/plain"] ?? "");
}

/** A chart's data take the cells of a table as they take a spreadsheet's. */
const isForData = ({ texts }: PasteInfo) =>
  Boolean(document.activeElement?.matches(".data-grid-cursor:not(.writing)")) &&
  copiedTable(texts["text/plain"] ?? "") !== undefined;

/** The field takes them as it takes any program's text. */
function pasteWords(field: Element, words: string): void {
  const clipboardData = new DataTransfer();
  clipboardData.setData("text/plain", words);
  field.dispatchEvent(new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }));
}

function onPaste(event: ClipboardEvent): void {
  if (isCovered()) return;
  const paste = readPaste(event);
  if (isForData(paste)) return;
  const writing = document.activeElement?.closest("[contenteditable=true]");
  const words = writing && !writing.closest("#read-layer") ? copiedWords(paste) : undefined;
  if (!words && isTyping() && !structuredPasteEvent(paste) && !fillsTable(paste)) return;
  event.preventDefault();
  event.stopPropagation();
  if (writing && words) pasteWords(writing, words);
  else dispatch(["clipboard/paste", paste]);
}

/** On Linux it pastes what was last selected, also where somebody only missed a tab or a panel. */
function onMiddleClick(event: MouseEvent): void {
  if (event.button === 1 && !isTyping()) event.preventDefault();
}

/** From the application's menu; the keys are taken before the browser makes an event of them. */
function onCopy(event: ClipboardEvent): void {
  if (isCovered() || isTyping() || document.getSelection()?.toString()) return;
  event.preventDefault();
  dispatchSync([event.type === "cut" ? "editor/cut-selection" : "editor/copy-selection", { via: "menu" }]);
}

/** Whoever types before the second press of a double click ends means the text that its release would open. */
function openPressed({ key }: KeyboardEvent): void {
  const [pressed] = readSub("editor/selected-blocks");
  if (key.length === 1 && pressed && opensOnRelease(getState(), pressed))
    dispatchSync(["editor/edit-block", pressed.id, { via: "click", source: "block" }]);
}

/** While the text editor is still on its way, what is typed is kept for it and is no shortcut. */
function onEarlyKey(press: KeyboardEvent): void {
  if (press.ctrlKey || press.metaKey || isTyping() || isCovered()) return;
  openPressed(press);
  const block = readSub("editor/block", readSub("editor/editing-block") ?? "");
  if (block?.kind !== "block" || (block.type !== "text" && block.type !== "shape")) return;
  if (document.querySelector("#read-layer .ProseMirror")) return;
  press.preventDefault();
  press.stopPropagation();
  dispatchSync(["editor/text-key-down", block.id, press]);
}

/** Outside a field, "Select all" would mark every label of the bars and panels. */
function onSelectStart(event: Event): void {
  if (event.target === document.body) event.preventDefault();
}

/** Bold or italic is one key away from a selected text, and is measured at once: the faces must be there by then. */
function fetchSelectedFaces(): void {
  const { fontFamily } = readSub("editor/text-attributes");
  const family = fontFamily === undefined ? undefined : readSub("fonts/family", fontFamily);
  if (family) void installFontFaces(document, [family]);
}

export function useEditorInput(): void {
  useEffect(() => watchSub("editor/selection", [], fetchSelectedFaces), []);
  useEffect(() => {
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    document.addEventListener("paste", onPaste, options);
    document.addEventListener("mouseup", onMiddleClick, options);
    document.addEventListener("copy", onCopy, options);
    document.addEventListener("cut", onCopy, options);
    document.addEventListener("keydown", onEarlyKey, options);
    document.addEventListener("selectstart", onSelectStart, options);
    const { shortcuts, writing, catalogue } = editorKeys();
    const current = () => (readSub("editor/invites-text") || hasLostCells() ? writing : shortcuts);
    const unbind = bindPageKeys({ shortcuts: current, catalogue, rests });
    return () => {
      listening.abort();
      unbind();
    };
  }, []);
}
