// What the editor copies travels as text: a list of entities, those that were chosen first.
import * as edn from "lib/codec/edn";
import { memoLimit } from "lib/collections/memo";
import { withoutAttributes } from "model/entities/copy";
import { mapRichText } from "model/entities/links";
import { sanitizeRichHtml } from "model/rich-html";
import { entitySchema } from "model/specs/entities";
import type { Entity, EntityKind } from "model/types";

const MAY_HOLD: { readonly [Kind in EntityKind]?: readonly EntityKind[] } = {
  slide: ["block", "group"],
  group: ["block"],
};

export function printOwnContent(entities: readonly Entity[]): string {
  return edn.write(entities);
}

function parse(text: string): unknown {
  try {
    return edn.read(text);
  } catch {
    return undefined;
  }
}

/** Each entity once, in one parent at most, and only in a parent that may hold it. */
function isTree(entities: readonly Entity[]): boolean {
  const kinds = new Map(entities.map(({ id, kind }) => [id, kind]));
  const parents = entities.filter((entity) => entity.kind === "slide" || entity.kind === "group");
  const held = parents.flatMap(({ children }) => children);
  const fits = (parent: EntityKind, kind: EntityKind | undefined) => kind && MAY_HOLD[parent]?.includes(kind);
  return (
    kinds.size === entities.length &&
    new Set(held).size === held.length &&
    parents.every((parent) => parent.children.every((id) => fits(parent.kind, kinds.get(id))))
  );
}

function read(text: string): readonly Entity[] | undefined {
  const value = /^\s*[[(]\s*[{#]/.test(text) ? parse(text) : undefined;
  if (!Array.isArray(value) || !value.every(entitySchema.matches)) return undefined;
  const isChosen = ["slide", "block", "group"].includes(value[0]?.kind ?? "");
  if (!isChosen || value.some(({ kind }) => kind === "document") || !isTree(value)) return undefined;
  return value.map((entity) => mapRichText(withoutAttributes(entity, ["svgString"]), (html) => sanitizeRichHtml(html)));
}

/** Any program can write to the clipboard: only well-formed entities count, and a mere word or number is none. */
export const readOwnContent: (text: string) => readonly Entity[] | undefined = memoLimit(read, 1);
