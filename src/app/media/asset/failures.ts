/*
 * Checks files against their upload limit and turns upload errors into alerts. checkSize throws an
 * AppError whose reason reportFailure can read once a caller has caught it. Both use limitOf, so
 * the limit enforced and the megabytes named agree.
 */
import { maxUploadBytes } from "api/rules/uploads";
import { translator } from "app/services/l10n";
import { AppError, errorData } from "lib/error";
import { logger } from "lib/logging";
import { mediaKind } from "lib/media";
import { dispatch } from "store/events";

const log = logger("app/media/asset");

const t = translator({
  "upload/unsupported": "“{name}” can’t go on a slide. Slides take pictures and videos.",
  "upload/unreadable": "“{name}” is damaged and can’t be shown. Save it again, then add it once more.",
  "upload/too-large": "“{name}” is too large. A file of its kind can have up to {megabytes} MB.",
  "upload/offline": "“{name}” couldn’t be uploaded without a connection. Add it again when you’re back online.",
  "upload/video-upload-failed": "“{name}” can’t be played here. Save it as MP4, then add it once more.",
  "upload/failed": "“{name}” couldn’t be uploaded. Add it once more.",
});

/**
 * Each entry needs an "upload/" text, because reportFailure builds the key from it.
 */
const REASONS = ["unsupported", "unreadable", "too-large", "offline", "video-upload-failed"] as const;

const limitOf = ({ name, type }: File) =>
  maxUploadBytes({ type, filename: name, mediaKind: mediaKind(type) === "video" ? "video" : undefined });

/** Before anything is placed: on the desktop the refusal would come long after. */
export function checkSize(file: File): void {
  if (file.size > limitOf(file)) throw new AppError("The file is too large", { reason: "too-large" });
}

/** Each file by its name, so that one of several can be told from the others. */
export function reportFailure(file: File, error: unknown): void {
  const { reason, status } = errorData(error);
  // Status 413 means the server found the body too large, and counts before any reason. What
  // matches nothing is logged and shown as "upload/failed".
  const known = status === 413 ? "too-large" : REASONS.find((one) => one === reason);
  if (!known) log.error("Generic asset error", error);
  // Megabytes are decimal and rounded down: a limit of 25,500,000 bytes reads as 25.
  const message = t(`upload/${known ?? "failed"}`, { name: file.name, megabytes: Math.floor(limitOf(file) / 1e6) });
  dispatch(["alerts/show", { type: "error", id: `upload/${file.name}`, message, timeout: 12_000 }]);
}
