import { entry } from "lib/config";

/** A page can be handed from the desktop application to the browser, or the other way; phones have no such pair. */
export function canOpenExternally(): boolean {
  return !entry("mobile-app");
}
