/*
 * Tells which kind of inline editor fits the selection, if any, and whether the options of the
 * slide are open.
 */
import { isLocked } from "model/block/core";
import { regSub } from "store/subs";

regSub("editor/slide-options-open", ({ read }) => read("editor/selection-kind") === "slide");

regSub("inline-editor/kind", ({ read }) => {
  if (!["idle", "crop-zooming"].includes(read("canvas/mode"))) return undefined;
  const selected = read("editor/selected-entities");
  const [first] = read("editor/selected-blocks");
  const state = first && read("editor/block-state", first.id);
  // A picture in its "editing" state keeps its controls; other blocks lose them.
  if (selected.length === 0 || (state === "editing" && first?.type !== "image")) return undefined;
  if (state === "cells") return "table-cell";
  // This comes before the test for groups: when all that is selected is locked, groups count as
  // "locked" too.
  if (selected.every(isLocked)) return "locked";
  if (selected.some(({ kind }) => kind === "group")) return "group";
  return first?.type === "embed" ? undefined : "block";
});
