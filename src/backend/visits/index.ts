import type { Feature } from "backend/feature";
import { collect } from "backend/visits/collect";
import { analyticsEndpoints } from "backend/visits/endpoints";

/** Who has looked at a presentation, and at which slides. */
export const visits: Feature = {
  migrations: [
    {
      name: "visits",
      sql: `
        CREATE TABLE viewings (
          viewingId INTEGER PRIMARY KEY, documentId TEXT NOT NULL REFERENCES documents, channel TEXT NOT NULL,
          sessionId TEXT NOT NULL, userId TEXT, editorId TEXT, visitorId TEXT, startedAt INTEGER NOT NULL,
          seqId INTEGER NOT NULL, device TEXT NOT NULL, browser TEXT NOT NULL,
          countsSlides INTEGER NOT NULL, isFirst INTEGER NOT NULL, opens INTEGER NOT NULL,
          UNIQUE (documentId, channel, sessionId)
        );
        CREATE INDEX viewingsByChannel ON viewings (documentId, channel, startedAt, viewingId, isFirst, opens);
        CREATE INDEX viewingsByTime ON viewings (documentId, startedAt);
        CREATE INDEX viewingsByVisitor ON viewings (documentId, channel, visitorId) WHERE visitorId IS NOT NULL;
        CREATE INDEX viewingsByPerson ON viewings (documentId, userId, startedAt, editorId) WHERE userId IS NOT NULL;
        CREATE TABLE slideOpens (
          viewingId INTEGER NOT NULL REFERENCES viewings, slideId TEXT NOT NULL, at INTEGER NOT NULL
        );
        CREATE INDEX slideOpensByViewing ON slideOpens (viewingId, at);
        CREATE TABLE slideTallies (
          documentId TEXT NOT NULL, channel TEXT NOT NULL, slideId TEXT NOT NULL, opens INTEGER NOT NULL,
          PRIMARY KEY (documentId, channel, slideId)
        );
        CREATE TABLE viewedVersions (
          documentId TEXT NOT NULL, seqId INTEGER NOT NULL, slideIds TEXT NOT NULL, PRIMARY KEY (documentId, seqId)
        );`,
    },
  ],
  endpoints: [collect, ...analyticsEndpoints],
};
