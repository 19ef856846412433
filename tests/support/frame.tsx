// For unit tests of the application's frame: a fresh store, a page, and a record of what leaves them.
import "modules/features";
import type { UserInfo } from "api/objects";
import { initialState } from "app/db";
import type { AppState } from "app/state";
import { type Config, setConfig } from "lib/config";
import { act, type ReactNode } from "react";
import { createRoot } from "react-dom/client";
import { type EffectId, regFx } from "store/effects";
import { afterEvent, dispatch } from "store/events";
import type { AppEvent } from "store/registry";
import { initState } from "store/state";
import { onTestFinished } from "vitest";

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

export const signedIn: Pick<AppState, "session"> = {
  session: {
    user: { userId: "anna", editorId: "anna-editor", name: "Anna", email: "anna@vesper.example" } as UserInfo,
    newUser: false,
    freshSignIn: false,
  },
};

/** Gives the events handled from now on. */
export function startStore(state: Partial<AppState> = {}, config: Partial<Config> = {}): readonly AppEvent[] {
  initState({ ...initialState(setConfig(config)), ...state });
  const events: AppEvent[] = [];
  onTestFinished(afterEvent((event) => events.push(event)));
  for (const id of ["analytics/track", "window/set-title"] as const) regFx(id, () => undefined);
  return events;
}

/** The values that these effects get, in place of running them. */
export function recordEffects(...ids: readonly EffectId[]): readonly (readonly [EffectId, unknown])[] {
  const seen: [EffectId, unknown][] = [];
  for (const id of ids) regFx(id, (value) => void seen.push([id, value]));
  return seen;
}

/** Until the events are handled and the views have followed. */
export function settle(action: () => unknown = () => undefined): Promise<void> {
  return act(async () => void (await action()));
}

export function send(...events: readonly AppEvent[]): Promise<void> {
  return settle(() => events.forEach(dispatch));
}

export async function show(content: ReactNode) {
  const element = document.body.appendChild(document.createElement("div"));
  const root = createRoot(element);
  const render = (next: ReactNode) => settle(() => root.render(next));
  onTestFinished(async () => {
    await settle(() => root.unmount());
    element.remove();
  });
  await render(content);
  return { element, render };
}

export function find(selector: string, text = ""): HTMLElement {
  const found = [...document.querySelectorAll<HTMLElement>(selector)].findLast((one) => one.textContent.includes(text));
  if (!found) throw new Error(`Nothing in the page is "${selector}" with the text "${text}".`);
  return found;
}

export const click = (selector: string, text?: string) => settle(() => find(selector, text).click());

/** On the focused element; gives whether the browser would still act on it. */
export async function press(key: string, init: KeyboardEventInit = {}): Promise<boolean> {
  const event = new KeyboardEvent("keydown", { key, bubbles: true, cancelable: true, ...init });
  await settle(() => (document.activeElement ?? document.body).dispatchEvent(event));
  return !event.defaultPrevented;
}
