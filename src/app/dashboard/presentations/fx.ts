/*
 * Creates, deletes, links to and leaves presentations. The event handlers only read state and
 * return effects as data, while the waiting is done in the effect and the call registered beside
 * them. Deleting and leaving take two events: the first opens a dialog that carries the second,
 * and the second looks the entry up again, as it may have changed while the dialog was open.
 * Creating leaves a mark in the dashboard's state, by which a repeated click is recognised.
 */
import "app/dashboard/presentations/renaming";
import "app/templates/published";
import { presentationUrl } from "api/rules/routes";
import { catalogueOf, findEntry } from "app/dashboard/catalogue";
import { withDashboard } from "app/dashboard/db";
import { tellFailure } from "app/dashboard/failures";
import { isStrayKey } from "app/dashboard/keys";
import { currentPlace, placeOf } from "app/dashboard/places";
import { t } from "app/dashboard/texts";
import { canTakeEntry, discard } from "app/dashboard/trash/core";
import { regCall, unlogged } from "app/dashboard/workspace/calls";
import { ALERT_TIMEOUT, notice } from "app/dashboard/writes";
import { createAndOpen } from "app/documents/actions/fx";
import { request } from "app/services/api-client";
import type { AppState } from "app/state";
import { buildPath, type Route, routeParam } from "lib/router";
import { makeSlide } from "model/entities/read";
import type { DocumentId, EntityMap, SlideId } from "model/types";
import { regFx } from "store/effects";
import { dispatch, regEventFx } from "store/events";

/** A second click within this time, before the first one's presentation shows, is the same wish. */
const OPENING_MS = 3000;

/**
 * The document lists the slide by the id under which the slide itself is stored, so both entries
 * must be built from the same pair of ids.
 */
function blankPresentation(documentId: DocumentId, slideId: SlideId): EntityMap {
  return {
    [documentId]: { id: documentId, kind: "document", slides: [slideId] },
    [slideId]: makeSlide({ id: slideId }),
  };
}

/**
 * The mark holds only while the route shown is the one it was made on and it is younger than
 * OPENING_MS: after 2999 ms a click is still dropped, after 3000 ms it makes another presentation.
 * It needs no clearing, since a change of the shown route or the passing of time ends it.
 */
function isOpeningOne({ dashboard, page, sources }: AppState): boolean {
  const { created } = dashboard ?? {};
  return created !== undefined && created.on === page.shownRoute && sources.now() - created.at < OPENING_MS;
}

regEventFx("dashboard/create-presentation", ({ db, read }, where, details) => {
  const workspace = read("workspace/current");
  if (!workspace || isStrayKey(db, details) || isOpeningOne(db)) return undefined;
  if (workspace.guest) return { dispatch: ["modal/open", "dashboard/guest-create-workspace-modal"] };
  // Only a missing `where` falls back, first to the current place and then to the private space. A
  // place that was asked for and can't be found ends in the alert, so the presentation doesn't
  // land somewhere unexpected.
  const place = where ? placeOf(db, where) : (currentPlace(db) ?? placeOf(db, "private-space"));
  if (!place) return tellFailure(t("presentation/place-gone"));
  const { workspaceId, editorId } = workspace;
  // The way back must not lead to the address that makes another.
  const wayBack: Route | undefined =
    db.route?.name === "new-in-workspace" ? { name: "dashboard", params: { workspaceId } } : undefined;
  // Nobody writes on a phone, so an empty one would stay empty.
  if (read("window/size-class") === "phone")
    return { "router/navigate-replace": wayBack, "dispatch-after": [["templates/new-presentation", where, details]] };
  // The ids are made here, before anything is stored, because the entities and the new document
  // must name the same ones.
  const [documentId, slideId] = [db.sources.newId(), db.sources.newId()];
  const entities = blankPresentation(documentId, slideId);
  // The mark is written in the same result that starts the creation, so the next click already
  // finds it. It takes the route and the clock from the same sources that isOpeningOne compares
  // with.
  return {
    db: withDashboard(db, { created: { on: db.page.shownRoute, at: db.sources.now() } }),
    "router/navigate-replace": wayBack,
    "dashboard/create-and-open": [
      { ...place, workspaceId, documentId, editorId, entities, name: t("frame/untitled") },
      details,
    ],
  };
});

regFx("dashboard/create-and-open", async ([document, details]) => {
  await createAndOpen(document, [], details);
});

regEventFx("dashboard/request-delete-document", ({ db, read }, documentId, details) => {
  const entry = catalogueOf(db).entries.get(documentId);
  if (!entry) return undefined;
  const trash = read("feature-flags/enabled", "trash");
  // Used only while the trash is off. With it on, templates and presentations get the same words.
  const forGood = entry.documentType === "template" ? "delete/template-for-good" : "delete/presentation-for-good";
  // With `||` an empty name is shown as untitled too, which `??` would let through.
  const props = {
    message: t("delete/question", { name: entry.name || t("frame/untitled") }),
    comment: t(trash ? "delete/presentation-to-trash" : forGood),
    confirmLabel: t(trash ? "delete/to-trash" : "delete/for-good"),
    confirmClassName: "error",
  };
  return {
    dispatch: ["confirmation-dialog/open", { props, event: ["dashboard/delete-document", documentId, details] }],
  };
});

regEventFx("dashboard/delete-document", ({ db, read }, documentId, details) => {
  const entry = catalogueOf(db).entries.get(documentId);
  // The dialog is opened without asking whether the person may take the entry, and this event can
  // also be sent without the dialog, so the check belongs here.
  if (!entry || !canTakeEntry(db, entry)) return tellFailure(t("presentation/not-deleted"));
  const trash = read("feature-flags/enabled", "trash");
  const message = t(trash ? "delete/in-trash" : "delete/done", { name: entry.name || t("frame/untitled") });
  const target = { name: "trash", params: { workspaceId: db.workspaces.currentId ?? "" } } as const;
  // While the trash is off, spreading `false` adds nothing, and the notice has neither a target
  // nor a trashedId. The local copy is forgotten only if the trash is off and the entry lies
  // outside shared folders.
  return {
    "dispatch-n": [
      ["tabs/close-document", { documentId, active: routeParam(db.route, "documentId") === documentId }],
      notice({ icon: "trash", message, ...(trash && { target, trashedId: entry.id }) }),
      trash || entry.inSharedFolder ? undefined : ["documents/forget-local", documentId],
    ],
    fx: [discard(db, entry, trash)],
    "analytics/track": ["dashboard/document-deleted", { documentId, inputMethod: details?.via }],
  };
});

regEventFx("document/copy-link", ({ db, read }, documentId) => {
  // An open document's tab knows its own workspace, which may differ from the current one. The
  // link must name the former, so the current workspace is only the fallback.
  const workspaceId = db.tabs.documents[documentId]?.workspaceId ?? db.workspaces.currentId;
  if (!workspaceId) return undefined;
  const { base_web_url: base } = db.config;
  const url = read("templates/published", documentId)
    ? base + buildPath({ name: "template-details", params: { workspaceId, templateId: documentId } })
    : presentationUrl(base, workspaceId, documentId);
  return {
    "dashboard/copy-link": { url, alert: { type: "share/link-copied" } },
    "analytics/track": ["document/link-copied", { documentId }],
  };
});

regEventFx("dashboard/open-externally", ({ read }, documentId) => ({
  "window/open": read("document/link", documentId),
}));

regEventFx("dashboard/leave-presentation", ({ db }, documentId) => {
  // A name of nothing but spaces is trimmed to an empty one, and so becomes untitled like a
  // missing entry.
  const name = findEntry(catalogueOf(db), documentId)?.name.trim() || t("frame/untitled");
  const props = {
    message: t("presentation/leave-question", { name }),
    comment: t("presentation/leave-comment"),
    confirmLabel: t("presentation/leave"),
    confirmClassName: "error",
  };
  return {
    dispatch: ["confirmation-dialog/open", { props, event: ["dashboard/confirm-leave-presentation", documentId] }],
  };
});

regEventFx("dashboard/confirm-leave-presentation", ({ db, read }, documentId) => {
  // If the entry has gone since the question, the empty object leaves shareLinkId undefined, and
  // the event ends without a request or a message.
  const { shareId: shareLinkId, name = "" } = findEntry(catalogueOf(db), documentId) ?? {};
  const editorId = read("workspace/current-editor-id");
  if (!shareLinkId || !editorId) return undefined;
  // The notice is built before the request, while the entry's name is still at hand, and travels
  // with the call to be sent once leaving has succeeded.
  const onDone = notice({ icon: "leave", message: t("presentation/left", { name }) });
  return { "share-link/leave": { shareLinkId, editorId, documentId, onDone } };
});

regCall("share-link/leave", {
  async run({ shareLinkId, editorId, documentId, onDone }) {
    // This must come first: if it throws, the tab stays open and `onDone` is not returned.
    await request({ path: "/leave-presentation", params: { editorId, shareLinkId } });
    dispatch(["tabs/close-document", { documentId }]);
    return onDone ? [onDone] : [];
  },
  failed: () => [["alerts/show", { type: "error", message: t("presentation/not-left"), timeout: ALERT_TIMEOUT }]],
  logFailure: unlogged,
});
