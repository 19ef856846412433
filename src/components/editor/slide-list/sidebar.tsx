import { t } from "app/editor/slides/texts";
import { SlideList } from "components/editor/slide-list/views";
import { Button } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import { type KeyboardEvent, useState } from "react";
import { dispatch } from "store/events";
import { readSub } from "store/subs";
import type { View } from "views";

const isPicking = () => readSub("popover/open-name") === "slide-picker";

const AddSlideButton: View<{ scrolled: boolean }> = ({ scrolled }) => (
  <div className={classes("add-slide-button-container", scrolled && "navigator-scrolled")}>
    <Tooltip label={t("slides/add")} shortcut="n" placement="right">
      <Button
        className="add-slide-button has-icon"
        testId="add-slide-btn"
        onMouseDown={(event) => {
          event.preventDefault();
          event.stopPropagation();
        }}
        onClick={() => dispatch(isPicking() ? ["popover/close"] : ["slides/add", { via: "click", source: "sidebar" }])}
      >
        <SvgIcon name="plus-small" className="action" />
        {t("slides/add")}
      </Button>
    </Tooltip>
  </div>
);

/** With a block selected, Enter is that block's, even where the focus has stayed in the list. */
function addOnEnter(event: KeyboardEvent): void {
  const { blocks, groups } = readSub("editor/selection");
  if (event.key !== "Enter" || event.shiftKey || isPicking() || blocks.length + groups.length > 0) return;
  event.preventDefault();
  dispatch(["slides/add", { via: "keyboard", source: "navigator" }]);
}

export const Sidebar: View = () => {
  const [scrolled, setScrolled] = useState(false);
  return (
    <nav className="sidebar" aria-label={t("slide-list/label")} onKeyDown={addOnEnter}>
      <AddSlideButton scrolled={scrolled} />
      <SlideList onScroll={(top) => setScrolled(top !== 0)} />
    </nav>
  );
};
