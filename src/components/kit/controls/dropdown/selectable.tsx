/*
 * Shows suggestions for a field that the caller draws. The trigger function receives the
 * attributes of a combobox and a key handler, so keys pressed in the field arrive here while the
 * rows never need the focus. The highlight is an index into the items, shared by keys and mouse,
 * and its row is named to screen readers by id. Whether the popover is open is read from the store
 * by name, not kept here.
 */
import { t } from "app/services/l10n";
import { moveHighlight } from "components/kit/controls/list/core";
import { togglePopover } from "components/kit/overlays/popover/named";
import { NamedPopover, type NamedPopoverProps } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import { type AriaAttributes, type KeyboardEvent, useId, useState } from "react";
import { useSub } from "store/views";
import type { Children } from "views";
import "./styles.css";

/**
 * In pixels, and set on each row, since the scrolling is calculated from it: the row with index 3
 * begins at 135.
 */
const ROW_HEIGHT = 45;

interface SelectableDropdownProps<Item> extends Omit<NamedPopoverProps, "trigger" | "content"> {
  readonly items: readonly Item[];
  readonly id: (item: Item) => string;
  readonly itemView: (item: Item, state: { readonly active: boolean }) => Children;
  readonly onSelect: (item: Item) => void;
  /** Enter without a highlight. */
  readonly onAccept?: () => void;
  /** The field; it takes these attributes, which bring its keys here and tell screen readers of the suggestions. */
  readonly trigger: (
    field: AriaAttributes & { readonly role: "combobox"; readonly onKeyDown: (event: KeyboardEvent) => void },
  ) => Children;
  readonly empty?: Children;
}

/** Suggestions under a field that keeps the focus: its arrow keys move the highlight, Enter picks. */
export function SelectableDropdown<Item>(props: SelectableDropdownProps<Item>) {
  const { items, id, itemView, onSelect, onAccept, trigger, empty, ...popover } = props;
  const listId = useId();
  const open = useSub("popover/named", popover.name) !== undefined;
  const [active, setActive] = useState<number>();
  // Corrects the highlight while rendering. Closing forgets it, and a list that has become too
  // short moves it to the first row: index 4 with 3 items becomes 0. Index 0 isn't corrected
  // again, so an empty list causes no endless rendering.
  if (active !== undefined && !open) setActive(undefined);
  else if (active && active >= items.length) setActive(0);
  // Also undefined when the list is empty, so Enter then falls through to onAccept.
  const activeItem = active === undefined ? undefined : items[active];

  // Without a highlight, either arrow starts at the first row, opening the list if need be. The
  // document is that of the field, and a list that isn't on the page yet is simply not scrolled.
  function move(step: 1 | -1, document: Document): void {
    if (!open) togglePopover(popover.name, popover.nested);
    const next = active === undefined ? 0 : moveHighlight(active, step, items.length);
    setActive(next);
    document
      .getElementById(listId)
      ?.closest(".popover")
      ?.scrollTo({ top: ROW_HEIGHT * next });
  }

  function onKeyDown(event: KeyboardEvent): void {
    // Escape passes through untouched, for handlers further out.
    if (event.key === "Escape") return;
    event.stopPropagation();
    // While an input method is composing, Enter and the arrows belong to it.
    if (event.nativeEvent.isComposing) return;
    if (event.key === "ArrowDown" || event.key === "ArrowUp")
      move(event.key === "ArrowDown" ? 1 : -1, event.currentTarget.ownerDocument);
    else if (event.key === "Enter" && activeItem !== undefined) onSelect(activeItem);
    else if (event.key === "Enter" && onAccept) onAccept();
    else return;
    // Reached only by keys that were used here; others have returned, so typing in the field still
    // works.
    event.preventDefault();
  }

  // The ids are built from the index and must match the one given as aria-activedescendant.
  // Preventing the default of a press leaves the focus in the field.
  const rows = items.map((item, index) => (
    <button
      key={id(item)}
      id={`${listId}-${index}`}
      type="button"
      role="option"
      tabIndex={-1}
      aria-selected={index === active}
      className={classes("selectable-dropdown-row", index === active && "active")}
      style={{ height: ROW_HEIGHT }}
      onMouseMove={() => setActive(index)}
      onMouseLeave={() => setActive(undefined)}
      onMouseDown={(event) => event.preventDefault()}
      onClick={() => onSelect(item)}
    >
      {itemView(item, { active: index === active })}
    </button>
  ));
  // An open popover without rows shows the empty content and is announced as not expanded.
  const listed = open && rows.length > 0;
  return (
    <NamedPopover
      noAutoFocus
      matchTriggerWidth
      {...popover}
      className={["selectable-dropdown-popover", popover.className].flat()}
      trigger={trigger({
        role: "combobox",
        "aria-expanded": listed,
        "aria-controls": listed ? listId : undefined,
        "aria-activedescendant": activeItem === undefined ? undefined : `${listId}-${active}`,
        onKeyDown,
      })}
      content={
        listed ? (
          <div id={listId} role="listbox" aria-label={t("kit/options")}>
            {rows}
          </div>
        ) : (
          empty
        )
      }
    />
  );
}
