/*
 * Opens, creates and duplicates presentations. The event handlers work out from the state where a
 * copy belongs and which route to show; the effects then do what takes time or touches the page.
 * Duplicating and creating both pass through one helper that does not wait for the push. A failure
 * can therefore come in two ways: as a rejection that the caller handles, or later from the push,
 * where status 413 alone is told here.
 */
import "app/dashboard/subs";
import { editorRoute } from "api/rules/routes";
import type { Place } from "app/dashboard/core";
import "app/dashboard/subs";
import { zoomFromPreview } from "app/documents/actions/dom";
import { t } from "app/documents/actions/texts";
import { createDocument, fetchDocumentEntities, type NewDocument } from "app/documents/opening";
import { trackOpening } from "app/documents/opening/analytics";
import type { TrackingDetails } from "app/services/analytics/tracking";
import { startNavigationMeasure } from "app/services/performance";
import { errorData } from "lib/error";
import { logger } from "lib/logging";
import { type Route, routeParam } from "lib/router";
import { withoutWorkspaceAttributes } from "model/entities/copy";
import { copyDocument } from "model/entities/core";
import type { DocumentId, EditorId, EntityMap, WorkspaceId } from "model/types";
import { regFx } from "store/effects";
import { dispatch, regEventFx } from "store/events";
import type { AppEvent } from "store/registry";
import { getState } from "store/state";

export interface UseTemplate {
  readonly templateId: DocumentId;
  readonly tracking: TrackingDetails;
  /** Where to put it follows from this. */
  readonly origin?: "gallery" | "generator" | "library" | "new-presentation";
  readonly afterCreate?: readonly AppEvent[];
  readonly fromSearch?: boolean;
  readonly name?: string;
  readonly documentType?: NewDocument["documentType"];
}

export interface DuplicateSource {
  readonly documentId: DocumentId;
  /**
   * Fetches the original. It is also the copy's editor if the target matches none of the person's
   * memberships.
   */
  readonly editorId: EditorId;
  /** Of the copy. */
  readonly name: string;
  readonly to: Place;
  /** Fetched when absent. */
  readonly entities?: EntityMap;
  readonly documentType?: NewDocument["documentType"];
  /** The copy of what one may only look at tells nothing of who works on it. */
  readonly viewOnly?: boolean;
}

const log = logger("app/documents/actions");
const ALERT_MS = 10_000;

/**
 * HTTP answers 413 when the body is too large; such a failure gets a text of its own.
 */
const isTooLarge = (error: unknown) => errorData(error).status === 413;

function sayFailure(error: unknown, otherwise: "documents/create-failed" | "documents/duplicate-failed"): void {
  log.warn("A presentation could not be made", error);
  const message = t(isTooLarge(error) ? "documents/too-large" : otherwise);
  dispatch(["alerts/show", { type: "error", message, timeout: ALERT_MS }]);
}

/** Other refusals are the sync's to tell: the document stays on this device then. */
async function create(document: NewDocument, onTooLarge?: () => void): Promise<void> {
  const { pushed } = await createDocument(document);
  // Not awaited, so callers go on while the push runs. A rejection of createDocument itself is not
  // caught here and reaches them.
  pushed.catch((error) => {
    if (!isTooLarge(error)) return;
    onTooLarge?.();
    sayFailure(error, "documents/create-failed");
  });
}

/** The person has another editor id in each of their workspaces. */
function editorAt({ keyspace: [, id] }: Place): EditorId | undefined {
  // A private space's keyspace holds an editor id, so the id is compared with both:
  // ["private-space", "e2"] finds the membership whose editorId is "e2".
  const memberships = Object.values(getState().workspaces.byId);
  return memberships.find(({ workspaceId, editorId }) => workspaceId === id || editorId === id)?.editorId;
}

/** A failure is shown, too. */
export async function duplicateDocument(source: DuplicateSource): Promise<DocumentId> {
  const { editorId, name, documentType } = source;
  const { newId } = getState().sources;
  const documentId = newId();
  try {
    const original = source.entities ?? (await fetchDocumentEntities({ documentId: source.documentId, editorId }));
    const copies = Object.values(copyDocument(original, source.documentId, documentId, newId));
    const entities = Object.fromEntries(
      copies.map((entity) => [entity.id, source.viewOnly ? withoutWorkspaceAttributes(entity) : entity]),
    );
    const meta = { duplicatedDocument: true };
    await create({
      ...source.to,
      editorId: editorAt(source.to) ?? editorId,
      documentId,
      entities,
      name,
      documentType,
      meta,
    });
    return documentId;
  } catch (error) {
    // Shown here and thrown again, so a caller has to stop but need not show it a second time.
    sayFailure(error, "documents/duplicate-failed");
    throw error;
  }
}

/** Whether it was made. A failure is shown, and nothing opens. */
export async function createAndOpen(
  { workspaceId, ...document }: NewDocument & { readonly workspaceId: WorkspaceId },
  eventsAfter: readonly AppEvent[] = [],
  details?: TrackingDetails,
): Promise<boolean> {
  const { documentId } = document;
  // Runs when the push is refused, perhaps well after the opening, so the state is read then:
  // `active` is true if this document is still the open one.
  const close = () => dispatch(["tabs/close-document", { documentId, active: getState().document?.id === documentId }]);
  try {
    await create(document, close);
  } catch (error) {
    sayFailure(error, "documents/create-failed");
    return false;
  }
  dispatch(["documents/open", { ...details, documentId, workspaceId, isNew: true }]);
  for (const event of eventsAfter) dispatch(event);
  return true;
}

regEventFx("documents/open", ({ db }, opening) => {
  const { documentId, commentId, via = "click", source = "dashboard", isNew } = opening;
  const tab = db.tabs.documents[documentId];
  // An opening that names no workspace takes the tab's, then the current one; with none of these
  // nothing happens.
  const workspaceId = opening.workspaceId ?? tab?.workspaceId ?? db.workspaces.currentId;
  if (!workspaceId) return undefined;
  const slideId = opening.slideId ?? tab?.slideId;
  // The comment's route needs its slide as well; without a slideId the commentId is dropped and
  // the plain editor opens.
  const route: Route =
    slideId && commentId
      ? { name: "comment", params: { workspaceId, documentId, slideId, commentId } }
      : editorRoute(workspaceId, documentId, slideId);
  return {
    "documents/opening": { documentId, method: via, source, context: isNew ? "new" : undefined },
    "router/navigate": route,
  };
});

regFx("documents/opening", (opening) => {
  const { documentId, source } = opening;
  // Gives the details just for a route of this document; for another page the callback returns
  // undefined.
  trackOpening((shown) => (routeParam(shown, "documentId") === documentId ? opening : undefined));
  startNavigationMeasure("presentation", { source });
  // This copies the card in the page, so it must run while the dashboard still shows it; without a
  // card it does nothing.
  if (source !== "quick-menu") zoomFromPreview(documentId);
});

regEventFx("document/duplicate", ({ db, read }, { documentId, to, onDone }, details) => {
  const entry = read("dashboard/document-entry", documentId);
  const editorId = read("workspace/current-editor-id");
  // Without an editor id there is nobody to copy as, and a guest has to name a target. The dialog
  // takes onDone along.
  if (!editorId || (!to && read("workspace/current")?.guest)) {
    return { dispatch: ["modal/open", "dashboard/change-workspace-modal", { documentId, copy: true, onDone }] };
  }
  // Beside what is shared by a link, or for viewing, the person can put nothing.
  const mayAddBeside = entry?.access === "edit" && !entry.shared;
  const beside: Place = mayAddBeside
    ? { keyspace: entry.keyspace, folderId: entry.parent }
    : { keyspace: ["private-space", editorId] };
  const isOpen = read("document/loaded-id") === documentId;
  // For the name, `||` passes over empty strings too: the entry's name, then the loaded title,
  // then the text for untitled.
  const source: DuplicateSource = {
    documentId,
    editorId,
    name: t("documents/copy-title", { name: entry?.name || read("document/title", documentId) || t("frame/untitled") }),
    to: to ?? beside,
    entities: isOpen ? db.document?.entities : undefined,
    documentType: entry?.documentType,
    viewOnly: entry && entry.access !== "edit",
  };
  const open = (copy: DocumentId) => dispatch(["documents/open", { ...details, documentId: copy, isNew: true }]);
  // A given onDone wins. Otherwise the copy opens if the original was open; when it was not,
  // nothing opens.
  return { "documents/duplicate": { source, details, onDone: onDone ?? (isOpen ? open : undefined) } };
});

// duplicateDocument has already shown a failure, so the empty handler just keeps the rejection
// from going unhandled.
regFx("documents/duplicate", ({ source, details, onDone }) =>
  duplicateDocument(source).then(
    (documentId) => {
      dispatch(["analytics/track-event", "documents/duplicated", { ...details, documentId }]);
      onDone?.(documentId);
    },
    () => {},
  ),
);
