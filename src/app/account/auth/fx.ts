/*
 * Ties session events to the state and to the auth manager. Plain events write one field of the
 * session, while `auth/logout` and `auth/sign-in-again` become effects that call `logout` and
 * `endSession`. The question about unsent changes is a promise: `askToDiscardUnsent` opens the
 * dialog, and the answer returns as an event whose effect resolves it.
 */
import { endSession, logout } from "app/account/auth/manager";
import { regEventDbIn, slice } from "app/events";
import { t } from "app/services/l10n";
import { regFx } from "store/effects";
import { dispatch, regEventFx } from "store/events";
import { regSub } from "store/subs";

const regSessionDb = regEventDbIn(slice("session"));

regSessionDb("session/set-personal-editor-id", (db, personalEditorId) => ({ ...db, personalEditorId }));
regSessionDb("session/set-new-user", (db, newUser) => ({ ...db, newUser }));
regSessionDb("session/signed-in-afresh", (db) => ({ ...db, freshSignIn: true }));
regSessionDb("session/set-connection-type", (db, connection) => ({ ...db, connection }));
regSessionDb("visitor/store-id", (db, visitorId) => ({ ...db, visitorId }));

regEventFx("session/resources-opened", () => ({
  "dispatch-after": [["analytics/start-integrations"], ["clip/resume-takes"]],
}));

let loggingOut: Promise<void> | undefined;

regEventFx("auth/logout", () => ({ "auth/logout": true }));
// Several keyspaces may find at once that the session is over.
regFx("auth/logout", () => {
  // Calls that come while a log-out runs share its promise, so the clean-up and the question are
  // not started twice. It is cleared on success and failure alike, because a cancelled log-out
  // also resolves and the person may try again later.
  loggingOut ??= logout().finally(() => {
    loggingOut = undefined;
  });
  return loggingOut;
});

regEventFx("auth/sign-in-again", () => ({ "auth/end-session": true }));
regFx("auth/end-session", endSession);

let answerQuestion: ((discard: boolean) => void) | undefined;

/** May changes that could not be sent be deleted? They are the person's own, or of whoever was signed in before. */
export function askToDiscardUnsent(whose: "own" | "foreign"): Promise<boolean> {
  dispatch([
    "confirmation-dialog/open",
    {
      props: {
        message: t(`session/${whose}-unsent-question`),
        comment: t(`session/${whose}-unsent-comment`),
        confirmLabel: t(`session/${whose}-unsent-discard`),
        confirmClassName: "error",
        cancelLabel: t(`session/${whose}-unsent-keep`),
      },
      event: ["session/discard-unsent", true],
      cancelEvent: ["session/discard-unsent", false],
    },
  ]);
  return new Promise((resolve) => {
    // Both buttons of the dialog lead here through `session/discard-unsent`; until one of them is
    // used the caller stays waiting.
    answerQuestion = resolve;
  });
}

regEventFx("session/discard-unsent", (_, discard) => ({ "session/discard-unsent": discard }));
// Without a question there is no resolver and the answer is dropped. A second answer to the same
// question changes nothing, as a promise settles once.
regFx("session/discard-unsent", (discard) => answerQuestion?.(discard));

regSub("user/current", ({ select }) => select((db) => db.session.user));
regSub("user/account", ({ select }) => select((db) => db.session.account));
regSub("auth/connection", ({ select }) => select((db) => db.session.connection));
