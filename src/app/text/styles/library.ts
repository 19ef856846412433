// The styles of the open document and of its workspace.
import type { Keyspace } from "api/objects";
import { entityById } from "app/documents/entities/core";
import type { AppState } from "app/state";
import { isEqual } from "lib/equal";
import { findEntity, slideIdsOf } from "model/entities/read";
import { themeOf } from "model/presentation/resolve";
import { builtInTheme } from "model/theme/core";
import type { EntityMap, SlideId, StyleEntity, Theme, ThemeId } from "model/types";

export function styleById(state: AppState, id: ThemeId): StyleEntity | undefined {
  const entity = entityById(state, id);
  return entity?.kind === "style" ? entity : undefined;
}

export function themeById(state: AppState, id: ThemeId): Theme {
  // A style in the document comes before a built-in one with the same id.
  return styleById(state, id) ?? builtInTheme(id);
}

/** What the slide is drawn with. */
export function themeIdOf(entities: EntityMap, slideId: SlideId): ThemeId {
  const slide = findEntity(entities, slideId);
  // Goes by the theme that is resolved, which needn't be the one stored in the slide. What isn't a
  // slide is resolved as if it named no theme.
  return themeOf(entities, slide?.kind === "slide" ? slide.theme : undefined).id;
}

export function slidesWith({ document }: Pick<AppState, "document">, id: ThemeId): readonly SlideId[] {
  if (!document) return [];
  return slideIdsOf(document.entities, document.id).filter((slideId) => themeIdOf(document.entities, slideId) === id);
}

/** Without what tells one copy from another. */
export function lookOf(theme: Theme & Partial<Omit<StyleEntity, keyof Theme>>): Omit<Theme, "id"> {
  // The name stays in the look, so two styles that differ in nothing but their name aren't alike
  // for `looksAlike`.
  const { id: _id, kind: _kind, createdAt: _createdAt, workspaceStyleId: _twin, fonts: _fonts, ...look } = theme;
  return look;
}

export const looksAlike = (a: Theme, b: Theme): boolean => isEqual(lookOf(a), lookOf(b));

export function copyOf({ sources }: AppState, theme: Theme, name = theme.name): StyleEntity {
  // The copy gets an id and a time of its own, but no `workspaceStyleId` or `fonts`, as `lookOf`
  // drops them. `name` has to follow the spread, or the theme's own would win.
  return { ...lookOf(theme), name, id: sources.newId(), kind: "style", createdAt: sources.now() };
}

export function workspaceKeyspace({ workspaces }: Pick<AppState, "workspaces">): Keyspace {
  return ["workspace", workspaces.currentId ?? ""];
}
