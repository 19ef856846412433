/*
 * Registers a page of design tokens and a page of icons. Token names are put into CSS variable
 * references, so the swatches show what the current theme defines and not values copied into this
 * module. The helper each turns a list of names into the samples that States lays out. Icons are
 * taken from iconNames, so a new name there appears without a change here.
 */
import { iconNames } from "components/kit/icon/names";
import { LabelledIcon, SvgIcon } from "components/kit/icon/views";
import { units } from "components/kit/theme/core";
import { groupBy } from "lib/collections";
import { States, StoryPage, StorySection } from "playground/playbook/layout";
import { registerStory } from "playground/playbook/story";
import { each } from "playground/stories/kit/samples";

/**
 * Keys are section titles, in display order. Names are written without the leading dashes, which
 * the page adds: "text-3" becomes var(--text-3). They are plain strings, so a misspelt one
 * compiles and simply leaves its swatch without a colour.
 */
const ROLES = {
  Grounds: ["ground", "surface", "raised", "well", "hover", "pressed", "hint"],
  "Lines and text": ["line", "edge", "mark", "text-off", "text-3", "text-2", "text"],
  Action: ["action", "action-fill", "action-text", "action-tint", "action-tint-2"],
  Outcomes: ["error-fill", "error-tint", "success-fill", "success-tint", "warning", "warning-tint"],
  People: [1, 2, 3, 4, 5, 6, 7, 8].map((number) => `person-${number}`),
};

// A type token is used as the whole CSS font shorthand, so it must hold at least a size and a
// family; a bare size would make the declaration invalid.
registerStory("colors", () => (
  <StoryPage title="Colors" description="Views name what a colour is for, and each theme says which it is.">
    {Object.entries(ROLES).map(([title, tokens]) => (
      <StorySection key={title} title={title}>
        <States
          width={units(6)}
          of={each(tokens, (token) => <div className="story-swatch" style={{ background: `var(--${token})` }} />)}
        />
      </StorySection>
    ))}
    <StorySection title="Shadows">
      <States
        width={units(6)}
        of={each(["shadow-1", "shadow-2", "shadow-3"], (token) => (
          <div className="story-swatch" style={{ background: "var(--raised)", boxShadow: `var(--${token})` }} />
        ))}
      />
    </StorySection>
    <StorySection title="Type">
      <States
        of={each(["hero", "head", "title", "lead", "strong", "body", "label"], (name) => (
          <span style={{ font: `var(--type-${name})` }}>Night train</span>
        ))}
      />
    </StorySection>
  </StoryPage>
));

// The fixed entries follow the spread, so a colour named "on" or "off" would be replaced by them.
// Below, names are grouped by their first character: "bell" falls under "b" and its heading reads
// "B".
registerStory("icons", () => (
  <StoryPage title="Icons" description="The line is 1.5 px at every size. On is the same drawing with a tinted inside.">
    <StorySection title="Sizes">
      <States
        of={each(["tiny", "small", "medium", "big", "large"] as const, (size) => <SvgIcon name="bell" size={size} />)}
      />
    </StorySection>
    <StorySection title="Colours">
      <States
        of={{
          ...each(["action", "error", "warning", "grey"], (colour) => <SvgIcon name="bell" className={colour} />),
          on: <SvgIcon name="bell-filled" className="action" />,
          off: <SvgIcon name="bell" disabled />,
          labelled: <LabelledIcon name="clock" label="Ten minutes ago" />,
        }}
      />
    </StorySection>
    {[...groupBy(iconNames, (name) => name.charAt(0))].map(([letter, names]) => (
      <StorySection key={letter} title={letter.toUpperCase()}>
        <ul className="story-icons">
          {names.map((name) => (
            <li key={name} title={name}>
              <SvgIcon name={name} size="medium" />
              <span>{name}</span>
            </li>
          ))}
        </ul>
      </StorySection>
    ))}
  </StoryPage>
));
