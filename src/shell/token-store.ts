import type { AuthTokens } from "api/shell";
import { entry } from "lib/config";
import { isPlainObject } from "lib/equal";
import { errorMessage } from "lib/error";
import { logger } from "lib/logging";
import { state } from "shell/state";

const log = logger("shell/token-store");

const ACCOUNT = "tokens";
const MAX_RETRIES = 3;
const JWT = /^[\w-]+\.[\w-]+\.[\w-]*$/;

let givingUp: Promise<void> | undefined;

async function sayNoAccessAndQuit(): Promise<void> {
  const store = entry("mac") ? "Keychain" : "Credential Manager";
  log.info(`User did not grant permission to access the ${store}`);
  await state.host.dialogs.showMessage({
    message: [
      `Ostrel needs access to ${store}.`,
      "We use it to store your email and password so you don't have to log in every time you open the app. We don't look your other information stored there.",
      `To continue, close Ostrel and grant ${store} access.`,
    ].join("\n\n"),
    buttons: ["Close Ostrel"],
  });
  state.host.quit();
}

/** Nothing when the keychain stays shut; the application is quitting by then. */
async function withKeychain<Result>(call: (service: string) => Promise<Result>): Promise<Result | undefined> {
  for (let retries = 0; !givingUp; retries++) {
    try {
      return await call(entry("session_name"));
    } catch (error) {
      if (retries < MAX_RETRIES) log.warn("User denied access to keychain. Retrying...", errorMessage(error));
      else givingUp ??= sayNoAccessAndQuit();
    }
  }
  await givingUp;
  return undefined;
}

/** Without the id token. */
export async function storeTokens({ expiresAt, accessToken, refreshToken }: AuthTokens): Promise<void> {
  log.info("Storing tokens in the keychain.");
  const stored = { "expires-at": expiresAt, "access-token": accessToken, "refresh-token": refreshToken ?? null };
  await withKeychain((service) => state.host.keychain.set(service, ACCOUNT, JSON.stringify(stored)));
}

function parseEntry(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    // The parser's message quotes the text, so it stays out of the log.
    log.warn("The keychain's entry can't be read; it counts as signed out.");
    return undefined;
  }
}

/** Nothing: signed out, or an entry that can't be read. What it gives may still fail `isValidTokens`. */
export async function getTokens(): Promise<AuthTokens | undefined> {
  log.info("Getting tokens from the keychain.");
  const text = await withKeychain((service) => state.host.keychain.get(service, ACCOUNT));
  const stored = text && parseEntry(text);
  if (!isPlainObject(stored)) return undefined;
  return {
    expiresAt: stored["expires-at"],
    accessToken: stored["access-token"],
    refreshToken: stored["refresh-token"] ?? undefined,
  } as AuthTokens;
}

export async function clearTokens(): Promise<void> {
  await withKeychain((service) => state.host.keychain.delete(service, ACCOUNT));
}

/** Has an access token, an expiry and no malformed id token; the clock is not asked. */
export function isValidTokens(tokens: AuthTokens | undefined): tokens is AuthTokens {
  if (typeof tokens?.accessToken !== "string" || !Number.isFinite(tokens.expiresAt)) return false;
  return tokens.idToken == null || (typeof tokens.idToken === "string" && JWT.test(tokens.idToken));
}
