/*
 * Builds the requests of the analytics modal for one document and user. `analyticsLoaders` binds
 * both ids once, and the functions it returns add what each request needs besides. Nothing is kept
 * except the snapshots, whose cache belongs to the returned object: calling `analyticsLoaders`
 * again starts an empty one.
 */
import type { Answer, DocumentSnapshot, Timeframe, Viewing, ViewsPage, VisitsAnswer } from "api/endpoints";
import type { ManagedLinkId, SeqId } from "api/ids";
import { request } from "app/services/api-client";
import type { DocumentId, UserId } from "model/types";

export interface AnalyticsData {
  /** Of members. */
  readonly internal: ViewsPage<Viewing>;
  /** Of other people who were signed in. */
  readonly public: ViewsPage<Viewing>;
}

/** Everything the analytics modal asks for. */
export interface AnalyticsLoaders {
  views(): Promise<AnalyticsData>;
  moreViews(list: keyof AnalyticsData, cursor?: string): Promise<ViewsPage<Viewing>>;
  managedLinks(): Promise<Answer<"/presentation-analytics/fetch-managed-links">["links"]>;
  /** Without a link: through the public link. */
  visits(asked: { linkId?: ManagedLinkId; timeframe?: Timeframe; cursor?: string }): Promise<VisitsAnswer>;
  /** The deck as it was; each version once. */
  snapshot(seqId: SeqId): Promise<DocumentSnapshot>;
}

export function analyticsLoaders(documentId: DocumentId, userId: UserId): AnalyticsLoaders {
  const asking = { documentId, userId };
  const snapshots = new Map<SeqId, Promise<DocumentSnapshot>>();
  // The list's name is part of the path: "internal" asks
  // "/presentation-analytics/fetch-internal-views".
  const moreViews: AnalyticsLoaders["moreViews"] = (list, cursor) =>
    request({ path: `/presentation-analytics/fetch-${list}-views`, params: { ...asking, cursor } });
  return {
    moreViews,
    async views() {
      // Both lists load at the same time, and if either fails the whole call rejects.
      const [internal, others] = await Promise.all([moreViews("internal"), moreViews("public")]);
      return { internal, public: others };
    },
    managedLinks: async () =>
      (await request({ path: "/presentation-analytics/fetch-managed-links", params: asking })).links,
    visits: (asked) =>
      request({ path: "/presentation-analytics/fetch-external-visits", params: { ...asking, ...asked } }),
    snapshot(seqId) {
      const snapshot =
        snapshots.get(seqId) ??
        request({ path: "/presentation-analytics/fetch-document-snapshot-with-seq-id", params: { documentId, seqId } });
      // The promise is stored, not its result, so calls made while the first is still under way
      // share one request.
      snapshots.set(seqId, snapshot);
      // A failure is forgotten, so that the next call tries again; the caller still receives the
      // rejection through the returned promise.
      snapshot.catch(() => snapshots.delete(seqId));
      return snapshot;
    },
  };
}
