import { editorState, setSelection, updateEditor } from "app/editor/db";
import { slideContents, slideOrder } from "app/editor/operations/slides";
import { routeAtSlide } from "app/frame/routes";
import type { AppState } from "app/state";
import type { SlideId } from "model/types";
import type { EffectMap } from "store/effects";
import { regEventDb, regEventFx } from "store/events";

function goToSlide(db: AppState, slideId: SlideId, direction?: "inc" | "dec"): EffectMap | undefined {
  const index = slideOrder(db).indexOf(slideId);
  if (index < 0) return undefined;
  const moves = editorState(db)?.currentSlideId !== slideId;
  return {
    // The state goes first, so that the next key counts from here and not from where the address still is.
    "dispatch-after": [
      // Now, and not once the address has followed: what opens next is meant for the slide that it leads to.
      moves ? ["popover/close"] : undefined,
      moves ? ["context-menu/close"] : undefined,
      ["editor/leave"],
      ["slide/set-current", slideId],
      // The list follows the current slide by itself.
      moves ? undefined : ["slides/scroll-to", slideId],
      moves && db.route ? ["router/navigate-replace", routeAtSlide(db.route, slideId)] : undefined,
    ],
    "analytics/track": moves ? ["slide/navigated", { direction, slide: { slideId, index } }] : undefined,
  };
}

regEventFx("editor/go-to-slide", ({ db }, slideId) => goToSlide(db, slideId));

// What is open was meant for the slide that is gone.
regEventFx("slides/fall-back-to", (_, slideId) => ({
  "dispatch-after": [
    ["modal/close", "commands"],
    ["modal/close", "media-picker"],
    ["modal/close", "sticker-picker"],
    ["modal/close", "chart-popover"],
    ["editor/go-to-slide", slideId],
    ["editor/lose-selection"],
  ],
}));

regEventDb("editor/lose-selection", (db) => updateEditor(db, { selectionLost: db.sources.now() }));

regEventFx("editor/step-slide", ({ db }, step) => {
  const order = slideOrder(db);
  const index = order.indexOf(editorState(db)?.currentSlideId ?? "");
  const target = order[{ first: 0, previous: index - 1, next: index + 1, last: order.length - 1 }[step]];
  return target ? goToSlide(db, target, step === "next" || step === "last" ? "inc" : "dec") : undefined;
});

regEventFx("editor/leave", () => ({
  "dispatch-after": [
    ["interaction/cancel"],
    ["editor/stop-editing"],
    ["editor/clear-selection"],
    ["slides/select", new Set()],
  ],
}));

// What lies over the page belongs to the document that is left.
regEventFx("document/leave", ({ db }) => ({
  db: updateEditor(db, { preview: {} }),
  "dispatch-after": [
    ["confirmation-dialog/close"],
    ["modal/close", "commands"],
    ["modal/close", "presentation-analytics"],
    ["modal/close", "presentation-analytics-modal"],
    ["alerts/close", "slides/deleted"],
    ["alerts/close", "slides/taken-away"],
  ],
}));

regEventFx("editor/restore-context", ({ db }, context) => {
  const { currentSlideId: slideId } = context;
  const order = slideOrder(db);
  if (!slideId || !order.includes(slideId)) return undefined;
  if (editorState(db)?.currentSlideId !== slideId) {
    return {
      "dispatch-after": [
        ["editor/go-to-slide", slideId],
        ["editor/restore-context", context],
      ],
    };
  }
  const onSlide = new Set(slideContents(db, [slideId]).map(({ id }) => id));
  const selected = setSelection(db, {
    blocks: context.blockSelection.filter((id) => onSlide.has(id)),
    groups: context.groupSelection.filter((id) => onSlide.has(id)),
  });
  const selectedSlideIds = new Set(order.filter((id) => context.selectedSlideIds.has(id)));
  return { db: updateEditor(selected, { selectedSlideIds }) };
});
