// Styles of the document and of the workspace, and what blocks have of their own beside them.

import { typeCodes } from "api/objects";
import { entityById, makeTransaction, withTransaction } from "app/documents/entities/core";
import { targetSlideIds } from "app/editor/db";
import { withoutOverrides } from "app/editor/operations/dom";
import { currentTheme, findPlaced, isBlock, storeChanges, storedSlide } from "app/editor/operations/edit";
import { styleAttributes } from "app/editor/operations/marks";
import { installFontFaces } from "app/slides/fonts/dom";
import type { AppState } from "app/state";
import {
  copyOf,
  lookOf,
  looksAlike,
  slidesWith,
  styleById,
  themeById,
  workspaceKeyspace,
} from "app/text/styles/library";
import { usedFonts } from "app/text/styles/palette";
import { assigning, type Restyling, restyle, withArrivalsFitted } from "app/text/styles/restyle";
import { t } from "app/text/styles/texts";
import { delay } from "lib/async/promise";
import { without } from "lib/collections";
import { typedUuid } from "lib/id";
import { SECOND } from "lib/time";
import { documentStyles } from "model/presentation/resolve";
import type { Entity, SlideId, StyleEntity, StyleId, Theme } from "model/types";
import { type EffectMap, regFx } from "store/effects";
import { type Context, dispatch, regEventDb, regEventFx } from "store/events";
import type { AppEvent } from "store/registry";

/** Texts are measured for the change, so the fonts of these themes come first. */
export function restyling({ db, read }: Context, themes: readonly Theme[], change: Restyling): EffectMap {
  // A font value for which no family is read drops out. The theme's own `fonts` join the list
  // whether or not a text style names them.
  const families = themes.flatMap((theme) => [
    ...usedFonts(theme).flatMap(({ value }) => read("fonts/family", value) ?? []),
    ...(theme.fonts ?? []),
  ]);
  // Nothing is restyled yet: the change travels inside an event that waits for the fonts. It
  // carries the id of the document that is open now, so that `styles/restyle` can tell whether
  // another has been opened meanwhile.
  return { "styles/await-fonts": { families, event: ["styles/restyle", { ...change, documentId: db.document?.id }] } };
}

/**
 * The tail of the queue: a request chains itself to this promise and puts the longer chain in its
 * place.
 */
let fontWait = Promise.resolve();

// One after the other, so that the last style chosen is the last one applied.
regFx("styles/await-fonts", ({ families, event }) => {
  fontWait = fontWait.then(async () => {
    // A failed load is swallowed, because a rejection would stay in the chain and keep later
    // changes from being dispatched. After three seconds the change goes ahead with whatever fonts
    // there are.
    await Promise.race([installFontFaces(document, families).catch(() => {}), delay(3 * SECOND)]);
    dispatch(event);
  });
});

/** A workspace's style is taken into the document once, also when it is chosen again while its fonts load. */
function withoutTwin(state: AppState, change: Restyling): Restyling {
  // A change that only assigns has no `put`, and passes through as it is.
  const [style] = change.put ?? [];
  // A style that the document already has under this id is being edited, not brought in.
  if (style?.kind !== "style" || !style.workspaceStyleId || styleById(state, style.id)) return change;
  // The same origin isn't enough. If the document's copy no longer looks like the workspace's
  // style, that one comes in anew beside it.
  const twin = documentStyles(state.document?.entities).find(
    (own) => own.workspaceStyleId === style.workspaceStyleId && looksAlike(own, style),
  );
  // With a twin nothing is put, fonts included, and the same slides are assigned to the twin
  // instead.
  return twin ? { ...change, put: [], assign: assigning(Object.keys(change.assign ?? {}), twin.id) } : change;
}

// The twin is looked for now rather than when the style was chosen: with two quick choices, the
// first one's copy is in the document only after its wait. A change for a document that is no
// longer open is dropped.
regEventDb("styles/restyle", (db, change) =>
  db.document?.id === change.documentId ? restyle(db, withoutTwin(db, change)) : db,
);

regEventFx("styles/fit-arrivals", ({ db }, slideIds, former = []) => {
  // The transaction is taken out of the new state and goes through `entities/transact` instead.
  const { transaction, ...fitted } = withArrivalsFitted(db, slideIds, former);
  // It belongs to their arrival, and is no step to undo.
  return { db: fitted, "entities/transact": [transaction && { ...transaction, meta: { textsRefitted: true } }] };
});

/**
 * `put` holds what the document lacks so far. It goes into the same change as the assignment, so
 * no slide is given a style that isn't there yet.
 */
function applyToSlides(
  context: Context,
  slideIds: readonly SlideId[],
  theme: Theme,
  kind: string,
  put: readonly Entity[] = [],
): EffectMap {
  const { db } = context;
  const about = { styleId: theme.id, styleName: theme.name, styleKind: kind, documentId: db.document?.id };
  // Counted before the change, so a workspace style that only now comes in isn't included. Three
  // slides send three events with this same count.
  const styleCount = documentStyles(db.document?.entities).length;
  return {
    ...restyling(context, [theme], { put, assign: assigning(slideIds, theme.id), meta: { styleApplied: true } }),
    fx: slideIds.map((slideId) => ["analytics/track", ["style/applied", { ...about, slideId, styleCount }]]),
  };
}

// The kind serves analytics only: a theme that isn't found among the document's styles counts as
// built-in.
regEventFx("styles/apply", (context, id, slideIds = targetSlideIds(context.db)) =>
  applyToSlides(context, slideIds, themeById(context.db, id), styleById(context.db, id) ? "presentation" : "built-in"),
);

/**
 * Finds nothing for an undefined id or one that has left the workspace, and the events below then
 * have no effects.
 */
const published = ({ read }: Context, id: StyleId | undefined) =>
  read("styles/workspace").find((style) => style.id === id);

regEventFx("styles/apply-workspace-style", (context, id, slideIds = targetSlideIds(context.db)) => {
  const { db } = context;
  const shared = published(context, id);
  if (!shared) return undefined;
  // By this id `withoutTwin` recognises the copy later, and `styles/update-workspace-style` finds
  // what to overwrite.
  const style = { ...copyOf(db, shared), workspaceStyleId: id };
  const fonts = (shared.fonts ?? []).filter((font) => !entityById(db, font.id));
  // The style has to come first, since `withoutTwin` looks only at the first entity.
  const put = [style, ...fonts.map((font) => ({ ...font, kind: "font" as const }))];
  // The new fonts aren't in the document yet, so they are handed over with the theme for
  // `restyling` to wait for.
  return applyToSlides(context, slideIds, { ...style, fonts }, "workspace", put);
});

const copyName = ({ name }: Theme) => t("styles/copy-name", { name });

regEventDb("styles/duplicate", (db, id) => {
  const theme = themeById(db, id);
  return withTransaction(db, { putEntities: [copyOf(db, theme, copyName(theme))], meta: { stylesAdded: true } });
});

regEventFx("styles/delete", (context, id) => {
  // The first other style inherits the slides: of A, B and C, deleting A gives them B, and
  // deleting C gives them A. The document's last style therefore can't be deleted, nor can a
  // built-in one.
  const heir = documentStyles(context.db.document?.entities).find((style) => style.id !== id);
  if (!heir || !styleById(context.db, id)) return undefined;
  const assign = assigning(slidesWith(context.db, id), heir.id);
  return restyling(context, [heir], { remove: id, assign, meta: { stylesRemoved: true } });
});

/** With the uploaded fonts that it names, since it travels without its document. */
function share({ db, read }: Context, theme: Theme, id: StyleId): AppEvent {
  const fonts = usedFonts(theme).flatMap(({ value }) => {
    // A family that can't be read may still come with the theme, where a font with the id 7 has
    // the value `font-7`.
    const family = read("fonts/family", value) ?? theme.fonts?.find((font) => `font-${font.id}` === value);
    // `kind` is set first so that the key is there to be removed, whichever of the two places the
    // family came from.
    return family?.type === "custom" ? without({ ...family, kind: undefined }, "kind") : [];
  });
  const style: StyleEntity = { ...lookOf(theme), id, kind: "style", fonts };
  return ["objects/set", workspaceKeyspace(db), ["style", id, { style, updatedAt: db.sources.now() }]];
}

regEventFx("styles/publish", (context, id) => {
  const { db, read } = context;
  const style = styleById(db, id);
  // Only a plain `false` stops a style as already up to date; undefined lets it through.
  if (!style || read("workspace/current")?.guest || read("styles/has-updates", id) === false) return undefined;
  // One id ties both sides together: the document's style stores it, and the workspace's copy is
  // saved under it. Publishing again draws a new id, so the result stands beside the earlier one
  // instead of replacing it.
  const workspaceStyleId = typedUuid(typeCodes.style);
  const input = { putEntities: [{ ...style, workspaceStyleId }], meta: { stylePublished: true } };
  return {
    // The workspace would keep it after an undo.
    "entities/transact": [makeTransaction(db, input)],
    dispatch: share(context, style, workspaceStyleId),
    "analytics/track": ["style/published", { styleId: id }],
  };
});

regEventFx("styles/update-workspace-style", (context, id) => {
  const style = styleById(context.db, id);
  // A style that was never published has no `workspaceStyleId`, so no twin is found and nothing is
  // sent.
  const twin = published(context, style?.workspaceStyleId);
  return style && twin && { dispatch: share(context, style, twin.id) };
});

regEventFx("styles/duplicate-workspace-style", (context, id) => {
  const shared = published(context, id);
  return shared && { dispatch: share(context, { ...shared, name: copyName(shared) }, typedUuid(typeCodes.style)) };
});

// No undo brings it back.
regEventFx("styles/delete-workspace-style", (context, id) => {
  const shared = published(context, id);
  if (!shared) return undefined;
  const props = {
    message: t("styles/delete-shared", { name: shared.name }),
    comment: t("styles/delete-shared-text"),
    confirmLabel: t("styles/delete"),
    confirmClassName: "error",
  };
  // Not dispatched here, but handed to the dialog together with the question.
  const event: AppEvent = ["objects/delete-many", workspaceKeyspace(context.db), ["style", id]];
  return { "dispatch-n": [["popover/close"], ["confirmation-dialog/open", { props, event }]] };
});

regEventFx("styles/select-slides", (_, slideIds) => ({
  "dispatch-n": [["popover/close"], ["slides/select", new Set(slideIds)]],
}));

/** A built-in theme can't change: a style of the document takes its place on all its slides. */
function ownStyle(state: AppState, theme: Theme): Pick<Restyling, "assign"> & { readonly style: StyleEntity } {
  const own = styleById(state, theme.id);
  // The copy isn't stored here: the caller has to put it in the same change that uses `assign`.
  const style = own ?? copyOf(state, theme);
  return { style, assign: own ? {} : assigning(slidesWith(state, theme.id), style.id) };
}

regEventFx("text-style/update-from-block", (context, name, { textColor, ...attributes }, { id }, source) => {
  const { db } = context;
  const block = entityById(db, id);
  if (block?.kind !== "block" || block.type !== "text") return undefined;
  const { style, assign } = ownStyle(db, currentTheme(db));
  // What the block sets wins and the rest of the text style stays. A block's `textColor` is called
  // `color` here, and without one the style keeps its own.
  const textStyle = { ...style.styles?.[name], ...attributes, ...(textColor && { color: textColor }) };
  const changed = { ...style, styles: { ...style.styles, [name]: textStyle } };
  // Left on the block, these attributes would go on overriding the style that has just taken them
  // over.
  const bare = styleAttributes.reduce((rest, key) => without(rest, key), block);
  return {
    ...restyling(context, [changed], { put: [changed, bare], assign, meta: { textStyleUpdated: true } }),
    "analytics/track": ["text-style/updated", { textStyle: name, source }],
  };
});

regEventFx("text-style/reset-blocks", ({ db }, ids, source) => {
  const slide = storedSlide(db);
  if (!slide) return undefined;
  // Ids that aren't on this slide, or aren't blocks, drop out. `count` below includes blocks that
  // had nothing to reset.
  const blocks = findPlaced(slide, ids).filter(isBlock);
  const reset = blocks.map((block) => withoutOverrides(db, block, { keepMarks: true }));
  return {
    db: storeChanges(db, slide, reset, { textStyleReset: true }),
    "analytics/track": ["text-style/reset", { count: blocks.length, source }],
  };
});
