/*
 * Shows slides as grids of thumbnails in the version history: `PresentationHistory` those of the
 * document, to open the history of one, and `DeletedSlides` the deleted ones, to restore one. Both
 * draw with `Tile`, which spreads what it isn't asked to handle onto its button. `DeletedSlides`
 * fetches the deletions and `DeletedGrid` joins them with the unlisted slides of the store, which
 * decide what is shown; the deletions only add author, date and order.
 */
import type { SlideDeletion } from "api/endpoints";
import { t } from "app/collaboration/version-history/texts";
import { request } from "app/services/api-client";
import { endMeasures } from "app/services/performance";
import { useLastAnswer } from "components/collaboration/version-history/answer";
import { Author, Waiting } from "components/collaboration/version-history/pieces";
import { Button } from "components/kit/controls/button/views";
import { Hero } from "components/kit/display/hero/views";
import { SvgIcon } from "components/kit/icon/views";
import { SlideThumbnail } from "components/slides/slide/views";
import { classes } from "headless/attributes";
import { formatDate } from "lib/time";
import type { DocumentId, SlideId } from "model/types";
import { useEffect, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Attributes, View } from "views";

/**
 * Passed on unchanged to every `Tile`, which takes off 108 and divides by three: a modal of 1008
 * gives thumbnails 300 wide.
 */
interface GridProps {
  readonly documentId: DocumentId;
  /** Of the modal. */
  readonly width: number;
}

type TileProps = GridProps & Attributes<HTMLButtonElement> & { readonly slideId: SlideId };

/** Three in a row. */
const Tile: View<TileProps> = ({ documentId, slideId, width, className, children, ...button }) => (
  <button type="button" {...button} className={classes("versioning-overlay-slide-wrapper", className)}>
    <SlideThumbnail
      slideId={slideId}
      documentId={documentId}
      width={(width - 108) / 3}
      scrollRoot=".versioning-overlay-slides-body"
    />
    <span className="versioning-overlay-slide-label">{children}</span>
  </button>
);

/**
 * React calls a ref with the element on mount and with null on unmount, hence the `?.`. It stands
 * outside the component to stay the same function: a new one at each render would be called again
 * and take the focus back each time.
 */
const reveal = (tile: HTMLElement | null) => tile?.focus();

interface PresentationProps extends GridProps {
  /**
   * The slide to highlight and focus, so that the grid opens scrolled to where one was.
   */
  readonly lookedAt: SlideId;
  readonly onOpen: (slideId: SlideId) => void;
}

export const PresentationHistory: View<PresentationProps> = ({ lookedAt, onOpen, ...grid }) => {
  const numbered = useSub("slides/numbered-ids");
  return (
    <div className="versioning-overlay-slides-body">
      {useSub("document/slide-ids").map((slideId) => {
        // A slide without a number gives -1 + 1 = 0, which the label and the icon below take as
        // skipped.
        const number = numbered.indexOf(slideId) + 1;
        const isCurrent = slideId === lookedAt;
        return (
          <Tile
            {...grid}
            key={slideId}
            ref={isCurrent ? reveal : undefined}
            slideId={slideId}
            className={[isCurrent && "highlighted"]}
            aria-label={number > 0 ? t("history/slide", { slide_number: number }) : t("history/skipped-slide")}
            onClick={() => onOpen(slideId)}
          >
            {number > 0 ? number : <SvgIcon name="eye-off-outline" size="small" />}
            <span className="versioning-overlay-slide-action-button">
              <SvgIcon name="version-history" size="small" />
              {t("history/view")}
            </span>
          </Tile>
        );
      })}
    </div>
  );
};

/**
 * Serves both as the label of a tile and in the footer note on the selected slide.
 */
const Deletion: View<{ deletion: SlideDeletion }> = ({ deletion: { editorId, createdAt } }) => (
  <>
    <Author editorId={editorId} />
    <time className="versioning-overlay-slide-label-date">{formatDate(createdAt, "date-time")}</time>
  </>
);

const NothingDeleted: View = () => (
  <Hero
    illustration={<SvgIcon name="trash" size="big" />}
    title={t("history/nothing-deleted")}
    description={t("history/nothing-deleted-text")}
  />
);

const DeletedGrid: View<GridProps & { deletions: readonly SlideDeletion[] }> = ({ deletions, ...grid }) => {
  const title = useSub("document/title") || t("frame/untitled");
  // May outlive its slide, so it is read only through `selectedId`.
  const [chosenId, setChosenId] = useState<SlideId>();
  // What the backend hasn't heard of yet was deleted last, and comes first.
  const rank = (slideId: SlideId) => deletions.findIndex((deletion) => deletion.slideId === slideId);
  // With deletions of c and a, in that order, the slides a, b, c have the ranks 1, -1, 0 and are
  // shown as b, c, a. `toSorted` copies, which leaves the array held by the store as it is.
  const slideIds = useSub("version-history/unlisted-slides").toSorted((a, b) => rank(a) - rank(b));
  // Undefined when nothing is chosen, and also when the chosen slide has left the list, for
  // instance by being restored; the button is then disabled again.
  const selectedId = slideIds.find((id) => id === chosenId);
  // Undefined too for a selected slide the backend hasn't listed. It can still be restored: the
  // event then goes out without a deletion.
  const selected = deletions[rank(selectedId ?? "")];
  // Ends the measure once, after the first grid is on screen. It has to stay above the early
  // return, as hooks must run in the same order at every render.
  useEffect(() => endMeasures("history-shown"), []);
  if (slideIds.length === 0) return <NothingDeleted />;
  return (
    <>
      <div className="versioning-overlay-slides-body">
        {slideIds.map((slideId, index) => {
          // Missing for a slide deleted since the answer came; its tile then has no author or
          // date.
          const deletion = deletions[rank(slideId)];
          return (
            <Tile
              {...grid}
              key={slideId}
              slideId={slideId}
              className={[slideId === selectedId && "selected"]}
              aria-label={t("history/deleted-slide", { number: index + 1 })}
              aria-pressed={slideId === selectedId}
              onClick={() => setChosenId(slideId)}
            >
              {deletion && <Deletion deletion={deletion} />}
            </Tile>
          );
        })}
      </div>
      <div className="modal-footer">
        <p className="versioning-footer-note">
          {selected && t("history/deleted-by")}
          {selected && <Deletion deletion={selected} />}
          {!selectedId && (
            <span className="truncate">
              {t("history/choose-before")}
              <b>{title}</b>
            </span>
          )}
        </p>
        <Button
          className="big action"
          testId="restore-button"
          disabled={!selectedId}
          onClick={() => selectedId && dispatch(["version-history/restore-deleted-slide", selectedId, selected])}
        >
          {t("history/restore")}
        </Button>
      </div>
    </>
  );
};

export const DeletedSlides: View<GridProps> = (grid) => {
  // A new sequence id is a new key and fetches the deletions again. Meanwhile, and also if that
  // fails, `value` keeps the former answer, so the grid and the choice in it stay; `Waiting` is
  // seen only before the first answer.
  const answer = useLastAnswer(String(useSub("version-history/seq-id")), () =>
    request({ path: "/fetch-slide-deletions", params: { documentId: grid.documentId } }),
  );
  return answer.value ? <DeletedGrid {...grid} deletions={answer.value.deletions} /> : <Waiting {...answer} />;
};
