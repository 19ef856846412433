/*
 * Turns a sign-in into a loaded person, and saves changes to their profile. `setupSession` looks
 * for a stored personal editor id, trades the id token for one if there is none, and then loads
 * the user from that editor's keyspace. The pulled object is not returned directly: the
 * `followOwnObjects` interceptor copies it to `session.user`, where `loadUserInfo` looks after
 * each pull. Both loops are bounded, and a failed request or pull ends them at once.
 */
import type { UserInfo } from "api/objects";
import { knownPerson, signedInAt } from "app/account/auth/known-person";
import { idToken } from "app/account/auth/manager";
import { pullNow } from "app/account/auth/pull";
import { claimsOf } from "app/account/auth/tokens";
import { keyspaceObjects, objectsOfKind } from "app/documents/objects/core";
import { writeObjects } from "app/documents/objects/fx";
import { holdOrLetGo, owners } from "app/documents/resources/owners";
import { errorBody, request } from "app/services/api-client";
import { reportError } from "app/services/error-reporting";
import { AppError, errorData } from "lib/error";
import { logger } from "lib/logging";
import type { EditorId } from "model/types";
import { dispatchSync } from "store/events";
import { getState } from "store/state";

const MAX_RETRIES = 3;
const log = logger("app/account/auth/user-info");

/** After a log-in: the personal editor and the person's data, from the local store when it has them. Reasons "duplicate-email" and "sso-enabled". */
export async function setupSession(): Promise<UserInfo> {
  // Normally one or two passes: a stored id returns in the first, otherwise the first exchanges
  // the token and the second finds the id. Further passes happen only if the id can't be read
  // back; after four exchanges the fifth pass throws.
  for (let retry = 1; ; retry += 1) {
    log.debug("Setting the session up, attempt", retry);
    const personalEditorId = knownPerson.current?.personalEditorId;
    // `followOwnObjects` finds the user under this id, so it must be in the state before the
    // loading starts. Undefined is sent too, and clears an id left from before.
    dispatchSync(["session/set-personal-editor-id", personalEditorId]);
    if (personalEditorId) {
      log.info("Found cached personal-editor-id");
      return loadUserInfo(personalEditorId);
    }
    if (retry > MAX_RETRIES + 1) throw new AppError("Retry limit reached", { step: "setup-session", retry });
    await exchangeIdToken().catch(explainRefusal);
  }
}

async function exchangeIdToken(): Promise<void> {
  log.info("No editor-id, storing user id token from auth0 to server");
  dispatchSync(["session/signed-in-afresh"]);
  const token = await idToken();
  const { editorId, newUser } = await request({ path: "/store-user-id-token", params: { idToken: token } });
  signedInAt.current = Date.now();
  log.debug("Got fresh personal-editor-id from store-user-id-token");
  const { sub, connection } = claimsOf(token);
  // Replaces the whole record, and so drops an earlier `userId`. It is written only after the
  // backend has answered, so a refused token leaves no person behind.
  knownPerson.current = { personalEditorId: editorId, sub, connection };
  if (newUser) log.debug("New user detected");
  dispatchSync(["session/set-new-user", newUser]);
}

/**
 * Throws in every case, which ends the loop in `setupSession`. Anything but a 409 or an
 * `ssoEnabled` of exactly true passes through unchanged.
 */
function explainRefusal(error: unknown): never {
  const data = errorData(error);
  if (data.status === 409) throw new AppError("Duplicate email error", { reason: "duplicate-email" }, error);
  const { ssoEnabled, domain } = errorBody(data);
  throw ssoEnabled === true ? new AppError("SSO enabled error", { reason: "sso-enabled", domain }, error) : error;
}

async function loadUserInfo(editorId: EditorId): Promise<UserInfo> {
  const id = ["object-manager", "editor", editorId] as const;
  const manager = (await holdOrLetGo(owners.userInfo, [{ id, opts: { editorId } }])).get(id);
  // The state is read afresh in each pass and before any pull, so a user already there costs no
  // request. Passes 0 to 3 pull when they find nobody; pass 4 looks once more and then throws.
  for (let retry = 0; ; retry += 1) {
    const { user } = getState().session;
    if (user) {
      log.info("Found user-info", user.userId);
      return user;
    }
    if (retry > MAX_RETRIES) {
      throw new AppError("Retry limit reached while querying for user-info", {
        step: "query-user-info",
        editorId,
        retry,
      });
    }
    // Before the first pull nothing can be there.
    if (retry > 0) log.warn("Didn't find user-info. Refreshing & retrying");
    await pullNow(manager);
  }
}

/** Rejects when it was not stored. */
export async function updateUserInfo(changes: Partial<Pick<UserInfo, "name" | "picture" | "role">>): Promise<UserInfo> {
  try {
    const state = getState();
    const { user } = state.session;
    const keyspace = ["editor", user?.editorId ?? ""] as const;
    const [object] = objectsOfKind(keyspaceObjects(state, keyspace), "user-info");
    // Thrown inside the `try`, so a missing user or object is reported like a failed write.
    if (!user || !object) throw new Error("Nobody is signed in");
    const { email, sub, userId, editorId } = user;
    // The whole object is written, not just the difference. The identity fields come after
    // `changes`, so they keep their values even if a wider object is passed at run time: `{ name:
    // "Ann", userId: "x" }` changes only the name.
    const data = { ...user, ...changes, email, sub, userId, editorId };
    log.debug("Updating user-info", userId, Object.keys(changes));
    await writeObjects(keyspace, { [object.id]: { data, meta: { type: "user-info" } } });
    return data;
  } catch (error) {
    reportError("Error during update-user-info+", undefined, error);
    throw error;
  }
}
