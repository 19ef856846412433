import { withoutSecrets } from "app/services/error-reporting/core";
import { entry } from "lib/config";
import { logger } from "lib/logging";
import { isText, type Stored, stored } from "lib/storage/local";

const NEVER_RETURNED_TO = ["/app/login", "/", "/app/login/callback", "/app/re-consent", "/app", "/app/invalid-session"];
const INDICATOR_COOKIE = "IS_OSTREL_USER";
const INDICATOR_SECONDS = 28 * 24 * 60 * 60;
const log = logger("app/account/auth/dom");

const wantedHere = stored("ostrel/pre-auth-route", isText, () => sessionStorage);
const wantedLast = stored("ostrel/pre-auth-route", isText);

/**
 * Path and query wanted before signing in; survives the hosted page. Each tab has its own, and one without, such as
 * a verification mail opens, takes the latest.
 */
export const preAuthRoute: Stored<string> = {
  get current() {
    return wantedHere.current ?? wantedLast.current;
  },
  set current(path) {
    wantedHere.current = path;
    wantedLast.current = path;
  },
};

export function storePreAuthRoute(): void {
  const { pathname, search } = location;
  // Whoever signs in next must not land in the middle of somebody else's onboarding.
  if (NEVER_RETURNED_TO.includes(pathname) || pathname.startsWith("/app/onboarding")) return;
  log.debug("Storing pre-auth route:", withoutSecrets(pathname + search));
  preAuthRoute.current = pathname + search;
}

/** Invitations and links to presentations wait until a new person has been welcomed, over reloads too. */
export function isKeptThroughOnboarding(path: string): boolean {
  return /^\/app\/(workspace\/join|share\/join|presentation|player|reader|doc)\//.test(path);
}

/** Tells the website that this browser has signed in. */
export function setLoginIndicatorCookie(): void {
  log.debug("Setting website login indicator cookie", INDICATOR_COOKIE, "true", { maxAge: INDICATOR_SECONDS });
  writeCookie(`${INDICATOR_COOKIE}=true`, INDICATOR_SECONDS, entry("website-cookie-domain"));
}

/** Cookies know no ports: those of other applications on this machine stay. */
export function removeOwnCookies(): void {
  writeCookie(`${INDICATOR_COOKIE}=`, 0, entry("website-cookie-domain"));
  for (const cookie of document.cookie.split("; ")) if (cookie.startsWith("ostrel.")) writeCookie(cookie, 0);
}

function writeCookie(nameAndValue: string, maxAge: number, domain?: string): void {
  // biome-ignore lint/suspicious/noDocumentCookie: not every browser has the cookie store
  document.cookie = `${nameAndValue}; path=/; max-age=${maxAge}; samesite=lax${domain ? `; domain=${domain}` : ""}`;
}

const UNDER_WAY_MS = 2000;
let reloadedAt = 0;

/** Several things notice at once that somebody else has signed in, and Chromium can crash on a second reload within the first. */
export function reloadOnce(): void {
  if (Date.now() - reloadedAt < UNDER_WAY_MS) return;
  reloadedAt = Date.now();
  location.reload();
}
