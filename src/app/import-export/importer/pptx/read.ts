/*
 * Opens a presentation package and turns its slides, in the order of the slide list, into blocks.
 * The presentation part supplies what all slides share: size, default text and an id for each
 * slide path. Each slide then leads by relationships to its layout and from there to its master,
 * both of which are read once and reused. Conversion runs one slide at a time and pauses in
 * between.
 */
import { type Master, type Part, readMaster, readPart } from "app/import-export/importer/pptx/masters";
import {
  openPackage,
  type PptxPackage,
  readXmlPart,
  relatedPath,
  relationshipById,
  relationships,
} from "app/import-export/importer/pptx/package";
import { type ImportedSlide, slideToEntities } from "app/import-export/importer/pptx/slides";
import type { Size, Source } from "app/import-export/importer/pptx/types";
import { attribute, child, children, integer } from "app/import-export/importer/pptx/xml";
import { pacer } from "lib/async/pace";
import { AppError } from "lib/error";

export interface ImportedPresentation {
  readonly pptx: PptxPackage;
  readonly slides: readonly ImportedSlide[];
}

/** The format's own, for a file that names none. */
const DEFAULT_SLIDE_SIZE: Size = { cx: 9_144_000, cy: 6_858_000 };

function slideSizeOf(presentation: Element): Size {
  const [cx = 0, cy = 0] = ["cx", "cy"].map((name) => integer(child(presentation, "sldSz"), name));
  // A missing or non-positive side discards both, so the two never come from different sources.
  // The result is safe to divide by.
  return cx > 0 && cy > 0 ? { cx, cy } : DEFAULT_SLIDE_SIZE;
}

/** Many slides share a layout or a master, which is read for the first of them. */
function once<Value>(read: (path: string | undefined) => Value): (path: string | undefined) => Value {
  const known = new Map<string | undefined, Value>();
  return (path) => {
    // Asks `has` rather than testing the value, so that a result of undefined is remembered too.
    if (!known.has(path)) known.set(path, read(path));
    return known.get(path) as Value;
  };
}

/** The slides of a file as blocks; their pictures are still in the package, and their texts not measured. */
export async function readPresentation(
  file: Blob,
  options: Pick<Source, "fonts" | "presets" | "newId">,
): Promise<ImportedPresentation> {
  const pptx = await openPackage(file);
  const path = relatedPath(pptx, "", "officeDocument") ?? "ppt/presentation.xml";
  const presentation = readXmlPart(pptx, path);
  const listed = children(child(presentation, "sldIdLst"), "sldId");
  const paths = listed.map((slide) => relationshipById({ pptx, path }, attribute(slide, "r:id"))?.target ?? "A slide");
  if (paths.length === 0) throw new AppError("The file holds no slides.", { reason: "no-slides" });
  // All ids are given out before any slide is read, so that a link can point to a later slide. As
  // the map is keyed by path, a slide listed twice is imported once, at its first position.
  const source: Source = {
    ...options,
    pptx,
    presentationPath: path,
    slideSize: slideSizeOf(presentation),
    slideIds: new Map(paths.map((slidePath) => [slidePath, options.newId()])),
    defaultText: child(presentation, "defaultTextStyle"),
  };
  // Shared by the slides and by `masterAt`, so both work with the same parts.
  const layoutAt = once((layoutPath) => readPart(source, layoutPath));
  const masterAt = once((masterPath): Master => {
    const related = masterPath === undefined ? [] : relationships(pptx, masterPath);
    const layouts = related.flatMap(({ type, target }) => (type === "slideLayout" && layoutAt(target)) || []);
    return readMaster(masterPath, layouts, source);
  });
  const pause = pacer();
  const slides: ImportedSlide[] = [];
  for (const slidePath of source.slideIds.keys()) {
    const slide: Part = { path: slidePath, root: readXmlPart(pptx, slidePath) };
    const layout = layoutAt(relatedPath(pptx, slidePath, "slideLayout"));
    // Without a layout the master is looked up from the presentation itself.
    const master = masterAt(relatedPath(pptx, layout?.path ?? path, "slideMaster"));
    await pause();
    slides.push(await slideToEntities({ slide, layout, master }, source, pause));
  }
  return { pptx, slides };
}
