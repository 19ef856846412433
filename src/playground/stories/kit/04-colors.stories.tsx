/*
 * Registers the colour picker page. Fill shows pickers inside a design panel and logs their
 * events, Series shows the choice of a chart's colours, and the remaining sections go through
 * states and the entries of VALUES. Each editable sample keeps its own colour, so a change in one
 * leaves the others alone. An undefined colour is how these samples express that the selected
 * values differ.
 */
import { hexDigits } from "components/editor/color-picker/core";
import { ColorSelector } from "components/editor/color-picker/selector";
import { ColorSwatch } from "components/editor/color-picker/swatch";
import { ColorPicker, ColorRangeSelect, LabelledColorPicker } from "components/editor/color-picker/views";
import { IconButton } from "components/kit/controls/button/views";
import { PanelItem } from "components/kit/layout/panel/views";
import { BLACK, setAlpha, toRgb } from "lib/color";
import { getAllPalettes } from "model/chart/palettes";
import type { Color } from "model/types";
import { DesignPanelFrame, States, StoryPage, StorySection } from "playground/playbook/layout";
import { addStory } from "playground/playbook/story";
import { each, ignore, inEveryState, Keep, useReports } from "playground/stories/kit/samples";
import { useState } from "react";
import type { View } from "views";

/**
 * The names are matched to the strings by position, so reorder both together. map also passes the
 * index and the array to toRgb, which matters if that function ever gains a second parameter.
 */
const [pine, red, gold] = ["#0f3b35", "#ee4b26", "#ffb326"].map(toRgb);
/**
 * The keys serve both as captions and as lookups through VALUES[name], so renaming one means
 * changing the lists on the page too. "transparent" is red with its alpha at 0, not a missing
 * colour; a missing one is undefined, under "values differ".
 */
const VALUES = {
  opaque: gold,
  translucent: setAlpha(red, 0.5),
  transparent: setAlpha(red, 0),
  "values differ": undefined,
};

/** Only changes are stored, as in the editor: the picker has to show a colour that is on its way by itself. */
const Fill: View = () => {
  const [color, setColor] = useState(red);
  const { report, reports } = useReports();
  // Makes a handler for one kind of event. It logs the digits and the alpha as two values, so that
  // a change in opacity alone can be seen in the log.
  const tell = (what: string) => (next: Color) => report(what)(hexDigits(next), next.a);
  // Used for onChange alone; previews go straight to tell. The order of the two calls is free,
  // because tell reads next and not the state, which still holds the previous colour until the
  // next render.
  function store(next: Color): void {
    setColor(next);
    tell("change")(next);
  }
  // The type argument on Keep is needed: from first={undefined} alone, the setter would be
  // inferred to take nothing but undefined, and a picked colour wouldn't fit.
  return (
    <StorySection title="In a panel">
      <DesignPanelFrame title="Shape">
        <PanelItem title="Colours">
          <LabelledColorPicker
            id="story/fill"
            label="Fill"
            color={color}
            onPreview={tell("preview")}
            onChange={store}
          />
          <Keep<Color | undefined> first={undefined}>
            {(border, set) => <LabelledColorPicker id="story/border" label="Border" color={border} onChange={set} />}
          </Keep>
          <LabelledColorPicker id="story/shadow" label="Shadow" color={pine} disabled onChange={ignore} />
        </PanelItem>
      </DesignPanelFrame>
      {reports}
    </StorySection>
  );
};

const Series: View = () => {
  const palettes = getAllPalettes(pine ?? BLACK);
  // Starts with black and the first two colours of the third palette, three in all. If there is no
  // third palette, the fallback to an empty list leaves black alone. The expression is evaluated
  // on each render, but React uses it just for the first.
  const [colors, setColors] = useState<readonly Color[] | undefined>([
    BLACK,
    ...(palettes[2]?.colors ?? []).slice(0, 2),
  ]);
  // The state may become undefined through onChange, while current needs a list, hence the empty
  // array. The count of 5 is independent of how many colours are held, which is three at the
  // start.
  return (
    <StorySection title="The colours of a chart">
      <ColorRangeSelect
        id="story/series"
        current={{ id: "own", name: "Chart range", colors: colors ?? [] }}
        ranges={palettes}
        count={5}
        onChange={setColors}
        trigger={<IconButton name="arrow-down-small" className="small" aria-label="Other colours" />}
      />
    </StorySection>
  );
};

// The "Open" section places ColorSelector directly in an element with the popover's classes, so
// the panel can be seen without a trigger or a click. In "Values" the id is built from the name,
// as in "story/opaque", which keeps the four pickers apart.
addStory({ id: "color-picker", label: "Color picker", section: "Component | Primitives" }, () => (
  <StoryPage
    title="Color picker"
    description="It previews while a colour is on its way, and reports it once when it stands. The hex field takes any notation that is pasted."
  >
    <Fill />
    <Series />
    <StorySection title="Open">
      <States
        width={264}
        of={each(["opaque", "translucent"], (name) => (
          <div className="popover plain story-still">
            <Keep first={VALUES[name]}>{(color, set) => <ColorSelector color={color} onChange={set} />}</Keep>
          </div>
        ))}
      />
    </StorySection>
    <StorySection title="Swatch">
      <States
        of={{
          ...inEveryState((state) => <ColorSwatch color={gold} aria-label="Gold" {...state} />),
          chosen: <ColorSwatch color={pine} className="selected" aria-label="Pine" />,
          small: <ColorSwatch color={red} className="small" aria-label="Red" />,
        }}
      />
    </StorySection>
    <StorySection title="Values">
      <States
        of={each(["opaque", "translucent", "transparent", "values differ"], (name) => (
          <Keep first={VALUES[name]}>
            {(color, set) => <ColorPicker id={`story/${name}`} align="left" offsetX={0} color={color} onChange={set} />}
          </Keep>
        ))}
      />
    </StorySection>
  </StoryPage>
));
