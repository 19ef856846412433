// A pass is the token in a visitor's address. It opens one presentation, for as long as its link stays as it was.
import type { Backend } from "backend/context";
import { type DocumentRow, getDocument } from "backend/documents/documents";
import { asksConsent, findLink, type Link } from "backend/managed-links/links";
import { isSameSecret, sign } from "backend/secrets";
import { DAY } from "lib/time";

/** What the visitor said to the slides being counted. */
export type Consent = "given" | "refused" | "unasked";

export interface OpenLink {
  readonly link: Link;
  readonly document: DocumentRow;
}

/** Nothing for one that is off or gone, or whose presentation is. */
export function findOpenLink(backend: Backend, slug: string): OpenLink | undefined {
  const link = findLink(backend, "slug", slug);
  if (!link || link.disabled || link.deletedAt !== undefined) return undefined;
  const document = getDocument(backend, link.documentId);
  return document.deletedAt === undefined ? { link, document } : undefined;
}

function passFor(backend: Backend, { linkId, slug, generation }: Link, consent: string, expires: number): string {
  return [slug, expires, consent, sign(backend, "visit", linkId, generation, consent, expires)].join(".");
}

/** It begins with the slug, by which the player finds the way back to the link's page. */
export function issuePass(backend: Backend, link: Link, consent: Consent): string {
  return passFor(backend, link, consent, Date.now() + DAY);
}

/** Nothing for one that is forged, old, or of a link that has been switched off since. */
export function readPass(backend: Backend, pass: string): (OpenLink & { readonly countsSlides: boolean }) | undefined {
  const [slug = "", expires, consent = ""] = pass.split(".");
  const open = findOpenLink(backend, slug);
  if (!open || !(Number(expires) >= Date.now())) return undefined;
  const { link, document } = open;
  if (!isSameSecret(pass, passFor(backend, link, consent, Number(expires)))) return undefined;
  const mayCount = consent === "given" || (consent === "unasked" && !asksConsent(backend, link, document));
  return { ...open, countsSlides: link.advancedTracking && mayCount };
}
