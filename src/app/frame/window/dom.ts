import type { Appearance } from "app/frame/db";
import { stored } from "lib/storage/local";
import { dispatchSync } from "store/events";
import { getState } from "store/state";
import { readSub, watchSub } from "store/subs";

/** Below the narrowest window of the desktop application, or held sideways. */
const PHONE = "(max-width: 639px), (max-height: 479px) and (pointer: coarse)";

/** The page's first script reads it too. */
const chosenAppearance = stored(
  "ostrel/appearance",
  (value): value is Appearance => value === "light" || value === "dark",
);

function watchMedia(query: string, onChange: (matches: boolean) => void): void {
  const media = matchMedia(query);
  media.addEventListener("change", () => onChange(media.matches));
  onChange(media.matches);
}

export function watchNetwork(): void {
  const report = () => dispatchSync(["app/set-online", navigator.onLine]);
  addEventListener("online", report);
  addEventListener("offline", report);
  report();
}

/** Size class, full screen and light or dark, for the life of the window. */
export function watchWindow(): void {
  watchMedia(PHONE, (phone) => dispatchSync(["window/set-size-class", phone ? "phone" : "desktop"]));
  watchMedia("(prefers-color-scheme: dark)", (dark) => dispatchSync(["window/set-system-dark", dark]));
  dispatchSync(["window/set-appearance", chosenAppearance.current]);
  document.addEventListener("fullscreenchange", () =>
    dispatchSync([document.fullscreenElement ? "app/full-screen-entered" : "app/full-screen-left"]),
  );

  // On the root element, so that modals and popovers, which lie outside the application's element, follow too.
  const applyAppearance = () => {
    document.documentElement.dataset.theme = readSub("window/appearance");
    chosenAppearance.current = getState().window.appearance;
  };
  watchSub("window/appearance", [], applyAppearance);
  applyAppearance();
}
