// Templates from presentations, slides or a name, and presentations from templates. One thing is made at a time.
import { hasRight } from "api/rules/workspace";
import { tellFailure } from "app/dashboard/failures";
import { isStrayKey } from "app/dashboard/keys";
import { createAndOpen, type UseTemplate } from "app/documents/actions/fx";
import { createDocument, fetchDocumentEntities } from "app/documents/opening";
import { classifyError, request } from "app/services/api-client";
import type { AppState } from "app/state";
import { documentOf, targetPlace } from "app/templates/core";
import { withTemplates } from "app/templates/db";
import { failureOf, loadTemplate } from "app/templates/loading";
import { t } from "app/templates/texts";
import { delay, timeout } from "lib/async/promise";
import { mapValues } from "lib/collections";
import { logger } from "lib/logging";
import { findResource } from "lib/resource-proxy";
import { routeParam } from "lib/router";
import { SECOND } from "lib/time";
import { copyDocument, withoutAttributes, withoutWorkspaceAttributes } from "model/entities/copy";
import { makeSlide, slideIdsOf } from "model/entities/read";
import { travellingSlides } from "model/entities/travelling";
import type { DocumentId, EntityMap, ResolvedSlide, SlideId } from "model/types";
import { type EffectMap, regFx } from "store/effects";
import { afterEvent, dispatch, dispatchSync, regEventDb, regEventFx } from "store/events";
import { getState } from "store/state";
import { readSub } from "store/subs";

const log = logger("app/templates/making");
const ALERT_MS = 10 * SECOND;
/** Nobody is kept waiting longer for the backend: a new template is on this device, and is published when it can be. */
const PUBLISHING_WAIT_MS = 5 * SECOND;
/**
 * Upper limit for untilShown. Past it the wait ends with false, so the creating flag is released
 * even if the editor doesn't come.
 */
const OPENING_WAIT_MS = 20 * SECOND;
const FLUSH_WAIT_MS = 20 * SECOND;

const say = (message: string) => dispatch(["alerts/show", { type: "error", message, timeout: ALERT_MS }]);
/**
 * Ends what alone began. As long as creating stays true, alone drops further requests, so an
 * effect started through it has to get here on failure as well.
 */
const free = () => dispatch(["templates/set-creating", false]);

/**
 * Throws instead of returning nothing, so callers can take the ids apart without a check. Where
 * the call stands in a try block, a closed workspace takes the same path to an alert as a failed
 * request.
 */
function ownWorkspace() {
  const workspace = readSub("workspace/current");
  if (!workspace) throw new Error("No workspace is open.");
  return workspace;
}

/** Nothing while another is being made: that is the second half of a double click. */
export function alone(db: AppState, effects: EffectMap): EffectMap | undefined {
  // The flag is set in the same result that starts the effects, which leaves no gap for a second
  // click. The effects are spread last, so a db among them would replace the flagged one; callers
  // must not pass their own.
  return db.templates?.creating ? undefined : { db: withTemplates(db, { creating: true }), ...effects };
}

regEventDb("templates/set-creating", (db, creating) => withTemplates(db, { creating }));

/** Whether the editor came to show it. Until then the buttons of the page before are still there. */
function untilShown(documentId: DocumentId): Promise<boolean> {
  return new Promise((resolve) => {
    // Reached from the timer or from the event listener, whichever comes first, and it shuts down
    // the other. It uses stop and timer, which are assigned further down, so afterEvent must not
    // call back while it is still registering.
    const end = (shown: boolean) => {
      stop();
      clearTimeout(timer);
      resolve(shown);
    };
    const timer = setTimeout(end, OPENING_WAIT_MS, false);
    const stop = afterEvent(() => {
      // Both conditions are needed: the route may name the document before a slide is current, and
      // a current slide alone could belong to another document.
      const isShown = routeParam(getState().page.shownRoute, "documentId") === documentId;
      if (isShown && readSub("editor/current-slide-id")) end(true);
    });
  });
}

/**
 * Both entities live in one map under their ids, so the two ids must differ, or the slide would
 * replace the document.
 */
function emptyDocument(id: DocumentId, slideId: SlideId, template: boolean): EntityMap {
  return { [id]: { id, kind: "document", slides: [slideId], template }, [slideId]: makeSlide({ id: slideId }) };
}

regEventFx("document/create-from-template", ({ db }, use) => {
  // The place is settled before the creating flag is set, so a place that is gone leaves nothing
  // to release.
  const place = targetPlace(db, use);
  return place ? alone(db, { "templates/use": { ...use, place } }) : tellFailure(t("templates/place-gone"));
});

// Loads the template, builds the entities, creates and opens the document, then waits for the
// editor. An error on the way ends in the catch, and the flag set by alone is cleared in either
// case.
regFx("templates/use", async ({ place, ...use }) => {
  const { templateId, tracking, fromSearch, afterCreate = [], documentType = "presentation" }: UseTemplate = use;
  try {
    const { workspaceId, editorId } = ownWorkspace();
    const { slides, name: templateName } = await loadTemplate(templateId);
    const { newId } = getState().sources;
    const documentId = newId();
    const template = documentType === "template";
    // The others come from the slide picker, which phones don't have.
    const firstSlides = readSub("window/size-class") === "phone" ? slides : slides.slice(0, 1);
    // With a template of 12 slides a phone starts with 12 and other window sizes with 1. A
    // template without slides gets one blank slide, because the editor counts as shown only when
    // there is a current slide.
    const entities =
      slides.length > 0
        ? documentOf({ id: documentId, template, templateId }, firstSlides, newId)
        : emptyDocument(documentId, newId(), template);
    const properties = { ...tracking, documentId, documentType, templateId, templateName, fromSearch };
    // Events brought along by the caller come before the tracking event. A given name wins over
    // the template's; as ?? is used, an empty name would be kept too.
    const isMade = await createAndOpen(
      { ...place, workspaceId, editorId, documentId, entities, documentType, name: use.name ?? templateName },
      afterCreate.concat([["analytics/track-event", "document/created", properties]]),
      tracking,
    );
    // The picker is opened only now because "slide-picker/open" works on the document in the
    // state: sent earlier, it would find none or the one before. If nothing was made or the wait
    // ran out, it stays closed.
    if (isMade && (await untilShown(documentId))) dispatch(["slide-picker/open", tracking]);
  } catch (error) {
    log.warn("A presentation could not be made from a template", error);
    say(t(failureOf(error) === "missing" ? "templates/not-used-gone" : "templates/not-used"));
  } finally {
    // Comes after the wait for the editor, so the flag blocks another start until the new document
    // is shown or the 20 seconds are over.
    free();
  }
});

// Returning undefined leaves everything as it is, which is the answer both to people without the
// right and to stray keys.
regEventFx("templates/ask-name", ({ db, read }, tracking) => {
  const mayMake = hasRight(read("workspace/current")?.role, "manage-templates", true);
  return mayMake && !isStrayKey(db, tracking) ? { dispatch: ["modal/open", "create-template", tracking] } : undefined;
});

regEventFx("templates/create-template", ({ db }, name, tracking) =>
  alone(db, { "templates/create-empty": { name, tracking } }),
);

// It stays a draft until somebody has filled it and says so.
regFx("templates/create-empty", async ({ name, tracking }) => {
  const { workspaceId, editorId } = ownWorkspace();
  const { newId } = getState().sources;
  const documentId = newId();
  const entities = emptyDocument(documentId, newId(), true);
  // Closing the dialog is one of the events handed over here, not something done beforehand, so it
  // is still open when the creation starts.
  const isMade = await createAndOpen(
    {
      keyspace: ["workspace", workspaceId],
      workspaceId,
      editorId,
      documentId,
      entities,
      name,
      documentType: "template",
    },
    [
      ["modal/close", "create-template"],
      ["analytics/track-event", "document/created", { ...tracking, documentId, documentType: "template" }],
    ],
    tracking,
  );
  // The result isn't needed, as no slide picker follows. Waiting just keeps the creating flag set
  // until the editor has taken over.
  if (isMade) await untilShown(documentId);
  free();
});

export function sayNotSaved(error: unknown): void {
  say(t(classifyError(error) === "too-large" ? "templates/too-large" : "templates/not-saved"));
}

/** Into the library, published. Resolves when it can be used. */
async function storeTemplate(documentId: DocumentId, name: string, entities: EntityMap): Promise<void> {
  // createDocument hands back a promise, pushed, for the transfer to the backend. Publishing is
  // chained to it because the backend can't publish a document that it hasn't received.
  const { workspaceId, editorId } = ownWorkspace();
  const keyspace = ["workspace", workspaceId] as const;
  const { pushed } = await createDocument({ keyspace, editorId, documentId, entities, name, documentType: "template" });
  // A failed publish request is dealt with here: the person is told that a draft is left, and the
  // promise still resolves. So published rejects when the push fails, not when publishing does.
  const publish = () =>
    request({ path: "/publish-template", params: { editorId, documentId } }).catch((error) => {
      log.warn("A new template could not be published", error);
      say(t("templates/left-as-draft", { name }));
    });
  const published = pushed.then(publish);
  // Offline the wait is 0, otherwise 5 seconds at most. If the push fails after 2 seconds, the
  // race rejects and the caller has to report it; if it fails after 8, the race is long over and
  // the handler on the next line shows the alert. Either way the failure is reported once.
  await Promise.race([published, delay(readSub("app/offline") ? 0 : PUBLISHING_WAIT_MS)]);
  published.catch(sayNotSaved);
  const slides = travellingSlides(entities, documentId);
  const template = { id: documentId, name, slides, slideCount: slides.length, updatedAt: getState().sources.now() };
  // Synchronous, so that the template is in the state before the promise resolves and callers can
  // go on with its id at once.
  dispatchSync(["templates/keep", { template, seqId: 1 }]);
}

/**
 * Neither sets nor clears the creating flag and shows no alert for a failed save: both are left to
 * the caller, for which sayNotSaved is exported. The id returned may belong to a template whose
 * publishing is still under way.
 */
export async function createTemplate(template: {
  readonly name: string;
  readonly slides: readonly ResolvedSlide[];
}): Promise<DocumentId> {
  const { newId } = getState().sources;
  const id = newId();
  await storeTemplate(id, template.name, documentOf({ id, template: true }, template.slides, newId));
  return id;
}

/**
 * Copies under new ids, so the source stays untouched. The document entity loses templateId, since
 * the slide picker reads that as the template a document was made from; the other entities lose
 * their workspace attributes instead.
 */
function asTemplate(source: EntityMap, from: DocumentId, to: DocumentId): EntityMap {
  return mapValues(copyDocument(source, from, to, getState().sources.newId), (entity) =>
    entity.kind === "document"
      ? withoutAttributes({ ...entity, template: true }, ["templateId"])
      : withoutWorkspaceAttributes(entity),
  );
}

regEventFx("templates/convert", ({ db }, document, tracking) =>
  alone(db, { "templates/convert": { ...document, tracking } }),
);

regFx("templates/convert", async ({ documentId: sourceId, name, tracking }) => {
  try {
    const { document, sources } = getState();
    // An open presentation is taken from the state, which spares the request and includes edits
    // that may not have reached the backend. If another one is open, or its entities are absent,
    // it is fetched.
    const open = readSub("document/loaded-id") === sourceId ? document?.entities : undefined;
    const source = open ?? (await fetchDocumentEntities({ documentId: sourceId, editorId: ownWorkspace().editorId }));
    const documentId = sources.newId();
    await storeTemplate(documentId, name, asTemplate(source, sourceId, documentId));
    // The dialog closes only after the template is stored. When storing fails, these lines are
    // skipped and it stays open beneath the alert.
    dispatch(["modal/close", "convert-template"]);
    dispatch(["modal/open", "template-created", { documentId }]);
    dispatch([
      "analytics/track-event",
      "template/converted",
      { ...tracking, documentId: sourceId, templateId: documentId },
    ]);
  } catch (error) {
    log.warn("Converting document to template failed.", error, { documentId: sourceId, name });
    sayNotSaved(error);
  } finally {
    free();
  }
});

// Publishing has a flag of its own, so it neither blocks the making of templates nor is blocked by
// it. A second request while one runs is dropped.
regEventFx("templates/publish", ({ db }, documentId) =>
  db.templates?.publishing
    ? undefined
    : { db: withTemplates(db, { publishing: true }), "templates/publish": documentId },
);

regEventDb("templates/publishing-ended", (db) => withTemplates(db, { publishing: false }));

regFx("templates/publish", async (documentId) => {
  try {
    const { editorId, workspaceId } = ownWorkspace();
    // Counted before the first await, because the open document may have changed by the time the
    // event is sent. If no document is open, the count comes from an empty map.
    const slideCount = slideIdsOf(getState().document?.entities ?? {}, documentId).length;
    // The backend publishes what it has, and that must be what the person sees.
    const flushed = findResource(["document-manager", documentId])?.flush();
    // Without a document manager there is nothing to flush, and the request goes out directly.
    if (flushed) await timeout(flushed, FLUSH_WAIT_MS);
    await request({ path: "/publish-template", params: { editorId, documentId } });
    dispatch(["analytics/track-event", "template/published", { slideCount }]);
    // The template is published by now, so a failed sync is merely logged. Without its own catch
    // it would reach the outer one and wrongly tell the person that publishing had failed.
    await findResource(["object-manager", "workspace", workspaceId])
      ?.sync()
      .catch((error) => log.warn("The published template isn't listed yet", error));
  } catch (error) {
    log.warn("Publishing a template failed", error);
    say(t(failureOf(error) === "missing" ? "templates/not-allowed" : "templates/not-published"));
  } finally {
    // Sent after the sync has settled, so the flag also covers the time in which the list catches
    // up.
    dispatch(["templates/publishing-ended"]);
  }
});
