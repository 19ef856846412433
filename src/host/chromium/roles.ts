import type { Placement } from "host/chromium/placement";
import type { Session } from "host/chromium/protocol";
import type { HostWindow, MenuRole } from "host/types";

export interface RoleTarget {
  readonly window: HostWindow;
  readonly placement: Placement;
  readonly targetId: string;
  /** Of the page, and of the browser. */
  readonly session: Session;
  readonly browserSession: Session;
  quit(): void;
}

type Action = (target: RoleTarget) => unknown;

/** As the browser's own menu does it, so that pasting needs no permission and the page gets its usual events. */
const edit =
  (command: string): Action =>
  async ({ session }) => {
    await session.send("Input.dispatchKeyEvent", { type: "rawKeyDown", key: "Unidentified", commands: [command] });
    await session.send("Input.dispatchKeyEvent", { type: "keyUp", key: "Unidentified" });
  };

const CONTROL = process.platform === "darwin" ? 4 : 2;
const SHIFT = 8;

/**
 * Editors and grids with a history, a selection or cells of their own know these by the key alone; a plain field takes
 * the command. The browser's command by itself would do nothing there, or change the text behind the editor's back.
 */
const press =
  (command: string, key: string, keyCode: number, modifiers = 0): Action =>
  async ({ session }) => {
    const event = { key, windowsVirtualKeyCode: keyCode, modifiers };
    await session.send("Input.dispatchKeyEvent", { type: "rawKeyDown", ...event, commands: [command] });
    await session.send("Input.dispatchKeyEvent", { type: "keyUp", ...event });
  };

const evaluate =
  (expression: string): Action =>
  ({ session }) =>
    session.send("Runtime.evaluate", { expression, userGesture: true });

const toggle =
  (state: "fullscreen" | "maximized"): Action =>
  ({ placement }) =>
    placement.setState(placement.state === state ? "normal" : state);

async function toggleDevTools({ browserSession, targetId }: RoleTarget): Promise<void> {
  const open = await browserSession.send("Target.getDevToolsTarget", { targetId }).catch(() => undefined);
  if (open?.targetId) await browserSession.send("Target.closeTarget", { targetId: open.targetId });
  else await browserSession.send("Target.openDevTools", { targetId });
}

/** The roles that are missing name a menu, or belong to the menu bar of macOS, which stays the browser's. */
export const roleActions: Partial<Record<MenuRole, Action>> = {
  undo: press("undo", "z", 90, CONTROL),
  redo: press("redo", "Z", 90, CONTROL + SHIFT),
  cut: edit("cut"),
  copy: edit("copy"),
  paste: edit("paste"),
  pasteandmatchstyle: edit("pasteAndMatchStyle"),
  delete: press("deleteForward", "Delete", 46),
  selectall: press("selectAll", "a", 65, CONTROL),
  reload: ({ session }) => session.send("Page.reload"),
  forcereload: ({ session }) => session.send("Page.reload", { ignoreCache: true }),
  toggledevtools: toggleDevTools,
  togglefullscreen: toggle("fullscreen"),
  zoom: toggle("maximized"),
  hide: ({ window }) => window.minimize(),
  unhide: ({ window }) => window.focus(),
  front: ({ window }) => window.focus(),
  close: ({ window }) => window.close(),
  // Not waited for: it closes the window, which takes one thing after the other.
  quit: ({ quit }) => void quit(),
  startspeaking: evaluate("speechSynthesis.speak(new SpeechSynthesisUtterance(String(getSelection())))"),
  stopspeaking: evaluate("speechSynthesis.cancel()"),
};
