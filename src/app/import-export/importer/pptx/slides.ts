/*
 * Turns one slide, with its layout and master, into a slide entity, its style and blocks ordered
 * from lowest to highest. `slideToEntities` derives a context from the three parts, then collects
 * what lies behind: the background picture first, then what master and layout draw, joined and
 * locked in position. The slide's own elements follow on top. Both passes flatten groups with
 * `leaves` and convert through `elementToBlocks`, handing on changed copies of the context. An
 * unsupported element behind the slide ends up in `lost`, while one on the slide itself stays
 * among the blocks as a note.
 */
import { joinDrawings } from "app/import-export/importer/pptx/backdrop";
import { themeColors } from "app/import-export/importer/pptx/colors";
import { centeredBox, parseXfrm } from "app/import-export/importer/pptx/geometry";
import {
  elementsOf,
  type Master,
  type Part,
  placeholderOf,
  placeholderType,
  readPart,
  slideBackground,
} from "app/import-export/importer/pptx/masters";
import { isPackageError, relatedPath } from "app/import-export/importer/pptx/package";
import { pictureToBlocks } from "app/import-export/importer/pptx/pictures";
import { textToHtml } from "app/import-export/importer/pptx/rich-text";
import { shapeToBlocks } from "app/import-export/importer/pptx/shapes";
import { graphicFrameToBlocks } from "app/import-export/importer/pptx/tables";
import { parseTextBody } from "app/import-export/importer/pptx/text-body";
import type { ImportContext, ImportedBlock, Source, UnsupportedKind } from "app/import-export/importer/pptx/types";
import { unsupportedElement } from "app/import-export/importer/pptx/unsupported";
import { attribute, child, children, find, firstOf, flag } from "app/import-export/importer/pptx/xml";
import { isEqual } from "lib/equal";
import { logger } from "lib/logging";
import type { RichTextHtml, SlideEntity, StyleEntity } from "model/types";

export interface ImportedSlide {
  readonly slide: Omit<SlideEntity, "children">;
  readonly style: StyleEntity;
  /** Lowest first. */
  readonly blocks: readonly ImportedBlock[];
  /** What is missing without a note in its place, by a name that is the same on all slides that share it. */
  readonly lost: ReadonlyMap<string, UnsupportedKind>;
}

/**
 * Without a layout, colours, background and placeholders come from the slide and the master alone.
 */
export interface SlideParts {
  readonly slide: Part;
  readonly layout?: Part;
  readonly master: Master;
}

const log = logger("app/import-export/importer");

/**
 * Keyed by tag name without its prefix. `grpSp` and `AlternateContent` need no entry, since
 * `leaves` opens them first; a tag that isn't listed gives no blocks and no note.
 */
const CONVERTERS = new Map<string, typeof shapeToBlocks>([
  ["sp", shapeToBlocks],
  ["cxnSp", shapeToBlocks],
  ["pic", pictureToBlocks],
  ["graphicFrame", graphicFrameToBlocks],
  ["contentPart", (element: Element, context: ImportContext) => unsupportedElement(element, context, "other")],
]);
const DEEPEST_GROUP = 100;

/** The elements that show, without the groups around them. */
function* leaves(
  elements: readonly Element[],
  context: ImportContext,
  depth = 0,
): Iterable<readonly [Element, ImportContext]> {
  // Alternatives count towards the depth as groups do. The error arises while the caller iterates,
  // outside the `try` of `elementToBlocks`, so it ends the whole slide and not just one element.
  if (depth > DEEPEST_GROUP) throw new Error("The groups of a slide lie too deep in each other.");
  for (const element of elements) {
    // The first child holds the non-visual properties. A hidden group is skipped here with all
    // that it contains.
    if (flag(child(children(element)[0], "cNvPr"), "hidden")) continue;
    if (element.localName === "grpSp") {
      // One transform object per group is shared by all elements inside, and `slideToEntities`
      // relies on that identity to tell what moves together. A group without a transform adds
      // nothing to the list.
      const groups = [context.groups, parseXfrm(element) ?? []].flat();
      yield* leaves(children(element), { ...context, groups }, depth + 1);
    } else if (element.localName === "AlternateContent") {
      // Just one branch is read, or the same content would appear twice. The fallback comes first,
      // as it is meant for readers that don't know the extension used in the choice.
      yield* leaves(children(child(element, "Fallback") ?? child(element, "Choice")), context, depth + 1);
    } else yield [element, context];
  }
}

function elementToBlocks(element: Element, context: ImportContext): readonly ImportedBlock[] {
  try {
    return CONVERTERS.get(element.localName)?.(element, context) ?? [];
  } catch (error) {
    // Passed on, so that it ends the import of the slide; any other failure costs one element,
    // which becomes a note.
    if (isPackageError(error)) throw error;
    log.warn("An element could not be converted", error);
    return unsupportedElement(element, context, "other");
  }
}

/** The layout and the master, as far as they show what they have drawn; lowest first. */
function partsBehind({ slide, layout, master }: SlideParts): readonly Part[] {
  // On the slide the flag hides layout and master alike; on the layout it hides the master alone.
  // A missing flag counts as showing.
  if (flag(slide.root, "showMasterSp") === false) return [];
  return [flag(layout?.root, "showMasterSp") === false ? undefined : master.part, layout].filter(
    (part) => part !== undefined,
  );
}

function speakerNotes(context: ImportContext): RichTextHtml | undefined {
  const part = readPart(context, relatedPath(context.pptx, context.path, "notesSlide"));
  const body = elementsOf(part).find((element) => placeholderType(element) === "body");
  if (!part || !body) return undefined;
  // Relationship ids in the notes, such as those of links, count within the notes part and not
  // within the slide.
  const inNotes = { ...context, path: part.path };
  const text = parseTextBody(body, inNotes);
  return text && textToHtml(text, inNotes);
}

function contextOf({ slide, layout, master }: SlideParts, source: Source): ImportContext {
  // A colour mapping on the slide wins over one on the layout; with neither, the master's colours
  // are taken as they are.
  const ownMap = firstOf([slide, layout], (part) => child(part?.root, "clrMapOvr", "overrideClrMapping"));
  const colors = ownMap ? themeColors(master.theme, ownMap) : master.colors;
  return { ...source, colors, typefaces: master.typefaces, style: master.style, path: slide.path, groups: [] };
}

/** `pause` is awaited between the elements. */
export async function slideToEntities(
  parts: SlideParts,
  source: Source,
  pause: () => Promise<void>,
): Promise<ImportedSlide> {
  const { slide, layout, master } = parts;
  const context = contextOf(parts, source);
  const behind: ImportedBlock[] = [];
  const lost = new Map<string, UnsupportedKind>();
  // Without the bands and pictures that a design lays under them, light texts would stand on white.
  function layBehind(name: string, converted: readonly ImportedBlock[]): void {
    for (const imported of converted) {
      // A later loss under the same name replaces the earlier one, so a name counts once.
      if (imported.unsupported) lost.set(name, imported.unsupported);
      else behind.push(imported);
    }
  }
  const { fill, picture } = slideBackground([slide, layout, master.part], context.colors);
  if (picture) {
    const { properties, path } = picture;
    layBehind(
      `${path}#background`,
      pictureToBlocks(properties, { ...context, path }, centeredBox(source.slideSize, 1)),
    );
  }
  for (const part of partsBehind(parts)) {
    // Placeholders in a layout or master are patterns for the slide's own elements; drawn, their
    // prompt texts would appear on the slide.
    const drawn = elementsOf(part).filter((element) => placeholderType(element) === undefined);
    // The index depends on the part alone, so the fourth leaf of a layout is named by its path and
    // `#3` on each slide that shows it. Leaves that give no blocks are counted too.
    for (const [index, [element, around]] of [
      ...leaves(drawn, { ...context, path: part.path, isBehind: true }),
    ].entries()) {
      layBehind(`${part.path}#${index}`, elementToBlocks(element, around));
      await pause();
    }
  }
  // Locked before the slide's own blocks are added, so those stay movable.
  const blocks = joinDrawings(behind).map(
    (imported): ImportedBlock => ({ ...imported, block: { ...imported.block, lock: { type: "position" } } }),
  );
  for (const [element, around] of leaves(elementsOf(slide), context)) {
    const own = { ...around, placeholder: placeholderOf(element, layout, master.part) };
    // Our groups hold no others, so the outermost counts.
    const group = around.groups[0] ?? element;
    // A shape in group B within group A has the transforms A, B and gets A. Outside of groups the
    // element itself serves, which keeps together the several blocks that one element may give.
    blocks.push(...elementToBlocks(element, own).map((imported) => ({ ...imported, group })));
    await pause();
  }
  // A broken slide is still returned, with whatever could be read, and is reported under its own
  // path.
  if (!child(slide.root, "cSld") || find(slide.root, "parsererror")) lost.set(slide.path, "other");
  const isHidden = ["0", "false"].includes(attribute(slide.root, "show") ?? "1");
  // The id comes from `slideIds` where it is known, so that links from other slides meet their
  // target. A gradient takes precedence over a plain colour, and a hidden slide never shows its
  // number.
  return {
    slide: {
      id: source.slideIds.get(slide.path) ?? source.newId(),
      kind: "slide",
      theme: master.style.id,
      ...(fill?.gradient
        ? { backgroundGradient: fill.gradient }
        : // The style's own goes on following it.
          !isEqual(fill?.color, master.style.backgroundColor) && { backgroundColor: fill?.color }),
      notes: speakerNotes(context),
      visibility: isHidden ? "hidden" : undefined,
      showSlideNumber: !isHidden && elementsOf(slide).some((element) => placeholderType(element) === "sldNum"),
    },
    style: master.style,
    blocks,
    lost,
  };
}
