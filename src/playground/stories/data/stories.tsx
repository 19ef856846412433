/*
 * Registers the stories for chart and table blocks. Both wrap a block in a one-block slide through
 * slideWith, show one typical block in all forms and themes, and then go through the prepared
 * cases. The registration happens as the module loads, so importing it is enough.
 */
import type { DrawnSlide } from "components/slides/slide/views";
import { builtInTheme, builtInThemes } from "model/theme/core";
import type { Block } from "model/types";
import { StoryPage } from "playground/playbook/layout";
import { addStory } from "playground/playbook/story";
import { allChartTypes, chartCases, chartOfCase } from "playground/stories/data/chart-cases";
import { tableCases } from "playground/stories/data/table-cases";
import { SlideForms, SlideSample, SlideSamples } from "playground/stories/slide-samples";
import type { View } from "views";

/**
 * Every slide has the same id and index, so lists of samples take their keys from the theme, chart
 * type or caption instead.
 */
function slideWith(block: Block, theme = builtInTheme("ocean")): DrawnSlide {
  return { id: "slide", kind: "slide", index: 0, theme, children: [block] };
}

/**
 * The forms keep slideWith's default theme, ocean; below them the same block is repeated once for
 * each built-in theme.
 */
const FormsAndThemes: View<{ block: Block }> = ({ block }) => (
  <>
    <SlideForms title="Forms" slide={slideWith(block)} />
    <SlideSamples title="Themes">
      {Object.keys(builtInThemes)
        .map(builtInTheme)
        .map((theme) => (
          <SlideSample key={theme.id} caption={theme.name} slide={slideWith(block, theme)} />
        ))}
    </SlideSamples>
  </>
);

/**
 * Taken by position, so "Three series" has to remain the second case. The pages check for
 * undefined before they draw it.
 */
const [, threeSeries] = Object.values(chartCases);
/**
 * Likewise the first table case, "As it is inserted".
 */
const [insertedTable] = Object.values(tableCases);

// The empty case is added here and not in chartCases. With the nine cases there, that makes ten
// groups, each holding one slide per chart type.
addStory({ id: "chart-blocks", label: "Chart blocks", section: "Component | Recipes" }, () => (
  <StoryPage
    title="Chart blocks"
    description="Every kind of chart, with ordinary data and with data that is hard to draw."
  >
    {threeSeries && <FormsAndThemes block={chartOfCase("stack-bar", threeSeries)} />}
    {Object.entries({ ...chartCases, "No data": { data: [] } }).map(([title, chartCase]) => (
      <SlideSamples key={title} title={title}>
        {allChartTypes.map((chartType) => (
          <SlideSample key={chartType} caption={chartType} slide={slideWith(chartOfCase(chartType, chartCase))} />
        ))}
      </SlideSamples>
    ))}
  </StoryPage>
));

addStory({ id: "table-blocks", label: "Table blocks", section: "Component | Recipes" }, () => (
  <StoryPage title="Table blocks" description="A table takes its colours from the slide’s theme.">
    {insertedTable && <FormsAndThemes block={insertedTable} />}
    <SlideSamples title="Options">
      {Object.entries(tableCases).map(([caption, block]) => (
        <SlideSample key={caption} caption={caption} slide={slideWith(block)} />
      ))}
    </SlideSamples>
  </StoryPage>
));
