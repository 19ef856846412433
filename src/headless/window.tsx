import { createContext, useContext } from "react";
import type { Children, View } from "views";

export type OwnWindow = Window & typeof globalThis;

const WindowContext = createContext<Window | undefined>(undefined);

/** Window and document in which its children are drawn: those of the speaker view are a second window's. */
export const WindowProvider: View<{ window: Window; children: Children }> = ({ window, children }) => (
  <WindowContext value={window}>{children}</WindowContext>
);

/** For timers, listeners, observers and documents. */
export function useWindow(): OwnWindow {
  return (useContext(WindowContext) ?? window) as OwnWindow;
}

/** The window that shows the element. */
export function windowOf(element: Element): OwnWindow {
  return element.ownerDocument.defaultView ?? window;
}
