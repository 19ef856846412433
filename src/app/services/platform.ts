import { entry } from "lib/config";
import { isSafariOrIos } from "lib/navigator";

/** Where the browser draws no picture of a dragged card. */
export function needsCustomDragImage(): boolean {
  return isSafariOrIos();
}

/** A page can be handed from the desktop application to the browser, or the other way; phones have no such pair. */
export function canOpenExternally(): boolean {
  return !entry("mobile-app");
}
