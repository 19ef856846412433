import type { AuthTokens } from "api/shell";
import { preAuthRoute, storePreAuthRoute } from "app/account/auth/dom";
import { noSession } from "app/account/auth/errors";
import { isAccountDeleted, isProviderReachable } from "app/account/auth/impl/provider";
import type { AuthImplementation, TokenOptions } from "app/account/auth/manager";
import { claimsOf, expiresSoon, SLOW_PROVIDER_MS } from "app/account/auth/tokens";
import * as shell from "app/services/shell-ipc";
import { timeout } from "lib/async/promise";
import { errorMessage } from "lib/error";
import { wrapNetworkError } from "lib/net/fetch";

type Tokens = Omit<AuthTokens, "refreshToken">;

/** The shell's last answer, in memory only; developers set `expiresAt` to 1. */
export const tokenCache: { current: Tokens | undefined } = { current: undefined };

async function tokens({ renew }: TokenOptions = {}): Promise<Tokens> {
  const cached = tokenCache.current;
  if (cached && !renew && !expiresSoon(cached)) return cached;
  if (renew) await shell.request(["auth/expire-access-token"]);
  // The shell answers nothing for a session that has ended; it fails when it can't reach the provider.
  const answer = await shell
    .request(["auth/get-tokens"])
    .catch((error) => wrapNetworkError(new TypeError(errorMessage(error))));
  tokenCache.current = answer && { ...answer, idToken: answer.idToken ?? cached?.idToken };
  if (!tokenCache.current) throw noSession();
  return tokenCache.current;
}

/** The shell signs in, and shows this window only while it holds tokens. */
export const desktopAuth: AuthImplementation = {
  tokens,
  login: () => Promise.resolve(),
  isAuthenticated: () => Promise.resolve(true),
  canLogOut: isProviderReachable,
  // The shell has the id token from every sign-in, so it is there whenever the person can have changed.
  async subject() {
    const known = await timeout(tokens(), SLOW_PROVIDER_MS).catch(() => undefined);
    return known?.idToken && claimsOf(known.idToken).sub;
  },
  async endSession() {
    storePreAuthRoute();
    const path = preAuthRoute.current;
    preAuthRoute.current = undefined;
    await shell.request(["auth/end-session", path]);
  },
  async logout() {
    tokenCache.current = undefined;
    await shell.request(["auth/shell-logout", isAccountDeleted()]);
  },
};
