/*
 * Helpers for tests of shared links: they create a link as its editor, open it as a visitor, read
 * the visit tokens out of the answer and report the slides seen to the backend. A token from
 * tokensIn goes into the sitting given to look, which passes it on in the page's search string.
 */
import { randomUUID } from "node:crypto";
import type { ManagedLink, ManagedLinkForm } from "api/endpoints";
import { managedLinkUrl } from "api/rules/routes";
import type { DocumentId, SlideId } from "model/types";
import { workspaceId } from "tests/presenting/support";
import type { TestBackend } from "tests/support/backend";
import { callBackend, submitForm } from "tests/support/client";
import type { Writer } from "tests/support/documents";

const PHONE = "Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X) Version/17.0 Mobile/15E148 Safari/604.1";

export const editorAt = (documentId: DocumentId) =>
  ({ name: "document", params: { workspaceId, documentId } }) as const;

export function makeLink({ client, editorId }: Writer, documentId: DocumentId, form?: Partial<ManagedLinkForm>) {
  const defaults = { name: "Board", accessCodeEnabled: false, accessCode: "" };
  return client.call("/create-managed-link", { documentId, editorId, ...defaults, ...form });
}

export function openLink(backend: TestBackend, link: ManagedLink, code?: string): Promise<Response> {
  const url = managedLinkUrl(backend.url, link);
  // Redirects stay unfollowed so that tokensIn can still read the location header. An empty code
  // is submitted too; only undefined skips the form.
  return code === undefined ? fetch(url, { redirect: "manual" }) : submitForm(url, { code });
}

/** The tokens that the link's page hands out: one, or after the question for consent that for yes and that for no. */
export async function tokensIn(response: Response): Promise<readonly string[]> {
  // Reading the body uses the response up, so a second call on an answer without a location header
  // fails.
  const text = response.headers.get("location") ?? (await response.text());
  return [...text.matchAll(/\?visit=([\w.-]+)/g)].map(([, token]) => token ?? "");
}

interface Sitting {
  readonly documentId: DocumentId;
  readonly slideIds: readonly SlideId[];
  readonly visit?: string;
  readonly as?: Writer;
  readonly visitorId?: string;
}

/** Tells the backend of a sitting as the page would, but the last event first. */
export async function look(backend: TestBackend, { documentId, slideIds, visit, as, visitorId }: Sitting) {
  const [sessionId, start] = [randomUUID(), Date.now() - 1000];
  const page = { path: "/", referrer: "", search: visit ? `?visit=${visit}` : "", pageTitle: "", url: "" };
  // Timestamps rise with the step while sending runs backwards: of three slides, start + 2 goes
  // out first and the opening, start + 0, last. Awaiting each call fixes that order.
  for (const [step, slideId] of [...slideIds.entries()].reverse()) {
    const name = step === 0 ? "presentation/opened" : "slide/navigated";
    await callBackend(backend.url, as?.client.tokens.access_token, {
      path: "/collect",
      params: {
        ...{ name, event: name, userId: as?.client.userId ?? "", timestamp: start + step, canary: false },
        context: { locale: "en", userAgent: PHONE, page },
        properties: { documentId, sessionId, slideId, visitorId },
      },
    });
  }
}
