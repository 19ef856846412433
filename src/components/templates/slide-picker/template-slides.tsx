/*
 * Shows one template's slides for adding, after an empty slide made to match them. `useSlides`
 * reads the template from the store, requests it while its slides are incomplete, and reports
 * failure. The view turns that into cards, loading placeholders or a message with a retry. Ways
 * back to the overview, and to the layouts where these are offered, go through the shared picker
 * state.
 */
import { hasAllSlides } from "app/templates/core";
import { failureOf, loadTemplate } from "app/templates/loading";
import { emptySlideFor } from "app/templates/slide-picker/core";
import { Button, IconButton } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { TemplateFailure } from "components/templates/pieces";
import { LoadingCards, SlideCardList } from "components/templates/slide-picker/cards";
import { ContentFrame, change } from "components/templates/slide-picker/frame";
import { t } from "components/templates/texts";
import type { DocumentId } from "model/types";
import { useEffect, useMemo, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Clearing the id is what brings the overview back; the index restarts because it counts other
 * cards there.
 */
const showOverview = () => change({ templateId: undefined, focusedIndex: 0 });

/** One that is gone gives way to the overview. */
function useSlides(templateId: DocumentId) {
  const template = useSub("templates/template", templateId);
  // A template can be known without all its slides. It then counts as not loaded, though its name
  // already shows in the header.
  const slides = template && hasAllSlides(template) ? template.slides : undefined;
  // It belongs to one template, which is why the view needs a key: without a new mount, one
  // template's failure would keep the next from loading.
  const [failed, setFailed] = useState(false);
  const version = useSub("templates/published", templateId)?.seqId;
  // biome-ignore lint/correctness/useExhaustiveDependencies: slides that are overtaken on their way are asked for again
  useEffect(() => {
    // A failure stops further requests until `retry` clears the flag, which is a dependency and so
    // runs the effect again.
    if (slides || failed) return;
    // Each run has its own flag. When the id or the published version changes, the cleanup clears
    // it, and a late failure of the older request is ignored.
    let isWanted = true;
    // Success needs no handler, since the slides are read through the subscription above.
    loadTemplate(templateId).catch((error) => {
      if (!isWanted) return;
      if (failureOf(error) === "missing") showOverview();
      else setFailed(true);
    });
    return () => {
      isWanted = false;
    };
  }, [templateId, version, slides, failed]);
  return { name: template?.name, slides, failed, retry: () => setFailed(false) };
}

const MissingButton: View<{ kind: "layouts" | "templates"; onClick: () => void }> = ({ kind, onClick }) => (
  <Button className="missing-layout-button" onClick={onClick}>
    <SvgIcon name={`missing-slide-${kind}`} className="action" />
    <span>
      {t(`slides/missing-${kind}`)}
      <span className="secondary">{t(`slides/missing-${kind}-text`)}</span>
    </span>
    <SvgIcon name="arrow-next" size="small" />
  </Button>
);

const MissingLayoutSection: View = () => (
  <section className="missing-layout-section">
    <h2>{t("slides/missing")}</h2>
    <MissingButton kind="layouts" onClick={() => change({ tab: "layouts", focusedIndex: 0 })} />
    <MissingButton kind="templates" onClick={showOverview} />
  </section>
);

const BackLink: View = () => (
  <Tooltip label={t("slides/back")} placement="bottom-start">
    <IconButton name="arrow-left" className="small" aria-label={t("slides/back")} onClick={showOverview} />
  </Tooltip>
);

const Breadcrumb: View = () => (
  <>
    <button
      type="button"
      className="slide-picker-breadcrumb-link"
      data-test-id="slide-picker-breadcrumb-link"
      onClick={showOverview}
    >
      {t("slides/title")}
    </button>
    <SvgIcon name="arrow-right" size="small" />
  </>
);

/** An empty slide in the template's style, then its own. Give it the template's id as its key. */
export const TemplateSlides: View<{ templateId: DocumentId; withLayouts: boolean }> = ({ templateId, withLayouts }) => {
  const { name, slides, failed, retry } = useSlides(templateId);
  // The memo keeps the empty slide's random id stable until the slides change; otherwise each
  // render would make another slide. A template with no slides still gets the empty one.
  const cards = useMemo(() => slides && [emptySlideFor(slides, crypto.randomUUID()), ...slides], [slides]);
  // The test id is left out when the tabs above already carry it. In the add-all button, `detail`
  // counts clicks in quick succession: 1 passes, the second click of a double click has 2 and is
  // dropped, and a press by keyboard has 0 and passes.
  const header = (
    <div className="slide-picker-header" data-test-id={withLayouts ? undefined : "slide-picker-header"}>
      {withLayouts ? <BackLink /> : <Breadcrumb />}
      <b className="truncate" data-test-id="slide-picker-header-name">
        {name}
      </b>
      <Button
        className={[withLayouts && "small"]}
        testId="slide-picker-add-all-button"
        disabled={!slides?.length}
        onClick={({ detail }) =>
          detail < 2 && dispatch(["slide-picker/add-all-slides", templateId, { via: "click", source: "slide-picker" }])
        }
      >
        {t("slides/add-all")}
      </Button>
    </div>
  );
  // `list` goes from "undefined" to, say, "8" for 7 slides and the empty one, so the frame starts
  // at the top when they arrive.
  return (
    <ContentFrame list={String(cards?.length)} testId="slide-picker-template-slides" header={header}>
      {cards && <SlideCardList slides={cards} templateId={templateId} />}
      {!cards && (failed ? <TemplateFailure title={t("details/failed")} onRetry={retry} /> : <LoadingCards />)}
      {withLayouts && <MissingLayoutSection />}
    </ContentFrame>
  );
};
