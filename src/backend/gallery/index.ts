// The gallery is the same for everybody and comes with the backend, so it takes no room in the database.
import type { Template } from "api/endpoints";
import type { Backend } from "backend/context";
import type { Feature } from "backend/feature";
import { previewRoute, slidesFrom, templateRecord } from "backend/gallery/records";
import { type StoredTemplate, storedTemplates } from "backend/gallery/stored";
import { publicEndpoint } from "backend/http/endpoint";
import { count } from "backend/media/requests";
import { uuidOf } from "backend/objects/ids";
import { malformed } from "backend/refusal";
import { demoWorkspaces } from "backend/seed/cast";
import { categories } from "backend/seed/templates/shelves";
import { membershipsOf } from "backend/workspaces/members";
import type { DocumentId, UserId } from "model/types";
import { z } from "zod";

/** Drafts are for the people of the developers' workspace. */
function maySeeDrafts(backend: Backend, userId?: UserId): boolean {
  // A visitor who isn't signed in has no memberships, and so sees no drafts.
  const memberships = userId ? membershipsOf(backend, userId) : [];
  return memberships.some(({ workspaceId }) => workspaceId === demoWorkspaces.ostrel.workspaceId);
}

function offeredTo(backend: Backend, userId?: UserId): readonly StoredTemplate[] {
  return maySeeDrafts(backend, userId) ? storedTemplates() : storedTemplates().filter(({ draft }) => !draft);
}

/** With all its slides, and those for layout ideas. */
export function galleryTemplate(backend: Backend, id: DocumentId, userId?: UserId): Template | undefined {
  // Searched only among what this person is offered: to others a draft's id looks the same as an
  // unknown one.
  const found = offeredTo(backend, userId).find((template) => template.id === id);
  if (!found) return undefined;
  const everydaySlides = found.everyday && slidesFrom(backend, found, found.everyday);
  return { ...templateRecord(backend, found), everydaySlides };
}

function shuffled(templates: readonly StoredTemplate[], seed: number): readonly StoredTemplate[] {
  // Each template draws its lot from the seed and its own id. The order has to come out the same
  // on each request with one seed, because a page goes on from the last id of the one before.
  const lot = ({ id }: StoredTemplate) => uuidOf("gallery-order", String(seed), id);
  // Sorts a copy, since the stored list is shared and its order is the gallery's own.
  return templates.toSorted((a, b) => lot(a).localeCompare(lot(b)));
}

const listing = publicEndpoint({
  path: "/templates",
  method: "GET",
  params: z.object({
    limit: count(1, 1000),
    "order-seed": z.coerce.number().int().optional(),
    after: z.string().optional(),
    "show-unpublished": z
      .literal("true")
      .transform(() => true as const)
      .optional(),
    "slide-limit": count(0, 1000),
  }),
  handle(backend, params, { person }) {
    const { limit = 1000, "order-seed": seed, after, "slide-limit": slideLimit } = params;
    // Drafts take both the parameter and a person from the developers' workspace; without the
    // parameter even they get the published ones only.
    const offered = offeredTo(backend, params["show-unpublished"] && person?.userId);
    const ordered = seed === undefined ? offered : shuffled(offered, seed);
    // findIndex gives -1 for no match, so start is 0 then, and otherwise the place after the
    // match: found at 19, the page starts at 20.
    const start = ordered.findIndex(({ id }) => id === after) + 1;
    // A start of 0 is fine when no "after" was given. With one, it means that the id isn't in this
    // person's list, which is also so for a draft when drafts weren't asked for.
    if (after && start === 0) throw malformed("The gallery has no such template to go on from.");
    const page = ordered.slice(start, start + limit).map((template) => templateRecord(backend, template));
    // Slides are cut only now, so slideCount still tells the full number; without a limit all of
    // them stay. With 45 templates and a limit of 20, pages start at 0, 20 and 40, and the last
    // has no "after" because 60 is not below 45.
    return {
      templates: page.map((template) => ({ ...template, slides: template.slides.slice(0, slideLimit) })),
      after: start + limit < ordered.length ? page.at(-1)?.id : undefined,
    };
  },
});

const categoryList = publicEndpoint({
  path: "/fetch-template-categories",
  params: z.object({}),
  handle(backend, _, { person }) {
    // Unlike the listing, this includes drafts for those who may see them without being asked to.
    const offered = offeredTo(backend, person?.userId);
    // A category without any offered template is still listed, with no ids.
    return Object.entries(categories).map(([categoryKey, category]) => ({
      ...category,
      categoryKey,
      templateIds: offered
        .filter((template) => template.categories.some((key) => key === categoryKey))
        .map(({ id }) => id),
    }));
  },
});

export const gallery: Feature = { endpoints: [listing, categoryList], fileRoutes: [previewRoute] };
