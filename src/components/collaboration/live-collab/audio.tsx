/*
 * Plays the sound of the other people in a call through one audio element for each track. Playback
 * starts on mounting; if the browser refuses it for want of a click, a button appears whose press
 * tries again.
 */
import { t } from "app/collaboration/live-collab/texts";
import { reportError } from "app/services/error-reporting";
import { useTrack } from "components/collaboration/live-collab/video";
import { Button } from "components/kit/controls/button/views";
import { useWindow } from "headless/window";
import { logger } from "lib/logging";
import { useEffect, useState } from "react";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

const log = logger("components/collaboration/live-collab/audio");

/**
 * The effect plays once for each mounted player. A participant's new track has another id and so
 * another key below, which mounts a fresh player and starts it.
 */
const AudioPlayer: View<{ track: MediaStreamTrack }> = ({ track }) => {
  const ref = useTrack<HTMLAudioElement>(track);
  const [isRefused, setRefused] = useState(false);
  useEffect(() => {
    ref.current?.play().catch((error) => setRefused(error.name === "NotAllowedError"));
  }, [ref]);

  function retry(): void {
    // Hides the button at once. A second failure is reported and doesn't bring it back.
    setRefused(false);
    ref.current?.play().then(
      () => log.info("Play successful"),
      (error) => reportError("Error playing participant audio", {}, error),
    );
  }
  return (
    <>
      {/* biome-ignore lint/a11y/useMediaCaption: somebody speaking */}
      <audio ref={ref} data-test-id="participant-audio" />
      {isRefused && (
        <Button className="action error autoplay-notice" onClick={retry}>
          {t("call/autoplay")}
        </Button>
      )}
    </>
  );
};

/** What the others say; mounted for the life of the window, and heard in that one only. */
export const ParticipantsAudio: View = () => {
  // Needed to leave out one's own track, which would otherwise come back as an echo.
  const self = useSub("live-collab/own-id");
  const participants = useSub("live-collab/participants");
  // Stands after the subscriptions so that the hooks run in the same order in each window.
  if (useWindow() !== window) return null;
  return Object.entries(participants).map(
    ([clientId, { audio }]) => clientId !== self && audio && <AudioPlayer key={clientId + audio.id} track={audio} />,
  );
};
