/*
 * Shows the slides as a sortable listbox of small pictures and turns presses, keys and drags into
 * events. Each row subscribes to what it shows, while the list owns the focus, the keys and the
 * scrolling. Changes go out through dispatch and come back through subscriptions, so no component
 * here keeps its own copy of the order or the selection. Scroll offsets live in the module and
 * outlast the list.
 */
import { modifiers } from "app/editor/canvas/interaction";
import { t } from "app/editor/slides/texts";
import { StatusBadge, statusText, UserDots } from "components/editor/slide-list/marks";
import { openSlideMenu } from "components/editor/slide-list/menu";
import { type SortableItemProps, SortableList } from "components/kit/dragging/sortable/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { ScaledBox } from "components/slides/slide/scaled";
import { SlideContainer } from "components/slides/slide/views";
import { classes } from "headless/attributes";
import { REFERENCE_WIDTH } from "lib/geometry";
import { clamp } from "lib/number";
import type { DocumentId, SlideId } from "model/types";
import { type KeyboardEvent, type MouseEvent, useEffect } from "react";
import { dispatch } from "store/events";
import { readSub } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/**
 * SortableList reckons with this height for each row, so the styles have to give the rows the
 * same.
 */
export const ROW_HEIGHT = 90;
const THUMBNAIL_WIDTH = 128;
/** The arrows are the editor's, wherever the focus is. */
const KEY_STEPS: Readonly<Record<string, number>> = { PageUp: -5, PageDown: 5, Home: -Infinity, End: Infinity };

/**
 * Written on scrolling and read on mounting. A document that hasn't been scrolled yet starts at 0.
 */
const scrollOffsets = new Map<DocumentId, number>();
/**
 * The row's id and the list's aria-activedescendant must both come from here, or screen readers
 * would lose the current row.
 */
const rowId = (slideId: SlideId) => `slide-item-${slideId}`;

const SlideItem: View<SortableItemProps> = ({ id, index, dragging, draggedCount }) => {
  const info = useSub("slides/info", id);
  // The subject is the slide id that openSlideMenu passes on, so the row stays marked while its
  // menu is open.
  const hasMenu = useSub("context-menu/state")?.subject === id;
  const { current, selected, selectionBeginning, selectionEnd } = useSub("slides/selection-state", id);
  // Put on the row, the number and the picture's frame alike, so each can be styled by the
  // selection on its own.
  const marks = classes(
    current && "current",
    selected && "selected",
    selectionBeginning && "selection-beginning",
    selectionEnd && "selection-end",
  );

  function click(event: MouseEvent): void {
    // A click with Shift extends the browser's text selection over the rows, so it is cleared. The
    // row's own document is asked, which need not be the global one.
    event.currentTarget.ownerDocument.getSelection()?.removeAllRanges();
    // The keys held go along, and what they mean for the selection is left to the event's handler.
    dispatch(["slides/click", id, modifiers(event.nativeEvent)]);
  }

  // Position and total are stated outright, so they hold even if only some of the rows are in the
  // page. The label counts all slides, while the gutter shows info.number. The picture is inert:
  // nothing in it takes the focus, and a press on it falls to the row.
  return (
    // biome-ignore lint/a11y/useFocusableInteractive lint/a11y/useKeyWithClickEvents: the list keeps the focus and takes the keys
    <div
      id={rowId(id)}
      role="option"
      aria-selected={selected}
      aria-posinset={index + 1}
      aria-setsize={useSub("document/slide-ids").length}
      aria-label={t(info.skipped ? "slide-list/skipped-slide" : "slide-list/slide", { number: index + 1 })}
      aria-description={statusText(info)}
      className={classes(
        "slide-item",
        marks,
        info.skipped && "skip-slide",
        dragging && "dragging",
        hasMenu && "has-menu",
      )}
      data-test-id="slide-item"
      onClick={click}
      onContextMenu={(event) => openSlideMenu(event, id)}
    >
      <div className="slide-gutter">
        <span className={classes("slides-number", marks)}>{info.number}</span>
        {!dragging && <UserDots slideId={id} />}
      </div>
      <div className={classes("slides-item", marks)}>
        <div className="slides-item-picture" inert>
          <ScaledBox width={THUMBNAIL_WIDTH} preview>
            <SlideContainer slideId={id} width={REFERENCE_WIDTH} preview disableClick />
          </ScaledBox>
        </div>
        <div className="slide-indicators">
          {info.skipped && (
            <Tooltip label={t("slides/skipped")}>
              <SvgIcon name="eye-off-outline" size="small" />
            </Tooltip>
          )}
          {info.recorded && (
            <Tooltip label={t("slides/recorded")}>
              <SvgIcon name="recording-block-outline-medium" size="small" />
            </Tooltip>
          )}
        </div>
        {draggedCount && <span className="badge slide-count">{draggedCount}</span>}
        {!dragging && <StatusBadge status={info.status} assignee={info.assignee} />}
      </div>
    </div>
  );
};

function onKeyDown(event: KeyboardEvent): void {
  const step = KEY_STEPS[event.key];
  // Compared with undefined, so keys without a step go on untouched. Shift doesn't matter here,
  // but with Alt, Ctrl or Meta the key is left to others.
  if (step === undefined || event.altKey || event.ctrlKey || event.metaKey) return;
  event.preventDefault();
  const order = readSub("document/slide-ids");
  // The result is held within the list: on the third of 8 slides PageUp gives 2 - 5 = -3 and so
  // index 0, and End gives Infinity and so 7. An unknown current slide counts as -1, from where
  // PageDown reaches index 4. An empty list yields no target, and nothing is dispatched.
  const target = order[clamp(order.indexOf(readSub("editor/current-slide-id") ?? "") + step, 0, order.length - 1)];
  if (target) dispatch(["editor/go-to-slide", target]);
}

/** With a block still selected, the next arrows and Delete would be for that. Not on focus, which comes with presses too. */
function onKeyUp({ key, target, currentTarget }: KeyboardEvent): void {
  // The release of Tab arrives at the element that has just received the focus. Target and
  // currentTarget are equal only when that is the list itself and not something inside it.
  if (key === "Tab" && target === currentTarget) dispatch(["editor/clear-selection"]);
}

/** The editor's slides: choose, sort, mark, open the menu. It comes back to where it was scrolled. */
export const SlideList: View<{ onScroll?: (scrollTop: number) => void }> = ({ onScroll }) => {
  const documentId = useSub("document/current-id") ?? "";
  const currentId = useSub("editor/current-slide-id");
  // Runs on mounting and whenever the current slide changes, by whatever way. The request passes
  // through the store: it comes back as reveal, and onRevealed reports it as done.
  useEffect(() => dispatch(["slides/scroll-to", currentId]), [currentId]);
  return (
    <SortableList
      id="slides"
      className="slides slides-droppable"
      role="listbox"
      tabIndex={0}
      aria-multiselectable
      aria-label={t("slide-list/label")}
      aria-activedescendant={currentId && rowId(currentId)}
      itemSize={ROW_HEIGHT}
      keys={useSub("document/slide-ids")}
      item={SlideItem}
      selected={useSub("editor/selected-slide-ids")}
      reveal={useSub("slides/scroll-target")}
      onRevealed={(slideId) => dispatch(["slides/scrolled-to", slideId])}
      onSort={(ids, index) => dispatch(["slides/move", ids, index])}
      onMount={(list) => list.scrollTo({ top: scrollOffsets.get(documentId) ?? 0 })}
      onScroll={(top) => {
        // Noted on each scroll, so nothing has to be read from the list when it goes away.
        scrollOffsets.set(documentId, top);
        onScroll?.(top);
      }}
      onKeyDown={onKeyDown}
      onKeyUp={onKeyUp}
      // From the keyboard's menu key, or from below the last slide.
      onContextMenu={(event) => currentId && openSlideMenu(event, currentId)}
    />
  );
};
