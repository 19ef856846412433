/*
 * Registers the page for checkboxes, in three kinds, and for a group of three segment buttons.
 * inEveryState supplies the props that put a sample into a state, and Keep holds the sample's
 * choice, so the samples can also be operated. Each has a Keep of its own, so a click changes just
 * that sample.
 */
import { Checkbox } from "components/kit/controls/checkbox/views";
import { SvgIcon } from "components/kit/icon/views";
import { classes } from "headless/attributes";
import { Row, States, StoryPage, StorySection } from "playground/playbook/layout";
import { registerStory } from "playground/playbook/story";
import { inEveryState, Keep } from "playground/stories/kit/samples";
import type { ComponentProps } from "react";
import type { View } from "views";

/**
 * Shows two checkboxes per state, one that starts unchecked and one that starts checked. The order
 * of the props matters: the kind comes first, then the state, and checked and onChange last, so
 * that neither spread can cut the tie to Keep. React keys can't be booleans, hence String(first).
 */
const CheckboxStates: View<Partial<ComponentProps<typeof Checkbox>>> = (kind) => (
  <States
    width={100}
    of={inEveryState((state) => (
      <Row>
        {[false, true].map((first) => (
          <Keep key={String(first)} first={first}>
            {(checked, set) => <Checkbox {...kind} {...state} aria-label="Legend" checked={checked} onChange={set} />}
          </Keep>
        ))}
      </Row>
    ))}
  />
);

/** The state is that of the middle one; "off" is for all three. */
const Segments: View<{ className?: string; disabled?: boolean }> = ({ className, disabled }) => (
  <Keep first="left">
    {(chosen, choose) => (
      <div className="segments">
        {(["left", "center", "right"] as const).map((side) => (
          <button
            key={side}
            type="button"
            className={classes(side === chosen && "selected", side === "center" && className)}
            disabled={disabled}
            aria-label={`Align ${side}`}
            aria-pressed={side === chosen}
            onClick={() => choose(side)}
          >
            <SvgIcon name={`align-${side}`} />
          </button>
        ))}
      </div>
    )}
  </Keep>
);

// The bare words classic and switch are boolean props that CheckboxStates passes on to each
// Checkbox.
registerStory("toggle", () => (
  <StoryPage title="Toggle" description="On or off, and one of a few that are all in sight.">
    <StorySection title="Checkbox">
      <CheckboxStates />
    </StorySection>
    <StorySection title="Classic">
      <CheckboxStates classic />
    </StorySection>
    <StorySection title="Switch">
      <CheckboxStates switch />
    </StorySection>
    <StorySection title="Segments">
      <States width={100} of={inEveryState((state) => <Segments {...state} />)} />
    </StorySection>
  </StoryPage>
));
