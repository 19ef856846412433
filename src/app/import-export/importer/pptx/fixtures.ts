// Small PowerPoint files for tests. Places are px of a slide of 1920 × 1080.
import { parsePresetDefinitions } from "app/import-export/importer/pptx/presets";
import { readPresentation } from "app/import-export/importer/pptx/read";
import { strToU8, zipSync } from "fflate";
import type { FontFamily } from "model/types";
import presetTable from "../../../../../resources/public/pptx-preset-shapes.edn?raw";

/**
 * Contents by their path in the archive. An undefined value is not an empty part: pptxFile drops
 * that path, so a test can take away one of the default parts by naming it.
 */
export type Parts = Record<string, string | Uint8Array | undefined>;
/** By id: the type and the target. */
type Related = Readonly<Record<string, readonly [type: string, target: string]>>;

/**
 * Every string is raw XML that goes in as it is. page reads the shapes, the attributes of the root
 * tag and the background; only pptxFile reads the relations and the name of the layout, so these
 * two do nothing on a master or layout given to design.
 */
export interface SlideSource {
  readonly shapes?: string;
  readonly attributes?: string;
  readonly background?: string;
  readonly related?: Related;
  readonly layout?: string;
}

/**
 * A slide of 1920 × 1080 px is 12,192,000 × 6,858,000 EMU. A point has 12,700 EMU, so one px here
 * is half a point.
 */
export const EMU_PER_PX = 6350;
const OFFICE = "http://schemas.openxmlformats.org/officeDocument/2006/relationships";
const NAMESPACES = `xmlns:a="http://schemas.openxmlformats.org/drawingml/2006/main" xmlns:p="http://schemas.openxmlformats.org/presentationml/2006/main" xmlns:r="${OFFICE}"`;

/**
 * Parsed once when the module loads, and shared by all calls of imported.
 */
export const presets = parsePresetDefinitions(presetTable);

/**
 * The keys are the ids by which the XML of a part refers to its relations, as in r:id or r:embed.
 * The type is only the last segment of the full type name.
 */
export function rels(related: Related): string {
  const lines = Object.entries(related).map(([id, [type, target]]) => {
    // A target that starts with a scheme, like "mailto:", leads out of the file; "slides/0.xml"
    // has none and stays internal.
    const mode = /^\w+:/.test(target) ? ' TargetMode="External"' : "";
    return `<Relationship Id="${id}" Type="${OFFICE}/${type}" Target="${target}"${mode}/>`;
  });
  return `<Relationships xmlns="http://schemas.openxmlformats.org/package/2006/relationships">${lines.join("")}</Relationships>`;
}

/**
 * The box is x, y, width and height in px. With `inner` the transform is that of a group, and
 * `inner` is the part of its members' space that fills the box. The box 100, 100, 800, 400 gets
 * the offset 635000, 635000 and the extent 5080000, 2540000.
 */
export function xfrm(box: readonly number[], attributes = "", inner?: readonly number[]): string {
  const rect = (offset: string, extent: string, given: readonly number[]) => {
    // The format wants whole numbers here: a third of a px becomes 2117.
    const [x, y, cx, cy] = given.map((px) => Math.round(px * EMU_PER_PX));
    return `<a:${offset} x="${x}" y="${y}"/><a:${extent} cx="${cx}" cy="${cy}"/>`;
  };
  return `<a:xfrm ${attributes}>${rect("off", "ext", box)}${inner ? rect("chOff", "chExt", inner) : ""}</a:xfrm>`;
}

export const place = xfrm([100, 100, 800, 400]);
export const preset = (name: string, guides = "") =>
  `<a:prstGeom prst="${name}"><a:avLst>${guides}</a:avLst></a:prstGeom>`;
export const solid = (hex: string) => `<a:solidFill><a:srgbClr val="${hex}"/></a:solidFill>`;
/**
 * The text isn't escaped, so an ampersand or an angle bracket has to come as an entity. `inner`
 * holds children of the run's properties, such as a fill.
 */
export const run = (text: string, attributes = "", inner = "") =>
  `<a:r><a:rPr ${attributes}>${inner}</a:rPr><a:t>${text}</a:t></a:r>`;
/**
 * The properties must come before the runs, as the format wants them first in a paragraph.
 */
export const paragraph = (runs: string, properties = "") => `<a:p>${properties}${runs}</a:p>`;
export const words = (text: string) => paragraph(run(text));

export function shape(
  properties: string,
  paragraphs = "",
  { mark = "", style = "", body = "<a:bodyPr/>" } = {},
): string {
  // Without paragraphs the shape has no text body at all, and `body` has no effect.
  const text = paragraphs && `<p:txBody>${body}${paragraphs}</p:txBody>`;
  // `mark` holds the attributes of the placeholder element; when it is empty the element is
  // missing and the shape is an ordinary one.
  return `<p:sp><p:nvSpPr><p:cNvPr id="2" name=""/><p:cNvSpPr/><p:nvPr>${mark && `<p:ph ${mark}/>`}</p:nvPr></p:nvSpPr><p:spPr>${properties}</p:spPr>${style}${text}</p:sp>`;
}

/**
 * The transform should come from xfrm with its `inner` box, or the members' places are not mapped
 * into the group.
 */
export const group = (transform: string, members: string) =>
  `<p:grpSp><p:nvGrpSpPr><p:cNvPr id="3" name=""/><p:cNvGrpSpPr/><p:nvPr/></p:nvGrpSpPr><p:grpSpPr>${transform}</p:grpSpPr>${members}</p:grpSp>`;

/**
 * The id must be a key of the slide's `related`, which says where the image lies. `crop` holds
 * attributes, while `more` holds elements.
 */
export const picture = (id: string, properties = place, crop = "", more = "") =>
  `<p:pic><p:nvPicPr><p:cNvPr id="4" name=""/><p:cNvPicPr/><p:nvPr>${more}</p:nvPr></p:nvPicPr><p:blipFill><a:blip r:embed="${id}"/><a:srcRect ${crop}/><a:stretch><a:fillRect/></a:stretch></p:blipFill><p:spPr>${properties}</p:spPr></p:pic>`;

/**
 * A graphic frame has its transform in the namespace of presentations, so the tag that xfrm writes
 * is renamed, at its start and its end; the offset and extent inside keep their prefix.
 */
export const graphic = (kind: string, content = "", transform = place) =>
  `<p:graphicFrame><p:nvGraphicFramePr><p:cNvPr id="5" name=""/><p:cNvGraphicFramePr/><p:nvPr/></p:nvGraphicFramePr>${transform.replaceAll("a:xfrm", "p:xfrm")}<a:graphic><a:graphicData uri="http://schemas.openxmlformats.org/drawingml/2006/${kind}">${content}</a:graphicData></a:graphic></p:graphicFrame>`;

export const cell = (text: string, properties = "", attributes = "") =>
  `<a:tc><a:txBody><a:bodyPr/>${words(text)}</a:txBody><a:tcPr ${attributes}>${properties}</a:tcPr></a:tc>`;

/**
 * Takes cells made by `cell`. The columns are counted from the first row; each is 240 px wide, and
 * each row 108 px high.
 */
export function table(rows: readonly (readonly string[])[], properties = "<a:tblPr/>"): string {
  const grid = rows[0]?.map(() => `<a:gridCol w="${240 * EMU_PER_PX}"/>`).join("");
  const lines = rows.map((cells) => `<a:tr h="${108 * EMU_PER_PX}">${cells.join("")}</a:tr>`).join("");
  return graphic("table", `<a:tbl>${properties}<a:tblGrid>${grid}</a:tblGrid>${lines}</a:tbl>`);
}

/**
 * `root` is the tag's local name, such as "sld" or "sldMaster". `more` follows the common slide
 * data, where a master has its colour map and text styles.
 */
export function page(root: string, { shapes = "", attributes = "", background = "" }: SlideSource, more = ""): string {
  // A shape tree is itself a group and has to start with its own properties, before any shape.
  const tree = `<p:nvGrpSpPr><p:cNvPr id="1" name=""/><p:cNvGrpSpPr/><p:nvPr/></p:nvGrpSpPr><p:grpSpPr/>${shapes}`;
  // Without a background there is no element for it, which lets slideBackground go on to the
  // layout and the master.
  return `<p:${root} ${NAMESPACES} ${attributes}><p:cSld>${background && `<p:bg>${background}</p:bg>`}<p:spTree>${tree}</p:spTree></p:cSld>${more}</p:${root}>`;
}

/**
 * Its name becomes that of the imported style, and its major font is what "+mj-lt" in the master's
 * title style refers to.
 */
function theme(): string {
  const colors = { dk1: "101010", lt1: "FFFFFF", dk2: "44546A", lt2: "E7E6E6", accent1: "4472C4", hlink: "0563C1" };
  const slots = Object.entries(colors).map(([slot, hex]) => `<a:${slot}><a:srgbClr val="${hex}"/></a:${slot}>`);
  const fonts =
    '<a:majorFont><a:latin typeface="Lora"/></a:majorFont><a:minorFont><a:latin typeface="Arial"/></a:minorFont>';
  return `<a:theme ${NAMESPACES} name="Harbour"><a:themeElements><a:clrScheme name="">${slots.join("")}</a:clrScheme><a:fontScheme name="">${fonts}</a:fontScheme></a:themeElements></a:theme>`;
}

/** A master with its one layout. Titles have 48 points, and bodies 24 and bullets. */
export function design(
  name: string,
  options: { master?: SlideSource; layout?: SlideSource; dark?: boolean } = {},
): Parts {
  // A dark design leaves the theme alone and maps the names the other way round: bg1 to dk1 and
  // tx1 to lt1.
  const [ground, ink] = options.dark ? ["dk", "lt"] : ["lt", "dk"];
  const colorMap = `<p:clrMap bg1="${ground}1" tx1="${ink}1" bg2="${ground}2" tx2="${ink}2" accent1="accent1" hlink="hlink"/>`;
  // 300000 is 300 percent, in thousandths of a percent, which is more than the line height that
  // masterStyle lets through.
  const title =
    '<a:lvl1pPr algn="ctr"><a:lnSpc><a:spcPct val="300000"/></a:lnSpc><a:defRPr sz="4800" b="1"><a:latin typeface="+mj-lt"/></a:defRPr></a:lvl1pPr>';
  // The index gives the level: 24 points for lvl1pPr, 12 for lvl2pPr.
  const body = [2400, 1200].map(
    (size, level) => `<a:lvl${level + 1}pPr><a:buChar char="•"/><a:defRPr sz="${size}"/></a:lvl${level + 1}pPr>`,
  );
  const styles = `<p:txStyles><p:titleStyle>${title}</p:titleStyle><p:bodyStyle>${body.join("")}</p:bodyStyle></p:txStyles>`;
  const places =
    shape(xfrm([100, 40, 1720, 200]), words("Title"), { mark: 'type="title"' }) +
    shape(xfrm([100, 300, 1720, 700]), words("Body"), { mark: 'type="body" idx="1"' });
  // The standard places come first, and placeholderOf takes the master's first match, so a title
  // or body among the given shapes doesn't replace them.
  const master = { ...options.master, shapes: places + (options.master?.shapes ?? "") };
  // The relation id "layout" must be the same in the master's list and its relationships. All
  // designs point to the one theme that pptxFile adds.
  return {
    [`ppt/slideMasters/${name}.xml`]: page(
      "sldMaster",
      master,
      `${colorMap}<p:sldLayoutIdLst><p:sldLayoutId id="2147483649" r:id="layout"/></p:sldLayoutIdLst>${styles}`,
    ),
    [`ppt/slideMasters/_rels/${name}.xml.rels`]: rels({
      theme: ["theme", "../theme/theme.xml"],
      layout: ["slideLayout", `../slideLayouts/${name}.xml`],
    }),
    [`ppt/slideLayouts/${name}.xml`]: page("sldLayout", options.layout ?? {}),
    [`ppt/slideLayouts/_rels/${name}.xml.rels`]: rels({ master: ["slideMaster", `../slideMasters/${name}.xml`] }),
  };
}

/**
 * The ids slide0, slide1 and so on must be matched by the relationships of the presentation. The
 * numeric ids start at 256, the lowest that the format allows.
 */
export function presentation(slideCount: number, [width, height]: readonly [number, number] = [1920, 1080]): string {
  // Of "r:id" and "id", the parser of the unit tests keeps only the first.
  const list = Array.from({ length: slideCount }, (_, index) => `<p:sldId r:id="slide${index}" id="${256 + index}"/>`);
  return `<p:presentation ${NAMESPACES}><p:sldIdLst>${list.join("")}</p:sldIdLst><p:sldSz cx="${width * EMU_PER_PX}" cy="${height * EMU_PER_PX}"/></p:presentation>`;
}

/** `parts` come on top; one without content is left out. */
export function pptxFile(slides: readonly SlideSource[], parts: Parts = {}): Uint8Array<ArrayBuffer> {
  // Targets are relative to the folder of the presentation, so these lead to ppt/slides/0.xml and
  // so on.
  const listed = slides.map((_, index) => [`slide${index}`, ["slide", `slides/${index}.xml`]]);
  // Masters are not listed in the presentation; they are reached from a slide through its layout.
  // The table styles are announced, but their part is there only if `parts` brings it.
  const all: Parts = {
    "_rels/.rels": rels({ main: ["officeDocument", "ppt/presentation.xml"] }),
    "ppt/presentation.xml": presentation(slides.length),
    "ppt/_rels/presentation.xml.rels": rels({
      ...Object.fromEntries(listed),
      styles: ["tableStyles", "tableStyles.xml"],
    }),
    "ppt/theme/theme.xml": theme(),
    ...design("main"),
  };
  for (const [index, slide] of slides.entries()) {
    // A name other than "main" needs the parts of a design of that name in `parts`.
    const layout = ["slideLayout", `../slideLayouts/${slide.layout ?? "main"}.xml`] as const;
    all[`ppt/slides/${index}.xml`] = page("sld", slide);
    // The slide's own relations come last, so one with the id "layout" replaces the default.
    all[`ppt/slides/_rels/${index}.xml.rels`] = rels({ layout, ...slide.related });
  }
  // `parts` has to be spread last to replace defaults, also with undefined, which is then filtered
  // out. Text is encoded as UTF-8; bytes go in unchanged, for other encodings and for images.
  const present = Object.entries({ ...all, ...parts }).flatMap(([path, content]) =>
    content === undefined ? [] : [[path, typeof content === "string" ? strToU8(content) : content]],
  );
  return new Uint8Array(zipSync(Object.fromEntries(present)));
}

/** Needs a `DOMParser`. */
export async function imported(bytes: Uint8Array<ArrayBuffer>, fonts: readonly FontFamily[] = []) {
  // Block and slide ids are random, so tests can't compare them with fixed values.
  return (await readPresentation(new Blob([bytes]), { fonts, presets, newId: () => crypto.randomUUID() })).slides;
}
