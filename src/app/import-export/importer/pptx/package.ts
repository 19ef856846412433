import { attribute, children, type MaybeElement } from "app/import-export/importer/pptx/xml";
import { readZip, type ZipEntry } from "app/import-export/importer/pptx/zip";
import { reportError } from "app/services/error-reporting";
import { AppError, type ErrorData, errorData } from "lib/error";
import { extensionToMimeType } from "lib/media";

export interface Relationship {
  /** "rId7" */
  readonly id: string;
  /** Last word of the type's address: "slideMaster", "image", "hyperlink". */
  readonly type: string;
  /** Path of the part; of an external one the address as it stands, still to pass readLink. */
  readonly target: string;
  readonly external: boolean;
}

/** An opened file. Its parts go by their paths in the archive: "ppt/slides/slide3.xml". */
export interface PptxPackage {
  /** Of XML and relationship parts. */
  readonly texts: ReadonlyMap<string, string>;
  readonly entries: ReadonlyMap<string, ZipEntry>;
  /** Of the parts that were asked for so far. */
  readonly relationships: Map<string, readonly Relationship[]>;
}

const MAX_ENTRIES = 10_000;
const MAX_PART_BYTES = 100 * 2 ** 20;
const MAX_XML_BYTES = 500 * 2 ** 20;

async function textOf(content: Blob): Promise<string> {
  const bytes = new Uint8Array(await content.arrayBuffer());
  const encoding = bytes[0] === 0xff ? "utf-16le" : bytes[0] === 0xfe ? "utf-16be" : "utf-8";
  return new TextDecoder(encoding).decode(bytes);
}

/** Rejects for what is no archive, and with the reason "too-large" for one that would fill the memory. */
export async function openPackage(file: Blob): Promise<PptxPackage> {
  const entries = await readZip(file, MAX_ENTRIES);
  const texts = new Map<string, string>();
  let room = MAX_XML_BYTES;
  for (const entry of entries.filter(({ name }) => /\.(?:xml|rels)$/.test(name))) {
    const content = await entry.read(Math.min(room, MAX_PART_BYTES));
    room -= content.size;
    texts.set(entry.name, await textOf(content));
  }
  return { texts, entries: new Map(entries.map((entry) => [entry.name, entry])), relationships: new Map() };
}

function refusal(message: string, report: string, data: ErrorData): AppError {
  const error = new AppError(message, { ...data, source: "pptx-importer", reported: true });
  reportError(report, error);
  return error;
}

const noContent = (path: string) =>
  refusal(`${path} has no content.`, `[importer] No content found at path ${path}`, { reason: "no-content", path });

/** It ends the import, where any other error costs only the element that it comes from. */
export function isPackageError(error: unknown): boolean {
  return errorData(error).source === "pptx-importer";
}

/** Its root element. Throws with the reason "no-content" or "malicious-xml". */
export function readXmlPart({ texts }: PptxPackage, path: string): Element {
  const text = texts.get(path);
  if (text === undefined) throw noContent(path);
  if (/<!doctype/i.test(text)) {
    const data = { reason: "malicious-xml", path, length: text.length };
    throw refusal("!DOCTYPE declaration found in XML.", "Malicious xml suspected", data);
  }
  return new DOMParser().parseFromString(text, "application/xml").documentElement;
}

/** For the parts that a presentation can do without. */
export function readOptionalPart(pptx: PptxPackage, path: string | undefined): MaybeElement {
  return path !== undefined && pptx.texts.has(path) ? readXmlPart(pptx, path) : undefined;
}

export async function readMedia({ entries }: PptxPackage, path: string): Promise<File> {
  const content = await entries.get(path)?.read(MAX_PART_BYTES);
  if (!content) throw noContent(path);
  return new File([content], path.slice(path.lastIndexOf("/") + 1), { type: extensionToMimeType(path) });
}

/** A target is relative to the folder of its source, unless it begins with a slash. */
export function resolvePath(folder: string, target: string): string {
  const path: string[] = [];
  for (const segment of `${target.startsWith("/") ? "" : folder}/${target}`.split("/")) {
    if (segment === "..") path.pop();
    else if (segment && segment !== ".") path.push(segment);
  }
  return path.join("/");
}

/** Some programs escape the blanks of a name in the relationship and not in the archive. */
function entryName({ entries }: PptxPackage, path: string): string {
  return entries.has(path) ? path : path.replaceAll("%20", " ");
}

function readRelationships(pptx: PptxPackage, path: string): readonly Relationship[] {
  const folder = path.slice(0, path.lastIndexOf("/") + 1);
  const part = readOptionalPart(pptx, `${folder}_rels/${path.slice(folder.length)}.rels`);
  return children(part, "Relationship").map((element) => {
    const [id = "", type = "", target = ""] = ["Id", "Type", "Target"].map((name) => attribute(element, name));
    const external = attribute(element, "TargetMode") === "External";
    return {
      id,
      type: type.slice(type.lastIndexOf("/") + 1),
      target: external ? target : entryName(pptx, resolvePath(folder, target)),
      external,
    };
  });
}

/** Of a part, in document order; of the package itself under "". */
export function relationships(pptx: PptxPackage, path: string): readonly Relationship[] {
  const found = pptx.relationships.get(path) ?? readRelationships(pptx, path);
  pptx.relationships.set(path, found);
  return found;
}

export function relatedPath(pptx: PptxPackage, path: string | undefined, type: string): string | undefined {
  if (path === undefined) return undefined;
  return relationships(pptx, path).find((related) => related.type === type && !related.external)?.target;
}

export function relationshipById(
  { pptx, path }: { readonly pptx: PptxPackage; readonly path: string },
  id: string | undefined,
): Relationship | undefined {
  return id ? relationships(pptx, path).find((related) => related.id === id) : undefined;
}
