// The picture of a slide in a notification: made when it is first looked at, and kept until the slide changes.
import { createHash } from "node:crypto";
import { type Backend, perBackend } from "backend/context";
import { findDocument } from "backend/documents/documents";
import { accessTo } from "backend/documents/rights";
import { entitiesToDraw, readableSlides } from "backend/exports/contents";
import { asPreview, printerOf } from "backend/exports/printer";
import type { Route } from "backend/http/route";
import type { Job } from "backend/jobs";
import { notFound } from "backend/refusal";
import { isSameSecret, sign } from "backend/secrets";
import { DAY } from "lib/time";
import { shownSlideIds } from "model/entities/read";
import type { DocumentId, EntityMap, SlideId, UserId } from "model/types";

const pictureWidth = 640;
/** As long as a deleted presentation is. */
const keptFor = 30 * DAY;

interface Subject {
  readonly documentId: DocumentId;
  readonly slideId: SlideId;
  readonly userId: UserId;
}

const signature = (backend: Backend, { documentId, slideId, userId }: Subject) =>
  sign(backend, "slide-picture", documentId, slideId, userId);

/** An image element sends no token, so the address says whom it is for. It works while they may see the slide. */
export function slidePictureUrl(backend: Backend, subject: Subject): string {
  const path = [subject.documentId, subject.slideId].map(encodeURIComponent).join("/");
  return `${backend.addresses.app}/slide-preview/${path}?for=${subject.userId}&signature=${signature(backend, subject)}`;
}

/** Nothing once the slide is deleted, or the person may no longer see it. */
function slideEntities(backend: Backend, { documentId, slideId, userId }: Subject): EntityMap | undefined {
  const document = findDocument(backend, documentId);
  const access = document && accessTo(backend, document, userId);
  if (!document || !access) return undefined;
  const { entities, slideIds } = readableSlides(backend, document, access, true);
  if (!slideIds.includes(slideId)) return undefined;
  const shown = shownSlideIds(entities, documentId);
  const before = slideIds.slice(0, slideIds.indexOf(slideId)).filter((id) => shown.includes(id));
  return entitiesToDraw(entities, documentId, [...before, slideId], [slideId]);
}

/** By fingerprint: an inbox often shows one slide several times. */
const underWay = perBackend(() => new Map<string, Promise<Buffer>>());

async function makePicture(backend: Backend, subject: Subject, entities: EntityMap, fingerprint: string) {
  const { documentId, slideId, userId } = subject;
  const picture = await printerOf(backend).print(() => ({
    entities,
    slideId,
    userId,
    photoQuality: 80,
    take: asPreview(pictureWidth),
  }));
  backend.db.run(
    "INSERT OR REPLACE INTO slidePictures VALUES (?, ?, ?, ?, ?)",
    documentId,
    slideId,
    fingerprint,
    picture,
    Date.now(),
  );
  return picture;
}

async function pictureOf(backend: Backend, subject: Subject, entities: EntityMap): Promise<Buffer> {
  const fingerprint = createHash("sha256").update(JSON.stringify(entities)).digest("hex");
  const kept = backend.db.get<{ picture: Buffer }>(
    "SELECT picture FROM slidePictures WHERE documentId = ? AND slideId = ? AND fingerprint = ?",
    subject.documentId,
    subject.slideId,
    fingerprint,
  );
  if (kept) return kept.picture;
  const making = underWay(backend);
  const picture =
    making.get(fingerprint) ??
    makePicture(backend, subject, entities, fingerprint).finally(() => making.delete(fingerprint));
  making.set(fingerprint, picture);
  return picture;
}

export const slidePicture: Route = {
  method: "GET",
  path: "/slide-preview/:documentId/:slideId",
  async handle(backend, { params: { documentId = "", slideId = "" }, url: { searchParams } }) {
    const subject = { documentId, slideId, userId: searchParams.get("for") ?? "" };
    if (!isSameSecret(searchParams.get("signature") ?? "", signature(backend, subject)))
      throw notFound("There is no such picture.");
    const entities = slideEntities(backend, subject);
    const body = entities && (await pictureOf(backend, subject, entities));
    // The right may have gone while it waited for its turn. Notifications outlive their slides, so that is no error.
    if (!body || !slideEntities(backend, subject)) return { status: 204 };
    return { status: 200, headers: { "content-type": "image/webp" }, body };
  },
};

export const dropOldPictures: Job = {
  kind: "drop-slide-pictures",
  every: DAY,
  run: ({ db }) => void db.run("DELETE FROM slidePictures WHERE madeAt < ?", Date.now() - keptFor),
};
