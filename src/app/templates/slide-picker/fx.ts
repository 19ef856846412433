/*
 * Keeps the state of the slide picker and puts the slides chosen in it into the open document.
 * Opening restores or creates the state for that document, then asks for the layouts and shows the
 * popover; the layouts are stored as they arrive and fitted to the current slide's theme only when
 * read. Single slides and whole templates are inserted by the same function, which copies them
 * under new ids, writes one transaction and moves the editor to the first arrival. The picker's
 * state therefore never holds anything that the document depends on.
 */
import { isAsking } from "app/frame/modal/core";
import "app/templates/fx";
import { tellFailure } from "app/dashboard/failures";
import { withTransaction } from "app/documents/entities/core";
import { missingFonts } from "app/editor/operations/fonts";
import {
  fitArrivals,
  insertSlidesOps,
  listedSlides,
  reorderOps,
  slideOrder,
  sourceMeta,
} from "app/editor/operations/slides";
import { type MeasureData, startMeasure } from "app/services/performance";
import { adaptSlidesToTheme } from "app/slides/fonts/metrics";
import type { AppState } from "app/state";
import { copySlides, hasAllSlides } from "app/templates/core";
import { fetchKeyLayouts } from "app/templates/key-layouts/fx";
import type { SlidePickerState } from "app/templates/slide-picker/core";
import { t } from "app/templates/texts";
import { isEqual } from "lib/equal";
import type { RemoteDataEntry } from "lib/remote-data";
import { entitiesOfKind } from "model/entities/core";
import { slideEntities } from "model/entities/travelling";
import { defaultTheme } from "model/theme/core";
import type { DocumentId, Entity, ResolvedSlide } from "model/types";
import { type EffectMap, regFx } from "store/effects";
import { dispatch, regEventDb, regEventFx } from "store/events";
import { readSub, regSub } from "store/subs";

declare module "app/state" {
  interface AppState {
    readonly slidePicker?: SlidePickerState & {
      /** In this document the picker comes back as it was left. */
      readonly documentId?: DocumentId;
    };
    /** Absent: not asked for yet. */
    readonly keyLayouts?: RemoteDataEntry<readonly ResolvedSlide[]>;
  }
}

/**
 * Reset at each opening, whatever else is restored. pressedSlide is spelled out as undefined so
 * that spreading this over an older state removes a slide left there.
 */
const RESTING = { focusedIndex: 0, keyboardNavigation: false, pressedSlide: undefined };
const START: SlidePickerState = { ...RESTING, tab: "layouts", collection: "gallery" };

function madeFrom({ document }: AppState): DocumentId | undefined {
  const root = document?.entities[document.id];
  return root?.kind === "document" ? root.templateId : undefined;
}

/**
 * A document made from a template starts with that template's slides, any other with the layouts.
 */
function firstState(db: AppState): SlidePickerState {
  const templateId = madeFrom(db);
  return templateId ? { ...START, tab: "templates", templateId } : START;
}

regEventFx("slide-picker/prepare", ({ db, read }) => {
  const { state, data } = db.keyLayouts ?? {};
  const isOffered = read("feature-flags/enabled", "key-layouts") && !read("app/offline");
  // A running request isn't doubled and layouts already there aren't fetched again. After an
  // error, or an answer with an empty list, the next opening asks once more.
  if (!isOffered || state === "pending" || data?.length) return undefined;
  return { db: { ...db, keyLayouts: { state: "pending" } }, "slide-picker/fetch-layouts": true };
});

// The failure has to be answered too: if the state stayed "pending", prepare would refuse every
// later attempt.
regFx("slide-picker/fetch-layouts", () =>
  fetchKeyLayouts().then(
    (data) => dispatch(["slide-picker/layouts-answered", { state: "ready", data }]),
    () => dispatch(["slide-picker/layouts-answered", { state: "error" }]),
  ),
);

regEventDb("slide-picker/layouts-answered", (db, keyLayouts) => ({ ...db, keyLayouts }));

regEventFx("slide-picker/open", ({ db, read }, tracking) => {
  const documentId = db.document?.id;
  const isPossible = !read("document/read-only") && read("window/size-class") !== "phone" && !isAsking(db);
  if (!documentId || !isPossible) return undefined;
  // Tab, collection and template come back if the picker was last used in this document; for
  // another document they start afresh.
  const left = db.slidePicker?.documentId === documentId ? db.slidePicker : firstState(db);
  const keyboardNavigation = tracking?.via === "keyboard" || tracking?.via === "quick-menu";
  // The order of the spreads matters: RESTING overrides what was left, and keyboardNavigation,
  // worked out from how the picker was opened, overrides RESTING.
  return {
    db: { ...db, slidePicker: { ...left, ...RESTING, keyboardNavigation, documentId } },
    "dispatch-after": [["slide-picker/prepare"], ["popover/open", "slide-picker"]],
    "slide-picker/measure": true,
    "analytics/track": ["slide-picker/opened", { ...tracking }],
  };
});

function shownPlace(): MeasureData {
  const { tab, templateId, collection } = readSub("slide-picker/state");
  if (tab === "layouts") return { kind: "layouts" };
  if (!templateId) return { kind: collection };
  return { kind: "template", slideCount: readSub("templates/template", templateId)?.slideCount };
}

regFx("slide-picker/measure", () =>
  startMeasure("measure/open-slide-picker", "popover-shown", { contextFn: shownPlace }),
);

// START fills the gaps if a change comes before the first opening. Such a state has no documentId,
// so the next opening doesn't take it for one that was left in the document.
regEventDb("slide-picker/change", (db, changes) => ({
  ...db,
  slidePicker: { ...START, ...db.slidePicker, ...changes },
}));

/** Before the slide at the index, else after the current one. */
function insertSlides(db: AppState, slides: readonly ResolvedSlide[], index?: number): EffectMap {
  // The copies get new ids, so the same slide can be inserted repeatedly without clashing with
  // entities already in the document.
  const { slideIds, entities } = copySlides(slides, db.sources.newId, db.document?.entities);
  // The last listed slide decides for the arrivals: if it shows its number, they do too. Otherwise
  // they keep their own setting.
  const isNumbered = listedSlides(db).at(-1)?.showSlideNumber;
  const numbered = (entity: Entity): Entity =>
    entity.kind === "slide" && isNumbered ? { ...entity, showSlideNumber: true } : entity;
  // Fonts that came along with the copies are left out, or they would be put twice in the same
  // transaction.
  const fonts = missingFonts(db, entities).filter((font) => !entities.some(({ id }) => id === font.id));
  // With the order a, b, c, index 1 and the new slides x and y, the result is a, x, y, b, c. An
  // index of 0 puts them first, which is why the test below is for undefined.
  const order = slideOrder(db);
  return {
    db: withTransaction(db, {
      putEntities: [...entities.map(numbered), ...fonts],
      ops: index === undefined ? insertSlidesOps(db, slideIds) : reorderOps(db, order.toSpliced(index, 0, ...slideIds)),
      meta: { slidesAdded: true, ...sourceMeta(entities) },
    }),
    "dispatch-after": [
      fitArrivals(entities, entitiesOfKind(Object.values(slideEntities(slides)), "style")),
      ["editor/go-to-slide", slideIds[0] ?? ""],
      ["popover/close", "slide-picker"],
    ],
    "editor/take-keys": "slide",
  };
}

// Two indexes meet here: the one inside the picked slide is its position in the picker's list and
// goes to tracking, the separate argument is the target in the document.
regEventFx("slide-picker/insert-slide", ({ db }, { slide, templateId, index: position }, index, tracking) => ({
  ...insertSlides(db, [slide], index),
  "analytics/track": [
    "slide/inserted",
    { ...tracking, templateId, templateSlideId: slide.id, layoutName: slide.layout?.name, position },
  ],
}));

/** What stands on a copy of the slide: its own ids and its links to slides that don't come along are gone. */
const copiedContent = (slide: ResolvedSlide) =>
  copySlides([slide], () => "").entities.filter(({ kind }) => kind === "block" || kind === "group");

/** A presentation starts with its template's first slide, which it then needn't get again. */
function slidesToAdd(db: AppState, slides: readonly ResolvedSlide[], present?: ResolvedSlide) {
  const [first, ...others] = slides;
  // Compares content without ids, which differ between a slide and its copy. An edit to the blocks
  // or groups of the present slide makes the two unequal, and then the first slide is added again.
  const isCopied = first && present && isEqual(copiedContent(first), copiedContent(present));
  // For a template of 3 slides and a presentation holding just the untouched first, 2 are added.
  // If the presentation has 2 slides, all 3 are. A template of a single slide is added even if it
  // is there already, since otherwise the command would do nothing.
  const hasFirst = others.length > 0 && slideOrder(db).length === 1 && isCopied;
  return hasFirst ? others : slides;
}

regEventFx("slide-picker/add-all-slides", ({ db, read }, templateId, tracking) => {
  const template = read("templates/template", templateId);
  // A listed template may not have all its slides loaded yet. Going on would add a part of them as
  // if it were the whole.
  if (!template || !hasAllSlides(template) || template.slides.length === 0)
    return tellFailure(t("templates/no-slides"));
  // The count tracked is the template's, even when its first slide was left out as already
  // present.
  return {
    ...insertSlides(db, slidesToAdd(db, template.slides, read("editor/current-slide"))),
    "analytics/track": ["slide-picker/all-slides-added", { ...tracking, templateId, count: template.slides.length }],
  };
});

regSub("slide-picker/state", ({ select }) => select((db) => db.slidePicker) ?? START);

// Adapted on reading, so the layouts follow when a slide with another theme becomes current, while
// the state keeps them as fetched. Without data the pending or error entry is passed on as it is.
regSub("slide-picker/layouts", ({ select, read }) => {
  const layouts = select((db) => db.keyLayouts) ?? { state: "pending" };
  const theme = read("editor/current-slide")?.theme ?? defaultTheme;
  return layouts.data ? { ...layouts, data: adaptSlidesToTheme(theme, { version: 3, slides: layouts.data }) } : layouts;
});
