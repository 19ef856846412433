/*
 * Draws the column with the slide list and the button that adds to it. The button and the Enter
 * key end in the same slides/add event and differ in the origin they report. The only state held
 * here is whether the list is scrolled: the list reports its offset, and the button's container
 * shows it as a class.
 */
import { t } from "app/editor/slides/texts";
import { SlideList } from "components/editor/slide-list/views";
import { lazyView } from "components/frame/page/pieces";
import { Button } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import { type KeyboardEvent, useEffect, useState } from "react";
import { dispatch, isHandled } from "store/events";
import { readSub } from "store/subs";
import { useAreas } from "store/views";
import type { View } from "views";

/**
 * A plain read, not a subscription, as it is asked only from within a key handler.
 */
const isPicking = () => readSub("popover/open-name") === "slide-picker";

const SlidePicker = lazyView(async () => (await import("components/templates/slide-picker/views")).SlidePicker);

/** The editor fetches the picker when it is idle, and then its layouts. */
function usePreparedPicker(): void {
  // isHandled is a plain question and not a hook, so it needs this render to be asked again once a
  // handler has been registered.
  useAreas();
  const isHere = isHandled("slide-picker/prepare");
  // Runs again only when isHere changes, so the event goes out once its handler exists. The void
  // keeps React from taking the result for a cleanup function.
  useEffect(() => void (isHere && dispatch(["slide-picker/prepare"])), [isHere]);
}

/**
 * A press closes an open picker and otherwise dispatches slides/add, whose handler decides what
 * follows. Preventing the default of the mouse press leaves the focus where it was.
 */
const AddSlideButton: View<{ scrolled: boolean }> = ({ scrolled }) => (
  <div className={classes("add-slide-button-container", scrolled && "navigator-scrolled")}>
    <NamedPopover
      name="slide-picker"
      className="slide-picker"
      entrance="slidein"
      width={616}
      height={760}
      offsetX={172}
      offsetY={-32}
      bottomMargin={6}
      padding={false}
      noAutoFocus
      overrideShortcuts="*"
      content={<SlidePicker />}
      onTriggerClick={({ open }) =>
        dispatch(open ? ["popover/close"] : ["slides/add", { via: "click", source: "sidebar" }])
      }
      trigger={({ active }) => (
        <Tooltip label={t("slides/add")} shortcut="n" placement="right" disabled={active}>
          <Button
            className={["add-slide-button has-icon", active && "selected"]}
            testId="add-slide-btn"
            onMouseDown={(event) => event.preventDefault()}
          >
            <SvgIcon name="plus-small" className="action" />
            {t("slides/add")}
          </Button>
        </Tooltip>
      )}
    />
  </div>
);

/** With a block selected, Enter is that block's, even where the focus has stayed in the list. */
function addOnEnter(event: KeyboardEvent): void {
  const { blocks, groups } = readSub("editor/selection");
  // React events bubble along the component tree, so a key pressed in the picker can arrive here
  // even if the popover is drawn elsewhere. Hence the question whether it is open.
  if (event.key !== "Enter" || event.shiftKey || isPicking() || blocks.length + groups.length > 0) return;
  // With the focus on the add button, Enter would otherwise also click it and cause a second
  // event.
  event.preventDefault();
  dispatch(["slides/add", { via: "keyboard", source: "navigator" }]);
}

export const Sidebar: View = () => {
  // Setting an unchanged value is cheap in React, so the list may report each scroll; the look
  // changes only on leaving the top or returning to it.
  const [scrolled, setScrolled] = useState(false);
  usePreparedPicker();
  return (
    <nav className="sidebar" aria-label={t("slide-list/label")} onKeyDown={addOnEnter}>
      <AddSlideButton scrolled={scrolled} />
      <SlideList onScroll={(top) => setScrolled(top !== 0)} />
    </nav>
  );
};
