/*
 * Turns drafts of slides into the flat map of entities, by id, that a deck is stored as. `slide`
 * collects a style and its parts; `deckEntities` numbers the slides, and `slideEntities` and
 * `partEntities` expand them. Parents name their children by id only, and both sides compute these
 * ids separately from the same key and position, so the two computations must stay equal. Nothing
 * is random: the same key and drafts give the same ids.
 */
import { type DemoPerson, demoEditorId, seedId } from "backend/seed/cast";
import { type Draft, flatten, type GroupDraft, type Hex, type Nested, rgb } from "backend/seed/compose/draft";
import { richText } from "backend/seed/compose/markup";
import { image, type Picture } from "backend/seed/compose/media";
import type { DeckStory } from "backend/seed/store-deck";
import { contrastColor, isReadable } from "lib/color";
import { canHoldText } from "model/block/core";
import { fitGroup } from "model/entities/groups";
import { wholeSlide } from "model/slide-size";
import type {
  Block,
  ClipEntity,
  DocumentEntity,
  DocumentId,
  Entity,
  EntityMap,
  ImageBlock,
  SlideEntity,
  SlideId,
  StyleEntity,
} from "model/types";

type Part = Draft | GroupDraft;

export interface SlideOptions
  extends Pick<SlideEntity, "layout" | "status" | "visibility" | "showSlideNumber" | "backgroundGradient"> {
  /** In place of the style's. */
  readonly ground?: Hex;
  /** Fills the slide, under everything. */
  readonly backdrop?: Picture;
  /** Over the backdrop, so that words can be read on it. */
  readonly shade?: Pick<ImageBlock, "overlayColor" | "overlayOpacity">;
  /**
   * Stored as rich text. An empty text counts as given; only undefined leaves the notes out.
   */
  readonly notes?: string;
  /**
   * Becomes this person's editor in the "vesper" workspace, the default of `demoEditorId`.
   */
  readonly assignee?: DemoPerson;
  readonly clip?: ClipEntity;
}

export interface SlideDraft extends SlideOptions {
  readonly style: StyleEntity;
  /** Lowest first. */
  readonly parts: readonly Part[];
}

/**
 * Nested lists let a helper contribute several parts at once. They are flattened here, since a
 * part's position decides its id and what it covers.
 */
export function slide(style: StyleEntity, parts: Nested<Part>, options?: SlideOptions): SlideDraft {
  return { style, parts: flatten<Part>(parts), ...options };
}

export function deckId(key: string): DocumentId {
  return seedId("deck", key);
}

/** By their number in the deck as it was made, from 1. */
export function slideIds(key: string): (number: number) => SlideId {
  return (number) => seedId("slide", key, String(number));
}

/** The style's colour is for words on its own fill. A card has another one, and somebody may write in it. */
function withReadableWords<Some extends Draft>(part: Some, { styles, textColor }: StyleEntity): Some {
  // Left alone are parts with a text colour of their own and fills less than half opaque, where
  // what lies behind shows through: alpha 0.4 is skipped, 0.5 is checked.
  if (part.type !== "shape" || part.textColor || !part.fillColor || part.fillColor.a < 0.5) return part;
  const ground = part.fillColor;
  // In order of preference: the style's colour for shapes, then its general one. If neither is
  // readable on the fill, `contrastColor` supplies one.
  const colors = [styles?.shape?.textColor, textColor].filter((color) => color !== undefined);
  const own = colors.find((color) => isReadable(color, ground)) ?? contrastColor(ground);
  // When the preferred colour is readable, nothing is written and the part keeps following its
  // style. `===` compares by identity, which works because `own` was picked out of `colors`.
  return !canHoldText(part.shapeType) || own === colors[0] ? part : { ...part, textColor: own };
}

/** The part's own entity comes first. */
function partEntities(part: Part, id: string, style: StyleEntity): readonly Entity[] {
  if (!("members" in part)) return [{ ...withReadableWords(part, style), id, kind: "block" }];
  const members = part.members.map(
    (member, index): Block => ({ ...withReadableWords(member, style), id: seedId(id, `${index}`), kind: "block" }),
  );
  // The group starts as large as the slide. From here on only the frame and children that
  // `fitGroup` returns count; mixing them with `members` from above could misplace the blocks.
  const { frame, children } = fitGroup({ id, kind: "group", frame: wholeSlide, children: members });
  return [
    { id, kind: "group", frame, rotation: part.rotation, children: children.map((child) => child.id) },
    ...children,
  ];
}

function slideEntities(draft: SlideDraft, id: SlideId): readonly Entity[] {
  // What is taken out here is converted below or becomes entities of its own. The rest lands on
  // the slide entity unchanged, as would any option added later and not named here.
  const { style, parts, ground, backdrop, shade, notes, assignee, clip, ...options } = draft;
  // Fonts are stored as entities of their own, so the stored style goes without them.
  const { fonts = [], ...storedStyle } = style;
  // The backdrop takes index 0, where `backgroundImage` looks for it, and moves the other parts up
  // by one: `parts[0]` then has the id `childId(id, 1)`.
  const all = backdrop ? [image(backdrop, [0, 0, 1920, 1080], shade), ...parts] : parts;
  const entity: SlideEntity = {
    ...options,
    id,
    kind: "slide",
    theme: style.id,
    children: all.map((_, index) => childId(id, index)),
    backgroundColor: ground && rgb(ground),
    backgroundImage: backdrop && childId(id, 0),
    notes: notes === undefined ? undefined : richText(notes),
    assignee: assignee && demoEditorId(assignee),
    clips: clip && [clip.id],
  };
  // Slides that share a style each list it and its fonts again; `deckEntities` keeps one entity
  // for each id.
  return [
    entity,
    storedStyle,
    ...fonts.map((font): Entity => ({ ...font, kind: "font" })),
    ...(clip ? [clip] : []),
    ...all.flatMap((part, index) => partEntities(part, childId(id, index), style)),
  ];
}

/** Of the slide's parts, lowest first; a backdrop is the first. */
export function childId(slideId: SlideId, index: number): string {
  return seedId(slideId, `${index}`);
}

/** `key` names the deck for good: the ids of all that is in it follow from it. */
export function deckEntities(
  key: string,
  document: Pick<DocumentEntity, "id" | "template">,
  slides: Nested<SlideDraft>,
): EntityMap {
  const [slideId, drafts] = [slideIds(key), flatten<SlideDraft>(slides)];
  // Index 0 becomes slide number 1. Ids follow position, so a draft inserted in front shifts the
  // ids of all slides after it, and of their parts.
  const entities: readonly Entity[] = [
    { ...document, kind: "document", slides: drafts.map((_, index) => slideId(index + 1)) },
    ...drafts.flatMap((draft, index) => slideEntities(draft, slideId(index + 1))),
  ];
  // For equal ids the last entity wins. That merges repeated styles and fonts, but two different
  // entities must never share an id.
  return Object.fromEntries(entities.map((entity) => [entity.id, entity]));
}

/**
 * For a document that needs nothing but its id; one with a `template` goes to `deckEntities`
 * directly.
 */
export function deck(
  key: string,
  story: Omit<DeckStory, "documentId" | "entities">,
  slides: Nested<SlideDraft>,
): DeckStory {
  const document = { id: deckId(key) };
  return { ...story, documentId: document.id, entities: deckEntities(key, document, slides) };
}
