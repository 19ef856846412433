import type { Connection } from "api/identity";
import type { VisitorId } from "api/ids";
import type { AccountInfo, UserInfo } from "api/objects";
import type { EditorId } from "model/types";

declare module "store/registry" {
  interface Events {
    /** Deletes local data and ends the session, on the desktop the shell's too. */
    "auth/logout": [];
    /** Ends a session that no longer works; what is on this device stays, to be sent after the next sign-in. */
    "auth/sign-in-again": [];
    /** The person's own keyspaces are open. */
    "session/resources-opened": [];
    "session/set-personal-editor-id": [editorId?: EditorId];
    /** The personal editor had to be asked for. */
    "session/signed-in-afresh": [];
    /** The person's answer: sign out although changes are unsent? */
    "session/discard-unsent": [discard: boolean];
    "session/set-new-user": [newUser: boolean];
    "session/set-connection-type": [connection: Connection];
    "visitor/store-id": [visitorId: VisitorId];
  }

  interface Effects {
    "auth/logout": true;
    "auth/end-session": true;
    "session/discard-unsent": boolean;
  }

  interface Subs {
    /** Nothing while nobody is signed in. */
    "user/current": [[], UserInfo | undefined];
    /** What the account has accepted, and the key of its inbox. */
    "user/account": [[], AccountInfo | undefined];
    /** "Username-Password-Authentication" has a password to change. */
    "auth/connection": [[], Connection | undefined];
  }
}
