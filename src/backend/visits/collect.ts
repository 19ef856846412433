import type { Backend } from "backend/context";
import { type DocumentRow, findDocument } from "backend/documents/documents";
import { accessTo } from "backend/documents/rights";
import { publicEndpoint } from "backend/http/endpoint";
import { textual, uuid } from "backend/http/schemas";
import { workspaceAsksConsent } from "backend/managed-links/links";
import { readPass } from "backend/managed-links/passes";
import type { Person } from "backend/people/people";
import { recordEvent, type ViewerEvent } from "backend/visits/record";
import { findMember } from "backend/workspaces/members";
import { clamp } from "lib/number";
import { MINUTE } from "lib/time";
import { z } from "zod";

/** The viewer's clock orders their events; a wrong one doesn't move the visit to another day. */
const MAX_DELAY = 5 * MINUTE;

/** Most browsers name those that they descend from, too. */
const BROWSERS = [
  ["Edge", /Edg(e|A|iOS)?\//],
  ["Opera", /OPR\//],
  ["Firefox", /Firefox\/|FxiOS\//],
  ["Chrome", /Chrom(e|ium)\/|CriOS\//],
  ["Safari", /Safari\//],
] as const;

function readUserAgent(userAgent: string): Pick<ViewerEvent, "device" | "browser"> {
  const browser = BROWSERS.find(([, mark]) => mark.test(userAgent))?.[0] ?? "Unknown";
  if (/Mobi|Android|iPhone|iPad/.test(userAgent)) return { device: "mobile", browser };
  return { device: /Windows|Macintosh|X11|Linux|CrOS/.test(userAgent) ? "desktop" : "Unknown", browser };
}

type Way = Pick<ViewerEvent, "channel" | "countsSlides" | "person">;

/** Nothing for somebody who can't open it. A managed link's visitors stay nameless, signed in or not. */
function wayIn(backend: Backend, document: DocumentRow, pass: string | null, person?: Person): Way | undefined {
  if (pass !== null) {
    const visit = readPass(backend, pass);
    if (visit?.document.documentId !== document.documentId) return undefined;
    return { channel: visit.link.linkId, countsSlides: visit.countsSlides };
  }
  if (!accessTo(backend, document, person?.userId)) return undefined;
  // The public link has no page that could ask for consent.
  if (!person) return { channel: "public", countsSlides: !workspaceAsksConsent(backend, document) };
  const isMember = findMember(backend, document.workspaceId, person.userId) !== undefined;
  return { channel: isMember ? "members" : "others", countsSlides: false, person };
}

const mark = textual(z.string().max(100)).optional();

/** What doesn't count is passed over without a refusal; what doesn't exist looks like what is closed. */
export const collect = publicEndpoint({
  path: "/collect",
  params: z.object({
    name: z.string(),
    event: z.string(),
    userId: textual(z.string()),
    timestamp: z.number(),
    canary: z.boolean(),
    context: z.object({
      locale: z.string(),
      userAgent: z.string(),
      page: z.object({
        path: z.string(),
        referrer: z.string(),
        search: z.string(),
        pageTitle: z.string(),
        url: z.string(),
      }),
    }),
    properties: z.object({ documentId: uuid, sessionId: mark, visitorId: mark, slideId: mark }),
  }),
  handle(backend, { name, timestamp, context, properties: { documentId, sessionId, ...seen } }, { person }) {
    const document = findDocument(backend, documentId);
    const way = document && wayIn(backend, document, new URLSearchParams(context.page.search).get("visit"), person);
    if (way && document.seqId > 0 && sessionId && name !== "presentation/closed") {
      const at = Math.round(clamp(timestamp, Date.now() - MAX_DELAY, Date.now()));
      recordEvent(backend, document, { ...way, ...seen, ...readUserAgent(context.userAgent), sessionId, at });
    }
    return { shutOut: !way };
  },
});
