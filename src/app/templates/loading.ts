/*
 * Loads the gallery and single templates and puts them into the state. Events mark what is under
 * way, effects fetch it, and the answers come back as further events. Single templates go through
 * loadTemplate, which takes a complete one from the state, joins a running request or starts a new
 * one.
 */
import "app/templates/subs";
import type { Template } from "api/endpoints";
import { classifyError, request } from "app/services/api-client";
import { isEnabled } from "app/services/dev-flags";
import { hasAllSlides, type LoadedTemplate, type TemplateDetailsState } from "app/templates/core";
import { withTemplates } from "app/templates/db";
import { logger } from "lib/logging";
import type { DocumentId } from "model/types";
import { regFx } from "store/effects";
import { dispatch, dispatchSync, regEventDb, regEventFx } from "store/events";
import { readSub } from "store/subs";

const log = logger("app/templates/loading");
const ORDER_SEEDS = 25;
const LISTING_LIMIT = 1000;

async function fetchListing(): Promise<readonly Template[]> {
  // The seed is a whole number from 1 to 25. Only one slide per template is asked for, which is
  // why loadTemplate looks at hasAllSlides.
  const params = {
    limit: LISTING_LIMIT,
    "order-seed": 1 + Math.floor(Math.random() * ORDER_SEEDS),
    "show-unpublished": isEnabled("unpublished-templates") || undefined,
    "slide-limit": 1,
  };
  return (await request({ path: "/templates", params })).templates;
}

regEventFx("templates/load-gallery", ({ db }) => {
  const state = db.templates?.gallery?.state;
  // Pending is set in the same step as the fetch starts, so a second call does nothing. After an
  // error the gallery is loaded again.
  if (state === "pending" || state === "ready") return undefined;
  return { db: withTemplates(db, { gallery: { state: "pending" } }), "templates/fetch-gallery": true };
});

regFx("templates/fetch-gallery", async () => {
  try {
    // If either request fails, the whole gallery ends in the error state.
    const [templates, categories] = await Promise.all([
      fetchListing(),
      request({ path: "/fetch-template-categories", params: {} }),
    ]);
    dispatch(["templates/gallery-answered", { state: "ready", data: { templates, categories } }]);
  } catch (error) {
    dispatch(["templates/gallery-answered", { state: "error" }]);
    log.warn("Couldn't fetch default templates", error);
  }
});

regEventDb("templates/gallery-answered", (db, gallery) => withTemplates(db, { gallery }));

regEventDb("templates/keep", (db, kept) =>
  withTemplates(db, { kept: { ...db.templates?.kept, [kept.template.id]: kept } }),
);

const running = new Map<string, Promise<LoadedTemplate>>();

/** Of the gallery or the workspace; the one in the state when it has all slides. */
export function loadTemplate(templateId: DocumentId): Promise<LoadedTemplate> {
  const known = readSub("templates/template", templateId);
  if (known && hasAllSlides(known)) return Promise.resolve(known);
  const seqId = readSub("templates/published", templateId)?.seqId;
  // Another seqId makes another key, so a template published anew doesn't join a request for the
  // former one.
  const key = [templateId, seqId].join();
  // The template is in the state before the callers go on. The entry in running goes after success
  // and failure alike, so a failed load can be tried again.
  const load =
    running.get(key) ??
    request({ path: "/fetch-template", params: { templateId } })
      .then((template) => {
        dispatchSync(["templates/keep", { template, seqId }]);
        return template;
      })
      .finally(() => running.delete(key));
  running.set(key, load);
  return load;
}

export function failureOf(error: unknown): Exclude<TemplateDetailsState["status"], "loading" | "loaded"> {
  const kind = classifyError(error, { forbiddenOn404: true });
  if (kind === "forbidden" || kind === "no-access") return "missing";
  return kind === "network" ? "offline" : "error";
}

/** The record at hand when it is complete. */
export async function loadTemplateDetails(templateId: DocumentId): Promise<void> {
  // This may be a partial record; it goes along while loading and after a failure.
  const template = readSub("templates/template", templateId);
  dispatch(["template-details/changed", { templateId, status: "loading", template }]);
  try {
    dispatch(["template-details/changed", { templateId, status: "loaded", template: await loadTemplate(templateId) }]);
  } catch (error) {
    dispatch(["template-details/changed", { templateId, status: failureOf(error), template }]);
  }
}

regEventDb("template-details/changed", (db, details) => {
  // A loading status decides whose details are shown, so it always passes. If B is opened while A
  // loads, A's answer finds B's id and is dropped.
  const isLate = details.status !== "loading" && details.templateId !== db.templates?.details?.templateId;
  return isLate ? db : withTemplates(db, { details });
});

regEventFx("templates/set-current-template", ({ db }, chosenId) => ({
  db: withTemplates(db, { chosenId }),
  "templates/fetch": chosenId,
}));

regFx("templates/fetch", async (templateId) => {
  // The result reaches the state through templates/keep, so it isn't needed here.
  await loadTemplate(templateId).catch((error) => log.warn("A template didn't load", error));
});
