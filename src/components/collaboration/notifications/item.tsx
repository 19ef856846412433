/*
 * Draws one entry of the inbox: who acted, what happened and when, a picture of the slide if there
 * is one, and a menu. A click on the entry reports it and closes the popover, while the menu's
 * items mark, remove or unsubscribe through events of their own, so the notification itself is
 * never changed here. Titles and contents are treated as HTML and pass the sanitizer first. The
 * slide pictures of all entries take turns in one queue that lives as long as the module.
 */
import type { Notification, SubscriptionReason } from "api/objects";
import { actionOf, type InboxTab, tabOf } from "app/collaboration/notifications/core";
import { t } from "app/collaboration/notifications/texts";
import type { WithId } from "app/documents/objects/core";
import { IconButton } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { Avatar } from "components/kit/display/avatar/views";
import { CountBadge } from "components/kit/display/badge/views";
import { SvgIcon } from "components/kit/icon/views";
import { Item, NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import { createQueue } from "lib/async/task-queue";
import { assetUrl } from "lib/media/image-cdn";
import { formatDate, relativeTime } from "lib/time";
import { readLink } from "model/links";
import { isBlankHtml, sanitizeRichHtml } from "model/rich-html";
import type { DocumentId } from "model/types";
import { useEffect, useRef, useState } from "react";
import { dispatch } from "store/events";
import { isRegistered } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";
import "components/kit/display/emoji.css";

interface ItemProps {
  readonly notification: WithId<Notification>;
  /**
   * Absent where the inbox has no tabs. Entries then behave as in the "user" tab, with the unread
   * dot and the item for marking.
   */
  readonly tab?: InboxTab;
}

/**
 * The reasons that have a text of their own. A new one needs the text inbox/reason- followed by
 * its name.
 */
const REASONS: readonly SubscriptionReason[] = ["comment", "slide-assignment", "document-create", "document-edit"];

/**
 * "comment" reads inbox/reason-comment; a missing reason, or one that isn't listed, reads as a
 * manual subscription.
 */
const reasonText = (reason?: SubscriptionReason) =>
  t(`inbox/reason-${REASONS.find((known) => known === reason) ?? "manual-subscription"}`);

/**
 * React puts this string into the page as it is, so the sanitizer has to stay in between. Titles
 * and contents both come through here.
 */
const markup = (html: string) => ({ dangerouslySetInnerHTML: { __html: sanitizeRichHtml(html) } });

/** The backend draws a slide when it is first asked for. Waiting for many would use up the connections that edits need. */
const pictureTurns = createQueue();

const SlidePicture: View<{ url: string }> = ({ url }) => {
  // Moved by the image's own events and not by the queue. It isn't reset when url changes;
  // NotificationItem keys the picture by its address, so another address mounts a new one that
  // begins at "loading".
  const [state, setState] = useState<"loading" | "loading-error" | "loaded">("loading");
  const picture = useRef<HTMLImageElement>(null);
  useEffect(() => {
    // The address is set when the turn comes and not in the markup, or the browser would load all
    // pictures at once. The task returns the promise of decode(), which settles once the image is
    // ready or has failed. The catch makes a failed picture an ordinary end of the turn; onError
    // shows the failure.
    void pictureTurns.enqueue(() => {
      // Read at the turn and not before: if the entry has gone while waiting, the ref is null and
      // nothing is requested.
      const image = picture.current;
      return (
        image &&
        Object.assign(image, { src: assetUrl(url, "S") })
          .decode()
          .catch(() => undefined)
      );
    });
  }, [url]);
  return (
    <div className={classes("notification-preview", state !== "loaded" && `slide-preview-${state}`)}>
      <img ref={picture} alt="" onLoad={() => setState("loaded")} onError={() => setState("loading-error")} />
    </div>
  );
};

/**
 * Draws nothing unless the document is subscribed to. A click made with the keyboard has a detail
 * of 0 and one with the mouse counts from 1, which is how via is told apart.
 */
const UnsubscribeItem: View<{ documentId: DocumentId }> = ({ documentId }) =>
  useSub("subscriptions/subscribed", documentId) && (
    <Item
      icon={<SvgIcon name="bell-inactive" />}
      title={t("inbox/unsubscribe")}
      onClick={({ detail }) =>
        dispatch([
          "subscriptions/unsubscribe",
          documentId,
          { via: detail ? "click" : "keyboard", source: "notification-center" },
        ])
      }
    />
  );

const ItemMenu: View<ItemProps> = ({ notification, tab }) => {
  const { id, readAt, customAttributes } = notification;
  // An id just for notifications that belong to the "subscribed" tab and name a document. The
  // check with isRegistered comes before UnsubscribeItem is drawn, because that component reads
  // the subscription as soon as it renders, and a hook can't be made conditional inside it.
  const followedId = tabOf(notification) === "subscribed" && customAttributes.document?.documentId;
  // The state to change to, not the present one: with readAt set, the item offers "unread".
  const mark = readAt ? "unread" : "read";
  // The id in the name keeps the menus of different entries apart. On the inbox page no popover
  // named "notifications" surrounds the menu, so there it isn't nested.
  return (
    <NamedPopover
      name={`notification-menu/${id}`}
      nested={useSub("popover/open-name") === "notifications"}
      align="right"
      closeOnClick
      targetClassName="notification-menu"
      onOpen={() => dispatch(["analytics/track-event", "notifications/menu-opened", { kind: customAttributes.type }])}
      trigger={<IconButton name="dots-vertical" className="small" aria-label={t("inbox/more")} />}
      content={
        <>
          {tab !== "subscribed" && (
            <Item
              icon={<SvgIcon name={readAt ? "mark-unread" : "resolve"} />}
              title={t(`inbox/mark-${mark}`)}
              onClick={() => dispatch(["notifications/mark", [id], mark])}
            />
          )}
          {followedId && isRegistered("subscriptions/subscribed") && <UnsubscribeItem documentId={followedId} />}
          <Item
            icon={<SvgIcon name="cancel-search-query" />}
            title={t("inbox/remove")}
            onClick={() => dispatch(["notifications/remove-item", id])}
          />
        </>
      }
    />
  );
};

export const NotificationItem: View<ItemProps> = ({ notification, tab }) => {
  const { sentAt, readAt, actionUrl, customAttributes } = notification;
  const { actor, emoji, reason, slidePreview } = customAttributes;
  // The plain title and content step in where the rich ones are undefined. An empty rich text is
  // kept, and blank content is then left out below.
  const { richTitle: title = notification.title, richContent: content = notification.content } = customAttributes;
  // Just a link of kind "url" becomes a picture. An actionUrl that yields no link leaves the
  // entry's address at "#", and the click is still reported.
  const picture = readLink(slidePreview);
  const action = actionOf(notification);

  // Reports the click before the popover closes and takes this entry with it.
  function open(): void {
    dispatch(["notifications/notification-clicked", notification]);
    dispatch(["popover/close"]);
  }

  // The menu stands beside the link and not inside it, so using it doesn't count as opening the
  // notification. The action is a span for a related reason: the whole entry is one link, and a
  // real button would be a second control within it.
  return (
    <li className="notification-row">
      <Link className="notification-item" href={readLink(actionUrl)?.href ?? "#"} onClick={open}>
        {!readAt && tab !== "subscribed" && (
          <span className="notification-unread" role="img" aria-label={t("inbox/unread")}>
            <CountBadge dot />
          </span>
        )}
        <div className="notification-item--actor" aria-hidden="true">
          {actor && (
            <Avatar
              className={[!actor.avatarUrl && "squared notification-item--workspace"]}
              name={actor.username || "U"}
              picture={actor.avatarUrl}
              color={actor.color}
            />
          )}
          {actor && emoji && <span className="emoji">{emoji}</span>}
        </div>
        <div className="notification-item--text">
          <div className="notification-item--title">
            <span {...markup(title)} /> <time title={formatDate(sentAt, "date-time")}>{relativeTime(sentAt)}</time>{" "}
            {tabOf(notification) === "subscribed" && (
              <Tooltip label={reasonText(reason)} placement="top" maxWidth={500} onTop>
                <span className="notification-item--reason" role="img" aria-label={reasonText(reason)}>
                  <SvgIcon name="bell-filled" size="small" />
                </span>
              </Tooltip>
            )}
          </div>
          {!isBlankHtml(content) && <div className="notification-item--row content" {...markup(content)} />}
          {action && <span className="button small">{t(action)}</span>}
        </div>
        {picture?.kind === "url" && <SlidePicture key={picture.href} url={picture.href} />}
      </Link>
      <ItemMenu notification={notification} tab={tab} />
    </li>
  );
};
