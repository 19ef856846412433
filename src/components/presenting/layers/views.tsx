import { t } from "app/presenting/texts";
import { useSlideIds } from "components/presenting/kept-slide";
import { spokenTexts } from "components/presenting/layers/spoken";
import { type BlockViewProps, RenderBlock } from "components/slides/block/views";
import { type DrawnSlide, type SlideOptions, SlidePreview } from "components/slides/slide/views";
import { classes } from "headless/attributes";
import { useEventCallback } from "headless/refs";
import { slideHeight } from "model/slide-size";
import type { DocumentId, ResolvedSlide, SlideId } from "model/types";
import { startTransition, useEffect, useMemo, useState } from "react";
import type { Children, View } from "views";
import "./styles.css";

/** px cut off each side: an edge between two pixels lets the slide's ground shine through under a picture. */
const BLEED = 1;
const bleeding = { margin: `${-slideHeight(BLEED)}px ${-BLEED}px` };

/** An embedded page could be heard from behind, and is loaded anew when its slide comes anyway. */
const QuietBlock: View<BlockViewProps> = (props) => (
  <RenderBlock {...props} preview={props.hidden && props.block.type === "embed"} />
);

/** The index of a moment ago, once the present slide is on the screen. */
function useSettled(index: number): number | undefined {
  const [settled, setSettled] = useState<number>();
  useEffect(() => {
    // After the next paint: a key is to show its slide, not to wait for the one after that.
    let timer = 0;
    const frame = requestAnimationFrame(() => {
      timer = window.setTimeout(() => startTransition(() => setSettled(index)));
    });
    return () => {
      cancelAnimationFrame(frame);
      clearTimeout(timer);
    };
  }, [index]);
  return settled;
}

const Announcement: View<{ slide: ResolvedSlide; number: number; total: number }> = ({ slide, number, total }) => (
  <div className="slide-announcement" role="status" data-test-id="slide-announcement">
    {[t("player/slide-of", { number, total }), ...useMemo(() => spokenTexts(slide), [slide])].join(". ")}
  </div>
);

interface LayersProps extends Pick<SlideOptions, "width" | "backgroundLayer" | "onPlayClip"> {
  readonly documentId?: DocumentId;
  readonly slides: readonly ResolvedSlide[];
  readonly index: number;
  readonly onSlideLinkClick: (slideId: SlideId) => void;
  /** The current slide with the caller's marks. */
  readonly drawn?: DrawnSlide;
  /** Slides with the same one share their elements; the slide's id. */
  readonly currentKey?: string;
  /** The neighbours lie beside the current slide, and all are moved by so many px. */
  readonly pagedBy?: number;
}

/** One slide, with its neighbours laid out behind it: going to one of them draws nothing anew. */
export const SlideLayers: View<LayersProps> = (props) => {
  const { documentId, slides, index, drawn, currentKey, backgroundLayer, pagedBy } = props;
  const width = Math.round(props.width);
  const slideIds = useSlideIds(slides);
  const followLink = useEventCallback(props.onSlideLinkClick);
  const settled = useSettled(index);
  const around = settled === undefined ? [] : [settled - 1, settled, settled + 1];
  const current = slides[index];

  function layer(place: number): Children {
    const slide = slides[place];
    if (!slide) return null;
    const isCurrent = place === index;
    const shift = `translateX(calc(${(place - index) * 100}% + ${pagedBy}px))`;
    return (
      <div
        key={(isCurrent && currentKey) || slide.id}
        className={classes("slide-layer", isCurrent && "current")}
        data-test-id={isCurrent ? "current-slide" : undefined}
        data-document
        inert={!isCurrent}
        style={pagedBy === undefined ? undefined : { transform: shift }}
      >
        <SlidePreview
          slide={(isCurrent && drawn) || slide}
          width={width + 2 * BLEED}
          style={bleeding}
          documentId={documentId}
          slideIds={slideIds}
          presenting
          hidden={!isCurrent}
          renderBlock={QuietBlock}
          backgroundLayer={isCurrent ? backgroundLayer : undefined}
          onSlideLinkClick={followLink}
          onPlayClip={isCurrent ? props.onPlayClip : undefined}
        />
      </div>
    );
  }

  return (
    <div
      className={classes("slide-layers", pagedBy !== undefined && "paged", Boolean(pagedBy) && "dragging")}
      style={{ width, height: Math.floor(slideHeight(width)) }}
    >
      {[...new Set([...around, index])].sort((a, b) => a - b).map(layer)}
      {current && <Announcement slide={current} number={index + 1} total={slides.length} />}
    </div>
  );
};

export const SlideCounter: View<{ index: number; total: number; testId?: string }> = ({ index, total, testId }) => (
  <span className="slide-counter" data-test-id={testId}>
    <b>{index + 1}</b> / {total}
  </span>
);
