/*
 * Makes a PDF or PNG of a document's slides in the background and hands it out later. Creating a
 * job stores a row, and after the commit the print runs, writes its file and sets the row to
 * success or error. The client asks for the status until it gets a signed address, under which the
 * file is then fetched. The row is what these steps share: each looks the job up through openJob,
 * and once the row has expired the export is gone for all of them.
 */
import { randomUUID } from "node:crypto";
import { mkdirSync, rmSync } from "node:fs";
import { writeFile } from "node:fs/promises";
import { join } from "node:path";
import type { ExportStatus } from "api/exports";
import type { JobId } from "api/ids";
import type { Backend } from "backend/context";
import { direntOf } from "backend/documents/documents";
import { openDocument } from "backend/documents/rights";
import { entitiesToDraw, readableSlides } from "backend/exports/contents";
import { asPdf, asPicture, type Print, printerOf } from "backend/exports/printer";
import { filesFolder } from "backend/files/storage";
import { endpoint } from "backend/http/endpoint";
import type { Route } from "backend/http/route";
import { textual, uuid } from "backend/http/schemas";
import { fileReply } from "backend/http/send-file";
import { type Job, scheduleJob } from "backend/jobs";
import { logFailure } from "backend/log";
import { forbidden, notFound, Refusal } from "backend/refusal";
import { isSameSecret, sign } from "backend/secrets";
import { HOUR, MINUTE } from "lib/time";
import type { DocumentId, UserId } from "model/types";
import { z } from "zod";

/**
 * Counted from the creation of the job, not from the end of the print.
 */
const keptFor = HOUR;
/**
 * The file may go sooner: an address given out 55 minutes after the creation is of use for about
 * five.
 */
const addressLasts = 10 * MINUTE;
const photoQualities = { screen: 80, print: 92 };
const contentTypes = { pdf: "application/pdf", png: "image/png" };

interface ExportRow {
  readonly jobId: JobId;
  readonly userId: UserId;
  readonly documentId: DocumentId;
  readonly format: "pdf" | "png";
  /** 1 when it may hold slides that the public isn't shown. */
  readonly withSkipped: number;
  readonly status: ExportStatus["status"];
  readonly failure?: string;
}

const settingsSchema = z.object({
  editorId: uuid,
  documentId: uuid,
  format: textual(z.enum(["pdf", "png"])),
  slide: uuid.optional(),
  settings: z.object({ quality: textual(z.enum(["screen", "print"])).optional() }).optional(),
  includeSkippedSlides: z.boolean(),
  baseWebUrl: z.string(),
  background: z.literal(true),
});
type Settings = z.infer<typeof settingsSchema>;

const filePath = (backend: Backend, jobId: JobId) => join(filesFolder(backend, "exports"), jobId);

/** The right is asked for at every step: it can be taken away while a file is made, or lies ready. */
function openJob(backend: Backend, jobId: JobId, userId?: UserId) {
  const job = backend.db.get<ExportRow>("SELECT * FROM exports WHERE jobId = ?", jobId);
  // Somebody else's job looks like one that doesn't exist. Without a userId this check is left
  // out, but the rights below are still those of the person who made the job.
  if (!job || (userId !== undefined && job.userId !== userId)) throw notFound("There is no such export, or no longer.");
  const opened = openDocument(backend, job.documentId, job.userId);
  // Their access may have shrunk to the public link since the job was made.
  if (job.withSkipped && opened.access.isPublicOnly) throw forbidden("You may no longer see the skipped slides.");
  return { job, ...opened };
}

/**
 * Runs when the printer gets to this job, so it goes by the slides and rights of that moment, not
 * those of the request.
 */
function preparePrint(backend: Backend, jobId: JobId, { slide, settings }: Settings): Print {
  const { job, document, access } = openJob(backend, jobId);
  const { entities, slideIds } = readableSlides(backend, document, access, Boolean(job.withSkipped));
  if (slideIds.length === 0) throw notFound("The presentation has no slide to show.");
  if (slide && !slideIds.includes(slide)) throw notFound("There is no such slide.");
  // A PNG holds one slide, the first unless another is named. For a PDF without a named slide this
  // stays undefined, which prints them all.
  const slideId = slide ?? (job.format === "png" ? slideIds[0] : undefined);
  // All slide ids go along even if one is drawn, or slide 7 would be numbered as 1.
  return {
    entities: entitiesToDraw(entities, job.documentId, slideIds, slideId ? [slideId] : slideIds),
    slideId,
    userId: job.userId,
    photoQuality: photoQualities[settings?.quality ?? "print"],
    take: job.format === "pdf" ? asPdf(direntOf(backend, document).name) : asPicture,
  };
}

async function runExport(backend: Backend, jobId: JobId, settings: Settings): Promise<void> {
  const end = (status: ExportRow["status"], failure?: string) =>
    backend.db.run("UPDATE exports SET status = ?, failure = ? WHERE jobId = ?", status, failure, jobId);
  try {
    const file = await printerOf(backend).print(() => preparePrint(backend, jobId, settings));
    // The file is written before the status changes, so that a job that reports success has its
    // file.
    await writeFile(filePath(backend, jobId), file, { mode: 0o600 });
    end("success");
  } catch (error) {
    // A refusal's message is passed on to the user; other errors go to the log and the user gets a
    // general sentence.
    if (!(error instanceof Refusal)) logFailure("An export failed", error);
    end("error", error instanceof Refusal ? error.message : "The slides couldn't be printed.");
  }
}

export const expireExport: Job<JobId> = {
  kind: "expire-export",
  // A failed job may have left no file, which `force` lets pass.
  run(backend, jobId) {
    backend.db.run("DELETE FROM exports WHERE jobId = ?", jobId);
    rmSync(filePath(backend, jobId), { force: true });
  },
};

export const createExport = endpoint({
  path: "/create-export-job",
  params: settingsSchema,
  handle(backend, settings, { person: { userId } }) {
    const { documentId, format, includeSkippedSlides } = settings;
    const { access } = openDocument(backend, documentId, userId);
    const jobId = randomUUID();
    // The row has to exist before the print starts, since preparePrint reads it. Somebody with
    // only public access who asks for skipped slides gets an export without them, not a refusal.
    backend.db.run(
      "INSERT INTO exports (jobId, userId, documentId, format, withSkipped, status) VALUES (?, ?, ?, ?, ?, 'pending')",
      jobId,
      userId,
      documentId,
      format,
      includeSkippedSlides && !access.isPublicOnly,
    );
    scheduleJob(backend, expireExport, jobId, { delay: keptFor });
    // Fails only where stopping has closed the database; the next start ends the job.
    backend.db.afterCommit(() => void runExport(backend, jobId, settings).catch(() => undefined));
    return { jobId };
  },
});

/**
 * The expiry stands in the token in plain form and is signed together with the jobId, so neither
 * can be changed without spoiling the signature.
 */
const fileToken = (backend: Backend, jobId: JobId, expires: number) =>
  `${expires}.${sign(backend, "export", jobId, expires)}`;

export const fetchExport = endpoint({
  path: "/fetch-export-job",
  params: z.object({ editorId: uuid, jobId: uuid }),
  handle(backend, { jobId }, { person }): ExportStatus {
    const { status, failure = "" } = openJob(backend, jobId, person.userId).job;
    if (status !== "success") return status === "error" ? { status, failure } : { status };
    const token = fileToken(backend, jobId, Date.now() + addressLasts);
    return { status, result: { url: `${backend.addresses.files}/exports/${jobId}?token=${token}` } };
  },
});

export const exportedFile: Route = {
  method: "GET",
  path: "/exports/:jobId",
  handle(backend, request) {
    const jobId = request.params.jobId ?? "";
    const token = request.url.searchParams.get("token") ?? "";
    // Reads up to the dot: "5000.abc" gives 5000.
    const expires = Number.parseInt(token, 10);
    // A token without a number gives NaN, for which every comparison is false. Hence the negated
    // >=, which refuses it, where a plain < would let it pass.
    if (!isSameSecret(token, fileToken(backend, jobId, expires)) || !(expires >= Date.now()))
      throw forbidden("This address is not for this file, or has expired.");
    // The token stands in for the log-in here, so no userId is given. A right taken away ends the
    // address before its time.
    const { job } = openJob(backend, jobId);
    const headers = { "content-type": contentTypes[job.format], "cache-control": "no-store" };
    return fileReply(request, filePath(backend, job.jobId), headers);
  },
};

export function prepareExports(backend: Backend): void {
  mkdirSync(filesFolder(backend, "exports"), { recursive: true });
  // Prints live in the memory of the process, so nobody would finish a job still pending from an
  // earlier run.
  backend.db.run(
    "UPDATE exports SET status = 'error', failure = 'The backend was restarted.' WHERE status = 'pending'",
  );
}
