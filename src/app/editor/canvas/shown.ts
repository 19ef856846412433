// The current slide with what is seen and not stored. These run at every move of a drag: what is untouched keeps its
// identity, and nothing is worked out twice for one state.
import { type EditorState, editorState } from "app/editor/db";
import { isGroup, type SlideChild, storedSlide } from "app/editor/operations/edit";
import type { AppState } from "app/state";
import { memoLimit } from "lib/collections/memo";
import { memberToSlide } from "model/entities/groups";
import { resolveChild, resolveSlide } from "model/presentation/resolve";
import type { EntityId, EntityMap, ResolvedGroup, ResolvedSlide } from "model/types";

const isPlaced = ({ kind }: { readonly kind: string }) => kind === "block" || kind === "group";

export function withPreview(slide: ResolvedSlide, stored: EntityMap, preview: EntityMap): ResolvedSlide {
  const previewed = Object.values(preview);
  if (previewed.length === 0) return slide;
  const entities = new Proxy({} as EntityMap, { get: (_, id: EntityId) => preview[id] ?? stored[id] });
  if (!previewed.every(isPlaced)) return { ...(resolveSlide(entities, slide.id, []) ?? slide), index: slide.index };
  const isTouched = (child: SlideChild): boolean =>
    child.id in preview || (isGroup(child) && child.children.some(isTouched));
  const children = slide.children.map(
    (child) => (isTouched(child) && resolveChild(entities, child.id, new Set(), slide.clip)) || child,
  );
  return { ...slide, children };
}

/** Embeds whose pages are still being asked lie on top of their slide. */
function withPendingEmbeds(slide: ResolvedSlide, pending: EditorState["pendingEmbeds"] = []): ResolvedSlide {
  const blocks = pending.flatMap(({ slideId, block }) => (slideId === slide.id ? block : []));
  return blocks.length > 0 ? { ...slide, children: [...slide.children, ...blocks] } : slide;
}

let last: (Pick<EditorState, "preview" | "pendingEmbeds"> & Record<"stored" | "shown", ResolvedSlide>) | undefined;

export const shownSlide = memoLimit((state: AppState): ResolvedSlide | undefined => {
  const stored = storedSlide(state);
  const { preview, pendingEmbeds } = editorState(state) ?? {};
  if (!stored || !preview || !state.document) return stored;
  if (last?.stored !== stored || last.preview !== preview || last.pendingEmbeds !== pendingEmbeds) {
    const shown = withPendingEmbeds(withPreview(stored, state.document.entities, preview), pendingEmbeds);
    last = { stored, preview, pendingEmbeds, shown };
  }
  return last.shown;
});

const indexes = new WeakMap<ResolvedSlide, ReadonlyMap<EntityId, SlideChild>>();

/** The child of the slide that is this thing, or holds it. */
export function holderOf(slide: ResolvedSlide | undefined, id: EntityId): SlideChild | undefined {
  if (!slide) return undefined;
  const known = indexes.get(slide);
  if (known) return known.get(id);
  const index = new Map<EntityId, SlideChild>();
  for (const child of slide.children) {
    index.set(child.id, child);
    if (isGroup(child)) for (const member of child.children) index.set(member.id, child);
  }
  indexes.set(slide, index);
  return index.get(id);
}

export function parentOf(slide: ResolvedSlide | undefined, id: EntityId): ResolvedGroup | undefined {
  const holder = holderOf(slide, id);
  return holder && holder.id !== id && isGroup(holder) ? holder : undefined;
}

/** The holder itself, or its member as it lies on the slide. */
export function placedIn(holder: SlideChild | undefined, id: EntityId): SlideChild | undefined {
  if (!holder || holder.id === id || !isGroup(holder)) return holder;
  const member = holder.children.find((block) => block.id === id);
  return member && memberToSlide(holder, member);
}

export const placedOn = (slide: ResolvedSlide | undefined, id: EntityId): SlideChild | undefined =>
  placedIn(holderOf(slide, id), id);
