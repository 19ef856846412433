import type { UserInfo } from "api/objects";
import { setLoginIndicatorCookie, storePreAuthRoute } from "app/account/auth/dom";
import { noSession } from "app/account/auth/errors";
import { askToDiscardUnsent } from "app/account/auth/fx";
import { knownPerson } from "app/account/auth/known-person";
import { endSession, isAuthenticated, login, subject } from "app/account/auth/manager";
import { setupSession } from "app/account/auth/user-info";
import { deleteLocalData } from "app/documents/idb/handlers";
import { readAhead } from "app/documents/objects/ahead";
import { holdOrLetGo, owners } from "app/documents/resources/owners";
import { hasStoredUnsent } from "app/documents/sync/managers";
import { failureOf } from "app/frame/page/failure";
import { loadWorkspacesAhead } from "app/frame/page/lifecycle/guards";
import { classifyError } from "app/services/api-client";
import { updateContext } from "app/services/feature-flags/fx";
import { t } from "app/services/l10n";
import { entry } from "lib/config";
import { AppError, errorData, errorMessage } from "lib/error";
import { logger } from "lib/logging";
import { defaultManager } from "lib/remote-data";
import { holdResources } from "lib/resource-proxy";
import { routeParam } from "lib/router";
import { dispatchSync } from "store/events";
import { getState } from "store/state";
import { readSub, watchSub } from "store/subs";

const log = logger("app/frame/page/lifecycle/gate");
let session: Promise<void> | undefined;

/**
 * Signs in and sets the session up, once for all who ask; after a failure the next call tries again. Only a failed
 * identity logs out. The person has been told of every error, which therefore has `reported`.
 */
export function ensureLoggedIn(options: { readonly skipPreAuthRoute?: boolean } = {}): Promise<void> {
  log.debug("router.config/ensure-logged-in+");
  session ??= signIn(options.skipPreAuthRoute).catch((error) => {
    session = undefined;
    report(error);
    throw new AppError(errorMessage(error), { ...errorData(error), reported: true }, error);
  });
  return session;
}

async function signIn(skipPreAuthRoute = false): Promise<void> {
  if (!skipPreAuthRoute && !(await isAuthenticated())) storePreAuthRoute();
  await login();
  // One window at a time: a second would delete what the first has stored since.
  await navigator.locks.request("ostrel/change-of-person", forgetOtherPerson);
  const opening = openSession();
  const userId = knownPerson.current?.userId;
  if (userId) loadWorkspacesAhead(userId, opening);
  await opening;
  if (entry("web")) indicateLogin();
}

async function openSession(): Promise<void> {
  const workspaceId = routeParam(getState().route, "workspaceId");
  if (workspaceId) readAhead(["workspace", workspaceId]);
  const user = await setupSession();
  rememberPerson(user);
  const flags = updateContext(workspaceId);
  // Later starts have the flags of the last one; the first decides with them how a new person is welcomed.
  if (getState().session.freshSignIn) await flags;
  await openSessionResources(user);
}

/** A session can end without a log-out, and whoever signs in next must not get the data that it left. */
async function forgetOtherPerson(): Promise<void> {
  const known = knownPerson.current;
  const sub = known && (await subject());
  if (!sub || sub === known.sub) return;
  if ((await hasStoredUnsent()) && !(await askToDiscardUnsent("foreign"))) {
    await endSession();
    throw noSession();
  }
  await deleteLocalData();
  knownPerson.current = undefined;
}

function rememberPerson({ userId }: UserInfo): void {
  const known = knownPerson.current;
  log.debug("Got session connection type", known?.connection);
  if (!known) return;
  if (known.userId !== userId) knownPerson.current = { ...known, userId };
  dispatchSync(["session/set-connection-type", known.connection]);
}

async function openSessionResources({ userId, editorId }: UserInfo): Promise<void> {
  log.debug("Opening the session's resources");
  const forPages = [
    { id: ["object-manager", "user-vspace", userId] as const, opts: { editorId } },
    { id: defaultManager },
  ];
  await holdOrLetGo(owners.session, forPages);
  // It sends what earlier windows have left, for which no page waits.
  holdResources(owners.session, [...forPages, { id: ["sync-supervisor"] }]).catch((error) =>
    log.error("Changes of earlier windows aren't sent", error),
  );
  dispatchSync(["session/resources-opened"]);
}

function indicateLogin(): void {
  const setIf = (enabled: boolean) => enabled && setLoginIndicatorCookie();
  setIf(readSub("feature-flags/enabled", "website-login-indicator-cookie"));
  watchSub("feature-flags/enabled", ["website-login-indicator-cookie"], setIf);
}

function report(error: unknown): void {
  const refusal = refusalText(error);
  if (refusal) alert(refusal);
  log.error("Error during login", error);
  dispatchSync(["page/failed", refusal ? "sign-in" : failureOf(error)]);
  if (refusal) dispatchSync(["auth/logout"]);
}

/** What to say when the identity itself has failed; nothing for failures that leave the session as it is. */
function refusalText(error: unknown): string | undefined {
  const { reason, status, domain } = errorData(error);
  if (reason === "sso-enabled") return t("session/sso-enabled", { domain: String(domain) });
  if (reason === "duplicate-email" || reason === "invalid-state" || reason === "email-unverified") {
    return t(`session/${reason}`);
  }
  const isRefused = status === 401 || (reason === "other" && classifyError(error) === "invalid-session");
  return isRefused ? t("session/login-failed") : undefined;
}
