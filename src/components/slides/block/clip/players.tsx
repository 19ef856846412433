/*
 * Shows clips from three kinds of source: a recording whose caller states what it wants through
 * props, a presentation clip whose element is driven from outside through a ref, and a live camera
 * stream. The first two share a hook that attaches the source and turns media events into loading
 * and failed flags. Those flags decide between spinner, placeholder and the button over the video.
 * For a recording, wishes go down as props and what really happened comes back through the
 * element's events.
 */
import { clipVideoUrl } from "app/media/clip/fx";
import { t } from "app/services/l10n";
import { withFreshToken } from "app/slides/media/sources";
import { Spinner } from "components/kit/display/spinner/views";
import { SvgIcon } from "components/kit/icon/views";
import type { ClipPlayback, PlayerClip } from "components/slides/block/clip/types";
import { CoverImage, MediaPlaceholder } from "components/slides/block/media";
import { useResolved } from "components/slides/block/use-resolved";
import { classes } from "headless/attributes";
import { useWindow } from "headless/window";
import { mediaAddress } from "lib/media";
import { attachStream, play } from "lib/media/dom";
import { SECOND } from "lib/time";
import type { ClipEntity, ClipPoster } from "model/types";
import { useEffect, useRef, useState } from "react";
import type { RefObject, Style, View } from "views";

/**
 * Attaches src to the element and follows its loading. The caller must spread events on that same
 * video element, or the state stays at loading.
 */
function useStream(ref: RefObject<HTMLVideoElement>, src: string | undefined) {
  const [state, setState] = useState<"loading" | "ready" | "failed">("loading");
  useEffect(() => {
    // A new source starts afresh, so a failure of the previous one doesn't stick.
    setState("loading");
    return ref.current && src ? attachStream(ref.current, src, withFreshToken) : undefined;
  }, [ref, src]);
  const ready = () => setState("ready");
  return {
    loading: state === "loading",
    failed: state === "failed",
    events: {
      onCanPlay: ready,
      onCanPlayThrough: ready,
      onError: () => setState("failed"),
      // Waiting after an error must not hide the failure behind a spinner. A later canplay still
      // leads out of it.
      onWaiting: () => setState((now) => (now === "failed" ? now : "loading")),
    },
  };
}

/** It covers the video element, which stays for the next source and for whoever drives it. */
const missingClip = <MediaPlaceholder icon="recording-block-outline-medium" className="clip-missing" />;

/** While the video is to be seen it lies under it: black would show until the first frame has come. */
const Poster: View<{ url?: string; covers: boolean }> = ({ url, covers }) =>
  url && <CoverImage className={classes("clip-poster", !covers && "under-video")} src={url} />;

/** Only a wait that lasts is shown. */
const LateSpinner: View = () => (
  <div className="player-v2-loading appear-after" style={{ "--delay": "2s" } as Style}>
    <Spinner className="white loading-indicator" />
  </div>
);

/**
 * The button spans the video and stays clickable when bare; just the icon is left out.
 */
export const ToggleOverlay: View<{ playing: boolean; bare?: boolean; className?: string; onClick: () => void }> = ({
  playing,
  bare,
  className,
  onClick,
}) => {
  // Undoes pinch zoom for the icon: at a zoom of 2 it is scaled by 0.5 and keeps its size on the
  // screen.
  const zoom = useWindow().visualViewport?.scale ?? 1;
  return (
    <button
      type="button"
      className={classes("clip-video-overlay", playing ? "playing" : "paused", className)}
      aria-label={t(playing ? "video/pause" : "video/play")}
      onClick={(event) => {
        // Keeps the click from handlers further up, which would otherwise act on it as well.
        event.stopPropagation();
        onClick();
      }}
    >
      {!bare && (
        <div
          className="clip-video-button clip-center-responsive icon-wrapper"
          style={{ transform: `scale(${1 / zoom})` }}
        >
          <SvgIcon name={playing ? "pause-medium-outline" : "play-medium-filled"} className="white" />
        </div>
      )}
    </button>
  );
};

/**
 * Seeks at once for a source that is loaded, and once more at the first canplay for one that is
 * still coming and may not keep the early position. The returned function drops a listener that
 * has not fired, so an old target can't override a newer one.
 */
function seekNowAndWhenReady(video: HTMLVideoElement, time: number): () => void {
  const seek = () => {
    // Takes ms: 1500 becomes 1.5 seconds.
    video.currentTime = time / SECOND;
  };
  seek();
  video.addEventListener("canplay", seek, { once: true });
  return () => video.removeEventListener("canplay", seek);
}

export const RecordedClip: View<ClipPlayback & { poster?: ClipPoster; posterUrl?: string }> = (props) => {
  const { src, status, seekTo, playbackRate = 1, poster, hideOverlay, onPlay, onPause, onTimeUpdate, onEnded } = props;
  const ref = useRef<HTMLVideoElement>(null);
  // Stands before the effects below because effects run in order: the source is attached before
  // anything seeks or plays.
  const { loading, failed, events } = useStream(ref, src);
  const playing = status === "playing";
  const posterUrl = props.posterUrl ?? (poster?.type === "image" ? mediaAddress(poster.url) : undefined);

  // Compared with undefined because 0 is a real target. The same value passed again doesn't seek
  // again.
  useEffect(
    () => (ref.current && src && seekTo !== undefined ? seekNowAndWhenReady(ref.current, seekTo) : undefined),
    [src, seekTo],
  );
  useEffect(() => {
    // Loading a source sets the rate back to the default one.
    if (ref.current) Object.assign(ref.current, { playbackRate, defaultPlaybackRate: playbackRate });
  }, [playbackRate]);
  // Depends on src too, so that a new source takes up the wanted state. An absent status counts as
  // paused.
  useEffect(() => {
    if (!ref.current || !src) return;
    if (playing) play(ref.current);
    else ref.current.pause();
  }, [src, playing]);

  // The element's events tell the caller, whoever started or stopped it.
  const toggle = () => ref.current && (playing ? ref.current.pause() : play(ref.current));
  // The pause that comes with the end is held back, as onEnded reports it. Time updates during a
  // seek are dropped, so the caller doesn't hear positions it has just left. While loading, the
  // overlay stays as a bare button, so a click still works.
  return (
    <div className={classes("clip-video", status)} data-test-id="clip-video">
      <video
        {...events}
        ref={ref}
        id="narrative-video"
        playsInline
        autoPlay={playing}
        // An event that has been overtaken would have the caller undo the later wish, and that again, for ever.
        onPlay={({ currentTarget }) => currentTarget.paused || onPlay?.()}
        onPause={({ currentTarget }) => currentTarget.paused && !currentTarget.ended && onPause?.()}
        onEnded={onEnded}
        onTimeUpdate={({ currentTarget }) =>
          currentTarget.seeking || onTimeUpdate?.(currentTarget.currentTime * SECOND)
        }
      />
      <Poster url={posterUrl} covers={!playing} />
      {loading && !hideOverlay && <LateSpinner />}
      {failed ? missingClip : <ToggleOverlay playing={playing} bare={hideOverlay || loading} onClick={toggle} />}
    </div>
  );
};

/**
 * Never calls play or pause itself: clicks go to onTogglePause, and whoever holds videoRef moves
 * the element.
 */
export const PresentationClip: View<PlayerClip & { clip: ClipEntity; posterUrl?: string }> = (props) => {
  const { clip, posterUrl, videoRef, paused, atStart, chromeless, onTogglePause } = props;
  const address = useResolved(clip.camera, () => clipVideoUrl(clip));
  const stream = useStream(videoRef, address.value);
  // Either the address can't be resolved or the stream can't be played. While the address is still
  // being resolved, the stream counts as loading.
  const failed = address.failed || stream.failed;
  return (
    <div className="clip-video">
      <video {...stream.events} ref={videoRef} data-test-id="clip-video" playsInline autoPlay={!paused} />
      <Poster url={posterUrl} covers={paused && atStart} />
      {failed && missingClip}
      {!failed && stream.loading && <LateSpinner />}
      {!failed && !stream.loading && (
        <ToggleOverlay
          playing={!paused}
          bare={chromeless}
          className={chromeless ? undefined : "player-version"}
          onClick={onTogglePause}
        />
      )}
    </div>
  );
};

export const LiveCamera: View<{ stream: MediaStream }> = ({ stream }) => {
  const ref = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    const video = ref.current;
    if (!video) return;
    // A stream is an object, not an address, so it has to be set as a property on the element.
    video.srcObject = stream;
    // Lets go of the stream without stopping its tracks; ending the camera is left to the stream's
    // owner.
    return () => {
      video.srcObject = null;
    };
  }, [stream]);
  // Muted, so that the speaker doesn't hear themselves and browsers allow it to start without a
  // click.
  return <video ref={ref} className="clip-camera" autoPlay playsInline muted />;
};
