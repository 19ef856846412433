/*
 * Forwards a window's events to its page and remembers which windows are maximized.
 */
import type { HostWindow } from "host/types";
import { sendToRenderer } from "shell/ipc";

/**
 * Weak, so that an entry doesn't keep a closed window in memory.
 */
const maximized = new WeakSet<HostWindow>();

export const isMaximized = (window: HostWindow) => maximized.has(window);

/** Tells the window's page what happens to its window. */
export function tellPageOfWindow(window: HostWindow): void {
  window.on("shown", () => sendToRenderer(["app/app-window-shown"], window));
  window.on("hidden", () => sendToRenderer(["app/app-window-hidden"], window));
  window.on("full-screen", (on) => sendToRenderer(on ? ["app/full-screen-entered"] : ["app/full-screen-left"], window));
  window.on("maximized", (on) => {
    // Recorded before the page is told, so isMaximized already agrees with the message.
    if (on) maximized.add(window);
    else maximized.delete(window);
    sendToRenderer(["app/window-maximized", on], window);
  });
}
