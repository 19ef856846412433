/*
 * Lays out the page of the brand generator: title, controls and actions in the bar, and the
 * generated slides in a grid below. It keeps no state of its own; GeneratorControls changes
 * "template-generator/state", and the page and its buttons follow it. The main area shows slides
 * if there are some, else a spinner during a search, else a hint.
 */
import { TitleBarLayout } from "components/frame/title-bar/pieces";
import { Button } from "components/kit/controls/button/views";
import { Callout } from "components/kit/display/callout/views";
import { Hero } from "components/kit/display/hero/views";
import { LoadingView } from "components/kit/display/spinner/views";
import { ResponsiveGrid } from "components/kit/layout/grid/views";
import { GeneratorControls } from "components/templates/generator/controls";
import { t } from "components/templates/generator/texts";
import { SlidePicture } from "components/templates/picture";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

const COLUMNS = [
  [1, 700],
  [2, 1300],
  [3, 2000],
] as const;

const Actions: View = () => {
  // Creating is held back during a search or an upload, as either can still change the slides, and
  // while there are none. Cancel stays available throughout.
  const { searching, uploading, slides } = useSub("template-generator/state");
  return (
    <>
      <Button className="transparent" onClick={() => dispatch(["tabs/go-to-dashboard"])}>
        {t("common/cancel")}
      </Button>
      <Button
        className="action"
        testId="template-generator-create"
        disabled={searching || uploading || slides.length === 0}
        aria-busy={useSub("templates/creating")}
        onClick={() => dispatch(["template-generator/create"])}
      >
        {t("generator/create")}
      </Button>
    </>
  );
};

/** The route "generate". */
export const TemplateGeneratorPage: View = () => {
  const { searching, miss, slides } = useSub("template-generator/state");
  // Used only when there are no slides. Slides from an earlier search therefore stay visible while
  // the next one runs.
  const nothing = searching ? (
    <LoadingView />
  ) : (
    <Hero title={t("generator/empty")} description={t("generator/empty-text")} />
  );
  // The status element is always rendered and only its content comes and goes, since screen
  // readers announce changes inside a live region that is already there. A miss is hidden during a
  // new search. Its reason picks the text and the miss itself fills the placeholders, so reason
  // "unknown" shows "generator/unknown" with the domain.
  return (
    <div className="template-generator-page">
      <header>
        <TitleBarLayout
          left={<h1 className="title-bar-title truncate">{t("generator/title")}</h1>}
          center={<GeneratorControls />}
          right={<Actions />}
        />
      </header>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls, also for the keyboard */}
      <main tabIndex={0}>
        <div role="status">
          {miss && !searching && <Callout icon="info-filled">{t(`generator/${miss.reason}`, miss)}</Callout>}
        </div>
        {slides.length === 0 ? (
          nothing
        ) : (
          <ResponsiveGrid className="template-generator" breakpoints={COLUMNS}>
            {slides.map((slide) => (
              <div key={slide.index} className="slide-picture-room">
                <SlidePicture slide={slide} scope="generator" />
              </div>
            ))}
          </ResponsiveGrid>
        )}
      </main>
    </div>
  );
};
