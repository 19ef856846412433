import { readFile } from "node:fs/promises";
import { inflateSync } from "node:zlib";
import type { ExportSettings } from "api/exports";
import type { JobId } from "api/ids";
import type { DocumentId } from "model/types";
import type { AppWindow } from "tests/support/browser";
import type { Writer } from "tests/support/documents";
import { expect } from "vitest";

/** The file that the window offers after `start`. Nobody is there to answer a question where to save it. */
export async function downloaded(app: AppWindow, start: () => Promise<unknown>) {
  await app.page.evaluate(() => Reflect.set(window, "showSaveFilePicker", undefined));
  const [download] = await Promise.all([app.page.waitForEvent("download", { timeout: 200_000 }), start()]);
  return { name: download.suggestedFilename(), bytes: await readFile(await download.path()) };
}

export async function startExport(writer: Writer, documentId: DocumentId, settings?: Partial<ExportSettings>) {
  const { jobId } = await writer.client.call("/create-export-job", {
    ...{ editorId: writer.editorId, documentId, format: "pdf", includeSkippedSlides: false },
    ...{ baseWebUrl: "http://elsewhere.invalid", background: true, ...settings },
  });
  return jobId;
}

export const exportStatus = ({ client, editorId }: Writer, jobId: JobId) =>
  client.call("/fetch-export-job", { editorId, jobId });

/** The address of the file; the job's failure is thrown. */
export async function exportedUrl(writer: Writer, jobId: JobId, timeout = 100_000): Promise<string> {
  await expect
    .poll(async () => (await exportStatus(writer, jobId)).status, { timeout, interval: 100 })
    .not.toBe("pending");
  const job = await exportStatus(writer, jobId);
  if (job.status !== "success") throw new Error(JSON.stringify(job));
  return job.result.url;
}

export const bytesAt = async (url: string) => Buffer.from(await (await fetch(url)).arrayBuffer());

/** As much as can be told of a PDF without drawing it. */
export function readPdf(bytes: Buffer) {
  const source = bytes.toString("latin1");
  const all = (pattern: RegExp, text = source) => [...text.matchAll(pattern)].map(([, found = ""]) => found);
  const streams = all(/FlateDecode[^>]*>>\s*stream\n([\s\S]*?)\nendstream/g).map((stream) =>
    inflateSync(Buffer.from(stream, "latin1")).toString("latin1"),
  );
  return {
    pageSizes: all(/\/MediaBox \[0 0 ([\d. ]+)\]/g),
    fonts: [...new Set(all(/\/FontName \/(?:[A-Z]{6}\+)?([\w-]+)/g))],
    /** Fonts whose glyphs can be read back as text. */
    hasText: streams.some((stream) => stream.includes("beginbf")),
    photos: all(/\/Filter \/(DCTDecode)/g).length,
  };
}
