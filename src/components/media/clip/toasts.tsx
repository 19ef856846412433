/*
 * Shows the studio's messages in one stack: the notice held in the studio's state, and a warning
 * worked out from the state of microphone and camera. Closing the notice clears it for whoever
 * shares the studio, while closing the warning only hides it here.
 */
import { t } from "app/media/clip/texts";
import { IconButton } from "components/kit/controls/button/views";
import { type MediaState, useStudio, useStudioState } from "components/media/clip/studio";
import { entry } from "lib/config";
import { useState } from "react";
import type { Children, View } from "views";

const Toast: View<{ title: string; children?: Children; onClose: () => void }> = ({ title, children, onClose }) => (
  <div className="no-audio-warning-toast" role="alert">
    <div>
      <b>{title}</b>
      {children}
    </div>
    <IconButton name="close" size="small" aria-label={t("common/close")} onClick={onClose} />
  </div>
);

/** A blocked device is told rather than a missing one. */
function warningText({ audio, video }: MediaState["warnings"]): string | undefined {
  // A block on either device wins; otherwise the first device that has a warning gives the level.
  // With audio missing and video blocked, the level is "blocked", audio differs from it, and the
  // key becomes "studio/blocked/video".
  const level = [audio, video].includes("blocked") ? "blocked" : (audio ?? video);
  return level && t(`studio/${level}/${audio === video ? "both" : audio === level ? "audio" : "video"}`);
}

const DeviceWarning: View<{ text: string }> = ({ text }) => {
  // Lasts as long as the text does: StudioToasts uses the text as key, so a different warning
  // mounts afresh and shows even if the former was closed.
  const [hidden, setHidden] = useState(false);
  return (
    !hidden && (
      <Toast title={t("studio/cannot-record")} onClose={() => setHidden(true)}>
        <p>{text}</p>
        <a className="link" href={new URL("recording", entry("help_center_uri")).href} target="_blank" rel="noreferrer">
          <b>{t("studio/troubleshooting")}</b>
        </a>
      </Toast>
    )
  );
};

export const StudioToasts: View<{ showsWarnings: boolean }> = ({ showsWarnings }) => {
  const studio = useStudio();
  const notice = useStudioState((state) => state.notice);
  const warning = useStudioState((state) => warningText(state.media.warnings));
  return (
    <div className="studio-toasts">
      {notice && (
        <Toast title={t(`studio/${notice}`)} onClose={() => studio.change({ notice: undefined })}>
          <p>{t(`studio/${notice}-advice`)}</p>
        </Toast>
      )}
      {showsWarnings && warning && <DeviceWarning key={warning} text={warning} />}
    </div>
  );
};
