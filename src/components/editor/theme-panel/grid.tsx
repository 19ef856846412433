/*
 * Shows the document's slides as buttons, with each thumbnail drawn in the style that the working
 * copy gives it. The measured width of the container decides the number of columns and the
 * thumbnail size, so a spinner stands in until that width is known. A click asks the store to edit
 * the slide's style, and the slides using the current style are marked active, or all of them in
 * the overview.
 */
import type { StyleEditorState } from "app/text/styles/core";
import { t } from "components/editor/theme-panel/texts";
import { Spinner } from "components/kit/display/spinner/views";
import { useResizeObserver } from "components/kit/hooks";
import { SlideThumbnail } from "components/slides/slide/views";
import { classes } from "headless/attributes";
import { clamp } from "lib/number";
import { expandTheme } from "model/theme/core";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const GAP = 24;
const LEAST_WIDTH = 300;

/** The document's slides, each in the working copy of its style. */
export const SlideGrid: View<{ state: StyleEditorState }> = ({ state }) => {
  const document = useSub("document/current");
  const numbered = useSub("slides/numbered-ids");
  const [grid, [width] = [0]] = useResizeObserver();
  // A width of 1000 gives 3 columns, and thumbnails of (1000 - 1 - 48) / 3 = 317 pixels. Below 300
  // the clamp keeps one column; from 1500 on it stays at five.
  const columns = clamp(Math.floor(width / LEAST_WIDTH), 1, 5);
  return (
    <div ref={grid} className={`theme-slide-grid col-${columns}`}>
      {width === 0 && <Spinner />}
      {width > 0 &&
        document?.slides.map((slide) => {
          // An assignment made in the editor goes before the slide's stored theme.
          const styleId = state.assign[slide.id] ?? slide.theme.id;
          return (
            <button
              key={slide.id}
              type="button"
              className={classes((state.overview || styleId === state.current) && "active")}
              aria-label={t("panel/slide", { number: slide.index + 1 })}
              onClick={() => dispatch(["styles/edit", styleId, "style-grid"])}
            >
              <SlideThumbnail
                slide={{
                  ...slide,
                  index: numbered.indexOf(slide.id),
                  theme: expandTheme(state.styles[styleId] ?? slide.theme),
                }}
                documentId={document.id}
                scrollRoot=".theme-content"
                width={(width - 1 - GAP * (columns - 1)) / columns}
              />
            </button>
          );
        })}
    </div>
  );
};
