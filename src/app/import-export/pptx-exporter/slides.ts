/*
 * Writes one slide and its page of notes into the archive. `addSlide` builds a context for the
 * slide, starts its blocks side by side through one shared `write`, and waits for them before it
 * adds notes, slide number and the slide's own part. `write` hands out shape ids from a counter
 * and turns a failing block into an `ExportError`, so the rest of the slide is still written.
 * Groups send their members through the same `write`, which keeps ids unique across the slide and
 * reports failures inside groups too.
 */
import { officeType, Part } from "app/import-export/pptx-exporter/archive";
import { exportChart } from "app/import-export/pptx-exporter/charts";
import type { ExportContext } from "app/import-export/pptx-exporter/context";
import type { ExportError } from "app/import-export/pptx-exporter/core";
import {
  clickAction,
  fill,
  groupShape,
  SLIDE_NAMESPACES,
  slideContent,
  solidFill,
} from "app/import-export/pptx-exporter/drawing";
import { MASTERS_COLORS, NOTES_MASTER, placeholder, SLIDE_LAYOUT } from "app/import-export/pptx-exporter/masters";
import { type Paragraph, readParagraphs } from "app/import-export/pptx-exporter/paragraphs";
import { exportEmbed, exportPicture, exportSticker, exportVideo } from "app/import-export/pptx-exporter/pictures";
import { exportShape } from "app/import-export/pptx-exporter/shapes";
import { exportUnsupported } from "app/import-export/pptx-exporter/stand-ins";
import { exportTable } from "app/import-export/pptx-exporter/tables";
import { exportText, listProperties, textBody } from "app/import-export/pptx-exporter/text";
import { type Content, el, escapeXml, wrap } from "app/import-export/pptx-exporter/xml";
import { accentlessIn, numberInk } from "app/text/styles/accents";
import { WHITE } from "lib/color";
import { errorMessage } from "lib/error";
import { fitGroup, memberToSlide } from "model/entities/groups";
import { wholeSlide } from "model/slide-size";
import { slideBackground } from "model/theme/core";
import type { ResolvedBlock, ResolvedGroup, ResolvedSlide } from "model/types";

/**
 * What the slides of a deck share. `addSlide` sets the omitted fields for its slide, and `shapeId`
 * anew for each block.
 */
export type DeckContext = Omit<ExportContext, "part" | "theme" | "ground" | "accentless" | "shapeId">;

/** 1 is the slide's own. */
const FIRST_SHAPE_ID = 2;
/**
 * Last resort, when neither `numberInk` nor the theme's small text gives a colour.
 */
const NUMBER_COLOR = { r: 84, g: 84, b: 101, a: 1 };

/** Nothing: the block is left out. */
async function exportBlock(block: ResolvedBlock, context: ExportContext): Promise<string | undefined> {
  // Some of these writers, such as `exportShape`, are synchronous. Because this function is async,
  // what they throw becomes a rejection, which the `catch` in `addSlide` needs.
  switch (block.type) {
    case "text":
      return exportText(block, context);
    case "shape":
      return exportShape(block, context);
    case "image":
      return exportPicture(block, context);
    case "sticker":
      return exportSticker(block, context);
    case "video":
      return exportVideo(block, context);
    case "embed":
      return exportEmbed(block, context);
    case "table":
      return exportTable(block, context);
    case "chart":
      return exportChart(block, context);
    default:
      return exportUnsupported(block, context);
  }
}

/** Lowest first: the background's picture lies under all others, and covers the slide. */
function stackedChildren({ children, backgroundImage }: ResolvedSlide): ResolvedSlide["children"] {
  // No match, or a match that is a group, leaves the order as it was.
  const background = children.find(({ id }) => id === backgroundImage);
  if (background?.kind !== "block") return children;
  const bare = { frame: wholeSlide, rotation: 0, borderRadius: 0, shadow: undefined, link: undefined };
  // The stripped copy goes first and the original is filtered out, or the picture would be drawn
  // twice.
  return [{ ...background, ...bare }, ...children.filter((child) => child !== background)];
}

type BlockWriter = (block: ResolvedBlock) => ReturnType<typeof exportBlock>;

/** A group with a table comes apart: other programs have none such. */
async function exportGroup(group: ResolvedGroup, shapeId: number, write: BlockWriter): Promise<Content> {
  // Members get slide coordinates before they are written, so they stand in the right place even
  // if the group comes apart below.
  const members = group.children.map((member) => memberToSlide(group, member));
  const shapes = (await Promise.all(members.map(write))).filter((shape) => shape !== undefined);
  // A group needs two shapes. With one member failed out of two, the other stands loose and the
  // group's id goes unused.
  if (shapes.length < 2 || members.some(({ type }) => type === "table")) return shapes;
  // The members already have slide coordinates, hence `wholeSlide` as the frame they are measured
  // in.
  const { frame } = fitGroup({ id: group.id, kind: "group", frame: wholeSlide, children: members });
  return groupShape(frame, shapeId, shapes);
}

function slideNumber(slide: ResolvedSlide, shapeId: number): string {
  const color = solidFill(numberInk(slide) ?? slide.theme.styles["small-text"].color ?? NUMBER_COLOR);
  // A field, so the number follows when slides are moved. The text inside is what it shows until
  // then: index 4 gives "5".
  const field = el(
    "a:fld",
    { id: "{F7021451-1387-4CA6-816F-3879F97B5CBC}", type: "slidenum" },
    el("a:rPr", { sz: 1300 }, color, el("a:latin", { typeface: "Calibri" })),
    wrap("a:t", String(slide.index + 1)),
  );
  return placeholder("sldNum", shapeId, textBody(el("a:bodyPr", { wrap: "none", rIns: 0 }), wrap("a:p", field)));
}

/** Notes keep lists, emphasis and links, and take size and colour from the program that shows them. */
function noteParagraph({ runs, list }: Paragraph, context: ExportContext): string {
  const written = runs.map((run) => {
    if (run === "line-break") return el("a:br");
    const { fontWeight = 400, fontStyle, href } = run.format;
    // A file knows bold or not, so a weight of 500 is bold. Undefined rather than false keeps the
    // attribute for runs that need it.
    const emphasis = { b: fontWeight > 400 || undefined, i: fontStyle === "italic" || undefined };
    return wrap("a:r", el("a:rPr", emphasis, clickAction(href, context)), wrap("a:t", escapeXml(run.text)));
  });
  // No marker colour is passed, so markers take that of the note's text.
  const { indents, marker } = listProperties(list);
  return wrap("a:p", el("a:pPr", indents, marker), written);
}

function addNotes(slide: ResolvedSlide, context: ExportContext): void {
  const part = new Part(context.archive.nextPath("ppt/notesSlides/notesSlide", "xml"));
  // Slide and notes refer to each other: the page of notes points to its master and its slide, and
  // the slide's part points back.
  part.refer("notesMaster", NOTES_MASTER);
  part.refer("slide", context.part.path);
  context.part.refer("notesSlide", part.path);
  // A page of notes may refer to no slide but its own.
  const own = { ...context, part, slidePaths: new Map() };
  const paragraphs = readParagraphs(slide.notes).map((paragraph) => noteParagraph(paragraph, own));
  // Ids are fixed, since this part holds just these two shapes and 1 belongs to the page itself.
  const shapes = [placeholder("sldImg", 2), placeholder("body", 3, textBody(el("a:bodyPr"), paragraphs))];
  const xml = el("p:notes", SLIDE_NAMESPACES, slideContent(shapes), MASTERS_COLORS);
  context.archive.addPart(part, officeType("presentationml.notesSlide"), xml);
}

/** Gives the failures of its blocks; the slide is written without those. */
export async function addSlide(slide: ResolvedSlide, path: string, deck: DeckContext): Promise<readonly ExportError[]> {
  const part = new Part(path);
  part.refer("slideLayout", SLIDE_LAYOUT);
  const { color = WHITE, gradient } = slideBackground(slide);
  // The one colour that translucent table colours are mixed with. A gradient counts as its start;
  // over a picture there is no such colour, and undefined turns the mixing off.
  const ground = slide.backgroundImage ? undefined : (gradient?.start ?? color);
  const accentless = accentlessIn(slide);
  const context = { ...deck, part, theme: slide.theme, ground, accentless, shapeId: FIRST_SHAPE_ID };
  const errors: ExportError[] = [];
  let shapeId = FIRST_SHAPE_ID;
  // `shapeId++` runs when `write` is called, before anything is awaited, so blocks in progress
  // can't share an id. A block, a group of two and another block get 2, 3 (members 4 and 5) and 6.
  const write: BlockWriter = (block) =>
    exportBlock(block, { ...context, shapeId: shapeId++ }).catch((cause) => {
      errors.push({ message: errorMessage(cause), slideId: slide.id, blockId: block.id, cause });
      return undefined;
    });
  // `Promise.all` gives results in the order of the children, whichever finishes first, so the
  // stacking holds.
  const shapes = await Promise.all(
    stackedChildren(slide).map((child) =>
      child.kind === "group" ? exportGroup(child, shapeId++, write) : write(child),
    ),
  );
  // Adds a relationship to the slide's part, so it comes before that part goes into the archive.
  // An error here isn't caught and rejects the whole call.
  addNotes(slide, context);
  // The blocks are done by now, so `shapeId` is the next free id. Coming last puts the number on
  // top.
  const content = slideContent([shapes, slide.showSlideNumber && slideNumber(slide, shapeId)], fill(color, gradient));
  // Slides are shown unless the attribute says otherwise, so it is written for hidden ones alone.
  const show = slide.visibility === "hidden" ? false : undefined;
  const xml = el("p:sld", { ...SLIDE_NAMESPACES, show }, content, MASTERS_COLORS);
  deck.archive.addPart(part, officeType("presentationml.slide"), xml);
  return errors;
}
