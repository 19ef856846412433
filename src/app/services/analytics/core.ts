/*
 * Turns blocks, selections, presenting changes, imports and joined workspaces into the names and
 * properties of usage events. The functions read their arguments and return new objects; nothing
 * is sent from here. The per-block helpers feed the insert event, and the counts per type are
 * shared by the selection and import properties. Where objects are spread together, the later one
 * wins, so the order of the spreads decides whose value is reported.
 */
import type { AppState } from "app/state";
import { groupBy } from "lib/collections";
import { parseUrl } from "lib/net/url";
import { sum } from "lib/number";
import type { Block, BlockType, Entity, ResolvedBlock, WorkspaceId } from "model/types";

export type Properties = Readonly<Record<string, unknown>>;

/** "workspace/joined" */
export type AnalyticsEvent = readonly [name: string, properties?: Properties];

type AnyBlock = Block | ResolvedBlock;

/**
 * Fixes which count keys are reported. A block whose type is absent here would still be in
 * totalCount but get no count of its own.
 */
const BLOCK_TYPES: readonly BlockType[] = [
  "video",
  "sticker",
  "table",
  "text",
  "clip",
  "embed",
  "chart",
  "image",
  "shape",
];

/** The list preset is a paragraph with one bullet. */
const isNewList = (body = "") => /^<ul><li><p>[^<]*<\/p><\/li><\/ul>$/.test(body);

function typeProperties(block: AnyBlock): Properties {
  switch (block.type) {
    case "chart":
      return { chartType: block.chartType };
    case "embed":
      return { embedHost: parseUrl(block.url)?.hostname };
    case "image":
      return { backgroundRemoved: block.removeBackground === true };
    case "shape":
      // For hasText some tag must be followed directly by a character other than "<": "<p>Hi</p>"
      // gives true, "<p></p>" and a missing body give false.
      return {
        shapeType: block.shapeType,
        shapeGroup: block.shapeType.includes("line") ? "line" : "shape",
        hasText: />[^<]/.test(block.body ?? ""),
      };
    case "sticker":
      return { stickerCategory: block.stickerCategory, stickerName: block.stickerName };
    case "table":
      // The width is read from the first row; a table without rows gives 0 and 0.
      return { rows: block.cells.length, columns: block.cells[0]?.length ?? 0 };
    case "text":
      // A new list has the style "paragraph", so its body decides: "<ul><li><p>Milk</p></li></ul>"
      // is reported as "bullet-list", while a second bullet leaves it "paragraph".
      return { textStyle: block.textStyle === "paragraph" && isNewList(block.body) ? "bullet-list" : block.textStyle };
    default:
      return {};
  }
}

/** What kind of block it is; never what it says or shows. */
export function blockProperties(block: AnyBlock, detail?: Properties): Properties {
  // A detail can replace blockType, but not the properties that come from the block's own type.
  return { blockType: block.type, ...detail, ...typeProperties(block) };
}

/** How many of each type. */
export function blockCounts(blocks: readonly AnyBlock[]): Properties {
  const byType = groupBy(blocks, (block) => block.type);
  // Types that don't occur are reported as 0 rather than left out: two texts and an image give
  // textCount 2, imageCount 1, seven zeros and totalCount 3.
  const counts = BLOCK_TYPES.map((type) => [`${type}Count`, byType.get(type)?.length ?? 0]);
  return { ...Object.fromEntries(counts), totalCount: blocks.length };
}

/** Of blocks and groups together. */
export function selectionProperties(entities: readonly Entity[], base?: Properties): Properties {
  const blocks = entities.filter((entity) => entity.kind === "block");
  const groupIds = entities.filter((entity) => entity.kind === "group").map((group) => group.id);
  // Spreading false adds nothing, so a selection without blocks has no block counts or blockIds,
  // and one without groups has no groupCount.
  return {
    ...base,
    entityKinds: [...new Set(entities.map((entity) => entity.kind))],
    ...(blocks.length > 0 && { ...blockCounts(blocks), blockIds: blocks.map((block) => block.id) }),
    ...(groupIds.length > 0 && { groupIds, groupCount: groupIds.length }),
  };
}

/** Members of the selected groups count with their group only. */
export function groupedSelectionProperties(entities: readonly Entity[], base?: Properties): Properties {
  const groups = entities.filter((entity) => entity.kind === "group");
  // With a group of a and b selected together with a and c, only c is loose: groupCount is 1 and
  // totalCount 1.
  const members = new Set(groups.flatMap(({ children }) => children));
  const loose = entities.filter((entity) => entity.kind === "block").filter(({ id }) => !members.has(id));
  return { ...base, groupCount: groups.length, ...blockCounts(loose) };
}

export function presentingModeProperties(change: {
  readonly via?: string;
  readonly fullScreen: boolean;
  readonly on: boolean;
  readonly source?: string;
}): Properties {
  // Whatever isn't the keyboard, a missing via too, is reported as a mouse click.
  const input = change.via === "keyboard" ? "keyboard" : "mouse";
  return {
    input,
    method: input === "keyboard" ? "shortcut" : "click",
    display: change.fullScreen ? "fullscreen" : "in window",
    mode: change.on ? "on" : "off",
    ...(change.on && { source: change.source }),
  };
}

export function blockInsertEvent(block: Block, details: Properties): AnalyticsEvent {
  // A replacement goes before a link: a linked block that replaces another is "block/replaced".
  const name = details.replaced ? "block/replaced" : block.link ? "block/link-inserted" : "block/inserted";
  return [name, blockProperties(block, details)];
}

export function pptxImportProperties(
  state: AppState,
  { entities }: { readonly entities: readonly Entity[] },
  file: Pick<File, "name" | "size">,
): Properties {
  const { unsupported = {}, run } = state.pptxImporter ?? {};
  // Compares with undefined, so a time of 0 still counts. Started at 1000, read at 1400 and
  // finished at 2000 gives 1000 in all, 400 for reading and 600 for storing; without a run the
  // three are undefined.
  const between = (from?: number, to?: number) => (from === undefined || to === undefined ? undefined : to - from);
  return {
    format: "pptx",
    fileName: file.name,
    fileSize: file.size,
    importId: run?.id,
    slideCount: entities.filter((entity) => entity.kind === "slide").length,
    styleCount: entities.filter((entity) => entity.kind === "style").length,
    entityCount: entities.length,
    ...blockCounts(entities.filter((entity) => entity.kind === "block")),
    unsupported,
    unsupportedCount: sum(Object.values(unsupported)),
    duration: between(run?.startedAt, run?.finishedAt),
    readDuration: between(run?.startedAt, run?.readAt),
    storeDuration: between(run?.readAt, run?.finishedAt),
  };
}

export function workspaceJoinedEvent(details: {
  readonly workspaceId: WorkspaceId;
  readonly workspaceName: string;
  readonly source?: string;
  readonly joinMethod?: "auto-join-via-document" | "by invitation" | "discovery";
}): AnalyticsEvent {
  // The name must stay the same as in the routing lists and in trackPayload, which uses
  // workspaceId to find the joined workspace.
  return ["workspace/joined", details];
}
