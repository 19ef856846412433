import type { ClientId } from "api/ids";
import type { FollowState } from "app/presenting/core";
import type { PresenterSettings, PresenterView } from "app/presenting/speaker-view/core";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { DocumentId, SlideId, WorkspaceId } from "model/types";

declare module "store/registry" {
  interface Events {
    /** At the slide shown; within the person's gesture. */
    "presenting/start": [options?: TrackingDetails & { readonly speakerView?: boolean }];
    /** The player or the speaker view has moved: the address and the others' presence follow. */
    "presenting/slide-changed": [
      place: { readonly slideId: SlideId; readonly documentId: DocumentId; readonly workspaceId: WorkspaceId },
    ];

    /** Takes the lead. */
    "multipresenter/lead": [];
    "multipresenter/stop-leading": [];
    /** The leader or anybody else. */
    "multipresenter/follow": [clientId: ClientId];
    "multipresenter/stop-following": [];
    /** The player closes: neither leads nor follows. */
    "multipresenter/leave": [documentId: DocumentId];

    "speaker-view/change-settings": [view: PresenterView, changes: Partial<PresenterSettings>];

    "viewer/go-to-slide": [slideId: SlideId];
    /** A media step first. */
    "viewer/next-slide": [];
    "viewer/previous-slide": [];
    /** These two hold for the next presentation too. */
    "viewer/set-sidebar-open": [open: boolean];
    "reader/set-comments-open": [open: boolean];
  }

  interface Subs {
    /** There is nothing to present. */
    "presenting/disabled": [[], boolean];
    /** Of the document presented; absent without the flag. */
    "multipresenter/state": [[], FollowState | undefined];
    /** For the open document. */
    "speaker-view/settings": [[view: PresenterView], PresenterSettings];

    /** In order, without skipped ones. */
    "viewer/slides": [[], readonly SlideId[]];
    "viewer/sidebar-open": [[], boolean];
    "viewer/comments-open": [[], boolean];
    /** The phone's pager shows the deck, with the phone's title bar over it. */
    "viewer/compact-layout": [[], boolean];
  }
}
