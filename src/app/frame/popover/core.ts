import type { Popovers } from "store/registry";

export type PopoverName = Extract<keyof Popovers, string>;

/** How it opens: inside the open one, at a point of the window in place of its trigger, or by itself. */
export interface PopoverPlace {
  readonly nested?: boolean;
  readonly point?: readonly [x: number, y: number];
  /** The focus then goes back to where it was, and not to the trigger. */
  readonly unasked?: boolean;
}

export type OpenPopover = {
  readonly [Name in PopoverName]: {
    readonly name: Name;
    readonly props?: Popovers[Name];
    readonly point?: PopoverPlace["point"];
    readonly unasked?: boolean;
  };
}[PopoverName];

/** One popover and one inside it at a time. A new one takes the place of the one on its level, and what was nested in that goes too. */
export interface PopoverState {
  readonly open?: OpenPopover;
  readonly nested?: OpenPopover;
}

export function openPopover(state: PopoverState, popover: OpenPopover, nested = false): PopoverState {
  return nested ? { ...state, nested: popover } : { open: popover };
}

/** Closes that popover if it is open, without a name every one. */
export function closePopover(state: PopoverState, name?: PopoverName): PopoverState {
  if (!state.open && !state.nested) return state;
  if (name === undefined || name === state.open?.name) return {};
  return name === state.nested?.name ? { open: state.open } : state;
}
