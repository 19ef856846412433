/*
 * Shows the layouts as slide cards under a row of category filters, with a footer that leads to
 * support. `LayoutsView` asks for the layouts once when it mounts, reads them from the store and
 * keeps the chosen category in local state. The chosen category narrows the cards on the client,
 * without another request. Loading, failure and retry are shown inside the same frame as the
 * cards.
 */
import { layoutCategories } from "app/templates/slide-picker/core";
import { IconButton } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { SvgIcon } from "components/kit/icon/views";
import { TemplateFailure } from "components/templates/pieces";
import { LoadingCards, SlideCardList } from "components/templates/slide-picker/cards";
import { ContentFrame, change } from "components/templates/slide-picker/frame";
import { t } from "components/templates/texts";
import { classes } from "headless/attributes";
import { entry } from "lib/config";
import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const categoryLabel = (category: string) => category.charAt(0).toUpperCase() + category.slice(1);
const fetchLayouts = () => dispatch(["slide-picker/prepare"]);

interface FiltersProps {
  readonly categories: readonly string[];
  /**
   * Undefined stands for all categories, here and in `onSelect`.
   */
  readonly selected?: string;
  readonly onSelect: (category?: string) => void;
}

const Filters: View<FiltersProps> = ({ categories, selected, onSelect }) => {
  const row = useRef<HTMLDivElement>(null);
  const [hidesStart, setHidesStart] = useState(false);
  const [hidesEnd, setHidesEnd] = useState(false);
  function measure(): void {
    // Without a mounted row all three are 0, so neither arrow shows.
    const { scrollLeft = 0, scrollWidth = 0, clientWidth = 0 } = row.current ?? {};
    setHidesStart(scrollLeft > 0);
    // With 600 px of content in a row of 400, scrolled by 150, 50 px are left and the end arrow
    // shows. A rest of up to 1 px counts as the end, since scroll positions can be fractional.
    setHidesEnd(scrollWidth - clientWidth - scrollLeft > 1);
  }
  // It has no dependency list, so it measures after each render and before the paint, which also
  // catches new categories. Setting an unchanged boolean doesn't render again, so this settles.
  useLayoutEffect(measure);
  // Scrolls by one visible width. The arrows stay out of the tab order, as the category buttons
  // can be reached without them.
  const arrow = (side: "left" | "right") => (
    <div className={classes("category-nav-button", side)}>
      <IconButton
        name={`arrow-${side}-small`}
        className="small"
        tabIndex={-1}
        aria-label={t(side === "left" ? "picker/earlier" : "picker/later")}
        onClick={() =>
          row.current?.scrollBy({ left: row.current.clientWidth * (side === "left" ? -1 : 1), behavior: "smooth" })
        }
      />
    </div>
  );
  return (
    <div className="category-filters">
      <div
        ref={row}
        className="category-filters-scroll"
        data-test-id="category-filters-scroll-content"
        onScroll={measure}
      >
        {[undefined, ...categories].map((category) => (
          <button
            key={category ?? ""}
            type="button"
            className={classes("category-filter", category === selected && "active")}
            aria-pressed={category === selected}
            onClick={() => onSelect(category)}
          >
            {category ? categoryLabel(category) : t("picker/all")}
          </button>
        ))}
      </div>
      {hidesStart && arrow("left")}
      {hidesEnd && arrow("right")}
    </div>
  );
};

const Footer: View = () => (
  <div className="layouts-footer">
    <SvgIcon name="info-filled" size="small" />
    {t("slides/footer")}
    {useSub("support-chat/available") ? (
      <Link href="#" onClick={() => dispatch(["support/contact"])}>
        {t("slides/footer-link")}
      </Link>
    ) : (
      <Link href={`mailto:${entry("support-email")}`} target="_blank">
        {t("slides/footer-link")}
      </Link>
    )}
  </div>
);

export const LayoutsView: View = () => {
  // Data and state are judged separately below, so layouts that are already there stay visible
  // beside a pending or failed request.
  const { state, data: layouts } = useSub("slide-picker/layouts");
  const [category, setCategory] = useState<string>();
  useEffect(fetchLayouts, []);
  function select(chosen?: string): void {
    setCategory(chosen);
    // The index counts within the filtered cards, so an old one would point at some other layout.
    change({ focusedIndex: 0 });
  }
  // `list` is made of the request's state and the category; when either changes, the frame scrolls
  // to its top.
  return (
    <ContentFrame
      list={`${state} ${category}`}
      testId="slide-picker-template-slides"
      header={<Filters categories={layoutCategories(layouts ?? [])} selected={category} onSelect={select} />}
      footer={<Footer />}
    >
      {layouts && <SlideCardList slides={layouts.filter(({ layout }) => !category || layout?.group === category)} />}
      {state === "pending" && <LoadingCards />}
      {state === "error" && <TemplateFailure title={t("slides/layouts-failed")} onRetry={fetchLayouts} />}
    </ContentFrame>
  );
};
