/*
 * Arranges the studio's screens for recording, reviewing a take and showing a clip, all in the
 * same frame. `screen` selects the heading, the warnings and whether the playback bar appears,
 * while the presenter's `modules` decide on the notes and the next slide. Clicks go to functions
 * that change the studio, and the parts draw again from its state.
 */
import { t } from "app/media/clip/texts";
import { moduleShare, type PresenterSettings } from "app/presenting/speaker-view/core";
import { IconButton } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { ClipSelect } from "components/media/clip/clip-select";
import { StudioControls } from "components/media/clip/controls";
import { useCurrentClip, useSlideClips } from "components/media/clip/hooks";
import { goToNextSlide, newTake } from "components/media/clip/navigation";
import { PlaybackBar } from "components/media/clip/playback-bar";
import { requestClose } from "components/media/clip/questions";
import { StudioStage } from "components/media/clip/stage";
import { isIdle, type Screen, useStudio, useStudioState } from "components/media/clip/studio";
import { StudioToasts } from "components/media/clip/toasts";
import { usePresenter } from "components/presenting/studio/navigation";
import { NextSlideModule, PresenterNotes, Stopwatch } from "components/presenting/studio/views";
import { SECOND } from "lib/time";
import { useEffect } from "react";
import type { Style, View } from "views";

/**
 * The state counts whole seconds and the stopwatch takes milliseconds: 65 becomes 65000. While a
 * recording is being finished, its status is "stopping" and the watch shows as stopped.
 */
export const RecordingStopwatch: View = () => {
  const status = useStudioState((state) => state.status);
  const paused = status === "paused";
  return (
    <div className="recording-stopwatch">
      <Stopwatch
        time={useStudioState((state) => state.elapsedSeconds) * SECOND}
        status={paused ? "paused" : status === "started" ? "active" : "stopped"}
        before={paused ? <span className="paused-title">{t("studio/paused")}</span> : <SvgIcon name="record" />}
      />
    </div>
  );
};

const Heading: View<{ screen: Screen }> = ({ screen }) => {
  const studio = useStudio();
  const status = useStudioState((state) => state.status);
  const clip = useCurrentClip();
  const hasChoice = useSlideClips().length > 0;
  // The clip was deleted, here or by somebody else.
  useEffect(() => {
    // Runs as an effect because it changes the studio's state, which must not happen while
    // drawing. Until then the selection is drawn once without a current clip.
    if (screen === "show" && !clip) newTake(studio);
  }, [studio, screen, clip]);

  if (screen === "review") return <p className="recorder-hint">{t("studio/review")}</p>;
  if (screen === "show") return <ClipSelect current={clip} />;
  // The countdown has no time to show yet, so it falls through to the hint below.
  if (!isIdle({ status }) && status !== "starting") return <RecordingStopwatch />;
  // The choice of clips appears while nothing is going on and the slide has clips but none is
  // current. During the countdown the hint stays, even where there are clips.
  return isIdle({ status }) && hasChoice && !clip ? (
    <ClipSelect />
  ) : (
    <p className="recorder-hint">{t("studio/hint")}</p>
  );
};

export const StudioScreen: View<{ screen: Screen; settings: PresenterSettings }> = ({ screen, settings }) => {
  const studio = useStudio();
  const presenter = usePresenter();
  // In a review this set holds just the current slide, so notes and next slide disappear without a
  // check of `screen` here.
  const { modules } = presenter;
  return (
    <>
      <div className="speaker-view-top">
        <Heading screen={screen} />
        <IconButton
          name="close-recorder"
          className="large studio-close-button"
          aria-label={t("studio/close")}
          onClick={() => requestClose(studio, "button")}
        />
      </div>
      <div className="studio-middle">
        <div
          className="speaker-view-middle"
          style={{ "--stage-share": moduleShare(presenter, "current-slide") } as Style}
        >
          {modules.has("speaker-notes") && <PresenterNotes settings={settings} />}
          <StudioStage screen={screen} />
          {modules.has("next-slide") && <NextSlideModule onClick={() => goToNextSlide(studio, "button")} />}
        </div>
      </div>
      <div className="studio-bottom-left">
        <StudioToasts showsWarnings={screen === "recorder"} />
        {screen !== "recorder" && <PlaybackBar />}
      </div>
      <StudioControls screen={screen} />
    </>
  );
};
