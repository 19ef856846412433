/*
 * Offers other layouts for the slide shown, in a strip opened by a button. LayoutIdeas waits for
 * the template; SuggestionsPopover then keeps one manager, reads the ideas from the store and
 * settles width, visibility and preview. A card that is pointed at or focused sends its idea up,
 * and CanvasPreview shows it at the canvas's size. A click hands the idea to applyIdea together
 * with the manager and the delivery it came from.
 */
import { ideasIn } from "app/editor/suggestions/core";
import { applyIdea, createEditorManager } from "app/editor/suggestions/manager";
import { t } from "app/editor/suggestions/texts";
import { loadTemplate } from "app/templates/loading";
import { FeedbackButton, FeedbackModal } from "components/editor/suggestions/feedback";
import { useHeldSlide } from "components/editor/suggestions/held-slide";
import { StripScroller } from "components/editor/suggestions/scroller";
import { useAlertsHeight } from "components/frame/alerts/views";
import { IconButton } from "components/kit/controls/button/views";
import { ToolbarButton } from "components/kit/controls/toolbar/views";
import { Spinner } from "components/kit/display/spinner/views";
import { useDebouncedCallback } from "components/kit/hooks";
import { SvgIcon } from "components/kit/icon/views";
import { NamedPopover, Popover } from "components/kit/overlays/popover/views";
import { ScaledBox, SlidePreview } from "components/slides/slide/scaled";
import { classes } from "headless/attributes";
import { useWindow } from "headless/window";
import { entry } from "lib/config";
import { clamp } from "lib/number";
import type { DocumentId, ResolvedSlide } from "model/types";
import { useEffect, useRef, useState } from "react";
import type { SuggestionDelivery, SuggestionManager } from "slide-design/layout-suggestions/manager";
import type { Suggestion } from "slide-design/layout-suggestions/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Style, View } from "views";
import "./styles.css";

const CARD_WIDTH = 160;
const GAP = 12;
/**
 * More than a single card needs, which is 172 + 12 = 184. At this width the header becomes
 * compact.
 */
const NARROWEST = 208;
/**
 * Exactly five cards with their gaps: 5 * 172 + 12 = 872. From the sixth on, the strip has to be
 * scrolled.
 */
const WIDEST = 872;
/** It asks to pick another idea, so it goes with them. */
const OUTDATED = "ideas/outdated";
/** The button shows before the first ideas have been looked for. */
const NONE = "ideas/none";
const HINT_VIDEO = "videos/slide-suggestions/suggestions-hint.mp4";

const HintLabel: View = () => (
  <Popover
    placement="top"
    maxWidth={240}
    delay={350}
    content={
      <div className="layout-ideas-hint">
        <video src={entry("resources-url") + HINT_VIDEO} autoPlay loop muted playsInline />
        {t("ideas/hint")}
      </div>
    }
  >
    <ToolbarButton testId="layout-ideas">
      <SvgIcon name="slide-variations" />
      {t("ideas/label")}
    </ToolbarButton>
  </Popover>
);

const StripHeader: View<{ compact: boolean }> = ({ compact }) => (
  <div className="strip-header">
    <h2>{t(compact ? "ideas/label" : "ideas/explore")}</h2>
    <FeedbackButton compact={compact} />
    <IconButton
      name="close"
      aria-label={t("common/close")}
      onClick={() => dispatch(["popover/close", "suggestions"])}
    />
  </div>
);

/** One more with every frame: ten slides drawn at once would hold the page. */
function useCountUp(total: number): number {
  const window = useWindow();
  const [count, setCount] = useState(1);
  useEffect(() => {
    // Each frame raises the count and thereby runs the effect again. With a total of 4, one card
    // is drawn in the first render and the others in three further frames. A longer list that
    // comes later goes on from the count reached.
    if (count >= total) return;
    const frame = window.requestAnimationFrame(() => setCount(count + 1));
    return () => window.cancelAnimationFrame(frame);
  }, [window, count, total]);
  return count;
}

const SuggestionCards: View<{
  delivery: SuggestionDelivery;
  manager: SuggestionManager;
  previewed?: Suggestion;
  onPreview: (idea: Suggestion | undefined) => void;
}> = ({ delivery, manager, previewed, onPreview }) => {
  const documentId = useSub("document/current-id");
  // On the way from card to card only the last call within 50 ms counts, so the slide neither
  // flickers between ideas nor shows bare in the gaps. Focus calls onPreview directly and doesn't
  // wait.
  const point = useDebouncedCallback(onPreview, 50);
  // A ref and not state, because a second click has to see it before the next render.
  const applying = useRef(false);
  const drawn = useCountUp(delivery.suggestions.length);

  async function apply(idea: Suggestion): Promise<void> {
    if (applying.current) return;
    applying.current = true;
    // A preview still waiting out its delay would otherwise appear while the idea is being
    // applied.
    point.cancel();
    dispatch(["alerts/close", OUTDATED]);
    const applied = await applyIdea(manager, delivery, idea);
    applying.current = false;
    if (!applied)
      dispatch(["alerts/show", { type: "error", id: OUTDATED, message: t("ideas/outdated"), timeout: 8000 }]);
  }

  // For a click made with Enter or Space detail is 0, so the keyboard passes the test for double
  // clicks. A card not drawn yet holds its place with an empty box of the same width and can
  // already be used.
  return delivery.suggestions.map((idea, index) => (
    <button
      key={idea.info.position}
      type="button"
      className={classes("suggestion-card", idea === previewed && "preview")}
      aria-label={t("ideas/idea", { number: index + 1 })}
      onPointerMove={() => point(idea)}
      onPointerLeave={() => point(undefined)}
      onFocus={() => onPreview(idea)}
      onBlur={() => onPreview(undefined)}
      // The second click of a double click would meet the next ideas.
      onClick={({ detail }) => detail < 2 && apply(idea)}
    >
      {index < drawn ? (
        <SlidePreview
          className="thumbnail"
          slide={idea.slide}
          width={CARD_WIDTH}
          documentId={documentId}
          preview
          disableClick
        />
      ) : (
        <ScaledBox className="thumbnail" width={CARD_WIDTH} />
      )}
    </button>
  ));
};

const CanvasPreview: View<{ slide: ResolvedSlide; position: number }> = ({ slide, position }) => {
  const size = useSub("canvas/size");
  const documentId = useSub("document/current-id");
  // inert keeps the preview from taking the pointer or the focus. The key makes a new element for
  // each position, so the fade starts afresh instead of the old picture being altered in place.
  return (
    <div className="slide-picker-canvas-preview" style={size} inert>
      <SlidePreview
        key={position}
        className="cross-fade"
        slide={slide}
        width={size.width}
        documentId={documentId}
        disableClick
        absolute
      />
      <div className="apply-hint">{t("ideas/click-to-apply")}</div>
    </div>
  );
};

/** It looks for ideas in the background, and at once for a strip that is open. */
function useSuggestionManager(open: boolean, slide: ResolvedSlide | undefined): SuggestionManager {
  // The function itself is passed, so React calls it for the first render only; calling it here
  // would make a manager with every render.
  const [manager] = useState(createEditorManager);
  useEffect(() => {
    manager.start();
    // Handed over without its object, so stop must not depend on this.
    return manager.stop;
  }, [manager]);
  useEffect(() => {
    // A newly settled slide runs this again while the strip is open. The promise isn't awaited, as
    // the popover reads its ideas from suggestions/current.
    if (open && slide) void manager.runOnce();
  }, [manager, open, slide]);
  return manager;
}

const SuggestionsPopover: View<{ templateId: DocumentId }> = ({ templateId }) => {
  const open = useSub("popover/open-name") === "suggestions";
  const slide = useSub("editor/settled-slide");
  const state = useSub("suggestions/current");
  const canvas = useSub("canvas/size");
  const area = useSub("editor/area-size");
  const manager = useSuggestionManager(open, slide);
  // Can stay true for a moment after the strip has closed, which is when the closing class below
  // applies.
  const held = useHeldSlide(open);
  const alertsAbove = useAlertsHeight();
  const [pointedAt, setPointedAt] = useState<Suggestion>();
  const [keptWidth, setKeptWidth] = useState(NARROWEST);

  const ideas = ideasIn(state);
  // Once an idea is applied the last width is kept, so the strip doesn't jump before new ideas
  // come. Otherwise 3 ideas ask for 3 * 172 + 12 = 528, while 1 asks for 184 and is raised to 208.
  const wanted = state === "applied" ? keptWidth : clamp((CARD_WIDTH + GAP) * ideas.length + GAP, NARROWEST, WIDEST);
  // Setting state while rendering makes React render again at once. It ends there, because wanted
  // then equals keptWidth.
  if (wanted !== keptWidth) setKeptWidth(wanted);
  // The limit of the editor's area is applied only here and not stored, so the strip widens again
  // when the area does.
  const width = Math.min(wanted, area.width);
  // Looked up among the current ideas by identity, so one from an earlier delivery is no longer
  // previewed after new ones have arrived.
  const previewed = open ? ideas.find((idea) => idea === pointedAt) : undefined;
  // Only an object is a finished result; in the other states an empty list doesn't mean that there
  // are no ideas.
  const hasNone = typeof state === "object" && ideas.length === 0;
  // A slide that is missing or has no children hides everything as well, whatever the state is.
  const hidden = !slide?.children.length || hasNone;
  const hasApplied = useRef(false);
  // Remembers that an idea was taken until the strip is closed and the state has moved on. This
  // effect must stand before the next one, which reads the ref in the same pass.
  useEffect(() => {
    if (state === "applied") hasApplied.current = true;
    else if (!open) hasApplied.current = false;
  }, [state, open]);
  // Only an empty result is explained to the user. A strip hidden because its slide is empty
  // closes without a message.
  useEffect(() => {
    if (!hidden || !open) return;
    // Else the slide would go on making room for a strip that isn't there.
    dispatch(["popover/close", "suggestions"]);
    // Whoever has taken the only one knows.
    if (hasNone && !hasApplied.current)
      dispatch(["alerts/show", { type: "error", id: NONE, message: t("ideas/none"), timeout: 4000 }]);
  }, [hidden, open, hasNone]);
  // Has to stay below all hooks, since React needs them called in the same order in every render.
  if (hidden) return null;

  function preview(idea: Suggestion | undefined): void {
    // Pointer moves bring the same idea again and again, so the event goes out only for a change,
    // including the change to no preview.
    if (idea !== previewed) dispatch(["suggestions/previewed", templateId]);
    setPointedAt(idea);
  }

  // The corner is half the canvas's size, the way from its middle to its edge: 960 by 540 gives
  // 480px 270px.
  return (
    <>
      {previewed && <CanvasPreview slide={previewed.slide} position={previewed.info.position} />}
      <div
        className={classes("layout-ideas", held && !open && "closing")}
        style={{ "--slide-corner": `${canvas.width / 2}px ${canvas.height / 2}px` } as Style}
      >
        <NamedPopover
          name="suggestions"
          className="slide-suggestions-picker-wrapper"
          targetClassName="inline-editor"
          trigger={<HintLabel />}
          align="center"
          vertical="top"
          offsetY={0}
          width={width}
          height={146}
          padding={false}
          reverse
          onOpen={() => {
            // A text that is being edited is stored first.
            dispatch(["editor/clear-selection"]);
            dispatch(["suggestions/opened", templateId]);
          }}
          onClose={() => {
            // Otherwise the idea pointed at last would be previewed as soon as the strip opens
            // again, if it is still among the ideas.
            setPointedAt(undefined);
            dispatch(["alerts/close", OUTDATED]);
            dispatch(["suggestions/closed", templateId]);
          }}
          content={
            <section ref={alertsAbove}>
              <StripHeader compact={width <= NARROWEST} />
              {typeof state === "object" ? (
                <StripScroller count={ideas.length}>
                  <SuggestionCards delivery={state} manager={manager} previewed={previewed} onPreview={preview} />
                </StripScroller>
              ) : (
                <div className="strip-waiting" role="status" aria-label={t("ideas/looking")}>
                  <Spinner />
                </div>
              )}
            </section>
          }
        />
      </div>
    </>
  );
};

/** The button below the slide and the strip that it opens; nothing until the template's slides are here. */
export const LayoutIdeas: View<{ templateId: DocumentId }> = ({ templateId }) => {
  // The current template can be none or another one for a while. Until the ids agree, neither the
  // button nor the modal is rendered.
  const loaded = useSub("templates/current-template")?.id === templateId;
  const offline = useSub("app/offline");
  // Being offline holds the loading back, and as offline is a dependency, it is tried again when
  // the connection returns.
  useEffect(() => {
    // Nobody has asked for ideas yet, so a failure isn't said.
    if (!loaded && !offline) loadTemplate(templateId).catch(() => {});
  }, [templateId, loaded, offline]);
  return (
    loaded && (
      <>
        <SuggestionsPopover templateId={templateId} />
        <FeedbackModal />
      </>
    )
  );
};
