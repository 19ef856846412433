// The parts that every presentation must have beside its slides. Slides say all about themselves, so these are bare.
import { type Archive, officeType, Part } from "app/import-export/pptx-exporter/archive";
import {
  colorValue,
  EMU_PER_INCH,
  identity,
  presetGeometry,
  SLIDE_NAMESPACES,
  slideContent,
} from "app/import-export/pptx-exporter/drawing";
import { accentsOf, textBody } from "app/import-export/pptx-exporter/text";
import { type Content, declare, el, val, wrap } from "app/import-export/pptx-exporter/xml";
import { BLACK, WHITE } from "lib/color";
import { themeChartColors } from "model/chart/core";
import type { ResolvedTheme } from "model/types";

export const SLIDE_MASTER = "ppt/slideMasters/slideMaster1.xml";
export const SLIDE_LAYOUT = "ppt/slideLayouts/slideLayout1.xml";
export const NOTES_MASTER = "ppt/notesMasters/notesMaster1.xml";
/**
 * In EMU, 914,400 to the inch: 7.5 by 10 inches. The notes boxes below fit this page, as 0.75 + 6
 * + 0.75 fills its width.
 */
export const NOTES_SIZE = { cx: 6_858_000, cy: 9_144_000 };
/** Ids of masters and layouts begin here. */
export const MASTER_ID = 2 ** 31;

type Inches = readonly [x: number, y: number, width: number, height: number];

/** With their index, by which a slide's finds its master's. */
const PLACEHOLDERS = {
  sldNum: { idx: 4, box: [9.6, 5.2, 0.4, 0.35] },
  sldImg: { idx: 2, box: [0.75, 0.75, 6, 3.375] },
  body: { idx: 1, box: [0.75, 4.5, 6, 4.75] },
} satisfies Record<string, { idx: number; box: Inches }>;

/**
 * Builds the shape for a master or for a page that follows one. The type and idx written here have
 * to agree on both sides, which is why both come from the table.
 */
export function placeholder(type: keyof typeof PLACEHOLDERS, shapeId: number, text?: Content): string {
  const { idx, box } = PLACEHOLDERS[type];
  // 0.75 inches becomes 685,800 EMU.
  const [x, y, cx, cy] = box.map((inches) => inches * EMU_PER_INCH);
  return wrap(
    "p:sp",
    wrap("p:nvSpPr", identity("Placeholder", { shapeId }), el("p:cNvSpPr"), wrap("p:nvPr", el("p:ph", { type, idx }))),
    wrap("p:spPr", wrap("a:xfrm", el("a:off", { x, y }), el("a:ext", { cx, cy })), presetGeometry("rect")),
    text,
  );
}

const ACCENTS = [1, 2, 3, 4, 5, 6].map((number) => `accent${number}`);
/**
 * A colour map has to name all twelve slots; links and accents simply stand for themselves.
 */
const LINKS_AND_ACCENTS = Object.fromEntries(["hlink", "folHlink", ...ACCENTS].map((name) => [name, name]));
/**
 * For notes: background and text are the theme's lt1 and dk1, which themeXml sets to white and
 * black.
 */
const ON_PAPER = el("p:clrMap", { bg1: "lt1", tx1: "dk1", bg2: "lt2", tx2: "dk2", ...LINKS_AND_ACCENTS });
/**
 * Swaps the pairs, so that bg1 and tx1 on slides are the deck's own background and text colours,
 * held in lt2 and dk2.
 */
const ON_SLIDES = el("p:clrMap", { bg1: "lt2", tx1: "dk2", bg2: "lt1", tx2: "dk1", ...LINKS_AND_ACCENTS });
export const MASTERS_COLORS = wrap("p:clrMapOvr", el("a:masterClrMapping"));

/** What is added in another program then has the deck's colours and font. */
function themeXml(theme: ResolvedTheme, typeface: string): string {
  const link = theme.link.color ?? theme.primaryColor;
  // Slots beyond the chart colours take the link colour: with four colours, accent5 and accent6
  // do.
  const accents = themeChartColors(theme);
  // The keys become elements in this order, which the format prescribes: dark and light pairs,
  // accents, then links. Alpha is set to 1, so theme colours are opaque.
  const colors = Object.entries({
    ...{ dk1: BLACK, lt1: WHITE, dk2: theme.textColor, lt2: theme.backgroundColor },
    ...Object.fromEntries(ACCENTS.map((name, index) => [name, accents[index] ?? link])),
    ...{ hlink: link, folHlink: link },
  }).map(([name, color]) => wrap(`a:${name}`, colorValue({ ...color, a: 1 })));
  const faces = [el("a:latin", { typeface }), el("a:ea", { typeface: "" }), el("a:cs", { typeface: "" })];
  // phClr stands for whichever colour the shape using the style brings along.
  const plain = wrap("a:solidFill", val("a:schemeClr", "phClr"));
  // The format demands at least three entries in each style list, so one plain style is repeated.
  const thrice = (list: string, style: string) => wrap(list, style, style, style);
  const name = "Presentation";
  const elements = wrap(
    "a:themeElements",
    el("a:clrScheme", { name }, colors),
    el("a:fontScheme", { name }, wrap("a:majorFont", faces), wrap("a:minorFont", faces)),
    el(
      "a:fmtScheme",
      { name },
      thrice("a:fillStyleLst", plain),
      thrice("a:lnStyleLst", el("a:ln", { w: 9525 }, plain)),
      thrice("a:effectStyleLst", wrap("a:effectStyle", el("a:effectLst"))),
      thrice("a:bgFillStyleLst", plain),
    ),
  );
  return el("a:theme", { ...declare("a"), name }, elements);
}

/** Gives the path of the slides' theme. */
export function addMasters(archive: Archive, theme: ResolvedTheme, typeface: string): string {
  const [master, layout, notes] = [new Part(SLIDE_MASTER), new Part(SLIDE_LAYOUT), new Part(NOTES_MASTER)];
  // Masters and layouts share one range of ids. The master has 2147483648, so its layout takes
  // 2147483649.
  const layoutId = el("p:sldLayoutId", { id: MASTER_ID + 1, "r:id": master.refer("slideLayout", SLIDE_LAYOUT) });
  layout.refer("slideMaster", SLIDE_MASTER);
  // Each master needs a theme part of its own, though both have the same content. The slides'
  // master comes first in the list, so the first path is the one returned.
  const [slidesTheme = ""] = [master, notes].map((owner) => {
    const part = new Part(archive.nextPath("ppt/theme/theme", "xml"));
    archive.addPart(part, officeType("theme"), themeXml(theme, typeface));
    owner.refer("theme", part.path);
    return part.path;
  });
  // A text body must hold at least one paragraph, even an empty one.
  const noText = textBody(el("a:bodyPr"), el("a:p"));
  // Resolved through the colour map of the page it is on: the deck's background on the slide
  // master, white on the notes master.
  const paper = wrap("a:solidFill", val("a:schemeClr", "bg1"));
  const number = placeholder("sldNum", 2, noText);
  const { markerColor } = accentsOf(theme);
  // Sets the bullet colour of the first level; a theme without a marker colour leaves the body
  // style bare.
  const marker = markerColor && wrap("a:lvl1pPr", wrap("a:buClr", colorValue(markerColor)));
  const textStyles = wrap("p:txStyles", el("p:titleStyle"), el("p:bodyStyle", {}, marker), el("p:otherStyle"));
  const add = (part: Part, type: string, xml: string) =>
    archive.addPart(part, officeType(`presentationml.${type}`), xml);
  add(
    master,
    "slideMaster",
    el(
      "p:sldMaster",
      SLIDE_NAMESPACES,
      slideContent(number, paper),
      ON_SLIDES,
      wrap("p:sldLayoutIdLst", layoutId),
      textStyles,
    ),
  );
  // Has no background or colours of its own and takes both from the master.
  add(
    layout,
    "slideLayout",
    el("p:sldLayout", { ...SLIDE_NAMESPACES, type: "blank" }, slideContent(number), MASTERS_COLORS),
  );
  // Shape ids need to be unique within one part only, so 2 can occur here again.
  const page = slideContent([placeholder("sldImg", 2), placeholder("body", 3, noText)], paper);
  add(notes, "notesMaster", el("p:notesMaster", SLIDE_NAMESPACES, page, ON_PAPER));
  return slidesTheme;
}
