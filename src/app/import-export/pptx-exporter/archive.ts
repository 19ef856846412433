// The packaging that presentations and workbooks share: a zip of parts, their types, and what each refers to.
import { DECLARATION, el, NAMESPACES } from "app/import-export/pptx-exporter/xml";
import { strToU8, Zip, ZipDeflate } from "fflate";

const OFFICE = "application/vnd.openxmlformats-officedocument";
export const officeType = (name: string) => `${OFFICE}.${name}+xml`;
export const PPTX_TYPE = `${OFFICE}.presentationml.presentation`;

const TYPES_BY_EXTENSION = {
  rels: "application/vnd.openxmlformats-package.relationships+xml",
  xml: "application/xml",
  png: "image/png",
  jpeg: "image/jpeg",
  gif: "image/gif",
  fntdata: "application/x-fontdata",
  xlsx: `${OFFICE}.spreadsheetml.sheet`,
};

function relativePath(from: string, to: string): string {
  const [folders, steps] = [from.split("/").slice(0, -1), to.split("/")];
  while (folders.length > 0 && folders[0] === steps[0]) {
    folders.shift();
    steps.shift();
  }
  return [...folders.map(() => ".."), ...steps].join("/");
}

/** A file in the archive, while it is being written. The path "" stands for the package itself. */
export class Part {
  readonly relationships: string[] = [];

  constructor(readonly path: string) {}

  /** Gives the id under which this part knows the other. `type` is a word such as "image", or a whole address. */
  refer(type: string, path: string): string {
    return this.#relate(type, { Target: relativePath(this.path, path) });
  }

  linkTo(url: string): string {
    return this.#relate("hyperlink", { Target: url, TargetMode: "External" });
  }

  #relate(type: string, target: Readonly<Record<string, string>>): string {
    const Id = `rId${this.relationships.length + 1}`;
    const Type = type.includes(":") ? type : `${NAMESPACES.r}/${type}`;
    this.relationships.push(el("Relationship", { Id, Type, ...target }));
    return Id;
  }
}

const BLOB_BYTES = 2 ** 20;

/** Each part is packed when it is added, so no step takes long. */
export class Archive {
  readonly root = new Part("");
  /** Blobs are joined without being copied; the bytes of a whole deck would hold the page. */
  readonly #chunks: Blob[] = [];
  /** Collected up to a blob's worth: joining thousands of small blobs would hold the page too. */
  #waiting: Uint8Array<ArrayBuffer>[] = [];
  #waitingBytes = 0;
  readonly #types: string[] = [];
  readonly #counts = new Map<string, number>();
  readonly #zip = new Zip((error, chunk) => {
    if (error) throw error;
    this.#waiting.push(chunk as Uint8Array<ArrayBuffer>);
    this.#waitingBytes += chunk.length;
    if (this.#waitingBytes > BLOB_BYTES) this.#flush();
  });

  /** "ppt/charts/chart" and "xml" give "ppt/charts/chart1.xml", then "…2.xml". */
  nextPath(stem: string, extension: string): string {
    const number = (this.#counts.get(stem) ?? 0) + 1;
    this.#counts.set(stem, number);
    return `${stem}${number}.${extension}`;
  }

  addPart(part: Part, contentType: string, xml: string): void {
    this.#types.push(el("Override", { PartName: `/${part.path}`, ContentType: contentType }));
    this.#addXml(part.path, xml);
    this.#addRelationships(part);
  }

  /** Pictures and workbooks are packed already: level 0. */
  addBytes(path: string, bytes: Uint8Array, level: 0 | 6 = 0): void {
    const file = new ZipDeflate(path, { level });
    this.#zip.add(file);
    file.push(bytes, true);
  }

  /** The bytes of the file, in pieces. */
  finish(): readonly Blob[] {
    this.#addRelationships(this.root);
    const defaults = Object.entries(TYPES_BY_EXTENSION).map(([Extension, ContentType]) =>
      el("Default", { Extension, ContentType }),
    );
    const xmlns = `${NAMESPACES.package}/content-types`;
    this.#addXml("[Content_Types].xml", el("Types", { xmlns }, defaults, this.#types));
    this.#zip.end();
    this.#flush();
    return this.#chunks;
  }

  #flush(): void {
    this.#chunks.push(new Blob(this.#waiting));
    this.#waiting = [];
    this.#waitingBytes = 0;
  }

  #addXml(path: string, xml: string): void {
    this.addBytes(path, strToU8(DECLARATION + xml), 6);
  }

  #addRelationships({ path, relationships }: Part): void {
    if (relationships.length === 0) return;
    const xmlns = `${NAMESPACES.package}/relationships`;
    this.#addXml(path.replace(/[^/]*$/, "_rels/$&.rels"), el("Relationships", { xmlns }, relationships));
  }
}
