/*
 * Picks the next random edit of a simulated person, as ops computed from the entities that this
 * person has at the moment. randomOps goes down a ladder of chances, from the list of slides to
 * the blocks of one slide and then to a single group or block. Simple list edits are built here,
 * while compound ones come from the gestures, which get the same entities. Choices and new ids are
 * drawn from the given Random, so the order of the draws is part of the result.
 */
import { textBlock } from "model/entities/fixtures";
import { getInsertTargets } from "model/entities/lists";
import { findEntity, slideIdsOf } from "model/entities/read";
import { entityToOps } from "model/entities/transactions";
import type { DocumentId, EntityId, EntityMap, ListAttribute, Op } from "model/types";
import { group, nudge, takeOut, toFront, ungroup } from "tests/sync/gestures";
import type { Random } from "tests/sync/random";

interface List {
  readonly entity: EntityId;
  readonly attribute: ListAttribute;
  readonly items: readonly EntityId[];
}

function insert({ entity, attribute, items }: List, value: EntityId, random: Random): Op {
  // Three items leave four places to insert at, both ends included, hence the + 1.
  const anchors = getInsertTargets("insert-after", items, random.below(items.length + 1));
  return { op: "insert-after", entity, attribute, value, anchors };
}

const remove = ({ entity, attribute }: List, value: EntityId): Op => ({ op: "delete-after", entity, attribute, value });

/** What a person might do next, on the deck as they see it. Decks stay small, so that edits collide. */
export function randomOps(entities: EntityMap, documentId: DocumentId, random: Random): readonly Op[] {
  const slides: List = { entity: documentId, attribute: "slides", items: slideIdsOf(entities, documentId) };
  const slide = findEntity(entities, random.pick(slides.items) ?? "");
  const newId = random.uuid();
  // A deck in which no slide is found gets one for certain; otherwise one is added at a chance of
  // 0.15 while there are fewer than five.
  if (slide?.kind !== "slide" || (slides.items.length < 5 && random.chance(0.15))) {
    return [...entityToOps({ id: newId, kind: "slide", children: [] }), insert(slides, newId, random)];
  }
  // The anchors for a move are chosen from a list without the slide, so that it isn't placed
  // relative to itself.
  const others = { ...slides, items: slides.items.filter((id) => id !== slide.id) };
  if (random.chance(0.04)) return [remove(slides, slide.id)];
  // Each chance applies only to what the lines above let pass: of the calls that reach the
  // removal, 0.96 × 0.1, or 9.6 per cent, end as a move.
  if (random.chance(0.1)) return [remove(slides, slide.id), insert(others, slide.id, random)];

  const blocks: List = { entity: slide.id, attribute: "children", items: slide.children };
  const block = random.pick(blocks.items);
  if (!block || random.chance(0.2)) return [...entityToOps(textBlock(newId)), insert(blocks, newId, random)];
  // An id that is listed without an entity is taken out as well, because the gestures below need
  // the block itself.
  if (random.chance(0.1) || !findEntity(entities, block)) return takeOut(slide.id, block)(entities);
  if (random.chance(0.15)) return toFront(slide.id, block)(entities);
  if (random.chance(0.2)) return nudge(block)(entities);
  const chosen = entities[block];
  if (chosen?.kind === "group") {
    // Only a group of three or more gives up a member, so that two remain; a pair is ungrouped as
    // a whole.
    const member = chosen.children.length > 2 && random.chance(0.5) && random.pick(chosen.children);
    return (member ? takeOut(block, member) : ungroup(slide.id, block))(entities);
  }
  // Groups aren't taken as partners, so this puts no group inside another.
  const partners = blocks.items.filter((id) => id !== block && entities[id]?.kind === "block" && random.chance(0.6));
  if (partners.length > 0 && random.chance(0.5)) return group(slide.id, newId, block, ...partners)(entities);
  if (random.chance(0.3))
    return [{ op: "set", entity: block, attribute: "opacity", value: random.pick([0.25, 0.5, undefined]) }];
  return [{ op: "set", entity: block, attribute: "body", value: `<p>Text ${random.below(1e6)}</p>` }];
}
