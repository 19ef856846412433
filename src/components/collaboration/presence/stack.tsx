import { classes } from "headless/attributes";
import { Fragment } from "react";
import type { Children } from "views";

interface StackProps<Item> {
  readonly items: readonly Item[];
  readonly id: (item: Item) => string;
  readonly itemView: (item: Item) => Children;
  readonly restView: (rest: readonly Item[]) => Children;
  readonly max: number;
  /** The first one stands last, and lies on top. */
  readonly reversed?: boolean;
  readonly className?: string;
}

/** At most `max` places; when there are more items, the last place tells of the rest. */
export function AvatarsStack<Item>({ items, id, itemView, restView, max, reversed, className }: StackProps<Item>) {
  const shown = items.length > max ? max - 1 : max;
  const places = items.slice(0, shown).map((item) => <Fragment key={id(item)}>{itemView(item)}</Fragment>);
  if (items.length > shown) places.push(<Fragment key="extra-button">{restView(items.slice(shown))}</Fragment>);
  return (
    <div className={classes("avatars-stack", className, reversed && "avatars-stack-reversed")}>
      {reversed ? places.toReversed() : places}
    </div>
  );
}
