/*
 * Draws the page that stands in for the editor while a presentation style is edited: title bar,
 * previews or slide grid, side panel and a bar of style toggles. One subscription,
 * style-editor/state, feeds the page: ThemePanel reads it, expands the current style into a theme
 * and hands both down as props. The toggles hold no state of their own; they dispatch
 * styles/open-panel or styles/edit, and the page redraws when the subscribed state changes.
 */
import type { StyleEditorState } from "app/text/styles/core";
import { SlideGrid } from "components/editor/theme-panel/grid";
import { StylePreviews } from "components/editor/theme-panel/guide";
import { SidePanel } from "components/editor/theme-panel/side-panel";
import { t } from "components/editor/theme-panel/texts";
import { StyleEditingTitleBar } from "components/editor/theme-panel/title-bar";
import { TitleBar } from "components/frame/title-bar/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { useSlideFonts } from "components/slides/font-picker/use-slide-fonts";
import { StylePreview } from "components/text/styles/views";
import { classes } from "headless/attributes";
import { backgroundsToCss } from "lib/color";
import { expandTheme } from "model/theme/core";
import type { FontFamilyName } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/**
 * Draws nothing. It is a component so that its hooks run once per font name: the list of names can
 * change length between renders, and calling hooks in a loop inside ThemePanel would break React's
 * fixed hook order.
 */
const FontFaces: View<{ name: FontFamilyName }> = ({ name }) => {
  const family = useSub("fonts/family", name);
  // The hook has to be called on each render, so a family that isn't known yet is passed as an
  // empty list instead of being skipped.
  useSlideFonts(family ? [family] : []);
  return null;
};

/**
 * The overview wins over the current style: while state.overview is set, the button of the current
 * style loses both its active class and aria-pressed.
 */
const Toggles: View<{ state: StyleEditorState; isBuilder?: boolean }> = ({ state, isBuilder }) => (
  <nav className="option-panels-bar">
    {isBuilder && (
      <div className="option-panels-labeled-toggle">
        <button
          type="button"
          className={classes("round-toggle theme-builder", state.overview && "active")}
          aria-label={t("panel/overview")}
          onClick={() => dispatch(["styles/open-panel"])}
        >
          <SvgIcon name="new-style" />
        </button>
        <span className="option-panels-label-for-toggle">{t("panel/overview")}</span>
      </div>
    )}
    <div className="option-panels-labeled-toggle">
      {Object.values(state.styles).map((style) => (
        <Tooltip key={style.id} label={style.name} placement="left" delay={700}>
          <button
            type="button"
            className={classes("round-toggle theme-builder", !state.overview && style.id === state.current && "active")}
            aria-label={style.name}
            aria-pressed={!state.overview && style.id === state.current}
            onClick={() => dispatch(["styles/edit", style.id, "theme-builder-toggle"])}
          >
            <StylePreview style={style} className="round" />
          </button>
        </Tooltip>
      ))}
    </div>
  </nav>
);

/** In place of the editor while a presentation style is edited. */
export const ThemePanel: View = () => {
  const state = useSub("style-editor/state");
  const isBuilder = useSub("dev-flags/state")["theme-builder"];
  const style = state?.styles[state.current];
  // Covers both the lack of an editing state and a current id with no entry in styles. The hooks
  // stay above this return because React needs the same ones on each render.
  if (!state || !style) return null;
  const theme = expandTheme(style);
  // Decides the class, the background and the content of the main area together. The grid needs
  // the builder flag as well as the overlay, and the theme's background is then left off.
  const showsGrid = isBuilder && state.overlay === "grid";
  return (
    <div className="editor-page">
      <TitleBar content={StyleEditingTitleBar} />
      <div className="editor">
        {state.allFonts.map((name) => (
          <FontFaces key={name} name={name} />
        ))}
        <main
          className={classes("content theme-content", showsGrid && "with-grid")}
          style={showsGrid ? undefined : backgroundsToCss(theme.backgroundColor, theme.backgroundGradient)}
          data-document
        >
          {showsGrid ? <SlideGrid state={state} /> : <StylePreviews theme={theme} selected={state.selected} />}
        </main>
        <SidePanel state={state} theme={theme} />
        <Toggles state={state} isBuilder={isBuilder} />
      </div>
    </div>
  );
};
