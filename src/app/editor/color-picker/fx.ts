/*
 * Supplies the colours that the picker offers and tells the person when the eye-dropper fails. The
 * subscription takes the theme from the settled slide and the other colours from the document's
 * entities, leaving out those that the theme or its inks already give.
 */
import { customColors, themeColors } from "app/editor/color-picker/core";
import { t } from "app/editor/color-picker/texts";
import { givenInks } from "app/text/styles/grounds";
import { logger } from "lib/logging";
import { regEventFx } from "store/events";
import { isRegistered, regSub } from "store/subs";

const log = logger("app/editor/color-picker");

regEventFx("color-picker/eye-dropper-failed", (_, error) => {
  log.warn("The eye-dropper failed", error);
  return { dispatch: ["alerts/show", { type: "error", message: t("color/dropper-failed"), timeout: 8000 }] };
});

// It walks the whole deck: for pickers that are open.
regSub("document/colors", ({ read, select }) => {
  // Without that subscription, or without a slide, the theme's list is empty and no colour is held
  // back from the custom ones.
  const slide = isRegistered("editor/settled-slide") ? read("editor/settled-slide") : undefined;
  const document = select((db) => db.document);
  const theme = slide ? themeColors(slide.theme) : [];
  const known = slide ? [...theme, ...givenInks(slide.theme)] : [];
  return { theme, custom: document ? customColors(document.entities, document.id, known) : [] };
});
