/*
 * Turns an occasion and a ranked list of concerns into notifications for individual people. notify
 * picks the recipients and checks what each may see; notifyPerson then words the message, stores
 * it through deliver, passes it to Slack and, for some kinds, sends a mail. Stored notifications
 * live in the recipient's own keyspace and are deleted by a job. They hold a copy of the actor's
 * name and picture, which refreshActor has to renew when the person changes.
 */
import type { ObjectId } from "api/ids";
import type { MailKind } from "api/mail";
import { isLive, type Notification, type NotificationKind, type SubscriptionReason, typeCodes } from "api/objects";
import { presentationUrl } from "api/rules/routes";
import type { Backend } from "backend/context";
import { type Actor, type DocumentRow, direntOf, getDocument } from "backend/documents/documents";
import { isInsider, may } from "backend/documents/rights";
import { slidePictureUrl } from "backend/exports/slide-pictures";
import { sendToSlack } from "backend/integrations/slack";
import { type Job, scheduleJob } from "backend/jobs";
import { sendMail } from "backend/mail/outbox";
import { isOn, type Switch } from "backend/notifications/preferences";
import { deleteObject, personalObjectsHolding, setObject } from "backend/objects/store";
import { displayName, getPerson, type Person } from "backend/people/people";
import { typedUuid } from "lib/id";
import { appendPath } from "lib/net/url";
import { escapeHtml } from "lib/text/format";
import { DAY } from "lib/time";
import type { SlideId, UserId } from "model/types";

/**
 * Counted from sentAt, not from the moment of storing.
 */
const keptFor = 90 * DAY;

/** What stands between the name of who acted and that of the presentation or workspace. */
const deeds: Readonly<Record<NotificationKind, string>> = {
  "comment-mention": "mentioned you in",
  "comment-reply": "replied in",
  "comment-resolved": "resolved your comment in",
  "comment-root": "commented on",
  "subscription-comments": "commented on",
  "slide-reactions": "reacted to a slide in",
  "marked-as-done": "marked a slide as done in",
  "slide-assignment": "assigned you a slide in",
  "document-share": "invited you to",
  "workspace-invite": "invited you to the workspace",
  "document-deleted": "deleted",
  "document-moved": "moved",
};
/** What follows that name. */
const ends: Partial<typeof deeds> = { "document-moved": " to another workspace" };

const commentMail = { kind: "comment", preference: "allowsCommentEmails", button: "Open the comment" } as const;
/**
 * Kinds that are missing here send no mail from notifyPerson. The mail for "document-share" is
 * sent by notifyOfShare, which needs the token for its link.
 */
const mails: Partial<Record<NotificationKind, { kind: MailKind; preference: Switch; button: string }>> = {
  "comment-mention": commentMail,
  "comment-reply": commentMail,
  "comment-root": commentMail,
  "subscription-comments": commentMail,
  "slide-assignment": { kind: "slide-assignment", preference: "allowsAssignmentEmails", button: "Open the slide" },
};

/** Something that somebody has done in a document. */
export interface Occasion {
  readonly document: DocumentRow;
  readonly by: Actor;
  readonly slideId?: SlideId;
  /**
   * The root of the thread, also when the occasion is a reply. Its presence makes mayHearOf ask
   * for the right to comment.
   */
  readonly commentId?: ObjectId;
  /** Plain text. */
  readonly quote?: string;
  readonly emoji?: string;
}

export interface Concern {
  /**
   * May be undefined, so that callers can list people who turn out not to exist; notify passes
   * over them.
   */
  readonly userId: UserId | undefined;
  readonly kind: NotificationKind;
  /** Why they follow, when that is all that concerns them. */
  readonly reason?: SubscriptionReason;
}

export const expireNotification: Job<{ readonly userId: UserId; readonly id: ObjectId }> = {
  kind: "expire-notification",
  run: (backend, { userId, id }) => void deleteObject(backend, ["user-vspace", userId], id),
};

/**
 * A caller that has to replace or withdraw the notification later passes an id it can work out
 * again; otherwise the id is new each time.
 */
export function deliver(
  backend: Backend,
  userId: UserId,
  notification: Notification,
  id = typedUuid(typeCodes.notification),
): void {
  setObject(backend, ["user-vspace", userId], "notification", id, notification);
  // A notification sent just now is deleted after 90 days, one that was sent a day ago after 89.
  scheduleJob(backend, expireNotification, { userId, id }, { delay: notification.sentAt + keptFor - Date.now() });
}

const strong = (text: string) => `<strong>${escapeHtml(text)}</strong>`;

function describeActor(person: Person) {
  const { editorId, picture: avatarUrl, color } = person;
  return { editorId, username: displayName(person), avatarUrl, color };
}

/**
 * The text is plain, for subjects and Slack; the title is HTML, with both names escaped. For
 * "document-moved" by Ann the text reads: Ann moved “Plan” to another workspace.
 */
export function headline(kind: NotificationKind, person: Person, subject: string) {
  const actor = describeActor(person);
  const end = ends[kind] ?? "";
  return {
    text: `${actor.username} ${deeds[kind]} “${subject}”${end}`,
    title: `${strong(actor.username)} ${deeds[kind]} ${strong(subject)}${end}`,
    actor,
  };
}

/** Notifications carry the name and picture of who acted, which change, and go with the account. */
export function refreshActor(backend: Backend, userId: UserId): void {
  const actor = describeActor(getPerson(backend, userId));
  for (const { keyspace, id, object } of personalObjectsHolding(backend, "notification", actor.editorId)) {
    if (!isLive(object, "notification")) continue;
    const { title, customAttributes } = object.data;
    // Holding the editor's id doesn't make a notification one that they caused, so the actor is
    // compared before anything is rewritten.
    if (customAttributes.actor?.editorId !== actor.editorId) continue;
    // Keeps the id and sentAt, so the notification is updated in place and its expiry job still
    // fits. Only the leading strong element is replaced, which is where headline puts the actor;
    // the subject stays. The replacement is a function because a "$" in a name would otherwise be
    // read as a pattern.
    setObject(backend, keyspace, "notification", id, {
      ...object.data,
      title: title.replace(/^<strong>[^<]*<\/strong>/, () => strong(actor.username)),
      customAttributes: { ...customAttributes, actor },
    });
  }
}

/**
 * Anything about a comment needs the right to comment; the rest needs the person to be an insider
 * of the document.
 */
function mayHearOf(backend: Backend, { document, commentId }: Occasion, userId: UserId): boolean {
  return commentId ? may(backend, document, userId, "document:comment") : isInsider(backend, document, userId);
}

/** Each person gets one notification, of the first kind that fits; none goes to who acted, or can't see what it is about. */
export function notify(backend: Backend, occasion: Occasion, concerns: readonly Concern[]): void {
  // Starting with the actor keeps them from being told of their own deed, whatever concerns name
  // them.
  const told = new Set([occasion.by.person.userId]);
  for (const { userId, ...concern } of concerns) {
    if (userId === undefined || told.has(userId)) continue;
    // Marked before the check of rights, which depends on the occasion and not on the kind: a
    // later concern for the same person would fail as well.
    told.add(userId);
    if (mayHearOf(backend, occasion, userId)) notifyPerson(backend, userId, occasion, concern);
  }
}

/** None when it has moved into a workspace where the person can't follow it. */
function reachable(backend: Backend, document: DocumentRow, userId: UserId): DocumentRow | undefined {
  // The right was checked on the old document; a copy in another workspace needs a check of its
  // own.
  if (document.movedTo === undefined) return document;
  const copy = getDocument(backend, document.movedTo);
  return isInsider(backend, copy, userId) ? copy : undefined;
}

function notifyPerson(
  backend: Backend,
  userId: UserId,
  occasion: Occasion,
  { kind, reason }: Omit<Concern, "userId">,
): void {
  const { document, by, slideId, commentId, quote, emoji } = occasion;
  // When the copy is out of reach, the ids of the old document are kept and actionUrl is left
  // empty, so the notification still says what happened but opens nothing.
  const found = reachable(backend, document, userId);
  const { documentId, workspaceId } = found ?? document;
  const { text, title, actor } = headline(kind, by.person, direntOf(backend, document).name);
  const link = appendPath(presentationUrl(backend.addresses.app, workspaceId, documentId, slideId), commentId);
  deliver(backend, userId, {
    sentAt: by.at,
    title,
    content: escapeHtml(quote ?? ""),
    actionUrl: found ? link : "",
    customAttributes: {
      type: kind,
      document: { documentId, workspaceId, slideId, commentId },
      actor,
      emoji,
      reason,
      slidePreview: slideId && slidePictureUrl(backend, { documentId, slideId, userId }),
      source: reason && "document-subscription",
    },
  });
  // With a quote this gives: Ann commented on “Plan”: Looks good. Without one the headline just
  // gets a full stop.
  const message = { subject: text, text: quote ? `${text}: ${quote}` : `${text}.`, link };
  sendToSlack(backend, userId, message);
  const mail = mails[kind];
  // The switch governs the mail alone; by now the notification is stored and Slack has been
  // called.
  if (!mail || !isOn(backend, userId, mail.preference)) return;
  const to = getPerson(backend, userId).email;
  sendMail(backend, { ...message, to, kind: mail.kind, button: mail.button });
}
