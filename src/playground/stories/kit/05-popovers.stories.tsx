/*
 * Registers three pages: menus, hints and a popover made by hand. Menus are NamedPopovers, which
 * are addressed by name, so an event sent through dispatch can open one without a reference to it.
 * Hints use Tooltip and Popover, some held visible and others left to react to the reader. The
 * last page has no popover component: it measures its trigger and positions a div from that. State
 * kept here covers the samples' choices, the switches for extra samples and that one rectangle.
 */
import { Button, IconButton } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { Select } from "components/kit/controls/list/views";
import { SvgIcon } from "components/kit/icon/views";
import { TooltipContent } from "components/kit/overlays/popover/hint";
import {
  CheckboxItem,
  Header,
  Item,
  ItemInner,
  LinkItem,
  NamedPopover,
  type NamedPopoverProps,
  Popover,
  Tooltip,
} from "components/kit/overlays/popover/views";
import { Row, States, StoryPage, StorySection } from "playground/playbook/layout";
import { addStory, registerStory } from "playground/playbook/story";
import { each, ignore, Keep, OnDark, Still, useReports } from "playground/stories/kit/samples";
import { useRef, useState } from "react";
import { dispatch } from "store/events";
import type { View } from "views";

/**
 * Shared by the menus and hints pages; the hand-made popover is registered by its id alone.
 */
const section = "Component | Primitives";

/**
 * The name is derived from the label, so two menus with the same label would share one name unless
 * a name is passed. The remaining props are spread last and win over the defaults, which is how
 * the "Point" sample replaces both name and trigger. label and onPick are taken out first, so they
 * don't reach NamedPopover. disabled is used twice: on the default button and, through the spread,
 * on the popover.
 */
const SlideMenu: View<Partial<NamedPopoverProps> & { label: string; onPick?: (row: string) => void }> = ({
  label,
  onPick = ignore,
  ...popover
}) => (
  <NamedPopover
    name={`story/${label}`}
    closeOnClick
    width={220}
    trigger={<Button disabled={popover.disabled}>{label}</Button>}
    content={
      <>
        <Item icon={<SvgIcon name="slide-plus" />} title="New slide" onClick={() => onPick("new")} />
        <Item icon={<SvgIcon name="duplicate" />} title="Duplicate" onClick={() => onPick("duplicate")} />
        <Item
          icon={<SvgIcon name="trash" />}
          title="Delete"
          className="action-delete"
          onClick={() => onPick("delete")}
        />
      </>
    }
    {...popover}
  />
);

/**
 * Keep is placed around the popover and not in its content, so the chosen line doesn't depend on
 * that content staying mounted. The first value has to be one of the options. "Done" sends the
 * close event without naming a popover.
 */
const NestedMenu: View = () => (
  <Keep first="Solid">
    {(line, setLine) => (
      <NamedPopover
        name="story/border"
        className="plain"
        width={220}
        trigger={<Button>Border</Button>}
        content={
          <div className="story-stack">
            <Select
              name="story/border-style"
              nested
              options={["Solid", "Dashed", "Dotted"]}
              selected={line}
              onChange={setLine}
              matchTriggerWidth
            />
            <p className="secondary">A popover that opens inside this one stands in for it until it closes.</p>
            <Button onClick={() => dispatch(["popover/close"])}>Done</Button>
          </div>
        }
      />
    )}
  </Keep>
);

/**
 * On the left, the pointer and focus rows are imitated with classes, since the real pointer and
 * focus can't be on several samples at once. On the right, each checkbox row has its own Keep:
 * "Values" starts checked because its title matches, and "Legend" starts unchecked.
 */
const Rows: View = () => (
  <States
    width={208}
    of={{
      "states of a row": (
        <Still>
          <Item icon={<SvgIcon name="bar-chart" />} title="At rest" />
          <Item icon={<SvgIcon name="stack-bar-chart" />} title="Chosen" highlight />
          <Item icon={<SvgIcon name="line-chart" />} title="Pointer" className="hovered" />
          <Item icon={<SvgIcon name="area-chart" />} title="Focus" className="focused" />
          <Item icon={<SvgIcon name="pie-chart" />} title="Off" disabled />
          <Item icon={<SvgIcon name="trash" />} title="Delete" className="action-delete" />
        </Still>
      ),
      "kinds of rows": (
        <Still>
          <Header title="Show in the chart" />
          {["Values", "Legend"].map((title) => (
            <Keep key={title} first={title === "Values"}>
              {(checked, set) => <CheckboxItem title={title} checked={checked} onChange={set} />}
            </Keep>
          ))}
          <div className="popover-separator" />
          <Item title="New slide" rightContent={<span className="key">N</span>} />
          <LinkItem
            title="Help centre"
            href="/app/playbook"
            target="_blank"
            rightContent={<SvgIcon name="external-link" size="small" />}
          />
          <ItemInner icon={<SvgIcon name="clock" />} title="Saved a minute ago" />
        </Still>
      ),
    }}
  />
);

// Calls hooks, so it has to be rendered as a component.
addStory({ id: "menus", section }, function MenusStory() {
  // Just the first menu is wired to this log. Choosing its second row calls report("pick") with
  // "duplicate"; the other menus fall back to ignore, so picking there leaves no trace.
  const { report, reports } = useReports();
  // While this is false the four corner menus aren't mounted at all, so they don't get in the way
  // of the other samples.
  const [corners, setCorners] = useState(false);
  // The labels on this page are all different, and have to stay so, because SlideMenu makes its
  // names from them: "Top left" becomes "story/Top left".
  return (
    <StoryPage
      title="Menus"
      description="A click opens them and the keyboard drives them. One is open at a time, with at most one inside it."
    >
      <StorySection title="Named popover">
        <Row>
          <SlideMenu label="Slide" onPick={report("pick")} onOpen={report("open")} onClose={report("close")} />
          <NestedMenu />
          <SlideMenu label="Off" disabled />
        </Row>
        {reports}
      </StorySection>
      <StorySection title="Placing">
        <Row>
          <SlideMenu label="Centred" align="center" />
          <SlideMenu label="Right edges" align="right" />
          <SlideMenu label="Upwards" vertical="top" reverse />
          <SlideMenu label="Sliding in" entrance="slidein" />
          <Button onClick={() => setCorners(!corners)}>Try the window’s corners</Button>
        </Row>
        {corners && (
          <div className="story-corners">
            <SlideMenu label="Top left" align="right" vertical="top" />
            <SlideMenu label="Top right" offsetX={30} />
            <SlideMenu label="Bottom left" align="center" />
            <SlideMenu label="Bottom right" vertical="bottom" />
          </div>
        )}
      </StorySection>
      <StorySection title="At a point">
        <div
          role="none"
          className="story-box"
          onContextMenu={(event) => {
            // Stops the browser's own context menu, which would otherwise appear at the same spot.
            event.preventDefault();
            // The name must equal the one given to the SlideMenu inside this box. The point is
            // measured from the window's top left corner, not from the box: a right-click 200 px
            // across and 150 px down sends [200, 150], wherever the page is scrolled to.
            dispatch(["popover/open", "story/point", {}, { point: [event.clientX, event.clientY] }]);
          }}
        >
          <SlideMenu label="Point" name="story/point" trigger="Right-click anywhere in here" disabled />
        </div>
      </StorySection>
      <StorySection title="Rows">
        <Rows />
      </StorySection>
    </StoryPage>
  );
});

/**
 * Each entry is used as placement, key, button text and part of the hint, so they must be unique.
 * as const keeps them literal types, which a list of plain strings would lose.
 */
const PLACEMENTS = ["top", "bottom", "left", "right", "bottom-start", "bottom-end"] as const;

addStory({ id: "hints", section }, function HintsStory() {
  // Mounts the four tooltips in the window's corners only while it is true; the other samples
  // don't depend on it.
  const [corners, setCorners] = useState(false);
  // The first three tooltips are held open by visible, so they can be compared without a pointer.
  // The kind decides what is filled in: "label" gives just "Present", "shortcut" adds the keys,
  // and "title" moves "Present" to the title and puts "From this slide" in the label. The popover
  // with a link is marked interactive because its content is meant to be clicked.
  return (
    <StoryPage
      title="Hints"
      description="They name what has no label, and tell its keys. They go to the other side where there is no room."
    >
      <StorySection title="Tooltips">
        <div className="story-room-below">
          <States
            width={176}
            of={each(["label", "shortcut", "title"], (kind) => (
              <Tooltip
                visible
                appendTo="parent"
                placement="bottom-start"
                label={kind === "title" ? "From this slide" : "Present"}
                title={kind === "title" ? "Present" : undefined}
                shortcut={kind === "shortcut" ? "Ctrl Shift F" : undefined}
              >
                <IconButton name="play-medium-outline" aria-label="Present" />
              </Tooltip>
            ))}
          />
        </div>
      </StorySection>
      <StorySection title="Placements">
        <Row>
          {PLACEMENTS.map((placement) => (
            <Tooltip key={placement} placement={placement} label={`Placed at ${placement}`}>
              <Button>{placement}</Button>
            </Tooltip>
          ))}
          <Button onClick={() => setCorners(!corners)}>Try the window’s corners</Button>
        </Row>
        {corners && (
          <div className="story-corners">
            {(["top", "right", "left", "bottom"] as const).map((placement) => (
              <Tooltip key={placement} placement={placement} label="There is no room on the side that was asked for">
                <Button>Wants {placement}</Button>
              </Tooltip>
            ))}
          </div>
        )}
      </StorySection>
      <StorySection title="Popover">
        <div className="hint large story-hint">
          <p className="hint-title">Everything has a name</p>
          <TooltipContent label="Type what you want after" shortcut="Ctrl K" />
        </div>
        <Row>
          <Popover
            theme="large"
            interactive
            maxWidth={280}
            content={
              <>
                <p className="hint-title">Guests see one folder</p>
                They can’t find the rest of the workspace. <Link href="/app/playbook">Read more</Link>
              </>
            }
          >
            <Button>Who sees this?</Button>
          </Popover>
          <Tooltip disabled label="Never shown">
            <Button>Without a hint</Button>
          </Tooltip>
        </Row>
      </StorySection>
      <StorySection title="On dark screens">
        <OnDark>
          {(["studio", "studio-big-dark"] as const).map((theme) => (
            <Tooltip key={theme} theme={theme} label="Start recording">
              <Button className="dark">{theme}</Button>
            </Tooltip>
          ))}
        </OnDark>
      </StorySection>
    </StoryPage>
  );
});

registerStory("popover", function PopoverStory() {
  // Gives the click handler the button's element to measure. It is read on click, after React has
  // attached it, and not during render, when it is still null the first time.
  const trigger = useRef<HTMLButtonElement>(null);
  // Serves as position and open flag in one: undefined means closed. A separate boolean could get
  // out of step with the rectangle.
  const [rect, setRect] = useState<DOMRect>();
  // Opening measures the button once, and nothing measures it again, so the bubble keeps its
  // coordinates if the layout changes; closing and opening takes new ones. They are relative to
  // the window. For a button at x 100, 80 wide, with its bottom at 60, the bubble gets top 62 and
  // left 140, the middle of the button. If the ref were empty, the optional call would give
  // undefined and the bubble would stay closed.
  return (
    <StoryPage
      title="Hooks popover"
      description="The least that a popover needs: a flag and its trigger’s rectangle. It neither flips nor follows."
    >
      <StorySection title="Popover">
        <Row>
          <Button
            ref={trigger}
            aria-expanded={!!rect}
            onClick={() => setRect(rect ? undefined : trigger.current?.getBoundingClientRect())}
          >
            Toggle popover
          </Button>
        </Row>
        {rect && (
          <div className="story-bubble" style={{ top: rect.bottom + 2, left: rect.x + rect.width / 2 }}>
            hello!
          </div>
        )}
      </StorySection>
    </StoryPage>
  );
});
