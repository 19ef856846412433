/*
 * Shows who has the document open and lets one follow them, from an avatar, from a row in the list
 * of further people, or from a cover over their picture in a call. All three take their click from
 * `avatarClickHandler` and compare "presence/followed-user" with the person's `clientId` to show
 * whether they are followed. `ConnectedUsers` puts this window and the others into `AvatarsStack`,
 * which hands those without a place to `MoreUsers`. The followed person lives in the store alone,
 * so the three stay in step.
 */
import type { PresentUser } from "app/collaboration/presence/core";
import { AvatarsStack } from "components/collaboration/presence/stack";
import { t } from "components/collaboration/presence/texts";
import { Avatar } from "components/kit/display/avatar/views";
import { Header, Item, NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import type { DocumentId } from "model/types";
import { dispatch } from "store/events";
import { readSub } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/**
 * With five others everybody has an avatar; with six one sees oneself, four of them and +2.
 */
const SLOTS = 6;
/**
 * Stands for this window among the `PresentUser` items, and serves as its React key.
 */
const SELF = "current-user";

/** Follows, or stops following; nothing for people who are on no slide. */
function avatarClickHandler({ clientId, slideId }: PresentUser): (() => void) | undefined {
  // Callers take the missing handler as a sign: the cover isn't drawn at all, and a row leaves out
  // its action text.
  if (!slideId) return undefined;
  return () => {
    // Read at the click, not at render, so that following or stopping is chosen by the state of
    // that moment.
    const isFollowed = readSub("presence/followed-user")?.clientId === clientId;
    // The rows of `MoreUsers` share this handler, and their list should not stay open over the
    // slide one is taken to.
    dispatch(["popover/close"]);
    // A click on someone else while following dispatches the new follow directly, with no stop
    // before it.
    dispatch(isFollowed ? ["presence/stop-following"] : ["presence/follow", clientId, slideId]);
  };
}

const OwnAvatar: View = () => {
  const { name = "", picture } = useSub("user/current") ?? {};
  return (
    <Tooltip label={t("presence/you", { name })}>
      <Avatar className="connected-users-item small bordered own" name={name} picture={picture} />
    </Tooltip>
  );
};

const UserAvatar: View<{ user: PresentUser }> = ({ user }) => {
  const isFollowed = useSub("presence/followed-user")?.clientId === user.clientId;
  // Without a handler `aria-pressed` is undefined too, so the avatar isn't announced as a toggle.
  const onClick = avatarClickHandler(user);
  return (
    <Tooltip label={user.displayName}>
      <Avatar
        className="connected-users-item small bordered"
        testId="connected-user"
        name={user.displayName}
        picture={user.picture}
        color={user.color}
        aria-pressed={onClick && isFollowed}
        onClick={onClick}
      />
    </Tooltip>
  );
};

/** Lies over the person's picture in the call, where the avatars have made room. */
export const FollowCover: View<{ user: PresentUser }> = ({ user }) => {
  const isFollowed = useSub("presence/followed-user")?.clientId === user.clientId;
  const onClick = avatarClickHandler(user);
  // Names the person, as the button itself has no text until they are followed, and then only the
  // state.
  const label = `${t(isFollowed ? "presence/stop-following" : "presence/follow")} ${user.displayName}`;
  return (
    onClick && (
      <Tooltip label={label} onTop>
        <button type="button" className="follow-cover" aria-label={label} onClick={onClick}>
          {isFollowed && <span className="participant-label">{t("presence/following")}</span>}
        </button>
      </Tooltip>
    )
  );
};

const UserRow: View<{ user: PresentUser }> = ({ user }) => {
  const isFollowed = useSub("presence/followed-user")?.clientId === user.clientId;
  const onClick = avatarClickHandler(user);
  // For a followed person it tells both the state and what a click does: "Following · Stop
  // following".
  const action = isFollowed ? `${t("presence/following")} · ${t("presence/stop-following")}` : t("presence/follow");
  return (
    <Item
      icon={
        <Avatar
          className="connected-users-item tiny"
          name={user.displayName}
          picture={user.picture}
          color={user.color}
        />
      }
      title={user.displayName}
      rightContent={onClick && <span className="secondary">{action}</span>}
      onClick={onClick}
    />
  );
};

const MoreUsers: View<{ users: readonly PresentUser[] }> = ({ users }) => (
  <NamedPopover
    name="presence/more-users"
    width={360}
    align="right"
    trigger={
      <button
        type="button"
        className="img-circle small bordered more"
        aria-label={t("presence/more", { count: users.length })}
      >
        <span>+{users.length}</span>
      </button>
    }
    content={
      <>
        <Header title={t("presence/also-here")} />
        {users.map((user) => (
          <UserRow key={user.clientId} user={user} />
        ))}
      </>
    }
  />
);

/** Every window that has the document open, this one first. */
export const ConnectedUsers: View<{ documentId: DocumentId }> = ({ documentId }) => {
  // `SELF` goes in front of these and the first five items are shown in any case, so the rest
  // holds only others; the filter in `restView` keeps `SELF` from reaching `MoreUsers`, which
  // reads a `clientId` from each.
  const others = Object.values(useSub("presence/connected-users", documentId));
  return (
    <section className="connected-users" aria-label={t("presence/here")}>
      <AvatarsStack<PresentUser | typeof SELF>
        items={[SELF, ...others]}
        id={(item) => (item === SELF ? item : item.clientId)}
        itemView={(item) => (item === SELF ? <OwnAvatar /> : <UserAvatar user={item} />)}
        restView={(rest) => <MoreUsers users={rest.filter((item) => item !== SELF)} />}
        max={SLOTS}
        reversed
      />
    </section>
  );
};
