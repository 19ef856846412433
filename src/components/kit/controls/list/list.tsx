import { t } from "app/services/l10n";
import type { Row } from "components/kit/controls/list/core";
import { AllRows, type VirtualOptions, VirtualRows } from "components/kit/controls/list/rows";
import { useListState } from "components/kit/controls/list/state";
import { SvgIcon } from "components/kit/icon/views";
import { classes } from "headless/attributes";
import { type KeyboardEvent, useId, useRef } from "react";
import type { Children, ClassName, Style } from "views";
import "components/kit/overlays/popover/items.css";
import "./styles.css";

export interface ListProps<Item> {
  readonly items: readonly Item[];
  readonly id: (item: Item) => string;
  readonly itemView: (item: Item, state: { readonly current: boolean }) => Children;
  /** A click, or Enter on the row that the arrow keys chose. */
  readonly onClick?: (item: Item) => void;
  /** Heading that the item stands under; items without one come first. */
  readonly section?: (item: Item) => string | undefined;
  /** Where the highlight starts. */
  readonly selected?: NoInfer<Item>;
  /** Without a selected one the highlight starts on the first row, so that Enter takes it. */
  readonly startsAtFirst?: boolean;
  /** Marked besides. */
  readonly selectedIds?: ReadonlySet<string>;
  /** keyboard: rows don't change under the pointer */
  readonly highlightMode?: "normal" | "keyboard" | "none";
  readonly search?: {
    /** Fields that are matched, the weightiest first. */
    readonly keys: readonly Extract<keyof Item, string>[];
    /** With onChange: the caller keeps the query. */
    readonly value?: string;
    readonly onChange?: (query: string) => void;
    readonly placeholder?: string;
    /** Found by searching only. */
    readonly items?: readonly Item[];
    /** Beside the field. */
    readonly addon?: Children;
    readonly className?: ClassName;
    readonly inputClassName?: ClassName;
  };
  /** Mounts only the rows in view. */
  readonly virtual?: VirtualOptions;
  readonly header?: Children;
  readonly footer?: Children;
  /** In place of no rows. */
  readonly empty?: Children;
  readonly className?: ClassName;
  readonly itemsClassName?: ClassName;
  readonly rowClassName?: ClassName;
  readonly rowStyle?: (item: Item) => Style;
  readonly onScroll?: () => void;
  readonly testId?: string;
  readonly "aria-label"?: string;
  /** As for popovers. */
  readonly overrideShortcuts?: string;
  readonly overrideShortcutsExceptions?: string;
}

/** Rows that the arrow keys walk, with a search field when wanted. The focus stays on the field, else on the list. */
export function List<Item>(props: ListProps<Item>) {
  const { id, onClick, search, virtual, highlightMode = "normal" } = props;
  const { query, setQuery, shown, rows, selectedId, current, reveal, point, move, take } = useListState(props);
  const listId = useId();
  const wheeled = useRef(false);

  function choose(item: Item): void {
    take();
    onClick?.(item);
  }

  function keyDown(event: KeyboardEvent): void {
    const item = shown[current];
    if (event.nativeEvent.isComposing) return;
    wheeled.current = false;
    if (event.key === "ArrowDown" || event.key === "ArrowUp") move(event.key === "ArrowDown" ? 1 : -1);
    else if (event.key === "Enter" && item !== undefined && onClick) {
      // Held down, the Enter that led to a list must not choose from it.
      if (!event.repeat) choose(item);
    } else if (event.key === "Escape" && query) setQuery("");
    else return;
    event.preventDefault();
  }

  function rowView(row: Row, place?: Style): Children {
    if (typeof row === "string") {
      return (
        <div key={`section ${row}`} role="none" className="list-heading" style={place}>
          {row}
        </div>
      );
    }
    const item = shown[row] as Item;
    const key = id(item);
    const chosen = key === selectedId || !!props.selectedIds?.has(key);
    const follows = highlightMode === "normal" && onClick;
    const marks = highlightMode !== "none" && [
      (chosen || row === current) && "highlight",
      row === current && "current",
    ];
    return (
      <button
        key={key}
        id={`${listId}-${row}`}
        type="button"
        role="option"
        tabIndex={-1}
        aria-selected={chosen}
        aria-posinset={row + 1}
        aria-setsize={shown.length}
        className={classes(
          "popover-item",
          marks,
          (highlightMode === "keyboard" || !onClick) && "no-hover",
          props.rowClassName,
        )}
        style={{ ...props.rowStyle?.(item), ...place }}
        onMouseDown={(event) => event.preventDefault()}
        onMouseMove={follows ? () => point(row) : undefined}
        // The wheel moves the rows under a pointer that rests, and so do the keys, which have chosen their own row.
        onPointerOver={follows ? () => wheeled.current && point(row) : undefined}
        onClick={() => choose(item)}
      >
        {props.itemView(item, { current: row === current })}
      </button>
    );
  }

  const shortcuts = {
    "data-override-shortcuts": props.overrideShortcuts,
    "data-override-shortcuts-exceptions": props.overrideShortcutsExceptions,
  };
  const keyboard = {
    ...shortcuts,
    "data-autofocus": true,
    "aria-activedescendant": current < 0 ? undefined : `${listId}-${current}`,
    onKeyDown: keyDown,
  };
  const body = {
    id: listId,
    role: "listbox",
    "aria-label": props["aria-label"] ?? t("kit/options"),
    className: props.itemsClassName,
    tabIndex: search ? -1 : 0,
    onScroll: () => props.onScroll?.(),
    onWheel: () => {
      wheeled.current = true;
    },
    ...(!search && keyboard),
    rows,
    rowView,
    reveal,
  };
  const empty = props.empty ?? (query && <div className="list-empty">{t("kit/nothing-found")}</div>);

  return (
    <div
      className={classes("list", props.className)}
      style={{ width: virtual?.width }}
      data-test-id={props.testId}
      {...shortcuts}
    >
      {search && (
        <div className={classes("list-search", search.className)}>
          <div className="field">
            <SvgIcon name="search" />
            <input
              className={classes("input small", search.inputClassName)}
              role="combobox"
              aria-label={search.placeholder ?? t("kit/search")}
              aria-expanded={shown.length > 0}
              aria-controls={listId}
              aria-autocomplete="list"
              autoComplete="off"
              spellCheck={false}
              placeholder={search.placeholder ?? t("kit/search")}
              value={query}
              onChange={(event) => setQuery(event.target.value)}
              {...keyboard}
            />
          </div>
          {search.addon}
        </div>
      )}
      {props.header}
      {shown.length > 0 && (virtual ? <VirtualRows {...body} {...virtual} /> : <AllRows {...body} />)}
      <div role="status">{shown.length === 0 && empty}</div>
      {props.footer}
    </div>
  );
}
