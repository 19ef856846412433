import { withoutSecrets } from "app/services/error-reporting/core";
import { entry } from "lib/config";
import { logger } from "lib/logging";
import { hasTexts, isText, type Stored, stored } from "lib/storage/local";
import { getState } from "store/state";

const NEVER_RETURNED_TO = ["/app/login", "/", "/app/login/callback", "/app/re-consent", "/app", "/app/invalid-session"];
const INDICATOR_COOKIE = "IS_OSTREL_USER";
const INDICATOR_SECONDS = 28 * 24 * 60 * 60;
const log = logger("app/account/auth/dom");

/** What somebody had open when they signed out. Whoever signs in next has no business there. */
interface LeftPage {
  readonly path: string;
  readonly userId: string;
}

const isLeftPage = hasTexts<LeftPage>("path", "userId");
const isWanted = (value: unknown): value is string | LeftPage => isText(value) || isLeftPage(value);
const wantedHere = stored("ostrel/pre-auth-route", isWanted, () => sessionStorage);
const wantedLast = stored("ostrel/pre-auth-route", isWanted);

function want(page: string | LeftPage | undefined): void {
  wantedHere.current = page;
  wantedLast.current = page;
}

/**
 * Path and query wanted before signing in; survives the hosted page. Each tab has its own, and one without, such as
 * a verification mail opens, takes the latest.
 */
export const preAuthRoute: Stored<string> = {
  get current() {
    const wanted = wantedHere.current ?? wantedLast.current;
    if (!isLeftPage(wanted)) return wanted;
    return wanted.userId === getState().session.user?.userId ? wanted.path : undefined;
  },
  set current(path) {
    want(path);
  },
};

/** `leftBy`: who signs out, and alone will return. */
export function storePreAuthRoute(leftBy = lastToLeave()): void {
  const { pathname, search } = location;
  // Whoever signs in next must not land in the middle of somebody else's onboarding.
  if (NEVER_RETURNED_TO.includes(pathname) || pathname.startsWith("/app/onboarding")) return;
  const path = pathname + search;
  log.debug("Storing pre-auth route:", withoutSecrets(path));
  want(leftBy ? { path, userId: leftBy } : path);
}

/** A page that is loaded again, or gone back to, after a sign-out is no link that somebody else came by. */
function lastToLeave(): string | undefined {
  const [load] = performance.getEntriesByType("navigation") as PerformanceNavigationTiming[];
  const wanted = wantedHere.current;
  return load?.type !== "navigate" && isLeftPage(wanted) ? wanted.userId : undefined;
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
