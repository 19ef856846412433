import type { Alerts } from "store/registry";

/** A short notice. `id` is the type unless given, and a second one takes the first one's place. timeout: ms; without it the notice stays until it is closed. */
export type Alert = {
  [Type in keyof Alerts]: { readonly type: Type; readonly id?: string; readonly timeout?: number } & Readonly<
    Alerts[Type]
  >;
}[keyof Alerts];
