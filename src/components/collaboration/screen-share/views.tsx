/*
 * Lays a shared screen over the canvas, at full size or minimised, for as long as the store holds
 * a share. `ScreenShareOverlay` reads the share and spreads it into `SharedScreen`, which keeps
 * only the minimised state itself; stopping goes through the store.
 */
import type { ClientId } from "api/ids";
import { t } from "app/collaboration/live-collab/texts";
import { TrackVideo } from "components/collaboration/live-collab/video";
import { Button } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { classes } from "headless/attributes";
import { useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

const SharedScreen: View<{ clientId: ClientId; track: MediaStreamTrack; mine: boolean }> = ({
  clientId,
  track,
  mine,
}) => {
  // Full size is exactly the canvas. Minimised, each side is a third plus a fixed amount: 1200 ×
  // 675 becomes 430 × 304.
  const { width, height } = useSub("canvas/size");
  // The person may be missing from the connected users, so the title needs a name to fall back on.
  const name = useSub("presence/user", clientId)?.displayName ?? t("call/somebody");
  const [minimised, setMinimised] = useState(false);
  const title = mine ? t("call/own-screen") : t("call/screen-of", { name });
  return (
    <section
      className={classes("screen-share-overlay", minimised && "minimised")}
      style={minimised ? { width: width / 3 + 30, height: height / 3 + 79 } : { width, height }}
      aria-label={title}
      data-test-id="screen-share"
    >
      <header>
        <h2 className="truncate">{title}</h2>
        <Button className="small transparent has-icon" onClick={() => setMinimised(!minimised)}>
          <SvgIcon name="player-fullscreen" className="action" />
          {t(minimised ? "call/maximize" : "call/minimize")}
        </Button>
        {mine && (
          <Button className="small error" onClick={() => dispatch(["live-collab/toggle-screen-share"])}>
            {t("call/stop-sharing")}
          </Button>
        )}
      </header>
      <TrackVideo track={track} />
    </section>
  );
};

/** Over the canvas. */
export const ScreenShareOverlay: View = () => {
  const share = useSub("live-collab/screen-share");
  // The key gives each sharer a component of their own: when another person takes over, the
  // overlay starts at full size again.
  return share && <SharedScreen key={share.clientId} {...share} />;
};
