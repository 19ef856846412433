import { entityById } from "app/documents/entities/core";
import type { AppState } from "app/state";
import { fontsUsedBy } from "model/entities/copy";
import type { Entity } from "model/types";
import { readSub } from "store/subs";

/** The workspace's uploaded families that these name and the document lacks: readers from outside need them in it. */
export function missingFonts(state: AppState, users: readonly Entity[]): readonly Entity[] {
  const absent = readSub("fonts/workspace-families").filter(({ id }) => !entityById(state, id));
  if (absent.length === 0) return [];
  return fontsUsedBy(Object.fromEntries(absent.map((family) => [family.id, { ...family, kind: "font" }])), users);
}
