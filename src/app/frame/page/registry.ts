import type { DocumentShare } from "api/objects";
import type { PageContext } from "app/frame/page/core";
import type { PageFailure } from "app/frame/page/db";
import type { RouteState } from "lib/router";
import type { DocumentId } from "model/types";

type SharedRight = Pick<DocumentShare, "documentId" | "privilege">;

declare module "store/registry" {
  interface Events {
    /** A page begins to open: what belongs to the old one closes. `staysOnPage`: only the slide is another one. */
    "page/activating": [staysOnPage: boolean];
    /** Shown in the page's place, until the next navigation. */
    "page/failed": [failure: PageFailure];
    /** Nothing: the window shows that a page is loading. */
    "page/shown": [route?: RouteState];
    /** Somebody was about to leave it, and hasn't. */
    "page/stayed": [];
    "page/retry": [];
    /** A page that waited for the network or the server is tried again. */
    "page/back-online": [];
    /** The person may no longer see it. Until they leave the page that says so, or are let in again. */
    "document-access/await": [documentId: DocumentId];
    /** The page shows it by an invitation with this right, which may change meanwhile. */
    "document-access/follow-share": [share: SharedRight];
    "document-access/changed": [];
  }

  interface Effects {
    "document-access/await": DocumentId;
    "document-access/follow-share": SharedRight;
  }

  interface Subs {
    "page/shown-route": [[], RouteState | undefined];
    /** Changes when what has failed to load is worth another try. */
    "page/reconnections": [[], number];
    "page/failure": [[], PageFailure | undefined];
    "page/context": [[], PageContext];
  }
}
