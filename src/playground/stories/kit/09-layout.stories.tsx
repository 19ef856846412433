/*
 * Registers stories for what arranges other content: cards in a grid, tabs, panels, images that
 * load late, and animated changes. Small wrappers supply sample pictures and cards, so a story
 * states only what differs from the usual card. Where a control needs its value held from outside,
 * a `Keep` holds it and hands down the value and its setter. The animation story has a single
 * counter from which its pictures and rows derive, so one click sets them all moving.
 */
import { Button, IconButton } from "components/kit/controls/button/views";
import { Checkbox } from "components/kit/controls/checkbox/views";
import { SliderInput } from "components/kit/controls/input/views";
import { Select } from "components/kit/controls/list/views";
import { Tabs } from "components/kit/controls/tabs/views";
import { LabelBadge } from "components/kit/display/badge/views";
import { Card } from "components/kit/display/card/views";
import { ImageWithLoadingClass, ImageWithPlaceholder } from "components/kit/display/image/views";
import { Accordion } from "components/kit/layout/accordion/views";
import { ResponsiveGrid, useGrid } from "components/kit/layout/grid/views";
import { Lazy } from "components/kit/layout/lazy/views";
import { PanelItem } from "components/kit/layout/panel/views";
import { Transition, TransitionList } from "components/kit/layout/transition/views";
import { DesignPanelFrame, Row, States, StoryPage, StorySection } from "playground/playbook/layout";
import { addStory, registerStory } from "playground/playbook/story";
import { each, ignore, Keep, landscape } from "playground/stories/kit/samples";
import { type ComponentProps, useState } from "react";
import type { View } from "views";

/**
 * The empty `alt` marks the picture as decoration, so screen readers pass over it.
 */
const Picture: View<{ number: number }> = ({ number }) => (
  <img className="story-picture" alt="" src={landscape(number)} />
);

/**
 * `number` is taken out and only picks the picture. The remaining props are spread last, so they
 * replace the sample title, subtitle and the rest, or add a class.
 */
const Deck: View<Partial<ComponentProps<typeof Card>> & { number: number }> = ({ number, ...card }) => (
  <Card
    preview={<Picture number={number} />}
    title="Vesper Line, year two"
    subtitle="Mira, ten minutes ago"
    actions={<IconButton name="dots" aria-label="More" />}
    {...card}
  />
);

/**
 * A card that says in its subtitle how the grid around it has laid it out.
 */
const MeasuredDeck: View<{ number: number }> = ({ number }) => {
  // Called here and not in the story, because the numbers belong to the surrounding
  // `ResponsiveGrid`, and a hook reads them only from a component rendered inside it.
  const { columnCount, columnWidth } = useGrid();
  // Reads "1 column, 300 px wide" or "3 columns, 200 px wide". The subtitle replaces the sample
  // one through the spread in `Deck`.
  return (
    <Deck
      number={number}
      subtitle={`${columnCount} ${columnCount === 1 ? "column" : "columns"}, ${columnWidth} px wide`}
    />
  );
};

// The first section shows single cards at a fixed width, with pointer and selection imitated by
// class names. The second puts six measuring cards into the real grid, so resizing the page
// changes their subtitles.
registerStory("grid", () => (
  <StoryPage title="Grid" description="Cards in as many columns as the width allows, 24 px apart.">
    <StorySection title="Card">
      <States
        width={176}
        of={{
          "at rest": <Deck number={0} />,
          pointer: <Deck number={1} className="hovered" title="Breakfast on board: suppliers, prices, menus" />,
          selected: <Deck number={2} className="selected" />,
          "without hover": <Deck number={3} withoutHover />,
        }}
      />
    </StorySection>
    <StorySection title="Responsive grid">
      <ResponsiveGrid>
        {[0, 1, 2, 3, 4, 5].map((number) => (
          <MeasuredDeck key={number} number={number} />
        ))}
      </ResponsiveGrid>
    </StorySection>
  </StoryPage>
));

/**
 * The ids tell the tabs apart and must be unique; "link" is also the first choice in the second
 * example below. A label can be an element as well as a string, as the one with the badge shows.
 */
const TABS = [
  { id: "people", label: "People", content: "Mira, Tomás and four others can edit." },
  { id: "link", label: "Link", content: "Anyone with the link can view." },
  {
    id: "embed",
    label: (
      <>
        Embed <LabelBadge />
      </>
    ),
    content: "Put the presentation into a page of your own.",
  },
];

// In the first example the tabs get their content and look after the selection themselves. In the
// second the caller holds the selected id, and `content` is stripped so that only the row of tabs
// is left.
registerStory("tabs", () => (
  <StoryPage title="Tabs" description="Tab reaches the open one, the arrow keys go to its neighbours.">
    <StorySection title="Keeps its own">
      <Tabs tabs={TABS} />
    </StorySection>
    <StorySection title="Kept by the caller">
      <Keep first="link">
        {(selected, select) => (
          <Tabs tabs={TABS.map(({ id, label }) => ({ id, label }))} selectedTab={selected} onTabChange={select} />
        )}
      </Keep>
    </StorySection>
  </StoryPage>
));

// A bare `first` means true, so the border starts switched on. Its style is held by a `Keep`
// inside the `on &&` condition, so switching the border off unmounts the select together with its
// state. The opacity is a plain number, and `format` affects only how it is written: 80 is shown
// as "80 %". The shadow item has no children, just a headline with a button.
addStory({ id: "panels", section: "Component | Primitives" }, () => (
  <StoryPage title="Panels" description="Labels left, values right, one hairline between sections.">
    <StorySection title="Panel item">
      <DesignPanelFrame title="Shape" onClose={ignore}>
        <PanelItem title="Opacity" info={{ title: "Ten steps with Shift", shortcut: "Shift ↑" }}>
          <Keep first={80}>
            {(value, set) => (
              <SliderInput aria-label="Opacity" value={value} format={(shown) => `${shown} %`} onChange={set} />
            )}
          </Keep>
        </PanelItem>
        <Keep<boolean> first>
          {(on, set) => (
            <PanelItem title="Border" button={<Checkbox switch aria-label="Border" checked={on} onChange={set} />}>
              {on && (
                <Keep first="Solid">
                  {(selected, onChange) => (
                    <div className="panel-row labelled">
                      <span>Style</span>
                      <Select
                        name="story/panel-line"
                        triggerClassName="small"
                        targetStyle={{ width: 128 }}
                        options={["Solid", "Dashed", "Dotted"]}
                        {...{ selected, onChange }}
                      />
                    </div>
                  )}
                </Keep>
              )}
            </PanelItem>
          )}
        </Keep>
        <PanelItem
          title="Shadow"
          altTitle
          onHeadlineClick={ignore}
          button={<IconButton name="plus" className="small" aria-label="Add a shadow" />}
        />
      </DesignPanelFrame>
    </StorySection>
  </StoryPage>
));

// Placeholders share the class "story-picture" with the images they stand for, so both get the
// same box and the swap does not move what lies around it. The lazy examples need the scroller:
// its limited room keeps the later pictures out of sight until someone scrolls to them. A
// placeholder without that class could take up a different height and shift the others.
addStory({ id: "images", section: "Component | Primitives" }, () => (
  <StoryPage
    title="Images"
    description="Nothing jumps when a picture arrives, and what is out of sight isn’t made at all."
  >
    <StorySection title="Loading">
      <States
        width={224}
        of={{
          "with a placeholder": (
            <ImageWithPlaceholder
              src={landscape(0)}
              className="story-picture"
              placeholder={<div className="placeholder story-picture" />}
            />
          ),
          "with a loading class": (
            <ImageWithLoadingClass
              src={landscape(1)}
              className="story-picture"
              loadingClassName="story-picture loading"
              delay={200}
              timeout={2000}
            />
          ),
        }}
      />
    </StorySection>
    <StorySection title="Lazy">
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls, also for the keyboard */}
      <div className="story-scroller story-stack" tabIndex={0} style={{ width: 250 }}>
        {[2, 3, 4, 5, 6, 7].map((number) => (
          <Lazy key={number} placeholder={<div className="placeholder story-picture" />}>
            <Picture number={number} />
          </Lazy>
        ))}
      </div>
    </StorySection>
  </StoryPage>
));

registerStory("animations", function AnimationsStory() {
  // Counts up by one with each press and has no upper end. It is the single source for the
  // pictures, the transition ids and the rows.
  const [number, setNumber] = useState(0);
  // A window of three ids that slides with the counter: at 0 it holds 1, 2 and 3, after one press
  // 2, 3 and 4. The list sees "1" leave and "4" arrive, while the two between keep their ids and
  // so count as the same items. Ids taken from the offset alone would never change, and nothing
  // would enter or leave.
  const rows = [0, 1, 2].map((offset) => ({ id: String(number + offset + 1) }));
  // The four transitions get the counter as their `id`, which changes together with the picture
  // inside and marks it as new content. They differ only in the animation's name, which is also
  // their label, so the effects can be compared side by side on the same change.
  return (
    <StoryPage title="Animations" description="Short, and absent for people who prefer it so.">
      <StorySection title="Transition">
        <Row>
          <Button className="action" onClick={() => setNumber(number + 1)}>
            Show the next
          </Button>
        </Row>
        <States
          width={176}
          of={each(["fade", "cross-fade", "scale-up", "dashboard-transition"], (animation) => (
            <Transition id={String(number)} animation={animation} timeout={300}>
              <Picture number={number} />
            </Transition>
          ))}
        />
      </StorySection>
      <StorySection title="Accordion">
        <Accordion title="Presentations you follow" open>
          <p className="secondary">Vesper Line, year two</p>
        </Accordion>
      </StorySection>
      <StorySection title="Transition list">
        <TransitionList
          className="story-row"
          items={rows}
          animation="scale-up"
          timeout={300}
          itemView={({ id }) => <div className="story-box">Slide {id}</div>}
        />
      </StorySection>
    </StoryPage>
  );
});
