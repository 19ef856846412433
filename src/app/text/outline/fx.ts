// Outlines are a person's own drafts, and are kept with their account, each as a setting of its own.

import "app/dashboard/workspace/own";
import type { ObjectMap } from "api/objects";
import { ownObjects } from "app/account/auth";
import { objectsOfKind } from "app/documents/objects/core";
import { isBlock } from "app/editor/operations/edit";
import type { AppState } from "app/state";
import { OUTLINE_KEY, type Outline, outlineLines, outlineName, outlineOf } from "app/text/outline/core";
import { outlineSlides, styleDocuments } from "app/text/outline/slides";
import { t } from "app/text/outline/texts";
import { indexBy } from "lib/collections";
import { makeSlide } from "model/entities/read";
import { defaultTheme } from "model/theme/core";
import type { DocumentId, Entity, ResolvedSlide, Uuid } from "model/types";
import type { EffectMap } from "store/effects";
import { regEventDb, regEventFx } from "store/events";
import { regSub } from "store/subs";

interface Outlines {
  /**
   * Holds the id alone, so the outline itself is looked up among the objects at each read. It may
   * name one that has been deleted, and then nothing is found.
   */
  readonly openId?: Uuid;
  /**
   * Absent until a style is chosen; `outline/style-document` fills in for it.
   */
  readonly styleDocumentId?: DocumentId;
}

declare module "app/state" {
  interface AppState {
    /** Absent until the popover has been opened. The outlines themselves are among the person's objects. */
    readonly outlines?: Outlines;
  }
}

/** The hint stays until there are points and headlines to tell apart. */
const LINES_WITH_HINT = 4;
const NOTICE_MS = 8000;

/** The latest first. */
function outlinesIn(objects: ObjectMap): readonly Outline[] {
  // Settings with other names and outlines that can't be read drop out as empty lists. The sort
  // changes only the new array that `flatMap` has made.
  return objectsOfKind(objects, "preference")
    .flatMap((preference) => (preference.id.startsWith(OUTLINE_KEY) ? (outlineOf(preference) ?? []) : []))
    .sort((a, b) => b.updatedAt - a.updatedAt);
}

/**
 * Works while `outlines` is still absent, since spreading undefined adds nothing. A field given as
 * undefined is cleared, and one that isn't given stays.
 */
const update = (state: AppState, changes: Partial<Outlines>): AppState => ({
  ...state,
  outlines: { ...state.outlines, ...changes },
});

const keyspaceOf = ({ session }: AppState) => ["user-vspace", session.user?.userId ?? ""] as const;

/**
 * Stores the outline whole under its own id. The time of this write replaces the `updatedAt` it
 * came with, and the list is sorted by that.
 */
function keep(state: AppState, outline: Outline): EffectMap {
  const value = JSON.stringify({ ...outline, updatedAt: state.sources.now() });
  return {
    // Within the same event: the field for the title shows what is stored.
    "dispatch-after": [["objects/set", keyspaceOf(state), ["preference", OUTLINE_KEY + outline.id, { value }]]],
  };
}

const outlineWith = (state: AppState, id: Uuid | undefined) =>
  outlinesIn(ownObjects(state)).find((one) => one.id === id);

/**
 * Gives no effects for an outline that is gone, so a late save can't bring a deleted one back.
 */
function change(state: AppState, id: Uuid | undefined, changes: Partial<Outline>): EffectMap | undefined {
  const outline = outlineWith(state, id);
  return outline && keep(state, { ...outline, ...changes });
}

regEventFx("outline/toggle", ({ db }) => ({
  db: update(db, { openId: undefined }),
  dispatch: ["popover/toggle", "title-bar/outline"],
}));

regEventFx("outline/new", ({ db }) => {
  const id = db.sources.newId();
  // The 0 is never stored, because `keep` puts the current time over it.
  return { db: update(db, { openId: id }), ...keep(db, { id, title: "", updatedAt: 0 }) };
});

regEventDb("outline/open", (db, { id }) => update(db, { openId: id }));
regEventDb("outline/back", (db) => update(db, { openId: undefined }));
regEventFx("outline/set-title", ({ db }, title) => change(db, db.outlines?.openId, { title }));
// The id comes with the event and not from `openId`, so a save that arrives late still reaches the
// outline it belongs to when another is open by then.
regEventFx("outline/save-editor-state", ({ db }, id, editorState) => change(db, id, { editorState }));
regEventFx("outline/delete", ({ db }, id) => {
  // Looked up before the deletion, since the alert carries the whole outline for `outline/restore`
  // to write back under the same id.
  const outline = outlineWith(db, id);
  return {
    "dispatch-n": [
      ["objects/delete-many", keyspaceOf(db), ["preference", OUTLINE_KEY + id]],
      ...(outline ? [["alerts/show", { type: "outline/deleted", outline, timeout: NOTICE_MS }] as const] : []),
    ],
  };
});

regEventFx("outline/restore", ({ db }, outline) => ({
  ...keep(db, outline),
  dispatch: ["alerts/close", "outline/deleted"],
}));

// The copy gets a new id and a title of its own, and `openId` stays as it was.
regEventFx("outline/duplicate", ({ db }, outline) => {
  const title = t("outline/copy-name", { name: outlineName(outline) ?? t("outline/untitled") });
  return keep(db, { ...outline, id: db.sources.newId(), title });
});

regEventDb("outline/choose-style", (db, styleDocumentId) => update(db, { styleDocumentId }));

/**
 * Ids from `outlineSlides`, such as outline-0-1, come again in every presentation, so new ones are
 * given here. The blocks are made first because the slide has to list their new ids.
 */
function slideEntities({ sources }: AppState, { theme, children }: ResolvedSlide): readonly Entity[] {
  const blocks = children.filter(isBlock).map((block) => ({ ...block, id: sources.newId() }));
  return [makeSlide({ id: sources.newId(), theme: theme.id, children: blocks.map(({ id }) => id) }), ...blocks];
}

regEventFx("outline/create-presentation", ({ db, read }, slides) => {
  const workspace = read("workspace/own");
  // The second click of a double click finds the dialog closed.
  if (!workspace || !read("modal/open", "outline/presentation-modal")) return undefined;
  const { workspaceId, editorId } = workspace;
  const documentId = db.sources.newId();
  // Without any slides one blank slide is made, so that `slideIds[0]` exists when the document is
  // opened.
  const made =
    slides.length > 0 ? slides.flatMap((slide) => slideEntities(db, slide)) : [makeSlide({ id: db.sources.newId() })];
  // Picks the slides out of the mixed list in their order: two slides with a headline and a list
  // each make six entities, of which two ids remain.
  const slideIds = made.flatMap(({ kind, id }) => (kind === "slide" ? id : []));
  const all: Entity[] = [{ id: documentId, kind: "document", slides: slideIds }, ...made];
  const outline = read("outline/current");
  // At most 100 characters of the name are taken. With no outline open, or one without title and
  // text, the name for untitled ones is used.
  const name = (outline && outlineName(outline)?.slice(0, 100)) ?? t("frame/untitled");
  return {
    "dispatch-after": [["modal/close", "outline/presentation-modal"]],
    "document/create": [
      { documentId, editorId, name, keyspace: ["private-space", editorId], entities: indexBy(all, ({ id }) => id) },
      [["documents/open", { source: "outline", documentId, workspaceId, slideId: slideIds[0], isNew: true }]],
    ],
    "analytics/track": ["outline/presentation-created", { slideCount: slides.length }],
  };
});

regSub("outline/list", ({ select }) => outlinesIn(select(ownObjects)));

regSub("outline/current", ({ read, select }) => {
  const openId = select((db) => db.outlines?.openId);
  return read("outline/list").find(({ id }) => id === openId);
});

// Lines without text don't count: three lines keep the hint, a fourth takes it away. It is also
// true while no outline is open.
regSub("outline/show-hint", ({ read }) => outlineLines(read("outline/current") ?? {}).length < LINES_WITH_HINT);

regSub(
  "outline/style-document",
  ({ select }) => select((db) => db.outlines?.styleDocumentId) ?? styleDocuments[1]?.id ?? "",
);

regSub("outline/slides", ({ read }) => {
  // An id that isn't among the built-in documents leads to the default theme.
  const theme = styleDocuments.find(({ id }) => id === read("outline/style-document"))?.theme ?? defaultTheme;
  return outlineSlides(outlineLines(read("outline/current") ?? {}), theme);
});
