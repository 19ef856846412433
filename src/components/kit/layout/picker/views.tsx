import { attributes, classes } from "headless/attributes";
import type { KeyboardEvent } from "react";
import type { Attributes, Children, View } from "views";
import "./styles.css";

const DIRECTIONS: Readonly<Record<string, readonly [x: number, y: number]>> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
};

function middleOf(element: Element): readonly [number, number] {
  const { left, top, width, height } = element.getBoundingClientRect();
  return [left + width / 2, top + height / 2];
}

/** An arrow key leads from a button to the nearest one in its direction, however they are laid out. */
export function walkTiles(event: KeyboardEvent<HTMLElement>): void {
  const [x, y] = DIRECTIONS[event.key] ?? [];
  const from = event.target as HTMLElement;
  if (x === undefined || y === undefined || !from.matches("button")) return;
  const [fromX, fromY] = middleOf(from);
  const ahead = [...event.currentTarget.querySelectorAll<HTMLElement>("button:enabled")].flatMap((tile) => {
    const [toX, toY] = middleOf(tile);
    const along = (toX - fromX) * x + (toY - fromY) * y;
    const aside = Math.abs((toX - fromX) * y + (toY - fromY) * x);
    return along > 1 ? { tile, distance: along + 3 * aside } : [];
  });
  event.preventDefault();
  event.stopPropagation();
  ahead.sort((a, b) => a.distance - b.distance)[0]?.tile.focus();
}

/** Categories on the left, what they hold on the right. Fills its popover or dialog. */
export const PickerColumns: View<{ sidebar: Children; className?: string; children: Children }> = (props) => (
  <div className={classes("picker-columns", props.className)}>
    <nav className="popover-sidebar" data-tiles onKeyDown={walkTiles}>
      {props.sidebar}
    </nav>
    <div className="picker-main">{props.children}</div>
  </div>
);

export const Category: View<Attributes<HTMLButtonElement> & { label: string; icon?: Children; selected: boolean }> = ({
  label,
  icon,
  selected,
  ...rest
}) => (
  <button type="button" aria-current={selected} {...attributes(rest, "popover-category", selected && "selected")}>
    {icon}
    <span className="truncate">{label}</span>
  </button>
);

/** The part that scrolls. */
export const PickerTiles: View<Attributes<HTMLDivElement>> = (props) => (
  // biome-ignore lint/a11y/noStaticElementInteractions: the keys come from the buttons inside
  <div data-tiles onKeyDown={walkTiles} {...attributes(props, "popover-content picker-tiles")} />
);
