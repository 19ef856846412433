/*
 * Works off the stored upload jobs one after another: a job is read together with its asset's
 * bytes, an upload address is fetched with a fresh access token, the bytes are sent and the job is
 * removed. Errors get their `retryable` mark where they arise, and `handleFailure` decides by it
 * whether the job stays queued, is set aside or ends the run. Two module flags keep the runs from
 * overlapping and bring on another run when a job came in during the last one.
 */
import { delay } from "lib/async/promise";
import { AppError, errorData, errorMessage } from "lib/error";
import { logger } from "lib/logging";
import { SECOND } from "lib/time";
import { readAssetFile } from "shell/assets/cache";
import { apiConnector } from "shell/assets/connector";
import { listJobs, readUploadJob, removeJob, setJobAside, type UploadJob, writeUploadJob } from "shell/assets/jobs";
import { expireAccessToken, getFreshTokens } from "shell/auth";
import { sendToRenderer } from "shell/ipc";

const log = logger("shell/assets/uploads");

let running = false;
/** A job came while the runner was at work, perhaps just after it had found the queue empty. */
let lookAgain = false;

const describe = (error: unknown) => [errorMessage(error), errorData(error)];

/**
 * Copies the error's data, so that `handleFailure` still finds the status: a 401 has to expire the
 * token even when it is marked for another try.
 */
function retryable(error: unknown): AppError {
  return new AppError(`Retryable error: ${errorMessage(error)}`, { ...errorData(error), retryable: true }, error);
}

/** No answer, a dead token, too many requests and the service's own faults pass; so do the statuses given. */
function markRetryable(...statuses: readonly number[]) {
  return (error: unknown): never => {
    const { requestFailure, status } = errorData(error);
    // A 403 thus passes for the upload address, where it is given, but not for the upload itself,
    // where the job is set aside.
    const passes = status === undefined || status >= 500 || [401, 429, ...statuses].includes(status);
    throw requestFailure && passes ? retryable(error) : error;
  };
}

async function upload(job: UploadJob, body: Uint8Array): Promise<void> {
  const tokens = await getFreshTokens().catch((error) => Promise.reject(retryable(error)));
  if (!tokens) throw new AppError("The uploads wait for the next sign-in.", { reason: "signed-out" });
  const uploadUrl = await apiConnector.fetchUploadUrl(tokens.accessToken, job).catch(markRetryable(403));
  if (!uploadUrl) throw new Error("The asset service gave no upload address.");
  await apiConnector.uploadAsset(uploadUrl, body, job.mimeType).catch(markRetryable());
  sendToRenderer(["image/reload", job.assetId]);
}

async function readJobAndFile(localId: string) {
  const job = await readUploadJob(localId);
  return { job, body: await readAssetFile(job.ns, localId) };
}

async function handleFailure(localId: string, job: UploadJob, error: unknown): Promise<void> {
  const { status, retryable, requestFailure } = errorData(error);
  // Ends the whole run, not just this job. Being signed out comes this way, so this job and those
  // behind it stay queued for a later start.
  if (!retryable && !requestFailure) throw error;
  if (status === 409) {
    log.warn("Ostrel-assets:", ...describe(error));
    return removeJob(localId);
  }
  // On a full disk the try goes uncounted; the job itself stays as it is.
  await writeUploadJob(localId, { ...job, tries: job.tries + 1 }).catch((failure) =>
    log.warn("Ostrel-assets:", ...describe(failure)),
  );
  if (!retryable) {
    log.error("Ostrel-assets: upload failed...", ...describe(error));
    return setJobAside(localId);
  }
  log.warn("Ostrel-assets:", errorMessage(error));
  log.info("Ostrel-assets: upload will be retried...", ...describe(error));
  // Has to come before the next try, which would otherwise be given the refused token again.
  if (status === 401) await expireAccessToken();
  // The job is still queued, so `runQueue` may take it again at once; the pause keeps that from
  // becoming a busy loop.
  await delay(SECOND);
}

async function runJob(localId: string): Promise<void> {
  const found = await readJobAndFile(localId).catch((error) =>
    log.error("Ostrel-assets: upload failed...", ...describe(error)),
  );
  if (!found) return setJobAside(localId);
  try {
    await upload(found.job, found.body);
  } catch (error) {
    return handleFailure(localId, found.job, error);
  }
  await removeJob(localId);
  log.info("Ostrel-assets: upload-runner uploaded asset:", localId);
}

async function runQueue(): Promise<void> {
  // The list is read anew after each job, so jobs added meanwhile are found. A job that stays
  // listed is taken again, hence each final outcome must take it off the list.
  for (let [oldest] = await listJobs(); oldest; [oldest] = await listJobs()) await runJob(oldest);
}

/** Sends the queue, oldest first; nothing while it runs already. */
export function startUploadRunner(): void {
  lookAgain = running;
  if (running) {
    log.info("Ostrel-assets: Skipping, upload-runner already running...");
    return;
  }
  running = true;
  log.info("Ostrel-assets: starting upload-runner...");
  runQueue()
    .then(
      () => log.info("Ostrel-assets: upload-runner finished."),
      (error) => log[errorData(error).reason === "signed-out" ? "info" : "error"]("Ostrel-assets:", ...describe(error)),
    )
    .finally(() => {
      // Must be reset before the restart, which would otherwise take this run for one still at
      // work and skip.
      running = false;
      if (lookAgain) startUploadRunner();
    });
}
