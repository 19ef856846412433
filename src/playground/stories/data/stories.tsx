import type { Block, ResolvedTheme } from "app/entities/types";
import { builtInTheme, builtInThemes } from "app/theme/core";
import { SlidePreview } from "components/slide/views";
import { StoryPage, StorySection } from "playground/playbook/layout";
import { addStory } from "playground/playbook/story";
import { allChartTypes, chartCases, chartOfCase } from "playground/stories/data/chart-cases";
import { tableCases } from "playground/stories/data/table-cases";
import type { Children, View } from "views";
import "./styles.css";

const Sample: View<{ caption: string; block: Block; theme?: ResolvedTheme; width?: number; preview?: boolean }> = (
  props,
) => {
  const { caption, block, theme = builtInTheme("ocean"), width = 336, preview = true } = props;
  return (
    <figure className="data-sample">
      <div data-document>
        <SlidePreview
          width={width}
          preview={preview}
          slide={{ id: "slide", kind: "slide", index: 0, theme, children: [block] }}
        />
      </div>
      <figcaption>{caption}</figcaption>
    </figure>
  );
};

const Samples: View<{ title: string; children: Children }> = ({ title, children }) => (
  <StorySection title={title}>
    <div className="data-samples">{children}</div>
  </StorySection>
);

const FormsAndThemes: View<{ block: Block }> = ({ block }) => (
  <>
    <Samples title="Forms">
      <Sample caption="Read-only" block={block} preview={false} />
      <Sample caption="Preview" block={block} />
      <Sample caption="Small" block={block} width={136} />
    </Samples>
    <Samples title="Themes">
      {Object.keys(builtInThemes)
        .map(builtInTheme)
        .map((theme) => (
          <Sample key={theme.id} caption={theme.name} block={block} theme={theme} />
        ))}
    </Samples>
  </>
);

const [, threeSeries] = Object.values(chartCases);
const [insertedTable] = Object.values(tableCases);

addStory({ id: "chart-blocks", label: "Chart blocks", section: "Component | Recipes" }, () => (
  <StoryPage title="Chart blocks">
    {threeSeries && <FormsAndThemes block={chartOfCase("stack-bar", threeSeries)} />}
    {Object.entries({ ...chartCases, "No data": { data: [] } }).map(([title, chartCase]) => (
      <Samples key={title} title={title}>
        {allChartTypes.map((chartType) => (
          <Sample key={chartType} caption={chartType} block={chartOfCase(chartType, chartCase)} />
        ))}
      </Samples>
    ))}
  </StoryPage>
));

addStory({ id: "table-blocks", label: "Table blocks", section: "Component | Recipes" }, () => (
  <StoryPage title="Table blocks">
    {insertedTable && <FormsAndThemes block={insertedTable} />}
    <Samples title="Options">
      {Object.entries(tableCases).map(([caption, block]) => (
        <Sample key={caption} caption={caption} block={block} />
      ))}
    </Samples>
  </StoryPage>
));
