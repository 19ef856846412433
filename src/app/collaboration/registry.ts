import type { SlideDeletion } from "api/endpoints";
import type { ClientId, Html, ObjectId } from "api/ids";
import type { Notification, Reactions } from "api/objects";
import type { ReactionType } from "api/rules/comments";
import type { CommentField, CommentThread } from "app/collaboration/comments/core";
import type { CallMedia, CallState, LiveStatus, LocalTracks } from "app/collaboration/live-collab/core";
import type { PresentUsers } from "app/collaboration/presence/core";
import type { Person } from "app/collaboration/users/core";
import type { WithId } from "app/documents/objects/core";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { VersionHistoryTab } from "components/collaboration/version-history/views";
import type { DocumentId, EditorId, EntityMap, SlideId } from "model/types";

declare module "store/registry" {
  interface Events {
    // Comments

    /** A reply when it has a parent; without a slide: on the current one. Blank texts are passed by. */
    "comments/post": [
      comment: { readonly message: Html; readonly parentId?: ObjectId; readonly slideId?: SlideId },
      details?: TrackingDetails,
    ];
    "comments/edit": [commentId: ObjectId, message: Html, details?: TrackingDetails];
    /** A whole thread. */
    "comments/set-resolved": [threadId: ObjectId, resolved: boolean];
    /** A thread with its replies; asks first. */
    "comments/delete": [commentId: ObjectId];
    /** Keeps what is typed and not posted; blank: nothing. */
    "comments/set-unsent-text": [documentId: DocumentId, field: CommentField, text: Html];
    /** Shows the comments where the page has them, at that one when it is given, resolved or not. */
    "comments/open": [commentId?: ObjectId];
    "comments/set-active-comment": [threadId?: ObjectId];
    "comments/toggle-show-resolved": [];
    "comments/editor-focused": [kind: CommentField["kind"]];
    "comments/editor-cancelled": [];
    /** Adds or takes back the person's own; without a slide: on the current one. */
    "comments/toggle-reaction": [type: ReactionType, slideId?: SlideId, details?: TrackingDetails];

    // Notifications

    /** Goes where it leads and marks it read. `alert`: from the notice that announced it. */
    "notifications/notification-clicked": [notification: WithId<Notification>, source?: "alert"];
    "notifications/mark": [ids: readonly ObjectId[], mark: "seen" | "read" | "unread"];
    "notifications/remove-item": [id: ObjectId];
    /** From the settings' routes, once in the page's life. `outcome`: of the Slack installation. */
    "notifications/open-settings": [
      route: "notifications" | "email-preferences" | "notifications-preferences",
      outcome?: "success" | "failed",
    ];

    // Live calls

    /** Joins the document's call with these tracks; one call at a time. */
    "live-collab/local-media-ready": [media: LocalTracks & { readonly documentId: DocumentId }];
    "live-collab/leave": [documentId: DocumentId];
    /** This and the next ask for the device when the call began without it: only for kinds that there are, and a failure shows "camera-error". */
    "live-collab/set-camera": [on: boolean];
    "live-collab/toggle-microphone": [];
    "live-collab/toggle-screen-share": [];
    /** The panel before a call opened, or closed without one. */
    "live-collab/prejoin-opened": [documentId: DocumentId];
    "live-collab/prejoin-closed": [];
    /** Says so. */
    "live-collab/live-link-copied": [];

    // Version history

    /** An earlier state, after the current slide; one undo step. */
    "version-history/paste-as-new-slide": [slideId: SlideId, entities: EntityMap];
    /** To the place it had, as near as there is. */
    "version-history/restore-deleted-slide": [slideId: SlideId, deletion?: SlideDeletion];
  }

  interface Subs {
    /** Of the open document, or of one slide. */
    "comments/count": [[slideId?: SlideId], number];
    /** The same; oldest first, slides in the document's order. */
    "comments/threads": [[slideId?: SlideId], readonly CommentThread[]];
    "comments/active-comment-id": [[], ObjectId | undefined];
    "comments/show-resolved": [[], boolean];
    /** The field for a new thread is in use. */
    "comments/new-comment-active": [[], boolean];
    "comments/unsent-text": [[field: CommentField], Html | undefined];
    /** Of the open document. */
    "comments/reactions": [[], Reactions];
    /** "workspace/people", and who else took part in the open document. */
    "users/by-editor-id": [[editorId: EditorId], Person | undefined];

    /** Newest first. "subscribed": of presentations the person follows. */
    "notifications/list": [[tab?: "user" | "subscribed"], readonly WithId<Notification>[]];
    /** Online, and signed in with an inbox. */
    "notifications/enabled": [[], boolean];

    "live-collab/call-state": [[], CallState];
    /** This window is in the call of that document, without an id of any. */
    "live-collab/in-call": [[documentId?: DocumentId], boolean];
    /** With this window. */
    "live-collab/participants": [[], Readonly<Record<ClientId, CallMedia>>];
    "live-collab/live-status": [[], LiveStatus];
    /** Who is in the document's call, with this window; known without being in it. */
    "live-collab/live-users": [[documentId: DocumentId], PresentUsers];
    /** The canvas tells others where the pointer is. */
    "live-collab/cursors-reported": [[], boolean];
  }

  interface Alerts {
    /** A notification has come. */
    "notifications/received": { readonly notification: WithId<Notification> };
  }

  interface Modals {
    "version-history": { readonly tab: VersionHistoryTab; readonly source?: string };
    /** Files that were turned away. */
    "dropped-files-notice": { readonly fileNames: readonly string[] };
  }

  interface Popovers {
    notifications: {};
    [menu: `${"comment" | "notification"}-menu/${string}`]: {};
    "phone-reactions": {};
    "presence/more-users": {};
    "audio-input-picker": {};
    "video-input-picker": {};
    /** The panel before a call, and the one during it. */
    "live-session": {};
    /** Somebody has joined the call. */
    "live-session/join-hint": {};
  }
}
