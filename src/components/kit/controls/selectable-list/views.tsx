/*
 * Shows a single-choice list of buttons, and a label for workspaces to put in such lists. The
 * caller owns the selection: clicks and arrow keys only report an id, and focus moves once a new
 * selectedId has come back and changed the selected position.
 */
import { t } from "app/services/l10n";
import { Avatar } from "components/kit/display/avatar/views";
import { SvgIcon } from "components/kit/icon/views";
import { classes } from "headless/attributes";
import { holdsFocus } from "headless/focus/elements";
import type { WorkspaceId } from "model/types";
import { type KeyboardEvent, useEffect, useRef } from "react";
import type { Children, View } from "views";
import "./styles.css";

interface SelectableListProps<Item> {
  readonly items: readonly Item[];
  readonly id: (item: Item) => string;
  readonly label: (item: Item) => Children;
  readonly selectedId?: string;
  readonly onSelect: (id: string) => void;
  readonly onAccept?: (id: string) => void;
  readonly "aria-label"?: string;
}

/** Buttons one below the other; arrow keys choose, Enter accepts. */
export function SelectableList<Item>({
  items,
  id,
  label,
  selectedId,
  onSelect,
  onAccept,
  ...rest
}: SelectableListProps<Item>) {
  const list = useRef<HTMLDivElement>(null);
  const ids = items.map(id);
  // Stays -1 when nothing is selected or the id isn't in the list. ArrowDown then selects the
  // first item, and the first button keeps the tab stop.
  const selected = selectedId === undefined ? -1 : ids.indexOf(selectedId);
  const mounted = useRef(false);
  useEffect(() => {
    // On mount the selected button takes the focus without scrolling the page. Later it does so
    // only if the focus is already in the list, so a change from elsewhere doesn't pull it away.
    const follows = !mounted.current || (list.current && holdsFocus(list.current));
    if (follows) list.current?.querySelectorAll("button")[selected]?.focus({ preventScroll: !mounted.current });
    mounted.current = true;
  }, [selected]);

  // There is no wrapping: with the last of three items selected, ids[3] is undefined and ArrowDown
  // reports the button's own id again.
  function keyDown(event: KeyboardEvent, own: string): void {
    if (event.key === "Enter" && onAccept) onAccept(own);
    else if (event.key === "ArrowDown") onSelect(ids[selected + 1] ?? own);
    else if (event.key === "ArrowUp") onSelect(ids[selected - 1] ?? own);
    else return;
    // Stops the click that Enter would cause on a button, which would call onSelect after
    // onAccept. Without onAccept, Enter isn't handled here and that click selects.
    event.preventDefault();
  }

  return (
    <div ref={list} role="listbox" aria-label={rest["aria-label"] ?? t("kit/options")} className="selectable-list">
      {items.map((item, index) => (
        <button
          key={id(item)}
          type="button"
          role="option"
          aria-selected={index === selected}
          tabIndex={index === Math.max(selected, 0) ? 0 : -1}
          data-test-id={`selectable-button-${id(item)}`}
          className={classes("selectable-list-item", index === selected && "active")}
          onClick={() => onSelect(id(item))}
          onKeyDown={(event) => keyDown(event, id(item))}
        >
          {label(item)}
          {index === selected && <SvgIcon name="done" className="action selectable-list-tick" />}
        </button>
      ))}
    </div>
  );
}

export const WorkspaceLabel: View<{
  workspaceId: WorkspaceId;
  name: string;
  picture?: string;
  color: string;
  currentWorkspaceId?: WorkspaceId;
}> = ({ workspaceId, name, picture, color, currentWorkspaceId }) => (
  <>
    <Avatar name={name} picture={picture} color={color} className="small squared" aria-hidden />
    <span className="selectable-list-item-label">{name}</span>
    {workspaceId === currentWorkspaceId && <span className="mls">{t("kit/current-workspace")}</span>}
  </>
);
