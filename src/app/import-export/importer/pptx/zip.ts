// Reads by the archive's directory and in small steps, so that an entry is stopped as soon as it grows too large.
import { Inflate } from "fflate";
import { pacer } from "lib/async/pace";
import { AppError } from "lib/error";

export interface ZipEntry {
  readonly name: string;
  /** Rejects with the reason "too-large" once there are more bytes than `limit`, whatever the archive has promised. */
  read(limit: number): Promise<Blob>;
}

const END_OF_DIRECTORY = 0x06054b50;
const DIRECTORY_ENTRY = 0x02014b50;
const LONGEST_END = 22 + 0xffff;
/** Stands for a number that is given with 64 bits elsewhere. */
const WIDE = 0xffffffff;
const STORED = 0;
const DEFLATED = 8;
/** Inflates to 4 MB at most. */
const STEP = 4096;

const source = "pptx-importer";
const broken = () => new AppError("The file is no readable archive.", { reason: "no-archive", source });
const tooLarge = () => new AppError("The file holds too much.", { reason: "too-large", source });
const wide = (view: DataView, at: number) => Number(view.getBigUint64(at, true));

function directoryOf(view: DataView): { readonly start: number; readonly count: number } {
  for (let at = view.byteLength - 22; at >= Math.max(0, view.byteLength - LONGEST_END); at--) {
    if (view.getUint32(at, true) !== END_OF_DIRECTORY) continue;
    const [count, start] = [view.getUint16(at + 10, true), view.getUint32(at + 16, true)];
    if (start !== WIDE && count !== 0xffff) return { start, count };
    const record = wide(view, at - 12);
    return { count: wide(view, record + 32), start: wide(view, record + 48) };
  }
  throw broken();
}

/** The size, the packed size and the place of the entry whose record begins here. */
function measuresOf(view: DataView, at: number): readonly number[] {
  const measures = [24, 20, 42].map((offset) => view.getUint32(at + offset, true));
  if (!measures.includes(WIDE)) return measures;
  let field = at + 46 + view.getUint16(at + 28, true);
  while (view.getUint16(field, true) !== 1) field += 4 + view.getUint16(field + 2, true);
  let taken = 0;
  return measures.map((measure) => (measure === WIDE ? wide(view, field + 4 + 8 * taken++) : measure));
}

async function inflate(packed: Uint8Array, limit: number, pause: () => Promise<void>): Promise<Blob> {
  const chunks: BlobPart[] = [];
  let size = 0;
  const inflater = new Inflate((chunk) => {
    size += chunk.length;
    chunks.push(chunk as Uint8Array<ArrayBuffer>);
  });
  for (let at = 0; at < packed.length; at += STEP) {
    inflater.push(packed.subarray(at, at + STEP), at + STEP >= packed.length);
    if (size > limit) throw tooLarge();
    await pause();
  }
  return new Blob(chunks);
}

function entryAt(view: DataView<ArrayBuffer>, at: number, pause: () => Promise<void>): ZipEntry {
  if (view.getUint32(at, true) !== DIRECTORY_ENTRY) throw broken();
  const isEncrypted = (view.getUint16(at + 8, true) & 1) === 1;
  const method = view.getUint16(at + 10, true);
  const [size, packedSize, header = 0] = measuresOf(view, at);
  return {
    name: new TextDecoder().decode(new Uint8Array(view.buffer, at + 46, view.getUint16(at + 28, true))),
    async read(limit) {
      if (isEncrypted || (method !== STORED && method !== DEFLATED)) throw broken();
      const start = header + 30 + view.getUint16(header + 26, true) + view.getUint16(header + 28, true);
      const packed = new Uint8Array(view.buffer, start, packedSize);
      const content = method === STORED ? new Blob([packed]) : await inflate(packed, limit, pause);
      if (content.size > limit) throw tooLarge();
      if (content.size !== size) throw broken();
      return content;
    },
  };
}

/** Rejects for what is no archive, is cut off or has more than `maxEntries`. */
export async function readZip(file: Blob, maxEntries: number): Promise<readonly ZipEntry[]> {
  const view = new DataView(await file.arrayBuffer());
  const { start, count } = directoryOf(view);
  if (count > maxEntries) throw tooLarge();
  const pause = pacer();
  const entries: ZipEntry[] = [];
  for (let at = start; entries.length < count; ) {
    entries.push(entryAt(view, at, pause));
    at += 46 + view.getUint16(at + 28, true) + view.getUint16(at + 30, true) + view.getUint16(at + 32, true);
  }
  return entries;
}
