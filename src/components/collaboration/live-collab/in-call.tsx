/*
 * Provides the controls of a running call: camera and microphone buttons, and a live button that
 * opens a panel with participants, screen sharing, the link and leaving. What shows comes from the
 * store, mainly the `live-collab/participants` map, and presses go back as events, so no component
 * here holds state. `InCallControls` is the entry and mounts `InCallPanel` as the content of its
 * popover. That panel draws a `Tile` for each participant, sized by how many there are.
 */
import type { ClientId } from "api/ids";
import type { CallMedia, DeviceKind } from "app/collaboration/live-collab/core";
import { t } from "app/collaboration/live-collab/texts";
import { CopyLiveLinkButton } from "components/collaboration/live-collab/copy-link";
import { TrackVideo } from "components/collaboration/live-collab/video";
import { FollowCover } from "components/collaboration/presence/views";
import { Button } from "components/kit/controls/button/views";
import { Avatar } from "components/kit/display/avatar/views";
import { SvgIcon } from "components/kit/icon/views";
import { NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import type { DocumentId } from "model/types";
import { dispatch, dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Exported so another popover can take the same name, width and alignment. `as const` keeps
 * `align` the literal "right" instead of any string.
 */
export const PANEL = {
  name: "live-session",
  className: "live-session",
  width: 257,
  align: "right",
  showsBehindNested: true,
} as const;

/**
 * Shared by the button and the panel's M key, so both send the same event.
 */
const toggleMicrophone = () => dispatch(["live-collab/toggle-microphone"]);

/**
 * One or two tiles are big, three to six medium, and from seven on they are small.
 */
function tileSize(count: number): string {
  if (count <= 2) return "big";
  return count <= 6 ? "medium" : "small";
}

const Tile: View<{ documentId: DocumentId; clientId: ClientId; media: CallMedia; size: string }> = (props) => {
  const { audio, video, speaking } = props.media;
  // One's own picture is mirrored, as people expect of themselves, and labelled "you"; the others
  // see it the right way round.
  const isSelf = useSub("live-collab/own-id") === props.clientId;
  // Used twice: as the second source for name and picture, after the call's own list and before
  // the general name, and to decide whether the tile can be followed. Somebody known only from the
  // call's list gets a name but no `FollowCover`.
  const other = useSub("presence/user", props.clientId);
  // Whether somebody's own word of being in the call has come makes no difference to their name.
  const { displayName, picture, color } = useSub("live-collab/live-users", props.documentId)[props.clientId] ??
    other ?? { displayName: t("call/somebody") };
  return (
    <li className={classes("participant", props.size, speaking && "speaking", !video && "without-video")}>
      {video ? (
        <TrackVideo track={video} mirrored={isSelf} />
      ) : (
        <Avatar className={["big", isSelf && "own"]} aria-hidden name={displayName} picture={picture} color={color} />
      )}
      <span className="participant-name participant-label">
        {!audio && (
          <span role="img" aria-label={t("call/muted")}>
            <SvgIcon name="no-audio" />
          </span>
        )}
        <span className="truncate">{isSelf ? t("call/you") : displayName}</span>
      </span>
      {other && <FollowCover user={other} />}
    </li>
  );
};

const ScreenShareButton: View = () => {
  const share = useSub("live-collab/screen-share");
  // Compares with false on purpose: without a share the left side is undefined and the button
  // stays usable. Only somebody else's share disables it; one's own shows it pressed, and a press
  // then toggles it.
  const isTaken = share?.mine === false;
  return (
    <Tooltip label={t(isTaken ? "call/screen-taken" : "call/share-screen-hint")} placement="left" onTop>
      <Button
        className={["small transparent has-icon", share?.mine && "selected"]}
        aria-pressed={share?.mine ?? false}
        disabled={isTaken}
        // The browser asks for the screen only inside the click.
        onClick={() => dispatchSync(["live-collab/toggle-screen-share"])}
      >
        <SvgIcon name="screen-share" />
        {t("call/share-screen")}
      </Button>
    </Tooltip>
  );
};

const InCallPanel: View<{ documentId: DocumentId }> = ({ documentId }) => {
  // Includes oneself, so the heading counts one while waiting alone, and the tile size goes by the
  // same number.
  const participants = Object.entries(useSub("live-collab/participants"));
  const sharesScreens = useSub("feature-flags/enabled", "screen-share");
  const size = tileSize(participants.length);
  return (
    <>
      <div className="live-session-header">
        <h2>{`${t("call/in-call")} (${participants.length})`}</h2>
        {sharesScreens && <ScreenShareButton />}
      </div>
      <ul className="participants">
        {participants.map(([clientId, media]) => (
          <Tile key={clientId} documentId={documentId} clientId={clientId} media={media} size={size} />
        ))}
      </ul>
      <div className="live-session-footer">
        <CopyLiveLinkButton documentId={documentId} />
        <Button className="action error" onClick={() => dispatch(["live-collab/leave", documentId])}>
          {t("call/leave")}
        </Button>
      </div>
    </>
  );
};

/**
 * `on` picks both the colour and the icon: an audio toggle that is off shows as an error with
 * `no-audio`.
 */
const MediumToggle: View<{
  kind: "audio" | "video";
  on: boolean;
  label: string;
  shortcut?: string;
  onClick: () => void;
}> = (props) => (
  <Tooltip label={props.label} shortcut={props.shortcut}>
    <button
      type="button"
      className={classes("live-session-button no-shadow", props.on ? "selected" : "error")}
      aria-label={props.label}
      onClick={props.onClick}
    >
      <SvgIcon name={props.on ? props.kind : `no-${props.kind}`} />
    </button>
  </Tooltip>
);

export const InCallControls: View<{ documentId: DocumentId }> = ({ documentId }) => {
  const participants = useSub("live-collab/participants");
  // Undefined while one isn't in the map, in which case both toggles show as off.
  const own = participants[useSub("live-collab/own-id")];
  // Opening a device takes a while, in which a second press would take the first one back unseen.
  const isOn = (kind: DeviceKind) => Boolean(own?.[kind] || own?.opening?.has(kind));
  // These count a device that is still opening as on. A press while the camera opens therefore
  // sends `set-camera` with false and takes the request back, as the button says it will. The
  // camera event names the wanted state; the microphone's only toggles.
  const [audio, video] = [isOn("audio"), isOn("video")];
  // The room's count: somebody who listens needn't say so in their presence.
  const liveCount = Object.keys(participants).length;
  return (
    <>
      <MediumToggle
        kind="video"
        on={video}
        label={t(video ? "call/camera-off" : "call/camera-on")}
        onClick={() => dispatch(["live-collab/set-camera", !video])}
      />
      <MediumToggle
        kind="audio"
        on={audio}
        label={t(audio ? "call/mute" : "call/unmute")}
        shortcut="M"
        onClick={toggleMicrophone}
      />
      <NamedPopover
        {...PANEL}
        trigger={
          <button type="button" className="live-session-button joined" data-test-id="live-session-button">
            {t("call/live")} {liveCount}
          </button>
        }
        // The page's keys rest while a panel is open.
        onKeyDown={({ key, ctrlKey, metaKey }) => key === "m" && !ctrlKey && !metaKey && toggleMicrophone()}
        content={<InCallPanel documentId={documentId} />}
      />
    </>
  );
};
