import type { AuthTokens } from "api/shell";
import { authError, EMAIL_UNVERIFIED, INVALID_STATE, noSession } from "app/account/auth/errors";
import { desktopAuth } from "app/account/auth/impl/desktop";
import { webAuth } from "app/account/auth/impl/web";
import { isTransient } from "app/services/api-client/errors";
import { t } from "app/services/l10n";
import { entry } from "lib/config";
import { errorData, errorMessage } from "lib/error";
import { dispatch } from "store/events";
import { getState } from "store/state";

export interface TokenOptions {
  /** Although they have not expired. */
  readonly renew?: boolean;
}

/** Desktop: the shell's tokens. Web: the identity provider's hosted page. */
export interface AuthImplementation {
  login(): Promise<void>;
  logout(): Promise<void>;
  /** Where `logout` would delete the local data itself. */
  endSession?(): Promise<void>;
  /** False where the log-out would be refused for lack of network: the local data must not go before it then. */
  canLogOut?(): Promise<boolean>;
  isAuthenticated(): Promise<boolean>;
  /** The identity provider's name for whoever is signed in, if that is known without asking it. */
  subject(): Promise<string | undefined>;
  /** Renewed when expired. */
  tokens(options?: TokenOptions): Promise<Omit<AuthTokens, "refreshToken">>;
}

export interface AuthManager {
  readonly impl: AuthImplementation;
  /** Before the implementation's own log-out. With the reason "cancelled" it keeps the person signed in. */
  readonly logout?: () => Promise<void>;
}

let installed: AuthManager | undefined;

/** For the platform that runs. */
export function makeImpl(): AuthImplementation {
  return entry("desktop-app") ? desktopAuth : webAuth;
}

export function init(manager: AuthManager): void {
  installed = manager;
}

function current(): AuthManager {
  if (!installed) throw noSession();
  return installed;
}

/** A refused identity has the source "auth-manager" and a reason: "invalid-state", "email-unverified", "other". */
export async function login(): Promise<void> {
  try {
    await current().impl.login();
  } catch (error) {
    if (isTransient(error)) throw error;
    const message = errorMessage(error);
    if (message === INVALID_STATE) throw authError(message, "invalid-state");
    throw authError(message, message === EMAIL_UNVERIFIED ? "email-unverified" : "other", error);
  }
}

/** Offline, or out of the provider's reach, it says so and does nothing. */
export async function logout(): Promise<void> {
  const { impl, logout: cleanUp } = current();
  if (!getState().online) return alert(t("session/offline-logout"));
  if (impl.canLogOut && !(await impl.canLogOut())) {
    return dispatch(["dialog/show", "error", "error--trying-to-logout-when-offline"]);
  }
  try {
    await cleanUp?.();
  } catch (error) {
    if (errorData(error).reason === "cancelled") return;
    // Data that can't be deleted are no reason to stay signed in.
    await impl.logout();
    throw authError(errorMessage(error), "other", error);
  }
  await impl.logout();
}

/** Leads to the sign-in, without the clean-up. */
export function endSession(): Promise<void> {
  const { impl } = current();
  return impl.endSession?.() ?? impl.logout();
}

export async function isAuthenticated(): Promise<boolean> {
  return installed ? installed.impl.isAuthenticated() : false;
}

export async function accessToken(options?: TokenOptions): Promise<string> {
  return (await current().impl.tokens(options)).accessToken;
}

/** It is kept in memory only, so after a reload it takes a renewal. */
export async function idToken(): Promise<string> {
  const { impl } = current();
  const token = (await impl.tokens()).idToken ?? (await impl.tokens({ renew: true })).idToken;
  if (!token) throw noSession();
  return token;
}

export function subject(): Promise<string | undefined> {
  return current().impl.subject();
}
