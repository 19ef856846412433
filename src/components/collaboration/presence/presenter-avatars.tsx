/*
 * Draws the people who present together as a stack of avatars, oneself first, where a click leads,
 * follows or stops. `useViewers` turns the `FollowState` and the connected users into `Viewer`
 * rows that carry their label, look and the very event to dispatch, so the views needn't decide
 * anything. `PresenterAvatars` hands these rows to `AvatarsStack`, and `ViewerListPopover` takes
 * the last place when they don't all fit. No state is kept here: what is drawn follows from the
 * state passed in and the store.
 */
import type { FollowState } from "app/presenting/core";
import { t } from "app/presenting/texts";
import { AvatarsStack } from "components/collaboration/presence/stack";
import { Button } from "components/kit/controls/button/views";
import { Avatar } from "components/kit/display/avatar/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { Popover, PopoverAnchoredPanel, PopoverButton } from "headless/popover";
import { dispatch } from "store/events";
import type { AppEvent } from "store/registry";
import { useSub } from "store/views";
import type { View } from "views";
import "./presenter-avatars.css";

/**
 * With six viewers all six get an avatar; with seven the stack shows five and leaves the last
 * place to a button reading +2.
 */
const SLOTS = 6;

interface Viewer {
  /**
   * The `clientId` of others, the fixed "current-user" for oneself. It is the React key in stack
   * and list, and `avatarClass` tells oneself by it.
   */
  readonly key: string;
  readonly label: string;
  readonly look: { readonly name: string; readonly picture?: string; readonly color?: string };
  /**
   * True for the leader whether or not one follows them, so it can be set while `active` is not.
   */
  readonly leads: boolean;
  /** Oneself while leading, another while followed. */
  readonly active: boolean;
  readonly action: string;
  /**
   * Chosen together with `action` from the same state, so that the words shown and what a click
   * does agree.
   */
  readonly event: AppEvent;
}

function useViewers({ leader, leading, followed }: FollowState): readonly Viewer[] {
  const { name = "", picture } = useSub("user/current") ?? {};
  const members = useSub("presence/connected-users", useSub("document/current-id") ?? "");
  const self: Viewer = {
    key: "current-user",
    label: `${name} (${t("follow/you")})`,
    look: { name, picture },
    leads: leading,
    active: leading,
    action: t(leading ? "follow/stop-leading" : "follow/lead"),
    event: leading ? ["multipresenter/stop-leading"] : ["multipresenter/lead"],
  };
  const others = Object.values(members).map(({ clientId, displayName, picture, color }): Viewer => {
    const active = clientId === followed;
    return {
      key: clientId,
      label: displayName,
      look: { name: displayName, picture, color },
      leads: clientId === leader,
      active,
      action: t(active ? "follow/stop-following" : "follow/follow"),
      event: active ? ["multipresenter/stop-following"] : ["multipresenter/follow", clientId],
    };
  });
  // The stack fills its places from the front, so being first keeps oneself out of the rest;
  // `reversed` then draws this first one last.
  return [self, ...others];
}

const avatarClass = ({ key, active }: Viewer) => [
  "small bordered connected-users-item",
  key === "current-user" && "own",
  active && "connected-users-item__active",
];

/**
 * `viewers` is the whole list, `more` only the number left out: with seven people the button says
 * +2 and the panel has seven rows. A leader's row says that they lead instead of naming the
 * action, but a click dispatches the same event.
 */
const ViewerListPopover: View<{ viewers: readonly Viewer[]; more: number }> = ({ viewers, more }) => (
  <Popover className="viewer-list--popover">
    {({ isOpen }) => (
      <>
        <PopoverButton
          as={Button}
          className="small transparent viewer-list--toggle-button"
          aria-label={t("follow/people")}
        >
          +{more}
          <SvgIcon name={isOpen ? "arrow-up-small" : "arrow-down-small"} size="small" />
        </PopoverButton>
        <PopoverAnchoredPanel
          unmount
          position="bottom-right"
          className="popover drop-in-animation viewer-list--overlay"
        >
          <h2 className="viewer-list--overlay-header">{t("follow/people")}</h2>
          {viewers.map((viewer) => (
            <button
              key={viewer.key}
              type="button"
              className="viewer-list--overlay-list-item"
              onClick={() => dispatch(viewer.event)}
            >
              <Avatar {...viewer.look} className={avatarClass(viewer)} aria-hidden="true" />
              <span className="user-info--name truncate">{viewer.label}</span>
              <span className="secondary">{viewer.leads ? t("follow/leading") : viewer.action}</span>
            </button>
          ))}
        </PopoverAnchoredPanel>
      </>
    )}
  </Popover>
);

/** Who presents together, to lead and to follow. */
export const PresenterAvatars: View<{ state: FollowState }> = ({ state }) => {
  const viewers = useViewers(state);
  return (
    <AvatarsStack
      className="presenter-avatars multipresenter"
      items={viewers}
      id={({ key }) => key}
      max={SLOTS}
      reversed
      restView={(rest) => <ViewerListPopover viewers={viewers} more={rest.length} />}
      itemView={(viewer) => (
        <Tooltip title={viewer.label} label={viewer.action} delay={0}>
          <Avatar
            {...viewer.look}
            className={avatarClass(viewer)}
            aria-label={`${viewer.label}: ${viewer.action}`}
            // The second half of a double click would take the first back.
            onClick={({ detail }) => detail > 1 || dispatch(viewer.event)}
          />
        </Tooltip>
      )}
    />
  );
};
