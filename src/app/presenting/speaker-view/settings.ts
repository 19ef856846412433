/*
 * Keeps the presenter settings of each view in two layers: the device's storage and, for this
 * window, the app state. A change is written to both. Reading lays the state over the stored
 * choices and lets presenterSettings fill in the defaults.
 */
import { withPresenting } from "app/presenting/db";
import {
  notesFontSize,
  type PresenterChoices,
  type PresenterView,
  presenterModules,
  presenterSettings,
} from "app/presenting/speaker-view/core";
import { stored } from "lib/storage/local";
import { isBlankHtml } from "model/rich-html";
import { regFx } from "store/effects";
import { regEventFx } from "store/events";
import { regSub } from "store/subs";
import * as z from "zod/mini";

/**
 * Modules are an array here, as a Set would become an empty object in JSON; storedChoices and the
 * storing effect convert between the two.
 */
const storedForm = z.partial(
  z.object({
    modules: z.array(z.enum(presenterModules)),
    notesShown: z.boolean(),
    fontSize: z.number().check(z.minimum(notesFontSize.min), z.maximum(notesFontSize.max)),
    notesWidthOffset: z.number(),
  }),
);

const storage = (view: PresenterView) =>
  stored(`${view}-settings`, (value): value is z.infer<typeof storedForm> => storedForm.safeParse(value).success);

function storedChoices(view: PresenterView): PresenterChoices {
  const { modules, ...rest } = storage(view).current ?? {};
  return { ...rest, ...(modules && { modules: new Set(modules) }) };
}

regFx("speaker-view/store-settings", ([view, changes]) => {
  // Starts from what is stored, so that changing the font size alone keeps the modules and the
  // notes' width.
  const { modules, ...rest } = { ...storedChoices(view), ...changes };
  storage(view).current = { ...rest, modules: modules && [...modules] };
});

regEventFx("speaker-view/change-settings", ({ db, read }, view, changes) => {
  const settings = db.presenting?.settings;
  const notesShown = changes.modules?.has("speaker-notes");
  const wereShown = read("speaker-view/settings", view).modules.has("speaker-notes");
  // Notes count as chosen only when the change really switches them. Adding the clock in a deck
  // without notes leaves notesShown unset, so a later deck that has notes still shows them.
  const choices = notesShown === undefined || notesShown === wereShown ? changes : { ...changes, notesShown };
  return {
    db: withPresenting(db, { settings: { ...settings, [view]: { ...settings?.[view], ...choices } } }),
    "speaker-view/store-settings": [view, choices],
  };
});

regSub("speaker-view/settings", ({ read, select }, view) => {
  const choices = { ...storedChoices(view), ...select((db) => db.presenting?.settings?.[view]) };
  const hasNotes = read("presenting/slides").some(({ notes }) => !isBlankHtml(notes));
  return presenterSettings(view, choices, hasNotes);
});
