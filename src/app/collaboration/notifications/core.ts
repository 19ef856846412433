/*
 * Sorts a notification into its tab, works out its times after a mark, and turns a click on it
 * into effects. Nothing is carried out here: the caller runs the effects and passes in the time.
 * In navigationFor the order of the cases matters, as the later ones rely on a document and
 * workspace id that the earlier ones have made sure of.
 */
import type { Notification, NotificationKind } from "api/objects";
import { readerRoute } from "api/rules/routes";
import { t } from "app/collaboration/notifications/texts";
import { readLink } from "model/links";
import type { EffectMap } from "store/effects";

/** "subscribed": of presentations that the person follows. */
export type InboxTab = "user" | "subscribed";

export function tabOf({ customAttributes }: Notification): InboxTab {
  return customAttributes.source === "document-subscription" ? "subscribed" : "user";
}

/**
 * The first times are kept. Seen at 100 and marked "read" at 200, it has seenAt 100 and readAt
 * 200; "unread" then clears readAt but leaves seenAt at 100, so it doesn't count as new again.
 */
export function marked(notification: Notification, mark: "seen" | "read" | "unread", now: number): Notification {
  const { seenAt = now, readAt } = notification;
  return { ...notification, seenAt, readAt: { seen: readAt, read: readAt ?? now, unread: undefined }[mark] };
}

const AT_COMMENT: readonly NotificationKind[] = [
  "comment-mention",
  "comment-root",
  "comment-reply",
  "comment-resolved",
  "subscription-comments",
];

const ACTIONS = new Map<NotificationKind, "inbox/join" | "inbox/contact">([
  ["workspace-invite", "inbox/join"],
  ["document-deleted", "inbox/contact"],
]);

/** The text of what a click does, where it is more than to open a place. */
export const actionOf = ({ customAttributes }: Notification) => ACTIONS.get(customAttributes.type);

/** What a click leads to; for a kind that this version doesn't know, its link. */
export function navigationFor({ actionUrl, customAttributes }: Notification, isPhone: boolean): EffectMap {
  const { type, document: { documentId, workspaceId, slideId, ...place } = {}, invitationToken } = customAttributes;
  // Other kinds may carry a commentId too, but open at the slide.
  const commentId = AT_COMMENT.includes(type) ? place.commentId : undefined;
  if (type === "document-deleted")
    return { dispatch: ["support/contact", t("inbox/recover", { documentId: documentId ?? "" })] };
  if (type === "workspace-invite" && invitationToken) {
    const route = { name: "workspace-join", params: { invitationToken } } as const;
    return isPhone ? { "router/navigate-replace": route } : { "router/navigate": route };
  }
  if (type === "workspace-invite" || !documentId || !workspaceId) {
    const link = readLink(actionUrl);
    // Anything that readLink doesn't take for a url gives no effects, so the click leads nowhere.
    return link?.kind === "url" ? { dispatch: ["app/open-url", link.href] } : {};
  }
  if (!isPhone)
    return {
      dispatch: ["documents/open", { documentId, workspaceId, slideId, commentId, source: "notification-center" }],
    };
  // The comment's page needs the slide as well; without both ids it is the reader's page.
  return {
    "router/navigate":
      slideId && commentId
        ? { name: "reader-comment", params: { workspaceId, documentId, slideId, commentId } }
        : readerRoute(workspaceId, documentId, slideId),
  };
}
