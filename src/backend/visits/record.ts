/*
 * Records who looked at a presentation and which slides they opened. `recordEvent` is the way in:
 * it finds or starts the viewing for a document, channel and session, corrects its start, and
 * passes a slide on to `noteOpen`. An open is written in three places, as a row of its own, in the
 * viewing's count and in the slide's tally, which have to change together. The slides of a version
 * are listed once and then serve both to check opens and to place them.
 */
import type { Viewing } from "api/endpoints";
import type { ManagedLinkId, SeqId, Time } from "api/ids";
import type { Backend } from "backend/context";
import { actingEditor, type DocumentRow } from "backend/documents/documents";
import { contentOf } from "backend/documents/log";
import type { Person } from "backend/people/people";
import { shownSlideIds } from "model/entities/read";
import type { DocumentId, EditorId, SlideId, UserId } from "model/types";

/** How somebody came: as a member, as another signed-in person, by the public link without a log-in, by a managed link. */
export type Channel = "members" | "others" | "public" | ManagedLinkId;

/** One sitting of one viewer. */
export interface ViewingRow {
  readonly viewingId: number;
  readonly documentId: DocumentId;
  readonly channel: Channel;
  readonly sessionId: string;
  readonly userId?: UserId;
  readonly editorId?: EditorId;
  /**
   * The earliest event known, which needn't be the first that arrived.
   */
  readonly startedAt: Time;
  /** The version that was seen. */
  readonly seqId: SeqId;
  readonly device: Viewing["device"];
  readonly browser: string;
  /** 0 or 1. */
  readonly countsSlides: number;
  /**
   * How many slide opens are stored for this viewing; `noteOpen` stops at MAX_OPENS.
   */
  readonly opens: number;
}

export interface ViewerEvent extends Pick<ViewingRow, "channel" | "sessionId" | "device" | "browser"> {
  readonly at: Time;
  readonly countsSlides: boolean;
  readonly person?: Person;
  readonly visitorId?: string;
  readonly slideId?: SlideId;
}

/**
 * For one viewing. Past it further opens are dropped, which bounds the rows that a single session
 * can add.
 */
const MAX_OPENS = 2000;

/** What an audience was shown of a version that somebody has visited. */
export function slidesOfVersion({ db }: Backend, documentId: DocumentId, seqId: SeqId): readonly SlideId[] | undefined {
  const sql = "SELECT slideIds FROM viewedVersions WHERE documentId = ? AND seqId = ?";
  const row = db.get<{ slideIds: string }>(sql, documentId, seqId);
  return row && JSON.parse(row.slideIds);
}

function noteVersion(backend: Backend, document: DocumentRow): void {
  const { documentId, seqId } = document;
  // An empty list is truthy, so a version without slides is noted only once, too. A second insert
  // would break the table's primary key.
  if (slidesOfVersion(backend, documentId, seqId)) return;
  // The order matters: `asVisit` takes a slide's position from this list.
  const slideIds = shownSlideIds(contentOf(backend, document).entities, documentId);
  backend.db.insert("viewedVersions", { documentId, seqId, slideIds: JSON.stringify(slideIds) });
}

/**
 * These three are unique together in the table, so there is one row at most. The same session by
 * another channel is a viewing of its own.
 */
function findViewing({ db }: Backend, { documentId }: DocumentRow, { channel, sessionId }: ViewerEvent) {
  const sql = "SELECT * FROM viewings WHERE documentId = ? AND channel = ? AND sessionId = ?";
  return db.get<ViewingRow>(sql, documentId, channel, sessionId);
}

function startViewing(backend: Backend, document: DocumentRow, event: ViewerEvent): void {
  const { documentId, seqId, workspaceId } = document;
  const { channel, sessionId, device, browser, countsSlides, person } = event;
  // Whose slides aren't counted isn't recognised either.
  const visitorId = countsSlides ? event.visitorId : undefined;
  const sql = "SELECT 1 FROM viewings WHERE documentId = ? AND channel = ? AND visitorId = ?";
  // Has to be asked before the insert, or the new row would find itself. Without a visitor id
  // nothing matches, as NULL equals nothing in SQL, and the viewing counts as a first one.
  const isFirst = !backend.db.get(sql, documentId, channel, visitorId);
  // Has to happen before any slide is noted, because `noteOpen` passes over slides of a version
  // without a list.
  if (!person) noteVersion(backend, document);
  backend.db.insert("viewings", {
    ...{ documentId, channel, sessionId, visitorId, seqId, device, browser, countsSlides, isFirst },
    userId: person?.userId,
    editorId: person && actingEditor(backend, workspaceId, person),
    startedAt: event.at,
    opens: 0,
  });
}

/** The tallies are kept along, so that a chart costs the same however many visits there are. */
function noteOpen(backend: Backend, viewing: ViewingRow, slideId: SlideId, at: Time): void {
  const { viewingId, documentId, channel, seqId } = viewing;
  // Goes by the version the viewing began with, not the current one: a slide added since then
  // isn't counted, nor is an id that was never in it.
  if (viewing.opens >= MAX_OPENS || !slidesOfVersion(backend, documentId, seqId)?.includes(slideId)) return;
  backend.db.insert("slideOpens", { viewingId, slideId, at });
  backend.db.run("UPDATE viewings SET opens = opens + 1 WHERE viewingId = ?", viewingId);
  // The first open of a slide by a channel writes 1; later ones meet the primary key and add 1, so
  // three opens make 3.
  backend.db.run(
    "INSERT INTO slideTallies VALUES (?, ?, ?, 1) ON CONFLICT DO UPDATE SET opens = opens + 1",
    documentId,
    channel,
    slideId,
  );
}

/** Events may come in any order. Checks no right. */
export function recordEvent(backend: Backend, document: DocumentRow, event: ViewerEvent): void {
  if (!findViewing(backend, document, event)) startViewing(backend, document, event);
  // Read again because a viewing just started has its id from the database. The row exists by now,
  // which is what the cast relies on.
  const viewing = findViewing(backend, document, event) as ViewingRow;
  // Events at 2000 and then 1500 move the start to 1500; one at 3000 leaves it there.
  if (event.at < viewing.startedAt) {
    backend.db.run("UPDATE viewings SET startedAt = ? WHERE viewingId = ?", event.at, viewing.viewingId);
  }
  // The event and the viewing both have to allow counting. The viewing keeps what held when it
  // began, so one that started uncounted stays so, whatever later events say.
  if (event.slideId && event.countsSlides && viewing.countsSlides) noteOpen(backend, viewing, event.slideId, event.at);
}
