// Whole blocks and groups come to a slide and leave it.
import { withTransaction } from "app/documents/entities/core";
import type { Selection } from "app/editor/db";
import { makeRoom } from "app/editor/operations/below-texts";
import { nowIn } from "app/editor/operations/body-below";
import { fitToContent } from "app/editor/operations/dom";
import {
  blocksIn,
  changedSlide,
  entitiesOf,
  findPlaced,
  idsOf,
  isBlock,
  isGroup,
  type SlideChild,
  storedSlide,
  toStored,
} from "app/editor/operations/edit";
import { rememberAdded } from "app/editor/operations/own-room";
import { beforeGrowth, withArrangement } from "app/editor/operations/text";
import { endBeside } from "app/editor/operations/text-ends";
import { blockInsertEvent, blockProperties } from "app/services/analytics/core";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { AppState } from "app/state";
import { isLocked } from "model/block/core";
import { fitGroup, memberToSlide } from "model/entities/groups";
import type {
  Block,
  BlockId,
  Entity,
  GroupId,
  ResolvedGroup,
  ResolvedSlide,
  ResolvedTheme,
  RichTextHtml,
  TextBlock,
  TextStyleName,
  TransactionMeta,
} from "model/types";
import type { EffectEntry, EffectMap } from "store/effects";

/** A text across the slide, inside its margins. */
const TEXT_WIDTH = 0.896;

/** Still without a height: `fitToContent` gives it one, in the theme of its slide. */
export function textBlock(
  body?: RichTextHtml,
  textStyle: TextStyleName = "headline-medium",
  options: { readonly width?: number } & Pick<TextBlock, "textAlign" | "verticalAlign"> = {},
): TextBlock {
  const { width = TEXT_WIDTH, textAlign = "left", verticalAlign = "top" } = options;
  const frame = { xStart: 0, xEnd: width, yStart: 0, yEnd: 0 };
  return { id: crypto.randomUUID(), kind: "block", type: "text", body, textStyle, textAlign, verticalAlign, frame };
}

export function selectionOf(children: readonly SlideChild[]): Selection {
  return { blocks: idsOf(children.filter(isBlock)), groups: idsOf(children.filter(isGroup)) };
}

/** What a transaction says of the blocks that it adds or removes. */
export function blocksMeta(action: "blocksAdded" | "blocksRemoved", blocks: readonly Block[]): TransactionMeta {
  const sourceIds = [...new Set(blocks.flatMap((block) => [...(block.sourceIds ?? [])]))].join(" ");
  const types = [...new Set(blocks.map(({ type }) => type))].join(" ");
  return { [action]: true, types, ...(sourceIds && { sourceIds }) };
}

export function trackInserts(blocks: readonly Block[], tracking: TrackingDetails = {}): readonly EffectEntry[] {
  return blocks.map((block) => ["analytics/track", blockInsertEvent(block, { ...tracking })]);
}

/** Texts and tables take the room that they need in this theme. */
export function inTheme<Child extends SlideChild>(child: Child, theme: ResolvedTheme): Child {
  if (isBlock(child)) return fitToContent(child, theme);
  const children = child.children.map((member) => fitToContent(member, theme));
  const isChanged = children.some(({ frame }, index) => frame !== child.children[index]?.frame);
  return (isChanged ? fitGroup({ ...child, children }) : { ...child, children }) as Child;
}

/** On top of what is there, in the slide's theme, and selected. `besides`: fonts and the like that come with them. */
export function insertEntities(
  state: AppState,
  children: readonly SlideChild[],
  slide: ResolvedSlide,
  tracking?: TrackingDetails,
  besides: readonly Entity[] = [],
): EffectMap {
  // In larger letters those that lay below each other would lie on each other. They are no slide that was ever arranged.
  const { placed } = makeRoom(
    state,
    { ...slide, id: "", children },
    children.map((child) => inTheme(child, slide.theme)),
  );
  const adapted = children.flatMap(({ id }) => placed.find((child) => child.id === id) ?? []);
  const blocks = blocksIn(adapted);
  rememberAdded(slide, { ...slide, children: [...slide.children, ...adapted] });
  return {
    db: withTransaction(state, {
      putEntities: [...besides, ...adapted.flatMap(entitiesOf)],
      ops: adapted.map(({ id }) => ({ op: "insert-after", entity: slide.id, attribute: "children", value: id })),
      meta: blocksMeta("blocksAdded", blocks),
    }),
    fx: trackInserts(blocks, tracking),
    // Afterwards, so that undo brings back what was selected before.
    "dispatch-after": [["editor/select", selectionOf(adapted)]],
  };
}

/** What takes the group's place in the slide, and what must be stored for it. One member alone is no group. */
function withoutMembers(
  group: ResolvedGroup,
  ids: ReadonlySet<string>,
): { readonly place: readonly string[]; readonly entities: readonly Entity[] } {
  const children = group.children.filter(({ id }) => !ids.has(id));
  if (children.length === group.children.length) return { place: [group.id], entities: [] };
  if (children.length > 1) return { place: [group.id], entities: entitiesOf(fitGroup({ ...group, children })) };
  const freed = children.flatMap((member) => entitiesOf(memberToSlide(group, member)));
  return { place: idsOf(freed), entities: [...freed, { ...group, children: [] }] };
}

/** Of the current slide. The entities stay in the document, for undo; only their ids leave the lists. */
export function deleteEntities(
  state: AppState,
  ids: readonly (BlockId | GroupId)[],
  tracking?: TrackingDetails,
): EffectMap {
  const slide = storedSlide(state);
  const deleted = slide ? findPlaced(slide, ids) : [];
  if (!slide || deleted.length === 0) return {};
  const gone = new Set(ids);
  const remains = slide.children
    .filter(({ id }) => !gone.has(id))
    .map((child) => (isGroup(child) ? withoutMembers(child, gone) : { place: [child.id], entities: [] }));
  // What has made way for a text comes back.
  const returned = makeRoom(state, slide, beforeGrowth(state, slide, deleted)).placed.filter(({ id }) => !gone.has(id));
  const left = { ...slide, children: slide.children.filter(({ id }) => !gone.has(id)).map(nowIn(returned)) };
  const widened = endBeside(state, left, []);
  const blocks = blocksIn(deleted);
  const losesClip = blocks.some(({ type }) => type === "clip") && Boolean(slide.clips?.length);
  const emptied = changedSlide(state, slide.id, {
    children: remains.flatMap(({ place }) => place),
    ...(gone.has(slide.backgroundImage ?? "") && { backgroundImage: undefined }),
    ...(losesClip && { clips: [] }),
  });
  const removed = withTransaction(state, {
    putEntities: [
      emptied,
      ...toStored(left, [...returned, ...widened.placed]),
      ...remains.flatMap(({ entities }) => entities),
    ],
    meta: blocksMeta("blocksRemoved", blocks),
  });
  return {
    db: withArrangement(removed, slide.id, widened.resting),
    fx: deleted
      .filter(isBlock)
      .map((block) => ["analytics/track", ["block/deleted", blockProperties(block, { ...tracking })]]),
    "dispatch-after": [
      ["editor/clear-selection"],
      losesClip ? ["alerts/show", { type: "blocks/clip-deleted", timeout: 4000 }] : undefined,
    ],
  };
}

/** A picture, video or sticker that lies loose on the slide and isn't its background already. */
export function canBeBackground(slide: ResolvedSlide, id: BlockId): boolean {
  const block = slide.children.filter(isBlock).find((child) => child.id === id);
  return block !== undefined && isPicture(block) && !isLocked(block) && id !== slide.backgroundImage;
}

export const isPicture = ({ type }: Block): boolean => type === "image" || type === "video" || type === "sticker";
