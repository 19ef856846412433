/*
 * Reads viewings back as pages, counts and times. `within` turns a scope into the start of a query
 * and its values, and most functions here append their own part to it. Both ways of paging share
 * one order, newest first. Rows become entries through `asViewing`, which says who it was, or
 * `asVisit`, which says what slides were opened and when.
 */
import type { Viewer, Viewing, ViewsPage, Visit } from "api/endpoints";
import type { Time } from "api/ids";
import type { Backend } from "backend/context";
import { displayName, getPerson } from "backend/people/people";
import { malformed } from "backend/refusal";
import { type Channel, slidesOfVersion, type ViewingRow } from "backend/visits/record";
import type { DocumentId, EditorId, SlideId, UserId } from "model/types";

/** Without a channel: all viewings of the presentation. */
export interface Scope {
  readonly documentId: DocumentId;
  readonly channel?: Channel;
}

const PAGE_SIZE = 50;
/**
 * The id settles the order of viewings that began in the same millisecond; without it a page break
 * between them could skip or repeat one. The row beyond the page only shows whether more follow.
 */
const NEWEST_FIRST = `ORDER BY startedAt DESC, viewingId DESC LIMIT ${PAGE_SIZE + 1}`;

/**
 * `from` ends within its WHERE, so callers can append AND. Placeholders go by position: these
 * values have to come before the caller's own.
 */
function within({ documentId, channel }: Scope) {
  return channel === undefined
    ? { from: "FROM viewings WHERE documentId = ?", values: [documentId] }
    : { from: "FROM viewings WHERE documentId = ? AND channel = ?", values: [documentId, channel] };
}

export function countViewings({ db }: Backend, scope: Scope): number {
  const { from, values } = within(scope);
  return db.get<{ total: number }>(`SELECT count(*) AS total ${from}`, ...values)?.total ?? 0;
}

export function viewingTime({ db }: Backend, scope: Scope, which: "first" | "last"): Time | undefined {
  const { from, values } = within(scope);
  return db.get<{ at?: Time }>(`SELECT ${which === "first" ? "min" : "max"}(startedAt) AS at ${from}`, ...values)?.at;
}

/** The cursor names the last row given, so that viewings that come meanwhile repeat none. */
export function pageAfter<Entry>(
  backend: Backend,
  scope: Scope,
  cursor: string | undefined,
  asEntry: (backend: Backend, row: ViewingRow) => Entry,
): ViewsPage<Entry> {
  // Without a cursor, the place lies above every real time, so the newest rows come first.
  // "1700000000000.42" becomes [1700000000000, 42].
  const place = cursor === undefined ? [Number.MAX_SAFE_INTEGER, 0] : cursor.split(".").map(Number);
  // Letters become NaN and fail the second test; "5" or "1.2.3" has the wrong number of parts.
  if (place.length !== 2 || !place.every(Number.isSafeInteger)) throw malformed("This cursor is none of ours.");
  const { from, values } = within(scope);
  // The pair is compared from the left: an earlier time, or the same time and a smaller id.
  const sql = `SELECT * ${from} AND (startedAt, viewingId) < (?, ?) ${NEWEST_FIRST}`;
  const rows = backend.db.all<ViewingRow>(sql, ...values, ...place);
  // Of 51 rows, the fiftieth is the last one given and makes the cursor. With 50 or fewer the list
  // ends here, and there is none.
  const last = rows.length > PAGE_SIZE ? rows[PAGE_SIZE - 1] : undefined;
  return {
    entries: rows.slice(0, PAGE_SIZE).map((row) => asEntry(backend, row)),
    cursor: last && `${last.startedAt}.${last.viewingId}`,
    total: countViewings(backend, scope),
  };
}

/** Pages count from 0. */
export function numberedPage(backend: Backend, scope: Scope, page: number) {
  const { from, values } = within(scope);
  const rows = backend.db.all<ViewingRow>(`SELECT * ${from} ${NEWEST_FIRST} OFFSET ?`, ...values, page * PAGE_SIZE);
  return { views: rows.slice(0, PAGE_SIZE).map((row) => asViewing(backend, row)), more: rows.length > PAGE_SIZE };
}

/** Nothing of somebody who has deleted their account. */
function describePerson(backend: Backend, userId: UserId | undefined): Pick<Viewing, "name" | "email"> {
  // A viewer who wasn't signed in has no id and gets no name either.
  const person = userId === undefined ? undefined : getPerson(backend, userId);
  return person && person.deletedAt === undefined ? { name: displayName(person), email: person.email } : {};
}

/**
 * The channel of a nameless viewing is either "public" or the id of a managed link, which is how
 * `linkId` is found. Signed-in viewings get neither mark.
 */
export function asViewing(backend: Backend, row: ViewingRow): Viewing {
  const { sessionId, editorId, device, channel, userId } = row;
  return {
    ...{ sessionId, editorId, device, ...describePerson(backend, userId) },
    id: String(row.viewingId),
    viewedAt: row.startedAt,
    deviceDetail: row.browser,
    linkId: userId === undefined && channel !== "public" ? channel : undefined,
    viaPublicLink: channel === "public" || undefined,
  };
}

export function asVisit(backend: Backend, row: ViewingRow): Visit {
  const { viewingId, seqId, device, browser } = row;
  // Taken from the version that was seen, so positions fit what the visitor had before them even
  // if slides have moved since.
  const slideIds = slidesOfVersion(backend, row.documentId, seqId) ?? [];
  const sql = "SELECT slideId, at FROM slideOpens WHERE viewingId = ? ORDER BY at";
  // Times by position of the slide: opens of the first slide at 10 and 30 and of the third at 20
  // give { 0: [10, 30], 2: [20] }. The query's order keeps each list ascending.
  const slides: Record<number, Time[]> = {};
  for (const { slideId, at } of backend.db.all<{ slideId: SlideId; at: Time }>(sql, viewingId)) {
    // Found for each row, since `noteOpen` stores only slides of the viewing's own version.
    const index = slideIds.indexOf(slideId);
    slides[index] = [...(slides[index] ?? []), at];
  }
  return {
    ...{ seqId, browser, slides },
    id: String(viewingId),
    time: row.startedAt,
    device: device === "mobile" ? "mobile" : "desktop",
    location: "Unknown",
    tracking: row.countsSlides ? "advanced" : "basic",
    slideCount: slideIds.length,
  };
}

/** Everybody who was signed in, the latest first. */
export function viewersOf(backend: Backend, documentId: DocumentId): readonly Viewer[] {
  // One row per person. Beside a lone `max`, SQLite takes `editorId` from the row with the latest
  // time.
  return backend.db
    .all<{ userId: UserId; editorId: EditorId; lastViewedAt: Time }>(
      `SELECT userId, editorId, max(startedAt) AS lastViewedAt FROM viewings
       WHERE documentId = ? AND userId IS NOT NULL GROUP BY userId ORDER BY lastViewedAt DESC`,
      documentId,
    )
    .map(({ userId, ...viewer }) => ({ ...viewer, ...describePerson(backend, userId) }));
}
