import type { ClientId } from "api/ids";
import type { Reactions } from "api/objects";
import type { DocumentPresence } from "api/realtime";
import type { FollowState } from "app/presenting/core";
import type { PresenterChoices, PresenterSettings, PresenterView } from "app/presenting/speaker-view/core";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { BlockId, DocumentId, FontFamily, ResolvedSlide, SlideId, WorkspaceId } from "model/types";

declare module "store/registry" {
  interface Events {
    /** At the slide shown; within the person's gesture. With `playsClip` its recording plays at once. */
    "presenting/start": [options?: TrackingDetails & { readonly speakerView?: boolean; readonly playsClip?: boolean }];
    /** The player or the speaker view has moved: the address and the others' presence follow. */
    "presenting/slide-changed": [
      place: { readonly slideId: SlideId; readonly documentId: DocumentId; readonly workspaceId: WorkspaceId },
    ];
    /** The presenting page has taken up the wish of "presenting/start". */
    "presenting/speaker-view-offered": [];
    /** The presenting page has gone away. */
    "presenting/left": [];
    /** Leaves the presenting page, at the current slide. */
    "presenting/exit": [];

    /** Takes the lead. */
    "multipresenter/lead": [];
    "multipresenter/stop-leading": [];
    /** The leader or anybody else. */
    "multipresenter/follow": [clientId: ClientId];
    "multipresenter/stop-following": [];
    /** The player closes: neither leads nor follows. */
    "multipresenter/leave": [documentId: DocumentId];
    /** Stays on its slide while others go on, and catches up after. */
    "multipresenter/hold-slide": [held: boolean];

    "speaker-view/change-settings": [view: PresenterView, changes: Partial<PresenterSettings>];

    "viewer/go-to-slide": [slideId: SlideId];
    /** A media step first. */
    "viewer/next-slide": [];
    "viewer/previous-slide": [];
    /** These two hold for the next presentation too. */
    /** Without a slide: nothing is presented any more. */
    "viewer/slide-shown": [slideId?: SlideId];
    "viewer/set-sidebar-open": [open: boolean];
    "reader/set-comments-open": [open: boolean];
    /** Inside a click. */
    "viewer/copy-link": [];
    /** Back from the player that "presenting/start" has put in the viewer's place. */
    "viewer/stop-playing": [];
  }

  interface Effects {
    "viewer/play-video": BlockId;
    "multipresenter/publish": { readonly documentId: DocumentId; readonly updates: DocumentPresence };
    "speaker-view/store-settings": readonly [view: PresenterView, changes: PresenterChoices];
  }

  interface Alerts {
    "viewer/link-copied": {};
    /** Where no bar says it. */
    "multipresenter/following": { readonly name: string };
    /** `open` tries again, within the click. */
    "speaker-view/blocked": { readonly open: () => void };
  }

  interface Popovers {
    "title-bar/present-menu": {};
  }

  interface Subs {
    /** There is nothing to present. */
    "presenting/disabled": [[], boolean];
    /** "viewer/slides", resolved and numbered among themselves. */
    "presenting/slides": [[], readonly ResolvedSlide[]];
    /** The current slide, or the one that shows for it when it is skipped; nothing when it is gone. */
    "presenting/shown-slide-id": [[], SlideId | undefined];
    "presenting/speaker-view-wanted": [[], boolean];
    "presenting/clip-wanted": [[], boolean];
    /** The uploaded families that those slides need. */
    "presenting/uploaded-fonts": [[], readonly FontFamily[]];
    /** Absent for somebody who may not react. */
    "presenting/reactions": [[], Reactions | undefined];
    "presenting/location-name": [[], string | undefined];
    "presenting/sharer": [[], string | undefined];
    /** Of the document presented; absent without the flag. */
    "multipresenter/state": [[], FollowState | undefined];
    "multipresenter/slide-held": [[], boolean];
    /** For the open document. */
    "speaker-view/settings": [[view: PresenterView], PresenterSettings];

    /** In order, without skipped ones but for the one on the screen. */
    "viewer/slides": [[], readonly SlideId[]];
    "viewer/sidebar-open": [[], boolean];
    "viewer/comments-open": [[], boolean];
    "viewer/may-comment": [[], boolean];
    /** Absent for somebody who may not comment, and until the comments are there. */
    "viewer/comment-count": [[], number | undefined];
    /** The person hears of changes to the open presentation. */
    "viewer/subscribed": [[], boolean];
    /** Absent: the open document is no template. */
    "viewer/template": [[], "usable" | "unlisted" | undefined];
    "viewer/playing": [[], boolean];
    /** The phone's pager shows the deck, with the phone's title bar over it. */
    "viewer/compact-layout": [[], boolean];
  }
}
