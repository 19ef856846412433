/*
 * Turns nested parts into a slide's draft, and keeps what a layout needs to know about them.
 * `page` flattens the parts once, and their order then serves as drawing order, as the measure of
 * what lies below a text, and as the number in a block's id. Roles and repeats are stripped from
 * the draft and come back in `annotation`, once the slide's id is known.
 */
import { childId, type SlideDraft, type SlideOptions, slide } from "backend/seed/compose/deck";
import { type Draft, flatten, type Nested } from "backend/seed/compose/draft";
import { image } from "backend/seed/compose/media";
import { inked } from "backend/seed/templates/kit/cards";
import { fitted } from "backend/seed/templates/kit/measure";
import type { SlideType } from "model/slide-types";
import type { BlockId, SlideId, StyleEntity } from "model/types";

type Role = "decorative" | "headers" | "footer";

/** A block with what layout suggestions need to know of it. */
export type Part = Draft & {
  readonly role?: Role;
  /**
   * `series` is compared by identity: two rows over the same array on one slide become one group.
   */
  readonly repeats?: { readonly series: object; readonly index: number };
};

/** A slide's annotation with lists for its sets. */
export type ListedAnnotation = Readonly<Record<Role, readonly BlockId[]>> & {
  readonly slideType: readonly SlideType[];
  readonly groups: readonly (readonly (readonly BlockId[])[])[];
};

export interface Page {
  readonly draft: SlideDraft;
  /** Their frames are the room that the design leaves them. */
  readonly texts: readonly (Draft<"text"> & Pick<Part, "repeats">)[];
  annotation(slideId: SlideId): ListedAnnotation;
}

function cast(role: Role) {
  return (...parts: readonly Nested<Part>[]) => flatten<Part>(parts).map((part): Part => ({ ...part, role }));
}

export const ornament = cast("decorative");
export const runningHead = cast("headers");
export const runningFoot = cast("footer");

function groupings(parts: readonly (Part & { readonly id: BlockId })[]): ListedAnnotation["groups"] {
  const all = new Map<object, BlockId[][]>();
  for (const { id, repeats } of parts) {
    if (!repeats) continue;
    const items = all.get(repeats.series) ?? [];
    // One item may draw several blocks, so ids are added to its list and don't replace it.
    items[repeats.index] = [...(items[repeats.index] ?? []), id];
    all.set(repeats.series, items);
  }
  return [...all.values()];
}

/** The cards, rules and numbers of a row of items are the design's, whatever the items say. */
function roleOf(part: Part): Role | undefined {
  if (part.role || !part.repeats || (part.type !== "shape" && part.type !== "text")) return part.role;
  const words = part.body?.replace(/<[^>]*>/g, "") ?? "";
  const { index } = part.repeats;
  // For index 1 these are "", "2", "02" and "II". From the sixth item on there is no Roman
  // numeral, and the `undefined` matches nothing.
  const numerals = ["", `${index + 1}`, `0${index + 1}`, ["I", "II", "III", "IV", "V"][index]];
  return numerals.includes(words) ? "decorative" : undefined;
}

/** An outline all over the slide leaves most of it open: the words are on the slide's own colour. */
const isCard = (part: Part) => part.role !== "decorative" || part.type !== "shape" || part.shapeType !== "custom-shape";

export function page(
  style: StyleEntity,
  nested: Nested<Part>,
  { type = "content", ...options }: SlideOptions & { readonly type?: SlideType } = {},
): Page {
  const parts = flatten<Part>(nested);
  const backdrop = options.backdrop ? [image(options.backdrop, [0, 0, 1920, 1080])] : [];
  const below = (index: number) => [...backdrop, ...parts.slice(0, index).filter(isCard)];
  // `inked` goes first, as it looks for the card with the middle of the whole room. `fitted` then
  // shrinks the frame to the lines.
  const blocks = parts.map(({ role: _role, repeats: _repeats, ...block }, index) =>
    block.type === "text" ? fitted(inked(block, below(index), style), style) : block,
  );
  // A backdrop takes the id 0 and moves the parts up by one.
  const first = options.backdrop ? 1 : 0;
  return {
    draft: slide(style, blocks, options),
    texts: parts.filter((part) => part.type === "text"),
    annotation(slideId) {
      const placed = parts.map((part, index) => ({ ...part, id: childId(slideId, first + index) }));
      const having = (role: Role) => placed.flatMap((part) => (roleOf(part) === role ? part.id : []));
      return {
        slideType: [type],
        decorative: [...(options.backdrop ? [childId(slideId, 0)] : []), ...having("decorative")],
        headers: having("headers"),
        footer: having("footer"),
        groups: groupings(placed),
      };
    },
  };
}
