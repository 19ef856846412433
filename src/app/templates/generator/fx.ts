/*
 * Runs the generator, from the search for a domain through changes of the look to the saved
 * template. A search or an upload marks the state at once and starts the effect of the same name,
 * which reports back through template-generator/update or template-generator/change. Both end in
 * update, the one place where slides are made. latestSearch ties a slow answer to the search it
 * began under, so that a late one can be dropped.
 */
import type { Brand } from "api/media";
import { checkSize, reportFailure } from "app/media/asset/failures";
import { readImage } from "app/media/asset/read";
import { uploadAsset } from "app/media/asset/send";
import { publicRequest } from "app/services/api-client";
import { resolveFontChoice } from "app/slides/fonts/core";
import type { AppState } from "app/state";
import {
  brandSummary,
  DEFAULT_COLOR,
  type GeneratorLook,
  type GeneratorState,
  normalizeBrand,
  searchedDomain,
} from "app/templates/generator/core";
import { generateSlides, withOwnStyles } from "app/templates/generator/slides";
import { alone, createTemplate, sayNotSaved } from "app/templates/making";
import { withAbortSignalTimeout } from "lib/async/promise";
import { logger } from "lib/logging";
import { SECOND } from "lib/time";
import { fontCssName } from "model/text-style";
import { regFx } from "store/effects";
import { dispatch, dispatchSync, regEventDb, regEventFx } from "store/events";
import { getState } from "store/state";
import { regSub } from "store/subs";

declare module "app/state" {
  interface AppState {
    readonly templateGenerator?: GeneratorState;
  }
}

const log = logger("app/templates/generator");
const SEARCH_WAIT_MS = 10 * SECOND;
const DEFAULT_FONT = "Inter";
const EMPTY: GeneratorState = { searching: false, slides: [] };

function update(db: AppState, changes: Partial<GeneratorState>): AppState {
  const next = { ...EMPTY, ...db.templateGenerator, ...changes };
  const { brand, look } = next;
  // The key counts, not its value: { searching: true } keeps the slides as they are, while any
  // look makes them anew and an undefined one empties the list. A new brand must therefore come
  // together with its look.
  if (!("look" in changes)) return { ...db, templateGenerator: next };
  const slides = brand && look ? generateSlides(brand, look, db.sources.newId) : [];
  return { ...db, templateGenerator: { ...next, slides } };
}

regEventDb("template-generator/update", update);
regSub("template-generator/state", ({ select }) => select((db) => db.templateGenerator) ?? EMPTY);

regEventDb("template-generator/change", (db, changes) => {
  // Before the first search has answered there is no look, and the change is dropped.
  const look = db.templateGenerator?.look;
  return look ? update(db, { look: { ...look, ...changes } }) : db;
});

regEventFx("template-generator/search", ({ db }, typed, tracking) => {
  const domain = searchedDomain(typed);
  if (!domain) return undefined;
  return {
    db: update(db, { searching: true }),
    "template-generator/search": domain,
    "analytics/track": ["template-generator/searched", { ...tracking, domain }],
  };
});

/**
 * A failure comes back as a value, so that the caller can tell an unknown brand from a service
 * that didn't answer in time.
 */
async function findBrand(domain: string): Promise<{ readonly found?: Brand; readonly miss?: GeneratorState["miss"] }> {
  try {
    const ask = (signal: AbortSignal) =>
      publicRequest({ path: "/media/brandfetch/search", params: { domain }, signal });
    const found = await withAbortSignalTimeout(ask, SEARCH_WAIT_MS);
    return found ? { found } : { miss: { domain, reason: "unknown" } };
  } catch (error) {
    log.warn("Failed to search:", error);
    return { miss: { domain, reason: "failed" } };
  }
}

/**
 * No hit and a failure both give undefined; the slides then show a plain shape instead.
 */
async function findPhoto(query: string): Promise<GeneratorLook["photo"]> {
  try {
    const ask = (signal: AbortSignal) =>
      publicRequest({ path: "/media/unsplash/search/search/photos", params: { query }, signal });
    const [photo] = (await withAbortSignalTimeout(ask, SEARCH_WAIT_MS)).results;
    if (!photo) return undefined;
    const { id, urls, width, height, user } = photo;
    const sourceMeta = { mediaSource: "unsplash", id, author: user.name, authorUrl: user.links.html } as const;
    return { url: urls.raw, imageRatio: width / height, sourceMeta };
  } catch (error) {
    log.warn("Failed to search:", error);
    return undefined;
  }
}

let latestSearch = 0;

regFx("template-generator/search", async (domain) => {
  // Taken before the first wait. If a second search starts meanwhile, latestSearch goes from 1 to
  // 2, and the first finds 1 !== 2 after its waits and sends nothing. The state stays at searching
  // until the second answers.
  const search = ++latestSearch;
  const { found, miss } = await findBrand(domain);
  log.info(brandSummary(found));
  // The first label of the domain stands in for a missing name: kiln.example gives kiln.
  const brand = normalizeBrand(found, domain.split(".")[0]);
  // An unknown brand still gets a photo for that name. After a failure the second request, with a
  // wait of its own, is left out.
  const photo = miss?.reason === "failed" ? undefined : await findPhoto(brand.name);
  if (search !== latestSearch) return;
  const [family] = (found?.fonts ?? []).flatMap(({ name }) => resolveFontChoice(name, []) ?? []);
  const font = family ? fontCssName(family) : DEFAULT_FONT;
  // A whole new look: a logoRatio or family from before is gone, and the new logo gets a square
  // frame.
  const look = { color: brand.colors[0]?.color ?? DEFAULT_COLOR, logoUrl: brand.logoUrl, font, photo };
  dispatch(["template-generator/update", { searching: false, miss, brand, look }]);
});

regEventFx("template-generator/upload-logo", ({ db }, file) => ({
  db: update(db, { uploading: true }),
  "template-generator/upload-logo": file,
}));

regFx("template-generator/upload-logo", async (file) => {
  const search = latestSearch;
  try {
    checkSize(file);
    const { width, height, previewUrl } = await readImage(file);
    // Only the measures are needed, and an object URL holds its file in memory until it is
    // revoked.
    URL.revokeObjectURL(previewUrl);
    const logoUrl = await uploadAsset({ file, assetId: getState().sources.newId() });
    // A logo uploaded for the former brand is dropped once a new search has begun. The ratio goes
    // along, so that the frame fits the new image.
    if (search === latestSearch) dispatch(["template-generator/change", { logoUrl, logoRatio: width / height }]);
  } catch (error) {
    reportFailure(file, error);
  } finally {
    // Runs after a failure and for a dropped logo too, or the state would stay at uploading.
    dispatch(["template-generator/update", { uploading: false }]);
  }
});

regEventFx("template-generator/create", ({ db }) => {
  const { brand, slides = [] } = db.templateGenerator ?? {};
  if (!brand || slides.length === 0) return undefined;
  return alone(db, {
    "template-generator/create": { name: brand.name, slides: withOwnStyles(slides, db.sources.newId) },
  });
});

regFx("template-generator/create", async (template) => {
  const templateId = await createTemplate(template).catch(sayNotSaved);
  // In one go, so that no second click gets in between.
  dispatchSync(["templates/set-creating", false]);
  // Without an id there is nothing to open. The creating flag is already cleared by then, in
  // either case.
  if (!templateId) return;
  const tracking = { via: "click", source: "generate" } as const;
  dispatchSync(["document/create-from-template", { templateId, origin: "generator", tracking }]);
});
