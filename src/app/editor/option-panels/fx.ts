/*
 * Opens, switches and closes the side panel and has the choice remembered for the document.
 * Opening and closing both go through `open`, which returns the new state and the effect that
 * stores it; only the comments are handed on to an event of their own.
 */
import type { OptionPanelId } from "app/editor/option-panels/core";
import { rememberPanel } from "app/editor/option-panels/memory";
import type { AppState } from "app/state";
import type { DocumentId } from "model/types";
import { type EffectMap, regFx } from "store/effects";
import { regEventFx } from "store/events";

declare module "app/state" {
  interface AppState {
    /** Absent: none is open. */
    readonly optionPanel?: OptionPanelId;
  }
}

declare module "store/registry" {
  interface Effects {
    "option-panels/remember": readonly [documentId: DocumentId, panel: OptionPanelId | undefined];
  }
}

/**
 * Without a panel this closes, and the closing is remembered too. With no document there is no id
 * to remember it under, so the effect is left out.
 */
function open(db: AppState, optionPanel?: OptionPanelId): EffectMap {
  return {
    db: { ...db, optionPanel },
    ...(db.document && { "option-panels/remember": [db.document.id, optionPanel] }),
  };
}

regEventFx("option-panels/open", ({ db }, panel) => open(db, panel));
regEventFx("option-panels/toggle", ({ db }, panel) => {
  if (db.optionPanel === panel) return open(db, undefined);
  // With the caret in its field, as notes have it: what is typed next would run shortcuts.
  return panel === "comments" ? { dispatch: ["comments/open"] } : open(db, panel);
});
regFx("option-panels/remember", ([documentId, panel]) => rememberPanel(documentId, panel));
