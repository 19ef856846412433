/*
 * Puts popovers, dialogs, transitions and sliders from the headless library on story pages, with
 * class names and sample text supplied here. Pages that show callbacks call `useReports` once and
 * hand functions made by `report` down to the parts. When a part calls one, a line is added to the
 * page's state and drawn where `reports` stands. The popovers and plain sliders start from default
 * values and keep their own state, while the dialog, the shown box and the scrubber are driven by
 * React state held here.
 */
import { Button } from "components/kit/controls/button/views";
import { Dialog, DialogDescription, DialogTitle } from "headless/dialog";
import { FloatingContent } from "headless/floating";
import { HoverPopover } from "headless/hover-popover";
import { Popover, PopoverAnchoredPanel, PopoverButton, PopoverCloseButton, PopoverPanel } from "headless/popover";
import type { PositionOptions } from "headless/positioning";
import { Progressbar } from "headless/progress";
import { Scrubber, Slider, type SliderProps, SliderThumb, SliderTrack, useSlider } from "headless/slider";
import { Transition, TransitionChild, type TransitionClasses } from "headless/transition";
import { Row, States, StoryPage, StorySection } from "playground/playbook/layout";
import { PreviewCard } from "playground/playbook/preview";
import { addStory, registerStory } from "playground/playbook/story";
import { useReports } from "playground/stories/kit/samples";
import { type ComponentProps, useRef, useState } from "react";
import type { View } from "views";

/**
 * The faded class stands at the outer end of both directions: a part enters from it and leaves to
 * it. The moving class is on for the whole of either change.
 */
const fade: TransitionClasses = {
  enter: "story-moving",
  enterFrom: "story-faded",
  leave: "story-moving",
  leaveTo: "story-faded",
};
/**
 * The spread has to come first, so that the two later keys win over those of `fade`. They replace
 * its strings rather than add to them, which is why "story-faded" is written again.
 */
const rise: TransitionClasses = {
  ...fade,
  enterFrom: "story-faded story-lowered",
  leaveTo: "story-faded story-lowered",
};

/**
 * The key is made of the options, so a changed control gives React a new key and it mounts a fresh
 * popover. Going from delta 5 to 16, for example, drops the old one, and `defaultOpen` applies
 * again to the new one.
 */
const Anchored: View<PositionOptions> = (options) => (
  <div style={{ position: "relative", display: "grid", placeItems: "center", height: 160 }}>
    <HoverPopover key={JSON.stringify(options)} defaultOpen className="story-box" style={{ width: 112 }} {...options}>
      Anchor
      <FloatingContent className="hint story-hint">Element</FloatingContent>
    </HoverPopover>
  </div>
);

registerStory("positioning", () => (
  <StoryPage
    title="Positioning"
    description="An element at a point of its anchor, kept inside the window when asked to."
  >
    <PreviewCard
      title="Hover popover"
      description="It shows while the pointer is over the anchor."
      component={Anchored}
      props={{ position: "top", delta: 5, output: "inset" }}
      controls={{
        position: [
          "top-left",
          "top",
          "top-right",
          "left",
          "center",
          "right",
          "bottom-left",
          "bottom",
          "bottom-right",
          "left-top",
          "right-top",
          "left-bottom",
          "right-bottom",
        ],
        delta: [0, 5, 16],
        output: ["inset", "translate", "translate3d"],
      }}
    />
  </StoryPage>
));

/**
 * `report("opened")` runs during render and returns the function that does the reporting. The
 * items call `report(speed)()` inside an arrow instead, so that the click event isn't passed on as
 * a value and printed: choosing Double writes just "Double".
 */
const SpeedPopover: View<{ report: (what: string) => () => void }> = ({ report }) => (
  <Popover onOpened={report("opened")} onClosed={report("closed")}>
    <PopoverButton as={Button}>Speed</PopoverButton>
    <Transition {...fade}>
      <PopoverAnchoredPanel
        className="popover story-panel"
        position="bottom-left"
        strategy="corner-adjust"
        overflowDelta={8}
      >
        {["Normal", "Double"].map((speed) => (
          <PopoverCloseButton key={speed} className="popover-item" onClick={() => report(speed)()}>
            {speed}
          </PopoverCloseButton>
        ))}
      </PopoverAnchoredPanel>
    </Transition>
  </Popover>
);

// The first popover is wrapped in a `Transition` and reports what it does. The second starts open,
// unmounts its panel when closed, and has a button that takes a function as its child, so its
// label follows `isOpen`.
addStory({ id: "headless-popover", label: "Popover", section: "Headless" }, function PopoverStory() {
  const { report, reports } = useReports();
  return (
    <StoryPage title="Headless popover" description="Open state, focus, keys and roles, without a look.">
      <StorySection title="Anchored">
        <Row>
          <SpeedPopover report={report} />
          <input className="input" style={{ width: 160 }} aria-label="Note" placeholder="A field beside it" />
        </Row>
        {reports}
      </StorySection>
      <StorySection title="In the page’s flow">
        <Popover defaultOpen className="story-stack">
          <Row>
            <PopoverButton as="div" className="button">
              {({ isOpen }) => (isOpen ? "Hide the notes" : "Show the notes")}
            </PopoverButton>
          </Row>
          <PopoverPanel unmount className="story-box">
            Pause after the map, then ask who has slept on a train.
          </PopoverPanel>
        </Popover>
      </StorySection>
    </StoryPage>
  );
});

/**
 * Props of the caller are spread after the defaults, so `backdrop={false}` replaces the veil
 * altogether. `onClose` is taken out of the rest and wrapped, because a caller's handler put in
 * its place would leave `open` true.
 */
const Question: View<Partial<ComponentProps<typeof Dialog>> & { label: string }> = ({ label, onClose, ...dialog }) => {
  const [open, setOpen] = useState(false);
  // Ties `defaultFocus` to the button that keeps the recording, so the focus isn't first offered
  // to the one that discards it. The ref must stay on that button for this to hold.
  const keep = useRef<HTMLButtonElement>(null);
  return (
    <>
      <Button onClick={() => setOpen(true)}>{label}</Button>
      <Dialog
        open={open}
        defaultFocus={keep}
        backdrop={{ className: "story-veil", transition: fade }}
        content={{ className: "story-dialog", transition: rise }}
        {...dialog}
        onClose={(reason) => {
          // The dialog is controlled: asking to close changes nothing until this sets `open` to
          // false. The two buttons in the dialog set the state directly and don't pass through
          // this handler.
          setOpen(false);
          // The caller's handler is optional and gets the reason as it came, so `report("close")`
          // can write it behind the word "close".
          onClose?.(reason);
        }}
      >
        <DialogTitle>Discard the recording?</DialogTitle>
        <DialogDescription>It hasn’t been added to the slide.</DialogDescription>
        <DialogDescription className="secondary">You can record again at any time.</DialogDescription>
        <Row>
          <Button ref={keep} className="medium transparent" onClick={() => setOpen(false)}>
            Keep it
          </Button>
          <Button className="medium action error" onClick={() => setOpen(false)}>
            Discard
          </Button>
        </Row>
      </Dialog>
    </>
  );
};

registerStory("dialog-transitions", function DialogStory() {
  const { report, reports } = useReports();
  const [shown, setShown] = useState(true);
  // Both dialogs share these callbacks, so their lines land in one list, in the order of the
  // calls, without telling which dialog spoke.
  const callbacks = { onOpened: report("opened"), onClose: report("close"), onClosed: report("closed") };
  return (
    <StoryPage
      title="Dialog transitions"
      description="The dialog asks to be closed, and goes when all its parts have left."
    >
      <StorySection title="Dialog">
        <Row>
          <Question label="With a backdrop" {...callbacks} />
          <Question label="Without one" backdrop={false} {...callbacks} />
        </Row>
        {reports}
      </StorySection>
      <StorySection title="Transition">
        <Row>
          <Button onClick={() => setShown(!shown)}>{shown ? "Hide" : "Show"}</Button>
        </Row>
        <Transition as="div" className="story-box" show={shown} visibility="invisible" {...fade}>
          <TransitionChild {...rise}>
            <p>The box waits for this line to leave.</p>
          </TransitionChild>
        </Transition>
      </StorySection>
    </StoryPage>
  );
});

/**
 * The bar and the thumb are given no value here, so what they show has to come from the slider
 * around them. That lets `Plain` and the scrubber use the same track.
 */
const Track: View = () => (
  <SliderTrack className="story-track">
    <Progressbar className="story-fill" />
    <SliderThumb className="story-thumb" />
  </SliderTrack>
);

/**
 * The default stands before the spread, so a caller can replace the 40. The samples below don't,
 * and each slider then moves independently of the others.
 */
const Plain: View<SliderProps> = (props) => (
  <Slider className="story-slider" defaultValue={40} {...props}>
    <Track />
  </Slider>
);

/**
 * A component of its own because `useSlider` has to run below the slider it reads. `SliderStory`
 * renders the scrubber and so stands above it.
 */
const HoverTime: View = () => {
  const { hoverValue, value } = useSlider();
  // `??` keeps a hover at 0, which `||` would skip: with a value of 30, hovering at the start
  // gives "0 s", and no hover gives "30 s".
  return `${hoverValue ?? value} s`;
};

registerStory("slider", function SliderStory() {
  const { report, reports } = useReports();
  // The scrubber's position is this state, written back through `onChange`. It starts at 30 of
  // 120, a quarter of the way.
  const [time, setTime] = useState(30);
  const callbacks = { onStart: report("start"), onChange: report("change"), onEnd: report("end") };
  return (
    <StoryPage title="Slider" description="Pointer, keys and roles of a slider, without a look.">
      <StorySection title="Slider">
        <States
          width={176}
          of={{
            "reports as it moves": <Plain aria-label="Volume" step={10} {...callbacks} />,
            "reports at the end": <Plain aria-label="Slide" step={10} trigger="end" {...callbacks} />,
            off: <Plain aria-label="Balance" disabled />,
            vertical: <Plain aria-label="Level" vertical {...callbacks} />,
          }}
        />
        {reports}
      </StorySection>
      <StorySection title="Scrubber">
        <Scrubber
          className="story-slider"
          aria-label="Time"
          time={time}
          duration={120}
          delta={4}
          overflowDelta={8}
          onChange={setTime}
        >
          <Track />
          <FloatingContent className="hint story-hint">
            <HoverTime />
          </FloatingContent>
        </Scrubber>
      </StorySection>
    </StoryPage>
  );
});
