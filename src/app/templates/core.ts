import type { Template, TemplateCategory } from "api/endpoints";
import type { DashboardEntry } from "app/dashboard/core";
import type { DocumentId, ResolvedSlide, SlideId, Theme } from "model/types";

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
