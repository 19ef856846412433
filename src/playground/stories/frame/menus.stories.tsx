/*
 * Registers the story for the context menu, the help menu and the way shortcuts are written. One
 * list of items feeds both the menu that opens at the pointer and the one drawn in place, so the
 * two can be compared. The popover classes around the help views stand in for the popovers they
 * would otherwise open in.
 */
import { type MenuItem, separator } from "app/frame/menu/core";
import { MenuList, showContextMenu } from "components/frame/context-menu/views";
import { ShortcutsPanel } from "components/frame/help-menu/shortcuts-panel";
import { HelpMenu } from "components/frame/help-menu/views";
import { ShortcutKeys } from "components/frame/shortcuts/views";
import { Button } from "components/kit/controls/button/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { Row, States, StoryPage, StorySection } from "playground/playbook/layout";
import { addStory } from "playground/playbook/story";
import "./styles.css";

/**
 * Builds an entry with an icon and a handler that does nothing. What is passed in `more` is spread
 * last and can replace any of these fields.
 */
const item = (label: string, icon: IconName, more?: MenuItem): MenuItem => ({
  label,
  iconView: <SvgIcon name={icon} />,
  onChoose: () => undefined,
  ...more,
});

/**
 * Covers the kinds of entry side by side: plain, checked, with a shortcut, with a submenu and with
 * a class of its own. The separator is the shared constant and doesn't go through item.
 */
const items: readonly MenuItem[] = [
  item("New slide", "slide-plus", { accelerator: "N" }),
  item("Skip slide", "eye-off-outline", { type: "checkbox", checked: true }),
  separator,
  item("Duplicate", "duplicate", { accelerator: "CmdOrCtrl+D" }),
  item("Status", "status", {
    submenu: [
      item("To do", "todo"),
      item("In progress", "in-progress", { type: "checkbox", checked: true }),
      item("Done", "done"),
    ],
  }),
  item("Delete", "trash", { accelerator: "Delete", itemClass: ["action-delete"] }),
];

// The button hands over its click event along with the items, which is what places the menu at the
// pointer. The last section shows the notation for keys: a space joins keys pressed together, a
// bar separates alternatives, and an angle bracket puts keys one after the other.
addStory({ id: "context-menus", label: "Context menu and help", section: "Component | Recipes" }, () => (
  <StoryPage
    title="Context menu and help"
    description="The context menu draws the application menu too, where the system has none."
  >
    <StorySection title="Context menu">
      <Row>
        <Button onClick={(event) => showContextMenu(event, items)}>Open at the pointer</Button>
      </Row>
      <States
        of={{
          "With shortcuts": <MenuList items={items} />,
          Plain: <MenuList items={[{ label: "Copy link" }, { label: "Close tab" }]} />,
        }}
      />
    </StorySection>
    <StorySection title="Help">
      <States
        of={{
          Menu: (
            <div className="popover help-menu">
              <HelpMenu />
            </div>
          ),
          Shortcuts: (
            <div className="popover plain">
              <ShortcutsPanel />
            </div>
          ),
        }}
      />
    </StorySection>
    <StorySection title="Keys">
      <States
        of={{
          Together: <ShortcutKeys keys="mod shift z" />,
          Either: <ShortcutKeys keys="down | right" />,
          "In turn": <ShortcutKeys keys="! > d" />,
        }}
      />
    </StorySection>
  </StoryPage>
));
