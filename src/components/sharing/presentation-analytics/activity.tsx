/*
 * Shows the visits of a link as table rows and lets a row unfold into thumbnails of the
 * presentation with the opened slides marked. Visits arrive in pages: the caller hands over the
 * first, and usePages fetches later ones by cursor. Unfolding a row mounts an AsyncLoader that
 * fetches the snapshot for the visit's seqId, and the visit's slide data is then laid over the
 * snapshot's slides by index. Rows whose tracking is not "advanced" stay folded.
 */
import type { DocumentSnapshot, ViewsPage, Visit } from "api/endpoints";
import type { AnalyticsLoaders } from "app/sharing/presentation-analytics/loaders";
import { IconButton } from "components/kit/controls/button/views";
import { CircularProgress } from "components/kit/display/progress/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { timeOfDay } from "components/sharing/format";
import { AsyncLoader, usePages } from "components/sharing/presentation-analytics/loader";
import { Table, VisitorCell } from "components/sharing/presentation-analytics/pieces";
import { t } from "components/sharing/presentation-analytics/texts";
import { SlideThumbnail } from "components/slides/slide/views";
import { classes } from "headless/attributes";
import { resolveDocument } from "model/entities/read";
import { useCallback, useMemo, useState } from "react";
import { useSub } from "store/views";
import type { View } from "views";

const VisitedSlides: View<{ visit: Visit; snapshot: DocumentSnapshot }> = ({ visit, snapshot }) => {
  const documentId = useSub("document/current-id") ?? "";
  // The slides come from the snapshot's entities, not from the document open in the editor,
  // because the visit's data refers to positions in that snapshot. If nothing resolves for the id,
  // slides is undefined and the list stays empty.
  const slides = useMemo(() => resolveDocument(snapshot.data.entities, documentId)?.slides, [snapshot, documentId]);
  return (
    <ol className="presentation-analytics-v2--slide-previews" aria-label={t("link/details")}>
      {slides?.map((slide, index) => {
        // Looked up by zero-based position; a slide without an entry counts as not opened. With
        // slides { 0: [a, b], 2: [c] } the first thumbnail reports two openings and the time a,
        // the second none, and the third one opening at c.
        const opens = visit.slides[index] ?? [];
        const [first] = opens;
        const fate = first === undefined ? t("link/not-opened") : t("link/opened", { count: opens.length });
        return (
          <Tooltip
            key={slide.id}
            title={first === undefined ? undefined : fate}
            label={first === undefined ? fate : t("link/first-opened", { time: timeOfDay(first) })}
          >
            <li
              className={classes("presentation-analytics-v2--lazy-slide-thumbnail", first !== undefined && "visited")}
              aria-label={`${t("link/slide", { number: index + 1 })}: ${fate}`}
            >
              <SlideThumbnail slide={slide} width={96} scrollRoot=".presentation-analytics-v2--content" />
              <span className="presentation-analytics-v2--slide-number">
                {index + 1}
                {first !== undefined && <SvgIcon name="eye-active" size="small" />}
              </span>
            </li>
          </Tooltip>
        );
      })}
    </ol>
  );
};

const Progress: View<{ visit: Visit }> = ({ visit: { tracking, slides, slideCount } }) => {
  // There is one key per slide with an entry, so two keys and a slideCount of 8 show as 2/8 with
  // the ring at 25. A slideCount of 0 puts the ring at 0 instead of dividing by zero.
  const opened = Object.keys(slides).length;
  // A dash, because 0 would read as a visit in which no slide was opened.
  if (tracking === "basic") return <span title={t("link/not-counted")}>—</span>;
  return (
    <div className="activity-table--progress-wrapper">
      <CircularProgress progress={slideCount > 0 ? (100 * opened) / slideCount : 0} width={20} />
      {opened}/{slideCount}
    </div>
  );
};

const VisitRow: View<{ visit: Visit; snapshot: AnalyticsLoaders["snapshot"] }> = ({ visit, snapshot }) => {
  const [expanded, setExpanded] = useState(false);
  // AsyncLoader starts over when it is given another function, so without the memo a re-render of
  // an open row would ask for the snapshot again.
  const load = useCallback(() => snapshot(visit.seqId), [snapshot, visit.seqId]);
  // Gates the arrow, the hover style and the click together: without it, hasSlides && !expanded
  // stays false. The arrow button has no handler of its own and relies on its click bubbling up to
  // the row.
  const hasSlides = visit.tracking === "advanced";
  return (
    <>
      <tr
        className={classes(expanded && "active", hasSlides && "is-hoverable")}
        onClick={() => setExpanded(hasSlides && !expanded)}
      >
        <td>
          <div className="activity-table--visitor">
            {hasSlides ? (
              <IconButton
                name={expanded ? "arrow-up-small" : "arrow-down-small"}
                className="small"
                aria-label={t("link/details")}
                aria-expanded={expanded}
              />
            ) : (
              <span className="activity-table--arrow-placeholder" />
            )}
            <VisitorCell visit={visit} />
          </div>
        </td>
        <td>
          <Progress visit={visit} />
        </td>
        <td>{visit.location}</td>
      </tr>
      {expanded && (
        <tr className="presentation-analytics-v2--table--full-row">
          <td colSpan={3}>
            <AsyncLoader load={load}>{(seen) => <VisitedSlides visit={visit} snapshot={seen} />}</AsyncLoader>
          </td>
        </tr>
      )}
    </>
  );
};

interface Props {
  readonly linkId: string;
  readonly first: ViewsPage<Visit>;
  readonly loaders: AnalyticsLoaders;
}

/** A link's visits, each of which unfolds into the presentation as it was then. */
export const ActivityTable: View<Props> = ({ linkId, first, loaders }) => {
  // loaders.visits answers with more than the list, so the callback unwraps visits to give
  // usePages the page it expects.
  const { entries, footer } = usePages(first, async (cursor) => (await loaders.visits({ linkId, cursor })).visits);
  return (
    <Table
      className="presentation-analytics-v2--managed-link--activity-table"
      columns={[
        [t("column/visitor"), 50],
        [t("column/progress"), 20],
        [t("column/place"), 30],
      ]}
      footer={footer}
    >
      {entries.map((visit) => (
        <VisitRow key={visit.id} visit={visit} snapshot={loaders.snapshot} />
      ))}
    </Table>
  );
};
