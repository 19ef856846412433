/*
 * Plays one library video with its own control strip. The playback id is first exchanged for a
 * signed stream URL; the player mounts once that URL arrives and stays hidden behind a loading
 * view until it can play through. Player events feed duration, position and playing state to the
 * strip, and the strip's seek events pause and resume the player by video id. A failure of either
 * the URL or the player ends in the retry view.
 */
import type { LibraryItems } from "app/dashboard/library/core";
import { signedStreamUrl } from "app/slides/media/videos";
import { t } from "components/dashboard/library/texts";
import { LoadFailure } from "components/kit/display/hero/views";
import { LoadingView } from "components/kit/display/spinner/views";
import { VideoControlsStrip } from "components/slides/video-controls/views";
import { Html5Video, pauseVideo, playVideo } from "components/slides/video-player/views";
import { delay } from "lib/async/promise";
import { logger } from "lib/logging";
import { useEffect, useState } from "react";
import type { View } from "views";

const log = logger("components/dashboard/library");
/**
 * Milliseconds between the first failed request for a signed URL and the second, which is the
 * last.
 */
const RETRY_MS = 100;

/**
 * Answers with an empty object while the request runs, then with either src or failed, not both.
 */
function useSignedVideoUrl(playbackId: string): { readonly src?: string; readonly failed?: boolean } {
  const [answer, setAnswer] = useState({});
  useEffect(() => {
    const controller = new AbortController();
    const { signal } = controller;
    const ask = () => signedStreamUrl({ type: "stream", playbackId, signal });
    // The catch stands before the final then, so a first failure leads to one more request, and
    // only a failure of that second chain reaches the error handler.
    ask()
      .catch(() => delay(RETRY_MS, signal).then(ask))
      .then(
        (src) => signal.aborted || setAnswer({ src }),
        (error) => {
          if (signal.aborted) return;
          log.error(`Could not get mux signed url for resource ${playbackId}`, error);
          setAnswer({ failed: true });
        },
      );
    // Aborting stops the request of a former playback id, and the signal.aborted checks above keep
    // a late answer from overwriting the state.
    return () => controller.abort();
  }, [playbackId]);
  return answer;
}

export const VideoPlayer: View<{ video: LibraryItems["video"]; onRetry: () => void }> = ({ video, onRetry }) => {
  const { id } = video;
  const { src, failed } = useSignedVideoUrl(video.playbackId);
  const [status, setStatus] = useState<"loading" | "ready" | "failed">("loading");
  // The library's stored duration fills the strip until the player reports its own.
  const [duration, setDuration] = useState(video.duration);
  const [position, setPosition] = useState(0);
  const [playing, setPlaying] = useState(false);
  const [seek, setSeek] = useState<{ readonly wasPlaying: boolean }>();
  // This return has to stay below the hooks, whose order must be the same in each render. It also
  // unmounts the player, so nothing here moves status out of "failed"; starting again is up to
  // onRetry.
  if (failed || status === "failed") return <LoadFailure description={t("library/video-failed")} onRetry={onRetry} />;

  // The playing state is saved before the pause, because the pause event sets playing to false.
  function startSeeking(): void {
    setSeek({ wasPlaying: playing });
    pauseVideo(id);
  }

  // Resumes only a video that was playing when the drag began; a paused one stays paused at the
  // new position.
  function endSeeking(): void {
    if (seek?.wasPlaying) playVideo(id);
    setSeek(undefined);
  }

  // While loading, the player is hidden rather than left out, since it must be mounted to load and
  // to report that it can play. During a seek its time updates are ignored, so they can't pull the
  // position from under the pointer, and the strip keeps showing the state from before the drag.
  return (
    <>
      <div className="library-video-player" hidden={status !== "ready"}>
        {src && (
          <Html5Video
            videoId={id}
            src={src}
            autoplay
            onPlay={() => setPlaying(true)}
            onPause={() => setPlaying(false)}
            onError={() => setStatus("failed")}
            onCanPlayThrough={() => setStatus("ready")}
            onTimeUpdate={(time) => seek || setPosition(time)}
            onDurationChange={setDuration}
          />
        )}
        <div className="video-controls-edge">
          <VideoControlsStrip
            videoId={id}
            duration={duration}
            position={position}
            playing={seek?.wasPlaying ?? playing}
            onSeekStart={startSeeking}
            onSeek={setPosition}
            onSeekEnd={endSeeking}
          />
        </div>
      </div>
      {status === "loading" && <LoadingView />}
    </>
  );
};
