/*
 * Builds the whole presentation file in memory from a document's entities. Slide paths are fixed
 * first, then the slides are written one by one, and after them the masters, fonts, main part and
 * properties. The slides share a deck context, through which they store pictures, ask for
 * typefaces and note unsupported blocks. The order counts: fonts can be embedded only once all
 * text has asked for its typeface, and the archive is finished last.
 */
import { Archive, officeType, Part, PPTX_TYPE } from "app/import-export/pptx-exporter/archive";
import type { Loaders, PictureRequest } from "app/import-export/pptx-exporter/context";
import type { ExportError, PptxExport, PptxExportResult } from "app/import-export/pptx-exporter/core";
import { SLIDE_NAMESPACES, SLIDE_SIZE } from "app/import-export/pptx-exporter/drawing";
import { embedFonts } from "app/import-export/pptx-exporter/fonts";
import { addMasters, MASTER_ID, NOTES_MASTER, NOTES_SIZE, SLIDE_MASTER } from "app/import-export/pptx-exporter/masters";
import { addSlide, type DeckContext } from "app/import-export/pptx-exporter/slides";
import { el, escapeXml, NAMESPACES, wrap } from "app/import-export/pptx-exporter/xml";
import { builtInFamily, isUsableFamily } from "app/slides/fonts/core";
import { pacer } from "lib/async/pace";
import { entry } from "lib/config";
import { entitiesOfKind, slideIdsOf } from "model/entities/read";
import { resolveSlide } from "model/presentation/resolve";
import { familiesByCssName } from "model/text-style";
import { defaultTheme } from "model/theme/core";
import type { BlockId, FontFamily, FontFamilyName } from "model/types";

/**
 * The format reserves lower numbers, so slides get 256, 257 and so on.
 */
const FIRST_SLIDE_ID = 256;

/**
 * Stores each distinct picture once, however many blocks show it.
 */
function pictureStore(archive: Archive, loaders: Loaders): DeckContext["picture"] {
  const stored = new Map<string, ReturnType<DeckContext["picture"]>>();
  async function store(request: PictureRequest) {
    const { bytes, extension, ratio } = await loaders.picture(request);
    // Taken after loading, because only then is the extension known; a failed load uses up no
    // path.
    const path = archive.nextPath("ppt/media/image", extension);
    archive.addBytes(path, bytes);
    return { path, ratio };
  }
  return (request) => {
    const key = JSON.stringify(request);
    const picture = stored.get(key) ?? store(request);
    // The promise is kept, not its result, so a request made during the first load joins it. A
    // failure is kept as well: the same picture fails again without another download.
    stored.set(key, picture);
    return picture;
  };
}

/** `used` gathers the families whose names have been asked for. */
function typefaces({ entities, fonts }: PptxExport) {
  const uploaded = familiesByCssName([...fonts, ...entitiesOfKind(entities, "font")].filter(isUsableFamily));
  const used = new Set<FontFamily>();
  function typeface(name: FontFamilyName): string {
    // Built-in families win over uploaded ones of the same name. An unknown name goes into the
    // file as it is, but isn't gathered for embedding.
    const family = builtInFamily(name) ?? uploaded.get(name);
    if (family) used.add(family);
    return String(family?.fontFamily ?? name);
  }
  return { used, typeface };
}

function addProperties(archive: Archive, title: string): void {
  const [core, app] = [new Part("docProps/core.xml"), new Part("docProps/app.xml")];
  archive.root.refer(`${NAMESPACES.package}/relationships/metadata/core-properties`, core.path);
  archive.root.refer("extended-properties", app.path);
  const names = {
    "xmlns:cp": `${NAMESPACES.package}/metadata/core-properties`,
    "xmlns:dc": "http://purl.org/dc/elements/1.1/",
  };
  const coreType = "application/vnd.openxmlformats-package.core-properties+xml";
  archive.addPart(core, coreType, el("cp:coreProperties", names, wrap("dc:title", escapeXml(title))));
  const company = entry("pptx-export-company");
  // The namespace differs from that of relationships in its last word only.
  const xmlns = NAMESPACES.r.replace("relationships", "extended-properties");
  const properties = el("Properties", { xmlns }, company && wrap("Company", escapeXml(company)));
  archive.addPart(app, officeType("extended-properties"), properties);
}

/** Blocks that fail are left out and told of; any other failure is thrown. */
export async function exportPresentation(
  request: PptxExport,
  loaders: Loaders,
): Promise<Pick<PptxExportResult, "errors" | "unsupported"> & { readonly file: Blob }> {
  const { entities, documentId } = request;
  const archive = new Archive();
  const order = slideIdsOf(entities, documentId);
  // Each slide has its path before any is written, so a link can lead to a later slide.
  const slidePaths = new Map(order.map((id) => [id, archive.nextPath("ppt/slides/slide", "xml")]));
  const { used, typeface } = typefaces(request);
  const unsupported = new Set<BlockId>();
  const picture = pictureStore(archive, loaders);
  const { posterUrl, textWidth } = loaders;
  const deck = { archive, slidePaths, typeface, picture, posterUrl, textWidth, unsupported };
  const errors: ExportError[] = [];
  // Awaited between slides, so that a long deck doesn't hold the page in one go.
  const pace = pacer();
  for (const [id, path] of slidePaths) {
    const slide = resolveSlide(entities, id, order);
    // addSlide returns the errors of its blocks, which lets the loop go on after a failed one.
    if (slide) errors.push(...(await addSlide(slide, path, deck)));
    await pace();
  }

  const main = new Part("ppt/presentation.xml");
  // The first slide's theme stands for the deck's; the default serves if that slide doesn't
  // resolve.
  const theme = resolveSlide(entities, order[0] ?? "", order)?.theme ?? defaultTheme;
  // Asking for the typeface also adds the theme's font to the used ones, so this must precede
  // embedFonts.
  main.refer("theme", addMasters(archive, theme, typeface(theme.fontFamily)));
  const slideIds = [...slidePaths.values()].map((path, index) =>
    el("p:sldId", { id: FIRST_SLIDE_ID + index, "r:id": main.refer("slide", path) }),
  );
  const fonts = request.embedFonts && (await embedFonts(used, archive, main, loaders));
  // The format fixes the order of these children: masters, notes master, slides, the two sizes,
  // then fonts.
  const xml = el(
    "p:presentation",
    { ...SLIDE_NAMESPACES, embedTrueTypeFonts: fonts ? true : undefined },
    wrap("p:sldMasterIdLst", el("p:sldMasterId", { id: MASTER_ID, "r:id": main.refer("slideMaster", SLIDE_MASTER) })),
    wrap("p:notesMasterIdLst", el("p:notesMasterId", { "r:id": main.refer("notesMaster", NOTES_MASTER) })),
    wrap("p:sldIdLst", slideIds),
    el("p:sldSz", SLIDE_SIZE),
    el("p:notesSz", NOTES_SIZE),
    fonts,
  );
  const settings = new Part("ppt/presProps.xml");
  main.refer("presProps", settings.path);
  archive.addPart(settings, officeType("presentationml.presProps"), el("p:presentationPr", SLIDE_NAMESPACES));
  archive.addPart(main, officeType("presentationml.presentation.main"), xml);
  archive.root.refer("officeDocument", main.path);
  addProperties(archive, request.title);
  // Unsupported blocks are a set of ids, so a block noted twice counts once.
  return { file: new Blob([...archive.finish()], { type: PPTX_TYPE }), errors, unsupported: unsupported.size };
}
