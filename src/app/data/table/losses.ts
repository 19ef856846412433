import { openTable } from "app/data/table/db";
import { t } from "app/data/table/texts";
import type { AppState } from "app/state";
import { htmlToDoc } from "app/text/editor/html";
import { soundTable } from "model/table/core";
import { cellFollower, isCells } from "model/table/follow";
import type { EntityMap, Op } from "model/types";
import { regEventFx } from "store/events";

const textsIn = (cells: unknown): ReadonlySet<string | null> => new Set(isCells(cells) ? cells.flat() : []);

/** What the change has written into a table whose row or column is gone in `next`. */
function textsTaken(db: AppState, next: EntityMap, change: Op): readonly string[] {
  if (change.op !== "set" || change.attribute !== "cells") return [];
  const [open, later] = [openTable(db, change.entity), next[change.entity]];
  if (!open || later?.kind !== "block" || later.type !== "table") return [];
  const [old, written] = [textsIn(change.oldValue), textsIn(change.value)];
  const follow = cellFollower(open.table.cells, soundTable(later).cells);
  const { editing } = open.edit;
  return open.table.cells.flatMap((line, row) =>
    line.flatMap((text, column) => {
      const isOwn = text && written.has(text) && !old.has(text);
      // Whoever is writing in a row or column brings it back.
      const isGone = row !== editing?.[0] && column !== editing?.[1] && !follow([row, column]);
      return isOwn && isGone ? [text] : [];
    }),
  );
}

// No version has held them, so the message is the last place where they can be read.
regEventFx("table/tell-losses", ({ db }, next, changes) => {
  const texts = new Set(changes.flatMap((change) => textsTaken(db, next, change)));
  if (texts.size === 0) return undefined;
  const words = Array.from(texts, (text) => htmlToDoc(text).textContent).join("”, “");
  return { dispatch: ["alerts/show", { type: "error", message: t("table/words-taken", { words }), timeout: 30_000 }] };
});
