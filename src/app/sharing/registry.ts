import type { DocumentMeta, ManagedLink, ShareLink } from "api/endpoints";
import type { ManagedLinkId, ShareLinkId } from "api/ids";
import type { SharePrivilege } from "api/objects";
import type { AnalyticsEvent } from "app/services/analytics/core";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { ShareDialogState, ShareError, ShareTab } from "app/sharing/links/core";
import type { AnalyticsCategory, ViewsState } from "app/sharing/presentation-analytics/core";
import type { RemoteDataEntry } from "lib/remote-data";
import type { DocumentId, EditorId, FolderId, SlideId } from "model/types";

declare module "store/registry" {
  interface Events {
    // The share dialog

    /** On the invite tab unless told otherwise. */
    "share-dialog/open": [
      options?: TrackingDetails & {
        readonly documentId?: DocumentId;
        readonly tab?: ShareTab;
        readonly inviteOnly?: boolean;
      },
    ];
    "share-dialog/select-tab": [tab: ShareTab];
    /** These two only between the links' handlers and the invite tab. */
    "share-dialog/set-error": [error?: ShareError];
    "share-dialog/set-sending": [sending: boolean];

    // Links for one person each

    "share-link/fetch": [documentId: DocumentId];
    /** "member" also invites into the workspace. Without a slide the mail leads to the presentation. */
    "share-link/create": [
      invitation: {
        readonly documentId: DocumentId;
        readonly emails: readonly string[];
        readonly privilege: SharePrivilege;
        readonly slideId?: SlideId;
        /** The links are made, even if something else failed. */
        readonly onSuccess?: () => void;
      },
    ];
    "share-link/set-privilege": [documentId: DocumentId, shareLinkId: ShareLinkId, privilege: SharePrivilege];
    /** Offers to take it back for 8 s. */
    "share-link/revoke": [documentId: DocumentId, shareLinkId: ShareLinkId];
    /** From the alert "share-link-revoked". */
    "share-link/unrevoke": [link: { readonly shareLinkId: ShareLinkId; readonly editorId: EditorId }];

    // Links for everybody

    "public-link/enable": [documentId?: DocumentId];
    "public-link/disable": [documentId?: DocumentId];
    /** Copies the public link and says so; within a click, like the two below. */
    "presentation-analytics/copy-link": [url: string, details?: TrackingDetails];
    "managed-link/copy-link": [link: ManagedLink, details?: TrackingDetails];
    "managed-link/copy-access-code": [link: ManagedLink, details?: TrackingDetails];
    "managed-links/load": [documentId: DocumentId];
    "managed-link/set-disabled": [linkId: ManagedLinkId, disabled: boolean];

    // Analytics

    /** As the effect. */
    "presentation-analytics/track": AnalyticsEvent;
    /** Opens the modal that the flag "advanced-analytics-mvp" chooses, at that category or link. */
    "presentation-analytics/open": [
      target?: { readonly category?: AnalyticsCategory; readonly linkId?: ManagedLinkId },
      details?: TrackingDetails,
    ];
    /** What the views button shows. */
    "presentation-analytics/load-views": [documentId: DocumentId];

    // The older modal

    /** Loads what it shows. */
    "views-modal/select-category": [category: AnalyticsCategory];
    /** Nothing: back to the list. */
    "views-modal/show-managed-link": [linkId?: ManagedLinkId];
    /** Of a list that has `more`. */
    "views-modal/load-more-views": [list: "views" | "publicViews" | "link"];
    /** Of the chart, which loads anew. */
    "views-modal/set-timeframe": [timeframe: ViewsState["timeframe"], details?: TrackingDetails];
  }

  interface Effects {
    /** Tells the backend what a viewer does, one of `viewerEvents`; without `documentId` in the open presentation. Never fails. */
    "presentation-analytics/track": AnalyticsEvent;
    /** Gives up what somebody shared. `onDone`: it is gone. */
    "share-link/leave": {
      readonly shareLinkId: ShareLinkId;
      readonly editorId: EditorId;
      readonly documentId: DocumentId;
      readonly onDone?: AppEvent;
    };
    /** "shared-folder/left", "shared-folder/leave-failed" */
    "shared-folder/leave": { readonly editorId: EditorId; readonly folderId: FolderId; readonly name: string };
  }

  interface Subs {
    /** Of the open document. */
    "document/meta": [[], DocumentMeta | undefined];
    /** There is a share button. */
    "share/available": [[], boolean];
    /** Name of whoever gave the person the open presentation, else the person's own. */
    "share/sharer": [[], string | undefined];
    "share-dialog/state": [[], ShareDialogState];
    /** Absent: not asked for yet, as below. */
    "share-link/links": [[documentId: DocumentId], RemoteDataEntry<readonly ShareLink[]> | undefined];
    "managed-link/links": [[documentId: DocumentId], RemoteDataEntry<readonly ManagedLink[]> | undefined];
    /** The person may see who has viewed. */
    "presentation-analytics/available": [[], boolean];
    /** Of the open presentation. */
    "views-modal/state": [[], ViewsState | undefined];
  }

  interface Modals {
    /** Without an id: a new one. */
    "managed-link-modal": { readonly linkId?: ManagedLinkId; readonly source?: string };
    /** The older one. Both are opened with "presentation-analytics/open". */
    "presentation-analytics": {};
    "presentation-analytics-modal": { readonly category?: AnalyticsCategory; readonly linkId?: ManagedLinkId };
    "share-folder": { readonly folderId: FolderId };
  }

  interface Popovers {
    /** Choices of a privilege, and of a timeframe. */
    [menu: `share/${string}`]: {};
    /** Opened with "shared-folder/open-invite". */
    "share-folder": {};
  }
}
