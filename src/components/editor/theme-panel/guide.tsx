// Sample blocks in the style that is being edited.
import type { StyleKey } from "app/text/styles/core";
import { t as styleText } from "app/text/styles/texts";
import { t } from "components/editor/theme-panel/texts";
import { RenderBlock } from "components/slides/block/views";
import { ThemeStyle } from "components/slides/theme/views";
import { REFERENCE_HEIGHT, REFERENCE_WIDTH, rectHeight, rectWidth } from "lib/geometry";
import { withDefaults } from "model/block/core";
import { makeBlock } from "model/block/make";
import { sanitizeRichHtml } from "model/rich-html";
import { pixelFrame } from "model/slide-size";
import { textStyles } from "model/theme/core";
import type { Block, ChartType, ResolvedTheme, ShapeBlock } from "model/types";
import { dispatch } from "store/events";
import type { View } from "views";

/**
 * The wrapper and ThemeStyle must use the same class, since it ties the theme's rules to these
 * samples.
 */
const SCOPE = "style-editor-theme";
/** The base size is 16 px here. */
const SCALE = 0.4;

/** Of a block that is drawn so many pixels large. */
const sized = (width: number, height: number) => pixelFrame(0, 0, width / SCALE, height / SCALE);

/**
 * The sample text is one string, with ";" between rows and "," between cells. It has to yield
 * three rows of three cells, because the sizes below are fixed: 3 × 140 = 420 wide and 3 × 30 = 90
 * high. A comma inside a cell's text would split it.
 */
function table(): Block {
  const cells = t("sample/table")
    .split(";")
    .map((row) => row.split(",").map((cell) => sanitizeRichHtml(`<p>${cell}</p>`)));
  // The frame starts at 0, 0, so its ends are the width and height of one cell in the frame's own
  // units.
  const { xEnd: column, yEnd: row } = sized(140, 30);
  const sizes = { columns: [column, column, column], rows: [row, row, row] };
  return makeBlock("sample-table", {
    type: "table",
    cells,
    sizes,
    frame: sized(420, 90),
    lineHeight: 1.2,
    padding: 0.35,
  });
}

/**
 * Margins and labels are switched off, which leaves the small frame to the plot.
 */
const chart = (chartType: ChartType): Block =>
  makeBlock(`sample-${chartType}`, {
    type: "chart",
    chartType,
    frame: sized(192, 110),
    margin: [0, 0, 0, 0],
    showValueLabels: false,
    showScaleLabels: false,
    showCategoryLabels: false,
  });

/**
 * Type and frame come after the spread, so the attributes cannot override them.
 */
const shape = (id: string, width: number, height: number, attributes: Partial<ShapeBlock>): Block =>
  makeBlock(`sample-${id}`, { ...attributes, type: "shape", frame: sized(width, height) });

/**
 * The order here is the order on the page, and the key is what a click selects. Links and bullets
 * have no sample of their own.
 */
const samples = (): readonly (readonly [key: Exclude<StyleKey, "link" | "bullet">, blocks: readonly Block[]])[] => [
  ...textStyles.map((textStyle) => {
    const body = sanitizeRichHtml(t(`sample/${textStyle}`));
    return [textStyle, [makeBlock(`sample-${textStyle}`, { type: "text", textStyle, body })]] as const;
  }),
  ["table", [table()]],
  ["chart", [chart("bar"), chart("line")]],
  [
    "shape",
    [
      shape("square", 44, 44, { cornerRadius: 0.36, border: true, borderWidth: 2 }),
      shape("circle", 44, 44, { shapeType: "ellipse", border: true, borderWidth: 10 }),
      shape("label", 96, 44, { cornerRadius: 0.36, fontSize: 0.85, body: sanitizeRichHtml(t("sample/shape")) }),
      shape("line", 60, 3, { shapeType: "marker-line", rotation: 315 }),
    ],
  ],
];

/**
 * Text is drawn at full size in the normal flow. Other blocks are drawn large and shrunk: a 44
 * pixel square gets a frame of 44 / 0.4 = 110 pixels, which the scale brings back to 44. A
 * transform does not change the space an element takes, so the outer box has the shrunk size. The
 * inner font size of 1 / 0.4 = 2.5em makes up for the scale. "inert" keeps the sample's content
 * out of focus and clicks.
 */
const Sample: View<{ block: Block; theme: ResolvedTheme }> = ({ block, theme }) => {
  const width = rectWidth(block.frame) * REFERENCE_WIDTH;
  const height = rectHeight(block.frame) * REFERENCE_HEIGHT;
  const view = { block: withDefaults(block), theme, background: false, preview: true, width, height };
  const drawn = <RenderBlock {...view} scale={1} slideWidth={REFERENCE_WIDTH} />;
  if (block.type === "text") return <div inert>{drawn}</div>;
  // Laid out as on a slide, and scaled.
  return (
    <div inert style={{ width: width * SCALE, height: height * SCALE, rotate: `${block.rotation ?? 0}deg` }}>
      <div style={{ width, height, fontSize: `${1 / SCALE}em`, scale: SCALE, transformOrigin: "0 0" }}>{drawn}</div>
    </div>
  );
};

/**
 * Built once when the module loads, so renders share the same blocks and the sample texts are not
 * looked up again. The constants that the builders use must stand above this line.
 */
const parts = samples();

/**
 * The choice button is a sibling of the samples, not their parent, so it stays usable while they
 * are inert. Its label names the part, since the button has no content.
 */
export const StylePreviews: View<{ theme: ResolvedTheme; selected?: StyleKey }> = ({ theme, selected }) => (
  <div className={`slide style-previews ${SCOPE}`}>
    <ThemeStyle theme={theme} scopeClass={SCOPE} />
    {parts.map(([key, blocks]) => (
      <div key={key} className={`style-preview-part ${blocks[0]?.type}`}>
        {blocks.map((block) => (
          <Sample key={block.id} block={block} theme={theme} />
        ))}
        <button
          type="button"
          className="style-preview-choice"
          aria-label={styleText(`place/${key}`)}
          aria-pressed={key === selected}
          onClick={() => dispatch(["style-editor/select-style", key])}
        />
      </div>
    ))}
  </div>
);
