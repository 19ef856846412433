// Ops that put right what changes made at the same time did to each other.
import { isEqual } from "lib/equal";
import { Draft } from "model/entities/apply";
import { fitGroup } from "model/entities/groups";
import { asList } from "model/entities/lists";
import { findEntity } from "model/entities/read";
import type { AttributeName, EntityId, EntityMap, GroupEntity, Op, ResolvedBlock } from "model/types";

export class Mend {
  readonly ops: Op[] = [];
  readonly draft: Draft;

  constructor(entities: EntityMap) {
    this.draft = new Draft(entities);
  }

  add(op: Op): void {
    this.draft.apply(op);
    this.ops.push(op);
  }

  /**
   * With no anchors, the value counts as having stood at the start of the list, as
   * `insertIntoList` reads an empty list of anchors for an op of the "after" kind.
   */
  unlist(parent: EntityId, value: EntityId): void {
    this.add({ op: "delete-after", entity: parent, attribute: "children", value, anchors: [] });
  }

  /**
   * Compares with the draft, not with the entities given at first, so setting the same value twice
   * adds one op. An undefined `value` or old value leaves its key out of the op altogether.
   */
  set(entity: EntityId, attribute: AttributeName, value: unknown): void {
    const oldValue = this.draft.valueFor({ entity, attribute });
    if (isEqual(value, oldValue)) return;
    this.add({
      op: "set",
      entity,
      attribute,
      ...(value !== undefined && { value }),
      ...(oldValue !== undefined && { oldValue }),
    });
  }

  /**
   * Where `like` is undefined or lacks an attribute, the draft's own one is taken away.
   */
  place(entity: EntityId, like: { readonly frame?: unknown; readonly rotation?: unknown } | undefined): void {
    for (const attribute of ["frame", "rotation"] as const) this.set(entity, attribute, like?.[attribute]);
  }
}

/** The group's frame drawn tight around its members; nothing moves on screen. */
export function fitAround(mend: Mend, groupId: EntityId): void {
  // Read from the draft, so that members placed just before already count.
  const entities = mend.draft.result();
  const group = findEntity(entities, groupId) as GroupEntity;
  const members = asList(group.children).map((id) => findEntity(entities, id));
  const fitted = fitGroup({ ...group, children: members.filter((one) => one?.kind === "block") as ResolvedBlock[] });
  for (const one of [fitted, ...fitted.children]) mend.place(one.id, one);
}
