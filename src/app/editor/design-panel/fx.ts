/*
 * Handles the design panel's events: opening or closing a section, setting a table's number of
 * rows or columns, and changing a slide's layout. The first writes `panelSections` into the state
 * and touches no document. The other two look up the stored slide, give the state back unchanged
 * when there is none, and otherwise hand the changed entities on to be stored with `attributeSet`.
 */
import { movedOffFoot } from "app/data/table/foot";
import { withinSlide } from "app/data/table/within-slide";
import { withTransaction } from "app/documents/entities/core";
import { changedSlide, selectedIn, storeChanges, storedSlide } from "app/editor/operations/edit";
import { clamp } from "lib/number";
import { deleteLines, dimensions, insertLines, maxTableSize } from "model/table/core";
import type { TableBlock } from "model/types";
import { regEventDb } from "store/events";

export type PanelSection = "size-and-position" | "more-text-options";

declare module "app/state" {
  interface AppState {
    /** Those that the person has opened or closed. */
    readonly panelSections?: { readonly [Section in PanelSection]?: boolean };
  }
}

regEventDb("design-panel/set-open", (db, section, open) => ({
  ...db,
  panelSections: { ...db.panelSections, [section]: open },
}));

function withCount(table: TableBlock, axis: "row" | "column", wanted: number): TableBlock {
  const count = clamp(Math.round(wanted), 1, maxTableSize);
  const now = dimensions(table.cells)[`${axis}s`];
  if (count >= now) return count === now ? table : insertLines(table, axis, now, count - now);
  // The lines at the end go: from 5 rows to 3, the indexes 3 and 4 are deleted. At least one line
  // is left, as `count` is clamped to 1 or more.
  return deleteLines(
    table,
    axis,
    Array.from({ length: now - count }, (_, index) => count + index),
  );
}

regEventDb("table/set-count", (db, axis, count) => {
  const slide = storedSlide(db);
  if (!slide) return db;
  const tables = selectedIn(db, slide).flatMap((child) => {
    if (child.kind !== "block" || child.type !== "table") return [];
    const table = withinSlide(child, slide, withCount(child, axis, count));
    return movedOffFoot(table, slide, [table]);
  });
  return storeChanges(db, slide, tables, { attributeSet: true });
});

regEventDb("key-layouts/update-slide-layout", (db, slideId, changes) => {
  const slide = storedSlide(db, slideId);
  if (!slide) return db;
  // The order of the spreads matters: the empty name gives way to a stored one, and both to what
  // `changes` brings.
  const layout = { name: "", ...slide.layout, ...changes };
  return withTransaction(db, { putEntities: [changedSlide(db, slideId, { layout })], meta: { attributeSet: true } });
});
