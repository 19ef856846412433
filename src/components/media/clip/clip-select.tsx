/*
 * Lets the presenter choose which recording the current slide shows, or none. The button shows the
 * current clip, and the popover lists the slide's clips from useSlideClips, so takes still held
 * for upload appear beside stored ones. No choice is kept here: clicks go to functions that get
 * the shared studio, and the result comes back through the current prop and the hooks.
 */
import { clipSegment } from "app/media/clip/core";
import { clipPosterUrl } from "app/media/clip/fx";
import { t } from "app/media/clip/texts";
import { Button, IconButton } from "components/kit/controls/button/views";
import { Spinner } from "components/kit/display/spinner/views";
import { SvgIcon } from "components/kit/icon/views";
import { Item, NamedPopover } from "components/kit/overlays/popover/views";
import { useSlideClips } from "components/media/clip/hooks";
import { newTake } from "components/media/clip/navigation";
import { deleteClip, removeClip, selectClip } from "components/media/clip/questions";
import { type Clip, useStudio } from "components/media/clip/studio";
import { usePresenter } from "components/presenting/studio/navigation";
import { useResolved } from "components/slides/block/use-resolved";
import { formatDate, formatDuration } from "lib/time";
import type { View } from "views";

const POSTER_WIDTH = 96;

const dateOf = (clip: Clip) => formatDate(clip.createdAt, "date-time");

function nameOf(clip: Clip): string {
  // A clip without an upload field gets an empty object, so the failed and retry checks below
  // simply read undefined.
  const upload = "upload" in clip ? clip.upload : {};
  // Failure is tested first; otherwise a failed take with local media would be named as uploading
  // or processing.
  if (upload.failed) return t("studio/upload-failed");
  if (clip.camera.mediaKind !== "local") return dateOf(clip);
  // Without a retry count, or at 0, the take reads as processing; a count of 2 gives the uploading
  // text with 2 in it.
  return upload.retry ? t("studio/uploading", { retry: upload.retry }) : t("studio/processing");
}

const ClipLabel: View<{ clip: Clip }> = ({ clip }) => {
  const slideId = usePresenter().slide.id;
  const { camera, segments } = clip;
  // Local media has no poster URL, so the value stays undefined and the spinner shows unless the
  // upload has failed.
  const poster = useResolved([camera, slideId], () =>
    camera.mediaKind === "local" ? undefined : clipPosterUrl({ camera, segments }, { slideId, width: POSTER_WIDTH }),
  );
  // Without a segment for this slide the length is left out. The duration shown is this slide's
  // part, not the whole take's.
  const part = clipSegment(clip, slideId);
  const failed = poster.failed || ("upload" in clip && clip.upload.failed);
  return (
    <span className="clip-label">
      <span className="clip-label--poster">
        {failed ? (
          <SvgIcon name="warning" size="small" />
        ) : poster.value ? (
          <img src={poster.value} alt="" />
        ) : (
          <Spinner />
        )}
      </span>
      <span className="clip-label--name">{nameOf(clip)}</span>
      {part && (
        <span className="clip-label--length">{t("studio/length", { length: formatDuration(part.duration) })}</span>
      )}
    </span>
  );
};

/**
 * Choosing no clip calls selectClip without its third argument. A new take can be asked for only
 * when a clip is current. The trash icon beside an option passes on that clip, while the last item
 * passes on only the slide.
 */
const Options: View<{ current?: Clip }> = ({ current }) => {
  const studio = useStudio();
  const slideId = usePresenter().slide.id;
  return (
    <>
      <Item
        icon={<SvgIcon name="bg-image-empty" />}
        title={t("studio/no-clip")}
        highlight={!current}
        onClick={() => selectClip(studio, slideId)}
      />
      {useSlideClips().map((clip) => (
        <div key={clip.id} className="clip-select-option">
          <Item
            title={<ClipLabel clip={clip} />}
            highlight={clip.id === current?.id}
            onClick={() => selectClip(studio, slideId, clip)}
          />
          <IconButton
            name="trash"
            aria-label={t("studio/delete", { date: dateOf(clip) })}
            onClick={() => deleteClip(studio, clip)}
          />
        </div>
      ))}
      <div className="popover-separator" />
      <Item
        icon={<SvgIcon name="plus" />}
        title={t("studio/new-take")}
        disabled={!current}
        onClick={() => newTake(studio)}
      />
      <Item icon={<SvgIcon name="trash" />} title={t("studio/remove")} onClick={() => removeClip(studio, slideId)} />
    </>
  );
};

/** Which of its recordings the slide shows. */
export const ClipSelect: View<{ current?: Clip }> = ({ current }) => (
  <div className="clip-select">
    <span className="recorder-hint">{t("studio/clips")}</span>
    <NamedPopover
      name="studio/clips"
      className="clip-select-overlay"
      minWidth={340}
      closeOnClick
      content={<Options current={current} />}
      trigger={({ active }) => (
        <Button
          className={["dark medium has-icon-right selected-clip clip-select-button", active && "selected"]}
          testId="clip-select"
        >
          {current ? <ClipLabel clip={current} /> : t("studio/no-clip")}
          <SvgIcon name={active ? "arrow-up-small" : "arrow-down-small"} />
        </Button>
      )}
    />
  </div>
);
