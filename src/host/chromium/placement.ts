import type { Session } from "host/chromium/protocol";
import type { Display, Size, WindowBounds, WindowOptions } from "host/types";
import { repeatedly } from "lib/async/promise";
import { isEqual } from "lib/equal";

export type WindowState = "normal" | "minimized" | "maximized" | "fullscreen";

export interface PlacementListener {
  /** Only of the normal state: those to which the window comes back. */
  onBounds(bounds: WindowBounds): void;
  onState(state: WindowState, before: WindowState): void;
}

/** Where one window of the browser is, and in which state. */
export interface Placement {
  readonly state: WindowState;
  setBounds(bounds: WindowBounds): Promise<void>;
  setState(state: WindowState): Promise<void>;
  /** To the state before it. */
  leaveFullScreen(): Promise<void>;
  /** Out of the minimised state. */
  restore(): Promise<void>;
  /** Tells the listener what has changed since the last look. */
  look(): Promise<void>;
  stop(): void;
}

/**
 * What the browser refuses to enter from these. All else goes directly, so that it can put a window that was maximised
 * before its full screen back as it was.
 */
const onlyViaNormal: Readonly<Record<WindowState, readonly WindowState[]>> = {
  normal: [],
  minimized: ["fullscreen"],
  maximized: ["minimized", "fullscreen"],
  fullscreen: ["minimized"],
};

/** The browser doesn't tell when a window moves. */
const LOOK_EVERY_MS = 200;

export async function listDisplays(session: Session): Promise<readonly Display[]> {
  // Older browsers can't say; windows then stay where the browser or the caller puts them.
  const { screenInfos } = await session.send("Emulation.getScreenInfos").catch(() => ({ screenInfos: [] }));
  return screenInfos
    .toSorted((a, b) => Number(b.isPrimary) - Number(a.isPrimary))
    .map(({ id, left, top, width, height }) => ({ id, bounds: { x: left, y: top, width, height } }));
}

/** Bounds without a place get the middle of the display, and no more room than it has. */
export function placed(bounds: WindowOptions["bounds"], display: Display | undefined): WindowBounds {
  if (!display || (bounds.x !== undefined && bounds.y !== undefined)) return { x: 0, y: 0, ...bounds };
  const room = display.bounds;
  const width = Math.min(bounds.width, room.width);
  const height = Math.min(bounds.height, room.height);
  return {
    x: room.x + Math.round((room.width - width) / 2),
    y: room.y + Math.round((room.height - height) / 2),
    width,
    height,
  };
}

/** The application's window is one kind whatever size the person gave it; all others are told by their size. */
export function kindOf({ config, resizable = true, bounds }: WindowOptions): string {
  return config && resizable ? "main" : `${bounds.width}x${bounds.height}`;
}

function allowedSize({ width, height }: Size, { resizable = true, minimumSize, bounds }: WindowOptions): Size {
  if (!resizable) return { width: bounds.width, height: bounds.height };
  return { width: Math.max(width, minimumSize?.width ?? 0), height: Math.max(height, minimumSize?.height ?? 0) };
}

type BrowserBounds = Partial<Record<"left" | "top" | keyof Size, number>>;

function boundsOf({ left: x = 0, top: y = 0, width = 0, height = 0 }: BrowserBounds): WindowBounds {
  return { x, y, width, height };
}

/** The browser has no limits for a window's size, so one that the person left outside them is put back. */
export async function watchPlacement(
  session: Session,
  targetId: string,
  options: WindowOptions,
  listener: PlacementListener,
): Promise<Placement> {
  const { windowId, bounds: first } = await session.send("Browser.getWindowForTarget", { targetId });
  /** Where the browser has put it, until it is moved. */
  let put = first.windowState === "normal" ? boundsOf(first) : undefined;
  let state: WindowState = "normal";
  let lastShown: WindowState = "normal";
  let lastSeen: WindowBounds | undefined;
  let lastAtRest: WindowBounds | undefined;
  let lastCorrected: WindowBounds | undefined;

  async function enter(windowState: WindowState): Promise<void> {
    await session.send("Browser.setWindowBounds", { windowId, bounds: { windowState } });
  }

  async function setBounds({ x, y, width, height }: WindowBounds): Promise<void> {
    if (!isEqual(put, { x, y, width, height })) {
      await enter("normal");
      await session.send("Browser.setWindowBounds", { windowId, bounds: { left: x, top: y, width, height } });
    }
    put = undefined;
    lastAtRest = { x, y, width, height };
    listener.onBounds(lastAtRest);
  }

  async function keepLimits(bounds: WindowBounds): Promise<void> {
    const allowed = { ...bounds, ...allowedSize(bounds, options) };
    const isAtRest = isEqual(bounds, lastSeen);
    lastSeen = bounds;
    if (isAtRest) lastAtRest = bounds;
    if (isEqual(allowed, bounds)) lastCorrected = undefined;
    // Once only: a tiling window manager has the last word.
    else if (isAtRest && !isEqual(bounds, lastCorrected)) {
      lastCorrected = bounds;
      await setBounds(allowed);
    }
  }

  async function look(): Promise<void> {
    const answer = await session.send("Browser.getWindowBounds", { windowId });
    const { windowState = "normal" } = answer.bounds;
    const bounds = boundsOf(answer.bounds);
    const before = state;
    state = windowState;
    if (state !== "minimized") lastShown = state;
    if (state !== before) listener.onState(state, before);
    if (state === "maximized" && options.resizable === false) await enter("normal");
    if (state !== "normal") {
      lastSeen = undefined;
      // A window that is being maximised has its new size a moment before its new state.
      if (before === "normal" && lastAtRest) listener.onBounds(lastAtRest);
      return;
    }
    listener.onBounds(bounds);
    await keepLimits(bounds);
  }

  async function setState(wanted: WindowState): Promise<void> {
    await look();
    if (onlyViaNormal[wanted].includes(state)) await enter("normal");
    await enter(wanted);
    await look();
  }

  return {
    get state() {
      return state;
    },
    setBounds,
    setState,
    async leaveFullScreen() {
      await look();
      if (state === "fullscreen") await setState("normal");
    },
    async restore() {
      await look();
      if (state === "minimized") await setState(lastShown);
    },
    look,
    stop: repeatedly(look, { delayFn: () => LOOK_EVERY_MS }).stop,
  };
}
