/*
 * Answers questions about the audience of one presentation. Each handler calls `analysed` before
 * it reads anything, then narrows its queries by a scope of document and channel. Visits and
 * signed-in views are paged by cursor, the other lists of views by page number. `versionSeen`
 * stands apart: it gives the content that an audience had before it, to go with the `seqId` of a
 * visit.
 */
import { TIMEFRAMES } from "api/rules/sharing";
import type { Backend } from "backend/context";
import { filterForReader } from "backend/documents/filter";
import { contentOf } from "backend/documents/log";
import { metaOf, openDocument, visitorAccess } from "backend/documents/rights";
import { type Caller, endpoint } from "backend/http/endpoint";
import { textual, uuid } from "backend/http/schemas";
import { asManagedLink } from "backend/managed-links/endpoints";
import { linksOfDocument } from "backend/managed-links/links";
import { notFound } from "backend/refusal";
import { slideViews, visitsChart } from "backend/visits/charts";
import {
  asViewing,
  asVisit,
  countViewings,
  numberedPage,
  pageAfter,
  viewersOf,
  viewingTime,
} from "backend/visits/lists";
import type { DocumentId } from "model/types";
import { z } from "zod";

const byUser = z.object({ documentId: uuid, userId: uuid });
const paged = byUser.extend({ cursor: z.string().optional() });
/**
 * The lowest page differs by endpoint: `views` counts from 1, `linkViews` from 0. The upper bound
 * keeps the row offset that is worked out from it a modest whole number.
 */
const numbered = (first: number) =>
  z.object({ documentId: uuid, editorId: uuid, pageNumber: z.int().min(first).max(1_000_000) });

/**
 * The one place where the right to read analytics is asked for. Some handlers use the document it
 * returns, others call it for the check alone, so a call whose result is dropped mustn't be
 * removed.
 */
const analysed = (backend: Backend, documentId: DocumentId, { person }: Caller) =>
  openDocument(backend, documentId, person.userId, "analytics:read").document;

const externalVisits = endpoint({
  path: "/presentation-analytics/fetch-external-visits",
  params: paged.extend({ timeframe: textual(z.enum(TIMEFRAMES)).optional(), linkId: uuid.optional() }),
  handle(backend, { documentId, linkId, cursor, timeframe = "all-time" }, caller) {
    const document = analysed(backend, documentId, caller);
    // Without a link, the visits by the public link are meant. The document stays in the scope
    // beside the link id, so a link of another presentation finds no viewings here.
    const scope = { documentId, channel: linkId ?? "public" };
    // The slide counts go only with the first page of a managed link. They cover the whole link,
    // so a later page, known by its cursor, would merely repeat them.
    return {
      visitsChart: visitsChart(backend, scope, timeframe),
      visits: pageAfter(backend, scope, cursor, asVisit),
      slideViews: linkId && cursor === undefined ? slideViews(backend, document, linkId) : undefined,
    };
  },
});

/**
 * Makes one endpoint for each channel of signed-in viewers. They are listed with `asViewing`,
 * which gives names, and not with `asVisit`, which gives slides.
 */
const signedInViews = (path: `/presentation-analytics/fetch-${"internal" | "public"}-views`, channel: string) =>
  endpoint({
    path,
    params: paged,
    handle(backend, { documentId, cursor }, caller) {
      analysed(backend, documentId, caller);
      return pageAfter(backend, { documentId, channel }, cursor, asViewing);
    },
  });

const linksWithVisits = endpoint({
  path: "/presentation-analytics/fetch-managed-links",
  params: byUser,
  handle(backend, { documentId }, caller) {
    analysed(backend, documentId, caller);
    // Every link is listed, visited or not, without paging; hence the total is simply the length.
    // Each link costs a query of its own for its last visit.
    const entries = linksOfDocument(backend, documentId).map((link) => ({
      ...asManagedLink(backend, link),
      lastVisitedAt: viewingTime(backend, { documentId, channel: link.linkId }, "last"),
    }));
    return { links: { entries, total: entries.length } };
  },
});

const views = endpoint({
  path: "/presentation-analytics/fetch-views",
  params: numbered(1).extend({ public: z.boolean() }),
  handle(backend, { documentId, pageNumber, public: onlyPublic }, caller) {
    analysed(backend, documentId, caller);
    // `numberedPage` counts from 0, so page 1 here is its page 0. Both totals and the viewers
    // disregard the `public` filter, so they stay the same when the reader switches it.
    return {
      ...numberedPage(backend, { documentId, channel: onlyPublic ? "public" : undefined }, pageNumber - 1),
      total: countViewings(backend, { documentId }),
      publicTotal: countViewings(backend, { documentId, channel: "public" }),
      viewers: viewersOf(backend, documentId),
    };
  },
});

const linkViews = endpoint({
  path: "/presentation-analytics/fetch-managed-link-views",
  params: numbered(0).extend({ linkId: uuid }),
  handle(backend, { documentId, linkId, pageNumber }, caller) {
    analysed(backend, documentId, caller);
    const scope = { documentId, channel: linkId };
    // This endpoint's pages begin at 0 already, so nothing is taken off.
    return { ...numberedPage(backend, scope, pageNumber), total: countViewings(backend, scope) };
  },
});

const versionSeen = endpoint({
  path: "/presentation-analytics/fetch-document-snapshot-with-seq-id",
  params: z.object({ documentId: uuid, seqId: z.int().min(0) }),
  handle(backend, { documentId, seqId }, caller) {
    const document = analysed(backend, documentId, caller);
    // The schema has refused negative numbers; this refuses those beyond the current version.
    if (seqId > document.seqId) throw notFound("The presentation has no such version.");
    // Filtered with a visitor's access even though the caller may see more, because the point is
    // what the audience could see.
    const data = filterForReader(contentOf(backend, document, seqId), documentId, visitorAccess);
    return { version: seqId, data, meta: metaOf(backend, document, visitorAccess) };
  },
});

export const analyticsEndpoints = [
  externalVisits,
  signedInViews("/presentation-analytics/fetch-internal-views", "members"),
  signedInViews("/presentation-analytics/fetch-public-views", "others"),
  linksWithVisits,
  views,
  linkViews,
  versionSeen,
];
