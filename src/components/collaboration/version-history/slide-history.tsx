/*
 * Lets one go through the versions of a single slide and paste an earlier one as a new slide.
 * `SlideHistory` fetches the list of versions and passes it to `Versions`, which holds the chosen
 * one, fetches its entities and gives them to `Version` to draw. The latest version is never
 * fetched: it is the slide as the store has it. Both requests go through `useLastAnswer`, so quick
 * moves of the slider don't pile up requests, and the former answer stays in view until the next.
 */
import type { SlideVersion } from "api/endpoints";
import type { SeqId } from "api/ids";
import { t } from "app/collaboration/version-history/texts";
import { request } from "app/services/api-client";
import { endMeasures } from "app/services/performance";
import { slideFonts } from "app/slides/fonts/core";
import { useLastAnswer } from "components/collaboration/version-history/answer";
import { Author, Waiting } from "components/collaboration/version-history/pieces";
import { VersionSlider } from "components/collaboration/version-history/slider";
import { Button } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { useSlideFonts } from "components/slides/font-picker/use-slide-fonts";
import { SlidePreview } from "components/slides/slide/views";
import { formatDate } from "lib/time";
import { resolveSlide } from "model/presentation/core";
import { slideHeight } from "model/slide-size";
import type { DocumentId, EntityMap, SlideId } from "model/types";
import { useEffect, useMemo, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

interface Place {
  readonly documentId: DocumentId;
  readonly slideId: SlideId;
}

/** The slide as it was in `earlier`; without that, as it is. */
const Version: View<Place & { width: number; earlier?: EntityMap }> = ({ documentId, slideId, width, earlier }) => {
  const order = useSub("slides/numbered-ids");
  // Subscribed to even when `earlier` is given, as hooks can't be skipped; it is also what is seen
  // until the first earlier version has come.
  const present = useSub("slide/resolved", slideId);
  // Resolving goes through the entities of a whole version, so it is redone only when one of these
  // changes, not at each render.
  const slide = useMemo(
    () => (earlier ? resolveSlide(earlier, slideId, order) : present),
    [earlier, slideId, order, present],
  );
  const families = useSub("fonts/workspace-families");
  // Called with an empty list when there is no slide, since the hook must run at every render.
  useSlideFonts(slide ? slideFonts(slide, families) : []);
  return slide && <SlidePreview slide={slide} width={width} documentId={documentId} preview disableClick />;
};

/** Oldest first. */
async function fetchVersions(documentId: DocumentId, slideId: SlideId): Promise<readonly SlideVersion[]> {
  const { versions } = await request({ path: "/fetch-slide-versions", params: { documentId, slideId } });
  // The answer is grouped by editor, with ids and times in step: [A, [3, 9], [t3, t9]] and [B,
  // [5], [t5]] become 3 by A, 5 by B, 9 by A. The sort is needed because the groups overlap in
  // time; it works on the new array from `flatMap`, not on the answer.
  return versions
    .flatMap(([editorId, seqIds, times]) =>
      seqIds.map((seqId, index) => ({ seqId, editorId, createdAt: times[index] ?? 0 })),
    )
    .sort((one, other) => one.seqId - other.seqId);
}

const InfoLine: View<{ versions: readonly SlideVersion[]; index: number }> = ({ versions, index }) => {
  // Undefined for an index of -1, when the list is empty or lacks the chosen version; the line
  // then stays empty but keeps its place.
  const version = versions[index];
  // Three versions read first, changed, last. A single one is both first and last, and the check
  // for index 0 below makes it the first.
  const label = index === versions.length - 1 ? "last" : "changed";
  return (
    <div className="slide-history-version-info-line" data-test-id="version-info">
      {version && (
        <>
          {t(`history/${index === 0 ? "first" : label}`)}
          <Author editorId={version.editorId} />
          <time className="slide-history-version-info-line-date">{formatDate(version.createdAt, "date-time")}</time>
        </>
      )}
    </div>
  );
};

const Versions: View<Place & { width: number; versions: readonly SlideVersion[] }> = ({
  width,
  versions,
  ...place
}) => {
  // Nothing stands for the last, also when a colleague adds another.
  const [seqId, setSeqId] = useState<SeqId>();
  const last = versions.length - 1;
  // The choice is kept by id and its index looked up anew, so a version added to the list doesn't
  // shift it.
  const index = seqId === undefined ? last : versions.findIndex((version) => version.seqId === seqId);
  // The key is undefined while the last version is chosen, and then nothing is asked; the 0 only
  // satisfies the type.
  const earlier = useLastAnswer(seqId?.toString(), () =>
    request({ path: "/fetch-slide-version", params: { ...place, seqId: seqId ?? 0 } }),
  );
  // Back at the last version this is dropped at once, though the hook still holds its value.
  // Between two earlier versions the former one stays until the new one arrives, which spares the
  // preview a blank.
  const entities = seqId === undefined ? undefined : earlier.value?.entities;
  useEffect(() => endMeasures("history-shown"), []);
  return (
    <>
      <div className="slide-history-slide-wrapper" style={{ gridTemplateColumns: width }}>
        <div className="slide-history-slide" style={{ height: slideHeight(width) }}>
          {earlier.failed ? <Waiting {...earlier} /> : <Version {...place} width={width} earlier={entities} />}
        </div>
        <InfoLine versions={versions} index={index} />
      </div>
      <div className="modal-footer">
        {last > 0 ? (
          <VersionSlider
            versions={versions}
            index={index}
            onChange={(chosen) => setSeqId(chosen === last ? undefined : versions[chosen]?.seqId)}
          />
        ) : (
          <div className="versioning-footer-note">
            <SvgIcon name="info" />
            {t("history/only-version")}
          </div>
        )}
        <Button
          className="big action"
          testId="paste-as-new-slide-button"
          title={t("history/paste")}
          disabled={seqId === undefined || earlier.failed}
          aria-busy={seqId !== undefined && !earlier.isCurrent && !earlier.failed}
          onClick={() => entities && dispatch(["version-history/paste-as-new-slide", place.slideId, entities])}
        >
          {t("history/paste")}
        </Button>
      </div>
    </>
  );
};

export const SlideHistory: View<Place & { height: number; onAllSlides: () => void }> = ({
  documentId,
  slideId,
  height,
  onAllSlides,
}) => {
  // 0 for a slide that has no number, be it skipped or gone.
  const number = useSub("slides/numbered-ids").indexOf(slideId) + 1;
  // Still in the document but without a number means skipped; not in the document any more means
  // gone.
  const unnumbered = useSub("document/slide-ids").includes(slideId) ? "skipped-slide" : "gone-slide";
  // Asks again whenever the sequence id moves on. `finally` ends the measure on failure too, and
  // passes the outcome through to the hook.
  const answer = useLastAnswer(String(useSub("version-history/seq-id")), () =>
    fetchVersions(documentId, slideId).finally(() => endMeasures("history-loaded")),
  );
  // The width follows from the height of the modal at 16:9: a height of 691 leaves 540, which
  // makes 960, less 48 is 912. It is positive only for heights above 178.
  const width = (16 / 9) * (height - 151) - 48;
  return (
    <>
      <nav className="slide-history-breadcrumbs">
        <Button className="small transparent" onClick={onAllSlides}>
          {t("history/all-slides")}
        </Button>
        <SvgIcon name="arrow-right-small" size="small" />
        <span className="slide-history-breadcrumb">
          {number > 0 ? t("history/slide", { slide_number: number }) : t(`history/${unnumbered}`)}
        </span>
      </nav>
      {answer.value ? (
        <Versions documentId={documentId} slideId={slideId} width={width} versions={answer.value} />
      ) : (
        <Waiting {...answer} />
      )}
    </>
  );
};
