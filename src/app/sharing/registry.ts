import type { Answer, DocumentMeta, ManagedLink, ManagedLinkForm, ShareLink } from "api/endpoints";
import type { ManagedLinkId, ShareLinkId } from "api/ids";
import type { SharePrivilege, Workspace } from "api/objects";
import type { AnalyticsEvent } from "app/services/analytics/core";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { SharingCall } from "app/sharing/calls";
import type { ListName, SharingState, Wish } from "app/sharing/db";
import type { ShareDialogState, ShareError, ShareTab } from "app/sharing/links/core";
import type {
  AnalyticsCategory,
  AnalyticsSelection,
  ViewsList,
  ViewsListName,
  ViewsState,
} from "app/sharing/presentation-analytics/core";
import type { ViewerSession } from "app/sharing/presentation-analytics/sessions";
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
    /** Of the address for people who have access; within a click. */
    "share-dialog/copy-link": [documentId: DocumentId, slideId?: SlideId];
    /** The backend has answered a change that was shown beforehand. */
    "sharing/wish-settled": [
      outcome: {
        readonly list: ListName;
        readonly documentId: DocumentId;
        readonly wish: Wish;
        readonly granted: boolean;
      },
    ];

    // Links for one person each

    "share-link/fetch": [documentId: DocumentId];
    /** Without links: it failed, as with the others that are loaded. */
    "share-link/fetched": [documentId: DocumentId, links?: readonly ShareLink[]];
    "share-link/created": [documentId: DocumentId, links: readonly ShareLink[], toWorkspace: boolean];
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
    "share-link/unrevoke": [
      link: { readonly documentId: DocumentId; readonly shareLinkId: ShareLinkId; readonly editorId: EditorId },
    ];

    // Links for everybody

    "public-link/enable": [documentId?: DocumentId];
    "public-link/disable": [documentId?: DocumentId];
    "public-link/changed": [answer: Answer<"/publish-document">];
    "public-link/copy-embed-code": [documentId: DocumentId];
    /** Copies the public link and says so; within a click, like the others that copy. */
    "presentation-analytics/copy-link": [url: string, details?: TrackingDetails];
    "managed-link/copy-link": [link: ManagedLink, details?: TrackingDetails];
    "managed-link/copy-access-code": [link: ManagedLink, details?: TrackingDetails];
    "managed-links/load": [documentId: DocumentId];
    "managed-links/loaded": [documentId: DocumentId, links?: readonly ManagedLink[]];
    "managed-link/open-form": [form: Modals["managed-link-modal"]];
    "managed-link/close-form": [];
    /** Without a stored link: a new one. */
    "managed-link/save": [form: ManagedLinkForm, stored?: ManagedLink];
    "managed-link/save-failed": [];
    "managed-link/delete": [linkId: ManagedLinkId];
    "managed-link/set-disabled": [linkId: ManagedLinkId, disabled: boolean];

    // Analytics

    /** As the effect. */
    "presentation-analytics/track": AnalyticsEvent;
    "presentation-analytics/store-session": [documentId: DocumentId, session: ViewerSession];
    /** Whichever of the two is open. */
    "presentation-analytics/close-modal": [details: TrackingDetails];
    /** Opens the modal that the flag "advanced-analytics-mvp" chooses, at that category or link. */
    "presentation-analytics/open": [
      target?: { readonly category?: AnalyticsCategory; readonly linkId?: ManagedLinkId },
      details?: TrackingDetails,
    ];
    /** What the views button shows. */
    "presentation-analytics/load-views": [documentId: DocumentId];

    // The older modal

    /** Loads what it shows. */
    "views-modal/show": [selection: AnalyticsSelection];
    "views-modal/page-loaded": [
      question: { readonly documentId: DocumentId; readonly name: ViewsListName; readonly asked: ViewsList },
      page?: Pick<Answer<"/presentation-analytics/fetch-views">, "views" | "more">,
    ];
    "views-modal/chart-loaded": [documentId: DocumentId, subject: string, chart: ViewsState["chart"]];
    "views-modal/select-category": [category: AnalyticsCategory];
    /** Nothing: back to the list. */
    "views-modal/show-managed-link": [linkId?: ManagedLinkId];
    /** Of a list that has `more`. */
    "views-modal/load-more-views": [list: ViewsListName];
    /** Of the chart, which loads anew. */
    "views-modal/set-timeframe": [timeframe: ViewsState["timeframe"], details?: TrackingDetails];
  }

  interface Effects {
    "sharing/call": SharingCall;
    /** Tells the backend what a viewer does; without `documentId` in the open presentation. Never fails. */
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
    /** What the current workspace has set; nothing for a guest. */
    "share/workspace": [[], Workspace | undefined];
    "share/public-links-available": [[], boolean];
    "share-dialog/state": [[], ShareDialogState];
    /** Absent: not asked for yet, as below. */
    "share-link/links": [[documentId: DocumentId], RemoteDataEntry<readonly ShareLink[]> | undefined];
    "managed-link/links": [[documentId: DocumentId], RemoteDataEntry<readonly ManagedLink[]> | undefined];
    "managed-link/saving": [[], SharingState["saving"]];
    /** The person may see who has viewed. */
    "presentation-analytics/available": [[], boolean];
    /** Of the open presentation. */
    "views-modal/state": [[], ViewsState];
  }

  interface Modals {
    /** Without an id: a new one. Its source comes back when it closes, the analytics at `shownLinkId`. */
    "managed-link-modal": {
      readonly linkId?: ManagedLinkId;
      readonly source: "share-dialog" | "analytics-modal";
      readonly shownLinkId?: ManagedLinkId;
    };
    /** The older one. Both are opened with "presentation-analytics/open". */
    "presentation-analytics": {};
    "presentation-analytics-modal": { readonly category?: AnalyticsCategory; readonly linkId?: ManagedLinkId };
    "share-folder": { readonly folderId: FolderId };
  }

  interface Alerts {
    "share/copied": { message: string };
  }

  interface Popovers {
    /** Choices of a privilege, and of a timeframe. */
    [menu: `share/${string}`]: {};
    /** Opened with "shared-folder/open-invite". */
    "share-folder": {};
  }
}
