import type { Template, TemplateCategory } from "api/endpoints";
import type { DashboardEntry, Place } from "app/dashboard/core";
import { currentPlace, placeOf } from "app/dashboard/places";
import type { UseTemplate } from "app/documents/actions/fx";
import { templatePickerRoutes } from "app/frame/routes";
import type { AppState } from "app/state";
import { indexBy } from "lib/collections";
import { copyForInsert } from "model/entities/copy";
import { slideEntities } from "model/entities/travelling";
import type {
  DocumentEntity,
  DocumentId,
  Entity,
  EntityMap,
  ResolvedSlide,
  SlideId,
  Theme,
  UserId,
  Uuid,
} from "model/types";

/** Of the gallery or of the workspace. */
export interface ListedTemplate
  extends Pick<Template, "id" | "name" | "updatedAt">,
    Partial<Omit<Template, "id" | "name" | "updatedAt">> {
  /** The workspace's own: its first slide comes by the excerpt, the others with loadTemplate. */
  readonly entry?: DashboardEntry;
}

/** With all of its slides. */
export interface LoadedTemplate extends ListedTemplate {
  readonly slides: readonly ResolvedSlide[];
}

export interface TemplateDetailsState {
  readonly templateId: DocumentId;
  readonly status: "loading" | "loaded" | "offline" | "missing" | "error";
  /** As far as it is known. */
  readonly template?: ListedTemplate;
}

export interface TemplateGroup {
  readonly category: Omit<TemplateCategory, "templateIds">;
  readonly templates: readonly ListedTemplate[];
}

export interface TemplateCheckReport {
  /** They name children that don't exist. */
  readonly orphanSlides: readonly SlideId[];
  readonly duplicateStyles: readonly Pick<Theme, "id" | "name">[];
  /** Slides and styles with fonts that only this workspace has. */
  readonly libraryFontSlides: readonly SlideId[];
  readonly libraryFontStyles: readonly Pick<Theme, "id" | "name">[];
}

export interface Creator {
  readonly name: string;
  readonly username?: string;
  readonly picture?: string;
  readonly details?: string;
  readonly userId?: UserId;
  readonly profileId?: string;
}

export function hasAllSlides(template: ListedTemplate): template is LoadedTemplate {
  return template.slides !== undefined && template.slides.length >= (template.slideCount ?? 0);
}

/** Nothing for the workspace's own. */
export function templateCreator(template: ListedTemplate): Creator | undefined {
  if (template.entry) return undefined;
  return {
    name: template.creatorName || template.name,
    username: template.creatorUsername,
    picture: template.creatorPicture,
    details: template.creatorDetails,
    userId: template.creatorUserId,
    profileId: template.profileId,
  };
}

/** Those in which every word of the query occurs; `keywords`: what else a template is found by. */
export function searchTemplates(
  templates: readonly ListedTemplate[],
  query: string,
  keywords: (template: ListedTemplate) => readonly string[] = () => [],
): readonly ListedTemplate[] {
  const words = query.toLowerCase().split(/\s+/);
  return templates.filter((template) => {
    const text = [template.name, template.description, template.creatorName, ...keywords(template)].join(" ");
    return words.every((word) => text.toLowerCase().includes(word));
  });
}

/** Where a new document goes; a new template to the top of the workspace. Nothing where this person may add none. */
export function targetPlace(
  state: AppState,
  { origin, documentType }: Pick<UseTemplate, "origin" | "documentType">,
): Place | undefined {
  if (documentType === "template" || origin === "generator" || origin === "library") return placeOf(state, "home");
  if (origin === "gallery" || (origin === "new-presentation" && templatePickerRoutes.has(state.route?.name))) {
    return placeOf(state, state.dashboard?.picked ?? "home");
  }
  return currentPlace(state);
}

/** The slides and all that they need, under new ids; styles and fonts that `present` has already are left out. */
export function copySlides(
  slides: readonly ResolvedSlide[],
  newId: () => Uuid,
  present: EntityMap = {},
): { readonly slideIds: readonly SlideId[]; readonly entities: readonly Entity[] } {
  const ids = slides.map(({ id }) => id);
  const target = { entities: present, sameDocument: false, sameWorkspace: false, newId };
  const copies = copyForInsert(slideEntities(slides), ids, target);
  return { slideIds: ids.flatMap((id) => copies.ids.get(id) ?? []), entities: copies.entities };
}

/** A document that holds copies of the slides. */
export function documentOf(
  root: Omit<DocumentEntity, "kind" | "slides">,
  slides: readonly ResolvedSlide[],
  newId: () => Uuid,
): EntityMap {
  const { slideIds, entities } = copySlides(slides, newId);
  return indexBy<Entity, string>([{ ...root, kind: "document", slides: slideIds }, ...entities], ({ id }) => id);
}
