// What recordings change in a presentation.
import { makeBlock } from "model/block/make";
import { entitiesOfKind, slideIdsOf } from "model/entities/read";
import { resolveSlide } from "model/presentation/resolve";
import type {
  BlockId,
  ClipEntity,
  ClipId,
  DocumentId,
  Entity,
  EntityId,
  EntityMap,
  SlideEntity,
  SlideId,
  TransactionInput,
} from "model/types";

/** The slide with that clip, and with a block to show it in. */
export function showingClip(entities: EntityMap, slideId: SlideId, clip: ClipId, newId: () => BlockId): Entity[] {
  const slide = entities[slideId];
  if (slide?.kind !== "slide") return [];
  const blocks = resolveSlide(entities, slide, [])?.children ?? [];
  if (blocks.some((child) => child.kind === "block" && child.type === "clip")) return [{ ...slide, clips: [clip] }];
  const block = makeBlock(newId(), { type: "clip" });
  return [block, { ...slide, clips: [clip], children: [...(slide.children ?? []), block.id] }];
}

/** Slides that have been deleted meanwhile get it too, and have it when they are brought back. */
export function savingClip(
  { documentId, entities }: { readonly documentId: DocumentId; readonly entities: EntityMap },
  clip: ClipEntity,
  slideIds: ReadonlySet<SlideId>,
  newId: () => BlockId,
): TransactionInput {
  const onSlide = slideIdsOf(entities, documentId).find((id) => slideIds.has(id));
  const putEntities = [clip, ...[...slideIds].flatMap((id) => showingClip(entities, id, clip.id, newId))];
  return { putEntities, meta: { clipSaved: true, ...(onSlide && { onSlide }) } };
}

/** Without the block, too, that would be an empty plate before the audience. */
export function withoutRecording(entities: EntityMap, slide: SlideEntity): SlideEntity {
  const isShown = (id: EntityId) => {
    const child = entities[id];
    return child?.kind !== "block" || child.type !== "clip";
  };
  return { ...slide, clips: [], children: slide.children?.filter(isShown) };
}

export function deletingClip(entities: EntityMap, clip: ClipId): TransactionInput {
  const showing = entitiesOfKind(entities, "slide").filter(({ clips }) => clips?.includes(clip));
  const withoutClip = (slide: SlideEntity) => {
    const clips = slide.clips?.filter((id) => id !== clip) ?? [];
    return clips.length > 0 ? { ...slide, clips } : withoutRecording(entities, slide);
  };
  return {
    putEntities: showing.map(withoutClip),
    delete: [clip],
    meta: { clipDeleted: true },
  };
}
