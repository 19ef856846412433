import { withPresenting } from "app/presenting/db";
import {
  defaultSettings,
  notesFontSize,
  type PresenterSettings,
  type PresenterView,
  presenterModules,
} from "app/presenting/speaker-view/core";
import { stored } from "lib/storage/local";
import { isBlankHtml } from "model/rich-html";
import { regFx } from "store/effects";
import { regEventFx } from "store/events";
import { regSub } from "store/subs";
import * as z from "zod/mini";

const storedForm = z.partial(
  z.object({
    modules: z.array(z.enum(presenterModules)),
    fontSize: z.number().check(z.minimum(notesFontSize.min), z.maximum(notesFontSize.max)),
    notesWidthOffset: z.number(),
  }),
);

const storage = (view: PresenterView) =>
  stored(`${view}-settings`, (value): value is z.infer<typeof storedForm> => storedForm.safeParse(value).success);

function storedSettings(view: PresenterView): Partial<PresenterSettings> {
  const { modules, ...rest } = storage(view).current ?? {};
  return { ...rest, ...(modules && { modules: new Set(modules) }) };
}

regFx("speaker-view/store-settings", ([view, changes]) => {
  const { modules, ...rest } = { ...storedSettings(view), ...changes };
  storage(view).current = { ...rest, modules: modules && [...modules] };
});

regEventFx("speaker-view/change-settings", ({ db }, view, changes) => {
  const settings = db.presenting?.settings;
  return {
    db: withPresenting(db, { settings: { ...settings, [view]: { ...settings?.[view], ...changes } } }),
    "speaker-view/store-settings": [view, changes],
  };
});

regSub("speaker-view/settings", ({ read, select }, view) => ({
  ...defaultSettings(
    view,
    read("presenting/slides").some(({ notes }) => !isBlankHtml(notes)),
  ),
  ...storedSettings(view),
  ...select((db) => db.presenting?.settings?.[view]),
}));
