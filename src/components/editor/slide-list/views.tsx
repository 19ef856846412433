import { t } from "app/services/l10n";
import { useVirtualList } from "components/kit/hooks";
import { SvgIcon } from "components/kit/icon/views";
import { ScaledBox } from "components/slides/slide/scaled";
import { SlideContainer } from "components/slides/slide/views";
import { classes } from "headless/attributes";
import { REFERENCE_WIDTH } from "lib/geometry";
import { clamp } from "lib/number";
import type { SlideId } from "model/types";
import { type KeyboardEvent, useEffect, useEffectEvent, useId } from "react";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

const ROW_HEIGHT = 90;
const THUMBNAIL_WIDTH = 128;
const KEY_STEPS: Readonly<Record<string, number>> = {
  ArrowUp: -1,
  ArrowLeft: -1,
  ArrowDown: 1,
  ArrowRight: 1,
  PageUp: -5,
  PageDown: 5,
  Home: Number.NEGATIVE_INFINITY,
  End: Number.POSITIVE_INFINITY,
};

interface RowProps {
  readonly id: string;
  readonly slideId: SlideId;
  readonly index: number;
  readonly count: number;
  readonly current: boolean;
  readonly onSelect: (slideId: SlideId) => void;
}

const Row: View<RowProps> = ({ id, slideId, index, count, current, onSelect }) => {
  const skipped = useSub("slide/resolved", slideId)?.visibility === "hidden";
  const number = index + 1;
  return (
    // biome-ignore lint/a11y/useFocusableInteractive lint/a11y/useKeyWithClickEvents: the list keeps the focus and takes the keys
    <div
      id={id}
      role="option"
      aria-selected={current}
      aria-posinset={number}
      aria-setsize={count}
      aria-label={t(skipped ? "slide-list/skipped-slide" : "slide-list/slide", { number })}
      className={classes("slide-item", current && "current", skipped && "skip-slide")}
      data-test-id="slide-item"
      style={{ top: index * ROW_HEIGHT }}
      onClick={() => onSelect(slideId)}
    >
      <span className="slides-number">{number}</span>
      <div className="slides-item">
        <ScaledBox width={THUMBNAIL_WIDTH} preview>
          <SlideContainer slideId={slideId} width={REFERENCE_WIDTH} preview disableClick />
        </ScaledBox>
        {skipped && <SvgIcon name="hidden-eye" size="small" className="slide-skipped-icon" />}
      </div>
    </div>
  );
};

/** Thumbnails of the open document's slides; only those in sight are drawn. */
export const SlideList: View<{
  slideIds: readonly SlideId[];
  currentId?: SlideId;
  onSelect: (slideId: SlideId) => void;
}> = ({ slideIds, currentId, onSelect }) => {
  const listId = useId();
  const count = slideIds.length;
  const { items, outerRef, innerRef, scrollToItem } = useVirtualList({
    itemCount: count,
    itemSize: ROW_HEIGHT,
    overscan: 2,
  });
  const currentIndex = slideIds.indexOf(currentId ?? "");
  const reveal = useEffectEvent((index: number) => scrollToItem({ index, align: "auto" }));
  useEffect(() => {
    if (currentIndex >= 0) reveal(currentIndex);
  }, [currentIndex]);

  function onKeyDown(event: KeyboardEvent): void {
    const step = KEY_STEPS[event.key];
    if (step === undefined || event.altKey || event.ctrlKey || event.metaKey) return;
    event.preventDefault();
    event.stopPropagation();
    const target = slideIds[clamp(currentIndex + step, 0, count - 1)];
    if (target && target !== currentId) onSelect(target);
  }

  return (
    <div
      ref={outerRef}
      className="slide-list"
      role="listbox"
      tabIndex={0}
      aria-label={t("slide-list/label")}
      aria-activedescendant={items.some(({ index }) => index === currentIndex) ? listId + currentId : undefined}
      onKeyDown={onKeyDown}
    >
      <div ref={innerRef} className="slide-list-rows" style={{ height: count * ROW_HEIGHT }}>
        {items.map(({ index }) => {
          const slideId = slideIds[index];
          return (
            slideId && (
              <Row
                key={slideId}
                id={listId + slideId}
                slideId={slideId}
                index={index}
                count={count}
                current={index === currentIndex}
                onSelect={onSelect}
              />
            )
          );
        })}
      </div>
    </div>
  );
};
