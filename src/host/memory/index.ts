/*
 * Gives tests a whole host that lives in memory. One `desktop` record, one window list and two
 * emitters are shared by the returned methods: a test fills fields such as `chosenFile`
 * beforehand, and calls from the application are noted in the same record for it to read. Windows
 * reach this state through `owner`, which lists them, drops them and passes their messages to the
 * registered handlers. Events from the system or the updater come when the test emits them.
 */
import { type MemoryOwner, MemoryWindow } from "host/memory/window";
import type * as Host from "host/types";
import { createEmitter } from "lib/async/emitter";

export type { MemoryWindow };

/** What a test sets up, and what it finds afterwards. */
export interface MemoryDesktop {
  anotherInstanceRuns: boolean;
  displays: readonly Host.Display[];
  titleBarAction: Host.TitleBarAction;
  /** What the person picks in the next file dialog. */
  chosenFile?: string;
  readonly secrets: Map<string, string>;
  readonly openedExternally: string[];
  readonly dialogs: object[];
  readonly updaterCalls: string[];
  applicationMenu?: readonly Host.HostMenuItem[];
  popUpMenu?: readonly Host.HostMenuItem[];
  badge?: number | string;
  scheme?: string;
  timesPageDataCleared: number;
  /** Nothing while the application runs. */
  exitStatus?: number;
}

export interface MemoryHost extends Host.Host {
  readonly windows: readonly MemoryWindow[];
  readonly desktop: MemoryDesktop;
  readonly updater: Host.HostUpdater;
  /** Acts as the system, as the release feed, and as a page that asks for a file. */
  emit<Name extends keyof Host.HostEvents>(name: Name, ...args: Host.HostEvents[Name]): void;
  /**
   * The updater's methods just note their names in `updaterCalls`, so a test that expects progress
   * or a result has to emit it here.
   */
  emitUpdate<Name extends keyof Host.UpdaterEvents>(name: Name, ...args: Host.UpdaterEvents[Name]): void;
  fetch(url: string): Promise<Host.PageAnswer | undefined>;
}

const ORIGIN = "https://app.ostrel.test";

/**
 * Works on the desktop's own map, so a test can prepare or inspect a secret under
 * "service/account".
 */
function memoryKeychain(secrets: Map<string, string>): Host.Keychain {
  return {
    get: async (service, account) => secrets.get(`${service}/${account}`),
    set: async (service, account, secret) => void secrets.set(`${service}/${account}`, secret),
    delete: async (service, account) => void secrets.delete(`${service}/${account}`),
  };
}

/** For tests: keeps windows, dialogs and keychain in memory, and lets the test act as the person. */
export function createMemoryHost({ userDataPath = "" }: Partial<Host.HostOptions> = {}): MemoryHost {
  const events = createEmitter<Host.HostEvents>();
  const updates = createEmitter<Host.UpdaterEvents>();
  const messageHandlers = new Set<Parameters<Host.Host["onMessage"]>[0]>();
  // Handed out as it is, so it must be changed in place: a new array would leave the test with an
  // old list.
  const windows: MemoryWindow[] = [];
  const desktop: MemoryDesktop = {
    anotherInstanceRuns: false,
    displays: [{ id: "main", bounds: { x: 0, y: 0, width: 1920, height: 1080 } }],
    titleBarAction: "maximize",
    secrets: new Map(),
    openedExternally: [],
    dialogs: [],
    updaterCalls: [],
    timesPageDataCleared: 0,
  };
  let answerPage: Parameters<Host.Host["serve"]>[0] | undefined;

  const owner: MemoryOwner = {
    add(options, handlers) {
      const window = new MemoryWindow(owner, options, handlers);
      windows.push(window);
      return window;
    },
    // A window that is no longer listed is ignored, so forgetting it twice can't announce the last
    // closing twice. Destroying the last window announces nothing, and a hidden one stays listed
    // and still counts.
    forget(window, how) {
      if (!windows.includes(window)) return;
      windows.splice(windows.indexOf(window), 1);
      if (how === "closed" && windows.length === 0) events.trigger("window-all-closed");
    },
    // Every handler hears the message, even after one has answered; the first answer in order of
    // registration wins. The copy lets handlers come and go meanwhile.
    handleMessage: (message) => [...messageHandlers].map((handler) => handler(message) || undefined).find(Boolean),
  };
  // Holds because `createWindow` hands out nothing but memory windows.
  const own = (window: Host.HostWindow) => window as MemoryWindow;
  const note = (change: Partial<MemoryDesktop>) => void Object.assign(desktop, change);

  return {
    windows,
    desktop,
    userDataPath,
    values: {
      platform: "linux",
      platform_group: "desktop",
      "base-desktop-url": ORIGIN,
      "desktop-origin": ORIGIN,
      in_applications_folder: true,
      "native-context-menus": true,
      "native-menu-bar": true,
      "native-window-frame": false,
    },
    on: events.listen,
    emit: events.trigger,
    emitUpdate: updates.trigger,
    // Undefined until `serve` has been called; a later `serve` replaces the earlier answerer.
    fetch: async (url) => answerPage?.({ method: "GET", url }),
    requestSingleInstance: async () => !desktop.anotherInstanceRuns,
    registerScheme: (scheme) => note({ scheme }),
    createWindow: async (options, handlers) => owner.add(options, handlers),
    displays: async () => desktop.displays,
    openExternal: async (url) => void desktop.openedExternally.push(url),
    setBadge: (badge) => note({ badge }),
    titleBarDoubleClick: () => desktop.titleBarAction,
    clearPageData: async () => note({ timesPageDataCleared: desktop.timesPageDataCleared + 1 }),
    exit: (exitStatus) => note({ exitStatus }),
    keychain: memoryKeychain(desktop.secrets),
    serve(answer) {
      answerPage = answer;
    },
    onMessage(handler) {
      messageHandlers.add(handler);
      return () => messageHandlers.delete(handler);
    },
    quit() {
      // The status is noted before any event, so a listener that calls `quit` again returns here
      // instead of starting a second round. Closing removes a window from the list, hence the copy
      // below: with A and B in the live list, removing A would move B to index 0 while the loop
      // went on to index 1. A window whose handler answers "hide" stays.
      if (desktop.exitStatus !== undefined) return;
      note({ exitStatus: 0 });
      events.trigger("before-quit");
      for (const window of [...windows]) window.close();
    },
    dialogs: {
      async showMessage(dialog) {
        desktop.dialogs.push(dialog);
        return 0;
      },
      async openFile(dialog) {
        desktop.dialogs.push(dialog);
        return desktop.chosenFile;
      },
    },
    menus: {
      setApplicationMenu: (applicationMenu) => note({ applicationMenu }),
      popUp: (_window, popUpMenu) => note({ popUpMenu }),
      hasTextFocus: async (window) => own(window).hasTextFocus,
      onRightClick(window, items) {
        own(window).rightClickItems = items;
      },
    },
    updater: {
      on: updates.listen,
      check: async () => void desktop.updaterCalls.push("check"),
      download: async () => void desktop.updaterCalls.push("download"),
      quitAndInstall: () => void desktop.updaterCalls.push("quitAndInstall"),
    },
  };
}
