/*
 * Registers stories for the parts that tell people something: callouts, empty and failed states,
 * drop zones, spinners, progress, avatars and badges. Nearly everything is a fixed picture of a
 * state, set out as labelled examples, and buttons with nothing to do get `ignore`. Some stories
 * add a preview card, which takes a component, its starting props and the values to offer for
 * them. The one piece with state of its own is a small component that fails on demand to set off
 * an error boundary.
 */
import { Button } from "components/kit/controls/button/views";
import { Avatar } from "components/kit/display/avatar/views";
import { CountBadge, LabelBadge } from "components/kit/display/badge/views";
import { Callout } from "components/kit/display/callout/views";
import { Hero } from "components/kit/display/hero/views";
import { CircularProgress, ProgressBar } from "components/kit/display/progress/views";
import { LoadingView, Spinner } from "components/kit/display/spinner/views";
import { SvgIcon } from "components/kit/icon/views";
import { Progressbar } from "headless/progress";
import { ErrorBoundary } from "headless/views";
import { CardGrid, Centered, States, StoryPage, StorySection } from "playground/playbook/layout";
import { PreviewCard } from "playground/playbook/preview";
import { addStory, registerStory } from "playground/playbook/story";
import { each, ignore, landscape, OnDark, people } from "playground/stories/kit/samples";
import { useState } from "react";
import type { View } from "views";

/**
 * Variant, icon, bold lead and the rest of the sentence. The icon is listed separately because it
 * does not always share the variant's name: "action" goes with "info" and "error" with
 * "error-filled". `as const` makes the rows tuples of literals; as plain strings they would not
 * fit the `variant` and `icon` props.
 */
const CALLOUTS = [
  ["action", "info", "Only you", "see this slide until you share it."],
  ["success", "success", "Connected.", "The chart follows the sheet."],
  ["warning", "warning", "Two fonts are missing.", "Lato stands in for them."],
  ["error", "error-filled", "The file is damaged.", "Export it again."],
] as const;

// The variant doubles as the React key, so it may appear only once in `CALLOUTS`. In the preview's
// controls the missing icon is written as a value with a label, because `undefined` has no text of
// its own to show.
registerStory("callout", () => (
  <StoryPage title="Callout" description="Something to know, where it matters.">
    <StorySection title="Variants">
      <CardGrid>
        {CALLOUTS.map(([variant, icon, lead, text]) => (
          <Callout key={variant} variant={variant} icon={icon}>
            <strong>{lead}</strong> {text}
          </Callout>
        ))}
      </CardGrid>
    </StorySection>
    <PreviewCard
      title="Callout"
      component={Callout}
      props={{ variant: "action", children: "Links stop working when the presentation is deleted." }}
      controls={{
        variant: ["action", "success", "warning", "error"],
        icon: [{ value: undefined, label: "none" }, "info", "warning"],
      }}
    />
  </StoryPage>
));

/**
 * The view box matches the width and height, so one unit is one pixel. Order matters: the second
 * rectangle is filled with the surface colour and covers the first, of which only the upper 7
 * units stay visible (y 2 to 9). The plus is centred on the front one at 48, 33, that is 8 + 80 /
 * 2 and 9 + 48 / 2. Colours are CSS variables and so follow the page's styles.
 */
const EmptyFolder: View = () => (
  <svg width="96" height="64" viewBox="0 0 96 64" fill="none" strokeWidth="1.5" aria-hidden="true">
    <rect x="14" y="2" width="68" height="42" rx="5" stroke="var(--edge)" />
    <rect x="8" y="9" width="80" height="48" rx="6" fill="var(--surface)" stroke="var(--mark)" />
    <path d="M48 26v14M41 33h14" stroke="var(--action-text)" strokeLinecap="round" />
  </svg>
);

// The illustration is an ordinary element, so any drawing fits. Only the title has alternatives to
// try, a short one and a longer one.
registerStory("hero", () => (
  <StoryPage title="Hero" description="One line what belongs here, one line why one would want it, one button.">
    <PreviewCard
      title="Hero"
      component={Hero}
      props={{
        illustration: <EmptyFolder />,
        title: "Nothing here yet",
        description: "Presentations in this folder can be seen by everyone in Vesper Line.",
        action: { label: "New presentation", onClick: ignore },
      }}
      controls={{ title: ["Nothing here yet", "No presentations in this folder"] }}
    />
  </StoryPage>
));

/**
 * Works until its button is pressed, then throws, which gives the error boundary in the next story
 * something to catch.
 */
const Fragile: View = () => {
  const [broken, setBroken] = useState(false);
  // Thrown while rendering, not in the click handler, because React's error boundaries don't catch
  // errors from event handlers. The click only sets the state, and the render that follows fails.
  if (broken) throw new Error("Broken on purpose");
  return <Button onClick={() => setBroken(true)}>Break this part</Button>;
};

// The fallback needs only the third argument, `reset`, and gives it to the button. React drops the
// failed children when the fallback appears, so `Fragile` comes back as a new instance with
// `broken` at false and does not fail again at once.
registerStory("non-ideal-state", () => (
  <StoryPage title="Non ideal state" description="What happened, what is safe, what to do. No codes, no “oops”.">
    <StorySection title="Empty and failed">
      <CardGrid>
        <Hero
          illustration={<SvgIcon name="search" size="large" className="grey" />}
          title="Nothing matches “viaduct”"
          description="Try fewer words, or look in the trash."
        />
        <Hero
          illustration={<SvgIcon name="sync-status-failed" size="large" className="grey" />}
          title="The folder didn’t load"
          description="Nothing is lost. Check the connection, then try again."
          action={{ label: "Try again", icon: "sync", className: "", onClick: ignore }}
        />
      </CardGrid>
    </StorySection>
    <StorySection title="Error boundary">
      <Centered>
        <ErrorBoundary
          fallback={(_error, _info, reset) => (
            <Hero
              title="This part failed"
              description="The rest of the page goes on working."
              action={{ label: "Show it again", onClick: reset }}
            />
          )}
        >
          <Fragile />
        </ErrorBoundary>
      </Centered>
    </StorySection>
  </StoryPage>
));

// The look depends on class names alone, and no drag events are handled here. The state's label
// also decides the class and the text, so "at rest" has to be spelled the same in the list and in
// both comparisons; any other label gets the dragging look.
registerStory("drop-zone", () => (
  <StoryPage
    title="Drop zone"
    description="A place for files: the class “drop-zone”, and “is-dragging-over” while some are above it."
  >
    <StorySection title="States">
      <States
        width={252}
        of={each(["at rest", "files above it"], (state) => (
          <div className={state === "at rest" ? "drop-zone" : "drop-zone is-dragging-over"}>
            <SvgIcon name="upload" />
            <strong>{state === "at rest" ? "Drop fonts here" : "Let go to add 3 fonts"}</strong>
            TTF or OTF
          </div>
        ))}
      />
    </StorySection>
  </StoryPage>
));

// The white spinner sits on a dark ground, as it would hardly show on a light one. The two
// examples for an area share the class "story-picture", which lets them be compared in the same
// shape.
registerStory("loading-spinner", () => (
  <StoryPage
    title="Loading spinner"
    description="Under 300 ms nothing shows. What we know the shape of loads as a placeholder."
  >
    <StorySection title="Spinner">
      <States
        of={{
          plain: <Spinner />,
          white: (
            <OnDark>
              <Spinner className="white" />
            </OnDark>
          ),
        }}
      />
    </StorySection>
    <StorySection title="For an area">
      <States
        width={252}
        of={{
          "loading view": (
            <div className="story-box story-picture">
              <LoadingView />
            </div>
          ),
          placeholder: <div className="placeholder story-picture" />,
        }}
      />
    </StorySection>
  </StoryPage>
));

// The label is also the data: `parseInt` stops at the first character that is no digit, so "64 %"
// gives 64. Progress is counted from 0 to 100 here, unlike in `ProgressBar` below.
registerStory("circular-progress", () => (
  <StoryPage title="Circular progress" description="How far an upload has come, where a bar has no room.">
    <StorySection title="Progress">
      <States
        of={each(["0 %", "25 %", "64 %", "100 %"], (label) => (
          <CircularProgress width={40} progress={Number.parseInt(label, 10)} />
        ))}
      />
    </StorySection>
    <PreviewCard
      title="Circular progress"
      component={CircularProgress}
      props={{ progress: 64, width: 64, variant: "default" }}
      controls={{ progress: [10, 64, 100], width: [24, 64, 96], variant: ["default", "blue", "green"] }}
    />
  </StoryPage>
));

// `ProgressBar` takes a fraction, so 0.64 stands for 64 percent, and leaving `progress` out gives
// the bar for an unknown length. The headless one brings no look of its own here: its caller
// supplies the track and the fill class, and its value of 40 is not a fraction.
registerStory("progress-indicator", () => (
  <StoryPage title="Progress indicator" description="A bar that fills, or one that only says that something goes on.">
    <StorySection title="Progress bar">
      <States
        width={176}
        of={{
          starting: <ProgressBar progress={0} />,
          "on its way": <ProgressBar progress={0.64} />,
          done: <ProgressBar progress={1} />,
          unknown: <ProgressBar />,
        }}
      />
    </StorySection>
    <StorySection title="Headless">
      <States
        width={176}
        of={{
          "drawn by its caller": (
            <div className="story-track">
              <Progressbar className="story-fill" value={40} aria-label="Upload" />
            </div>
          ),
        }}
      />
    </StorySection>
  </StoryPage>
));

// Sizes and kinds are chosen by class name, and the size labels are passed on as the classes
// themselves, so renaming a label changes what is drawn. Only the stack passes an `id` besides the
// name, which also serves as its key. Among the badges, 120 with a `max` of 99 covers a count
// above the limit, and the dot has no count at all.
addStory({ id: "avatars", label: "Avatars and badges", section: "Component | Primitives" }, () => (
  <StoryPage title="Avatars and badges" description="People have colours, the interface has none. Oneself is grey.">
    <StorySection title="Sizes">
      <States
        of={each(["tinier", "tiny", "small", "normal", "big", "large"], (size) => (
          <Avatar name="Mira Sato" className={size} />
        ))}
      />
    </StorySection>
    <StorySection title="Kinds">
      <States
        of={{
          picture: <Avatar name="Ada Kowal" picture={landscape(0)} />,
          workspace: <Avatar name="Vesper Line" className="squared" />,
          button: <Avatar name="Nadia Brandt" onClick={ignore} />,
          pointer: <Avatar name="Nadia Brandt" className="hovered" onClick={ignore} />,
          oneself: <Avatar name="Ada Kowal" className="own" />,
          stack: (
            <div className="avatars-stack">
              {people.map(({ id, name }) => (
                <Avatar key={id} id={id} name={name} />
              ))}
            </div>
          ),
        }}
      />
    </StorySection>
    <StorySection title="Badges">
      <States
        of={{
          count: <CountBadge count={4} />,
          danger: <CountBadge count={120} max={99} danger />,
          grey: <CountBadge count={12} grey />,
          dot: <CountBadge dot />,
          "with a hint": <CountBadge count={1000} popover={{ content: "1,000 views" }} />,
          label: <LabelBadge />,
          key: <span className="key">Esc</span>,
        }}
      />
    </StorySection>
  </StoryPage>
));
