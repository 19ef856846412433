// The style editor works on copies; nothing is stored before it is saved.

import "app/editor/color-picker/fx";
import { setSelection, targetSlideIds } from "app/editor/db";
import { nearestWeight } from "app/editor/operations/companions";
import { blocksIn, currentTheme, selectedIn, storedSlide } from "app/editor/operations/edit";
import type { AppState } from "app/state";
import type { Recoloring, StyleKey } from "app/text/styles/core";
import { type StyleDraft, styleDraft, withStyleDraft } from "app/text/styles/db";
import { restyling } from "app/text/styles/fx";
import { legible } from "app/text/styles/legible";
import { copyOf, slidesWith, styleById, themeById } from "app/text/styles/library";
import { replaceColor, replaceFont, usedColors, usedFonts } from "app/text/styles/palette";
import { assigning } from "app/text/styles/restyle";
import { t } from "app/text/styles/texts";
import { indexBy, mapValues } from "lib/collections";
import { isEqual } from "lib/equal";
import { distinctColors } from "model/presentation/colors";
import { documentStyles } from "model/presentation/resolve";
import { defaultTheme, expandTheme } from "model/theme/core";
import type { BlockType, SlideId, StyleEntity, TextStyle, ThemeId } from "model/types";
import type { EffectMap } from "store/effects";
import { regEventDb, regEventFx } from "store/events";
import { regSub } from "store/subs";

function draftOf(state: AppState, current: ThemeId): StyleDraft {
  const styles = indexBy(documentStyles(state.document?.entities), ({ id }) => id);
  // The same object serves as styles and originals, so that nothing counts as changed when the
  // editor opens.
  const fresh = { styles, originals: styles, beginnings: {}, assign: {}, overlay: "guide" } as const;
  // An open draft goes before a fresh one, which keeps the edits made so far; only the current
  // style and the overview are set anew.
  return { ...(styleDraft(state) ?? fresh), current, overview: false };
}

function withNewStyle(state: AppState, style: StyleEntity, slideIds: readonly SlideId[]): StyleDraft {
  const draft = draftOf(state, style.id);
  const assign = { ...draft.assign, ...assigning(slideIds, style.id) };
  // It isn't put among the originals. Without one there, changedStyles takes it as changed, and it
  // is saved even if nobody edits it.
  const beginnings = { ...draft.beginnings, [style.id]: style };
  return { ...draft, styles: { ...draft.styles, [style.id]: style }, beginnings, assign };
}

/** For a built-in theme a copy is edited, which takes its place. */
function editing(state: AppState, id: ThemeId): StyleDraft {
  const draft = draftOf(state, id);
  if (draft.styles[id]) return draft;
  const copy = copyOf(state, themeById(state, id));
  // Unlike a style made with withNewStyle alone, the copy is its own original. Left as it is, it
  // equals that and isn't saved, and its slides keep the built-in theme.
  return { ...withNewStyle(state, copy, slidesWith(state, id)), originals: { ...draft.originals, [copy.id]: copy } };
}

function open(state: AppState, draft: StyleDraft, source: string): EffectMap {
  return {
    db: withStyleDraft(setSelection(state, {}), draft),
    dispatch: ["popover/close"],
    "analytics/track": styleDraft(state) ? undefined : ["style-editor/opened", { source }],
  };
}

/**
 * These three types are style keys themselves. Otherwise the first selected block decides, with
 * its text style, and there is no row if it isn't a text. It has to be asked before open() empties
 * the selection.
 */
function rowFor(state: AppState, type: BlockType | undefined): StyleKey | undefined {
  if (type === "shape" || type === "table" || type === "chart") return type;
  const slide = storedSlide(state);
  const [block] = slide && type ? blocksIn(selectedIn(state, slide)) : [];
  return block?.type === "text" ? block.textStyle : undefined;
}

regEventFx("styles/edit", ({ db }, id, source, blockType) =>
  open(db, { ...editing(db, id), selected: rowFor(db, blockType) ?? styleDraft(db)?.selected }, source),
);

// An open draft stays at its current style. Without one, editing() begins with the style of the
// current slide and copies it if it is built in.
regEventFx("styles/open-panel", ({ db }) =>
  open(db, { ...(styleDraft(db) ?? editing(db, currentTheme(db).id)), overview: true }, "overview"),
);

function creating(state: AppState, from: ThemeId): EffectMap {
  const style = copyOf(state, themeById(state, from), t("styles/new-name"));
  return open(state, withNewStyle(state, style, targetSlideIds(state)), "style-switcher");
}

regEventFx("styles/create", ({ db }) => creating(db, defaultTheme.id));
regEventFx("styles/new-from", ({ db }, id) => creating(db, id));

regEventDb("style-editor/cancel", (db) => withStyleDraft(db, undefined));

/** What was changed here, over what the style is by now: a colleague may have edited another part of it. */
function laidOver(stored: unknown, original: unknown, edited: unknown, depth = 3): unknown {
  // Nothing was changed here, so the stored value stays, even where a colleague has changed or
  // removed it.
  if (isEqual(original, edited)) return stored;
  // Where both have changed the same value, the one from here wins. A new style has no original
  // and comes through whole.
  if (depth === 0 || !stored || !original || !edited || typeof edited !== "object") return edited;
  const [now, before, after] = [stored, original, edited] as Record<string, unknown>[];
  // The original's own keys aren't needed: what is missing both in the stored style and in the
  // edited one is gone anyway.
  const keys = Object.keys({ ...now, ...after });
  // At the top, only these three are merged part by part; another changed property is taken whole,
  // at depth 0. Within styles, depth goes from 2 to 1 for shape and to 0 for its color. So a
  // colleague's new shape color stays beside a shape textColor that was set here.
  const isPart = (key: string) => depth < 3 || ["styles", "link", "bullet"].includes(key);
  const merged = keys.map((key) => [
    key,
    laidOver(now?.[key], before?.[key], after?.[key], isPart(key) ? depth - 1 : 0),
  ]);
  // What was reset to undefined here, or removed by a colleague and left alone here, loses its key
  // instead of being stored as undefined.
  return Object.fromEntries(merged.filter(([, value]) => value !== undefined));
}

/** As the editor shows them, and as they are stored. */
const shownStyles = ({ styles, originals, beginnings }: StyleDraft) =>
  mapValues(styles, (style) => legible(style, originals[style.id] ?? beginnings[style.id] ?? style));

/**
 * Compares what the editor shows, after legible(), with the original. A new style has none and is
 * always among the changed ones.
 */
const changedStyles = (draft: StyleDraft) =>
  Object.values(shownStyles(draft)).filter((style) => !isEqual(style, draft.originals[style.id]));

// Looks through the drafts of all documents, not only of the one that is open.
regSub("style-editor/unsaved", ({ select }) =>
  select(({ styleDrafts }) => Object.values(styleDrafts ?? {}).some((draft) => changedStyles(draft).length > 0)),
);

regEventFx("style-editor/save", (context) => {
  const { db } = context;
  const draft = styleDraft(db);
  if (!draft) return undefined;
  // laidOver needs all three versions: as stored by now, as it was when the editor opened, and as
  // edited. With nothing changed, the list is empty and the draft is closed all the same.
  const put = changedStyles(draft).map(
    (style) => laidOver(styleById(db, style.id), draft.originals[style.id], style) as StyleEntity,
  );
  // Of a built-in theme that wasn't changed there is no copy to assign.
  const assign = Object.entries(draft.assign).filter(([, id]) => put.some((style) => style.id === id));
  return {
    db: withStyleDraft(db, undefined),
    ...restyling(context, put, { put, assign: Object.fromEntries(assign), meta: { styleEdited: true } }),
    "analytics/track": ["style-editor/saved", { count: put.length }],
  };
});

/**
 * Without an open draft the state comes back as it is, so the editor's events do nothing then.
 */
function update(state: AppState, change: (draft: StyleDraft) => Partial<StyleDraft>): AppState {
  const draft = styleDraft(state);
  return draft ? withStyleDraft(state, { ...draft, ...change(draft) }) : state;
}

type Edit = (style: StyleEntity) => StyleEntity;

const editAll = (state: AppState, edit: Edit) => update(state, ({ styles }) => ({ styles: mapValues(styles, edit) }));

/**
 * Goes through all copies but returns the others as the very same objects.
 */
const editCurrent = (state: AppState, edit: Edit) =>
  editAll(state, (style) => (style.id === styleDraft(state)?.current ? edit(style) : style));

regEventDb("style-editor/set-overlay", (db, overlay) => update(db, () => ({ overlay })));
regEventDb("style-editor/select-style", (db, selected) => update(db, () => ({ selected, overview: false })));
regEventDb("style-editor/deselect-style", (db) => update(db, () => ({ selected: undefined })));

regEventDb("style-editor/set-property", (db, ...[key, value]) =>
  editCurrent(db, (style) => {
    // A name that is empty after trimming is refused, and the old one stays.
    if (key === "name") return { ...style, name: value.trim() || style.name };
    // The gradient is cleared before the property is set, so a value for backgroundGradient itself
    // would still hold.
    return { ...style, backgroundGradient: undefined, [key]: value };
  }),
);

regEventFx("style-editor/set-style-attribute", ({ db, read }, ...[key, attribute, value]) => {
  const family = attribute === "fontFamily" && value ? read("fonts/family", value) : undefined;
  function edit(style: StyleEntity): StyleEntity {
    if (key === "link" || key === "bullet") return { ...style, [key]: { ...style[key], [attribute]: value } };
    // The working copy may leave out the weight where it follows from the theme, so it is read
    // from the expanded style.
    const { fontWeight }: TextStyle = expandTheme(style).styles[key];
    const weight = family && fontWeight && { fontWeight: nearestWeight(family, fontWeight) };
    // The weight comes last and replaces the one the copy has. Without a new family it is
    // undefined, and spreading that adds nothing.
    return { ...style, styles: { ...style.styles, [key]: { ...style.styles?.[key], [attribute]: value, ...weight } } };
  }
  return { db: editCurrent(db, edit) };
});

/**
 * Each step of the picker looks for the old colour in the copies as they were at its start. In the
 * present ones the first step would have replaced it already, and the second would find nothing. A
 * style that is missing there is searched as it is now.
 */
const recoloring =
  ({ old, value, since }: Recoloring): Edit =>
  (style) => ({ ...style, ...replaceColor(since[style.id] ?? style, old, value) });

regEventDb("style-editor/replace-theme-color", (db, edit) => editCurrent(db, recoloring(edit)));
regEventDb("style-editor/replace-color-everywhere", (db, edit) => editAll(db, recoloring(edit)));

// Both events do the same and differ only in which copies they reach.
for (const [event, edit] of [
  ["style-editor/replace-theme-font", editCurrent],
  ["style-editor/replace-font-everywhere", editAll],
] as const) {
  regEventFx(event, ({ db, read }, old, name) => {
    const family = read("fonts/family", name);
    const uses = (style: StyleEntity) => usedFonts(style).some(({ value }) => value === old);
    // While the family isn't known, nothing happens. Styles that don't use the old font are left
    // alone.
    return family && { db: edit(db, (style) => (uses(style) ? replaceFont(style, old, family) : style)) };
  });
}

regSub("style-editor/state", ({ read, select }) => {
  const draft = select(styleDraft);
  if (!draft) return undefined;
  // Colours and fonts are gathered from the shown styles, so that they match what would be saved.
  const styles = shownStyles(draft);
  const style = styles[draft.current];
  if (!style) return undefined;
  const { originals: _originals, beginnings: _beginnings, ...shown } = draft;
  const all = Object.values(styles);
  // Slides that the draft gives to a new style are left out here and counted by their assignment
  // below, so none counts twice. If 2 of a style's 5 slides go to a new one, the old style shows 3
  // and the new one 2.
  const keeping = read("styles/slides", style.id).filter((slideId) => !draft.assign[slideId]);
  return {
    ...shown,
    styles,
    isNew: !draft.originals[style.id],
    colors: usedColors(style),
    fonts: usedFonts(style),
    allColors: distinctColors(all.flatMap(usedColors).map(({ value }) => value)),
    allFonts: [...new Set(all.flatMap(usedFonts).map(({ value }) => value))],
    customColors: read("document/colors").custom,
    slideCount: keeping.length + Object.values(draft.assign).filter((id) => id === style.id).length,
  };
});
