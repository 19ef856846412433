/*
 * Keeps the open popover and the one nested in it in the state's `popover` slice, leaving the
 * changes to the core's pure functions, while the subscriptions read one level or search both by
 * name.
 */
import { regEventDbIn, slice } from "app/events";
import { closePopover, type OpenPopover, openPopover, type PopoverState } from "app/frame/popover/core";
import type { EventArgs } from "store/events";
import { regSub } from "store/subs";

const regEvent = regEventDbIn(slice("popover"));

function open(state: PopoverState, ...[name, props, place]: EventArgs<"popover/open">): PopoverState {
  // `nested` only chooses the level and isn't stored; `point` and `unasked` stay with the popover.
  const { nested, ...kept } = place ?? {};
  return openPopover(state, { name, props, ...kept } as OpenPopover, nested);
}

regEvent("popover/open", open);

regEvent("popover/toggle", (state, ...args) => {
  const [name, , place] = args;
  // Only the level that the call names is compared.
  const current = place?.nested ? state.nested : state.open;
  return current?.name === name ? closePopover(state, name) : open(state, ...args);
});

regEvent("popover/close", closePopover);

regEvent("popover/close-nested", (state) => (state.nested ? { open: state.open } : state));

regSub("popover/open-name", ({ select }) => select((db) => db.popover.open?.name));

regSub("popover/open", ({ select }) => select((db) => db.popover.open));

regSub("popover/nested", ({ select }) => select((db) => db.popover.nested));

regSub("popover/named", ({ select }, name) =>
  select(({ popover }) => [popover.open, popover.nested].find((open) => open?.name === name)),
);
