/*
 * Draws the people and the call button of the title bar, and what a call lays over the canvas. The
 * call state from the store picks between a device picker, the controls of a running call and a
 * button that does nothing. Clicks go back to the store as events, so no call state is kept here.
 * The people live in the document are read once in PeopleAndCall and handed down, and their number
 * decides whether the texts speak of starting a call or of joining one.
 */
import type { CallState } from "app/collaboration/live-collab/core";
import { t } from "app/collaboration/live-collab/texts";
import type { PresentUser } from "app/collaboration/presence/core";
import { CursorsOverlay } from "components/collaboration/live-collab/cursors";
import { DevicePicker } from "components/collaboration/live-collab/device-picker";
import { InCallControls, PANEL } from "components/collaboration/live-collab/in-call";
import { ConnectedUsers } from "components/collaboration/presence/views";
import { ScreenShareOverlay } from "components/collaboration/screen-share/views";
import { Button, IconButton } from "components/kit/controls/button/views";
import { Avatar } from "components/kit/display/avatar/views";
import { Spinner } from "components/kit/display/spinner/views";
import { SvgIcon } from "components/kit/icon/views";
import { NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import type { DocumentId } from "model/types";
import { useEffect } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";
import "./styles.css";

/**
 * The popover's name in the store. Whatever opens or closes the hint has to use this same name.
 */
const HINT = "live-session/join-hint";
/**
 * With more people than this, the panel's title names nobody.
 */
const MAX_NAMES = 3;

interface CallProps {
  readonly documentId: DocumentId;
  readonly liveUsers: readonly PresentUser[];
}

/**
 * Keyed by client and not by name, so two people with the same name don't clash.
 */
const LiveAvatars: View<{ users: readonly PresentUser[] }> = ({ users }) => (
  <div className="avatars-stack live-users">
    {users.map(({ clientId, displayName, picture, color }) => (
      <Avatar
        key={clientId}
        className="small connected-users-item"
        name={displayName}
        picture={picture}
        color={color}
      />
    ))}
  </div>
);

const IdleHint: View<CallProps> = ({ documentId, liveUsers }) => {
  // An empty map of connected users counts as alone. This matters just while nobody is live:
  // anyone in the call takes precedence, and their avatars show instead of either text.
  const isAlone = Object.keys(useSub("presence/connected-users", documentId)).length === 0;
  if (liveUsers.length === 0) return t(isAlone ? "call/idle-alone" : "call/idle-others");
  return (
    <>
      {t("call/idle-live")}
      <LiveAvatars users={liveUsers} />
    </>
  );
};

function prejoinTitle(users: readonly PresentUser[]): string {
  // Nobody gives call/start, one to three people are named, and four or more give the plain
  // call/join.
  if (users.length === 0 || users.length > MAX_NAMES) return t(users.length === 0 ? "call/start" : "call/join");
  // Takes what stands before the first space: "Ann Lee" and "Bo Berg" become "Ann and Bo" in the
  // title. A name without a space stays whole.
  const names = users.map(({ displayName }) => displayName.split(" ")[0] ?? "");
  return t("call/join-people", { names: new Intl.ListFormat("en-GB").format(names) });
}

/** After a failure the button says so, and opens the panel like any other time. */
const Prejoin: View<CallProps & { failure?: string }> = ({ failure, ...call }) => {
  // What is left after taking out failure is what IdleHint accepts, so it can be passed on whole.
  // When the picker starts, its tracks go out with the document's id in one event, and the call
  // state that follows decides what replaces this button.
  const { documentId, liveUsers } = call;
  // Compared with 0 before it is drawn below, because React would print a bare 0 next to the icon.
  const count = liveUsers.length;
  // The short wording for the button and its tooltip; the panel gets the one with names from
  // prejoinTitle.
  const title = t(count > 0 ? "call/join" : "call/start");
  return (
    <NamedPopover
      {...PANEL}
      trigger={({ active }) => (
        <Tooltip title={title} label={failure ?? <IdleHint {...call} />} theme="large" maxWidth={240} disabled={active}>
          <button
            type="button"
            className={classes(
              "live-session-button",
              count > 0 && "action narrow",
              active ? "active" : failure && "error",
            )}
            data-test-id="live-session-button"
            aria-label={title}
          >
            <SvgIcon name={active ? "headphones-filled" : "headphones"} />
            {count > 0 && count}
          </button>
        </Tooltip>
      )}
      content={
        <DevicePicker
          documentId={documentId}
          title={prejoinTitle(liveUsers)}
          startLabel={t(count > 0 ? "call/join-label" : "call/start-label")}
          onStart={(tracks) => dispatch(["live-collab/local-media-ready", { ...tracks, documentId }])}
        />
      }
    />
  );
};

/**
 * Stands in for the call button while there is nothing to click. It has aria-disabled and not
 * disabled, because a disabled button takes no focus and the tooltip with the reason would be out
 * of reach for the keyboard. Without a title, the label also serves as the accessible name.
 */
const StateFace: View<{ state: "loading" | "error" | "disabled"; title?: string; label: string }> = ({
  state,
  title,
  label,
}) => (
  <Tooltip title={title} label={label} maxWidth={240}>
    <button
      type="button"
      className={classes("live-session-button no-shadow", state)}
      data-test-id="live-session-button"
      aria-label={title ?? label}
      aria-disabled="true"
    >
      {state === "loading" ? <Spinner /> : <SvgIcon name="headphones" />}
    </button>
  </Tooltip>
);

const LiveSessionButton: View<CallProps & { callState: CallState }> = ({ callState, ...call }) => {
  // There is no default, so a new call state needs its own case here.
  switch (callState) {
    case "joining":
    case "leaving":
      // The state is part of the text's key: "joining" reads call/joining, so both states need a
      // text of that form.
      return <StateFace state="loading" label={t(`call/${callState}`)} />;
    case "joined":
      return <InCallControls documentId={call.documentId} />;
    case "left-call":
      return <Prejoin {...call} />;
    case "error":
    case "not-found":
      // Still the working button with its picker, so the person can try again; the failure just
      // replaces the hint and colours the button.
      return <Prejoin {...call} failure={t(`call/state-${callState}`)} />;
    case "unsupported":
      // Unlike after a failed call, no picker is offered here.
      return <StateFace state="error" label={t("call/state-unsupported")} />;
    case "unavailable":
      return (
        <StateFace state="disabled" title={t("call/state-unavailable")} label={t("call/state-unavailable-text")} />
      );
  }
};

/** Opened by the presence of the first one in the call. It leaves the focus where the person is working. */
const JoinLiveSessionHint: View<CallProps> = ({ liveUsers }) => {
  const close = () => dispatch(["popover/close", HINT]);
  // True when the last live person leaves while the hint is open. From two people to one nothing
  // happens; from one to none it turns true and the effect closes the hint. Checking the open name
  // keeps the event from being sent while another popover is open.
  const isOver = useSub("popover/open-name") === HINT && liveUsers.length === 0;
  useEffect(() => {
    // Depends on the boolean and not on liveUsers, which is a new array at each render of the
    // parent.
    if (isOver) dispatch(["popover/close", HINT]);
  }, [isOver]);
  return (
    <NamedPopover
      name={HINT}
      className="live-session live-session-hint"
      targetClassName="live-session-hint-anchor"
      width={210}
      align="right"
      noAutoFocus
      trigger={null}
      content={
        <>
          <div className="live-session-header">
            <p role="status">{t("call/hint", { count: liveUsers.length })}</p>
            <IconButton
              name="close"
              className="popover-close-button small"
              aria-label={t("common/close")}
              onClick={close}
            />
          </div>
          <LiveAvatars users={liveUsers} />
          <Button className="action full" onClick={() => dispatch(["popover/open", "live-session"])}>
            {t("call/join")}
          </Button>
        </>
      }
    />
  );
};

/** Of the editor's title bar. In a call the avatars make room for its controls. */
export const PeopleAndCall: View<{ documentId: DocumentId; addButton: Children }> = ({ documentId, addButton }) => {
  const callState = useSub("live-collab/call-state");
  // Tells about the live status as a whole, while the list below is for this document.
  const isLive = useSub("live-collab/live-status") === "live";
  // Object.values builds a new array each time, so children shouldn't use liveUsers as an effect's
  // dependency.
  const call = { documentId, liveUsers: Object.values(useSub("live-collab/live-users", documentId)) };
  return (
    <>
      {!isLive && addButton}
      {!isLive && <ConnectedUsers documentId={documentId} />}
      <div className="live-session-control">
        <LiveSessionButton {...call} callState={callState} />
        <JoinLiveSessionHint {...call} />
      </div>
    </>
  );
};

/** Over the canvas. */
export const CallOverlays: View = () => (
  <>
    {useSub("feature-flags/enabled", "screen-share") && <ScreenShareOverlay />}
    <CursorsOverlay />
  </>
);
