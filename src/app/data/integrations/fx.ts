// Asking a person, on a service's own page, to let Ostrel at their data.
import {
  AUTHORIZATION_RETURN_PATH,
  type AuthorizationState,
  type GoogleSource,
  type IntegrationId,
} from "api/integrations";
import { readAuthorizationState } from "app/data/integrations/core";
import { t } from "app/data/sources/texts";
import { editorState } from "app/editor/db";
import { isAsking } from "app/frame/modal/core";
import { errorBody, request } from "app/services/api-client";
import { request as askShell } from "app/services/shell-ipc";
import { delay } from "lib/async/promise";
import { entry } from "lib/config";
import { AppError, errorData } from "lib/error";
import { logger } from "lib/logging";
import { appendPath } from "lib/net/url";
import { routeParam } from "lib/router";
import { isText, stored } from "lib/storage/local";
import { afterEvent, dispatch } from "store/events";
import { getState } from "store/state";

type Source = AuthorizationState["source"];

const log = logger("app/data/integrations/fx");
const awaitedSecret = stored("ostrel/authorization-secret", isText);
const WATCH_MS = 150;

/** What the last start for each source waits with. Tokens for Google are never stored. */
const awaiting = new Map<Source, { readonly verifier?: string; readonly resume: (token?: string) => void }>();

const isGoogleSource = (source: Source): source is GoogleSource =>
  source === "google-sheets" || source === "google-analytics";
const returnAddress = () => appendPath(entry("base_web_url"), AUTHORIZATION_RETURN_PATH);

/** The state for a service's page. Only an answer that brings its secret back is taken. */
export function issueAuthorizationState(origin: Omit<AuthorizationState, "secret">): AuthorizationState {
  const secret = crypto.randomUUID();
  awaitedSecret.current = secret;
  return { ...origin, secret };
}

/** In the desktop application an answer leads away from the presentation and back to it. */
function whenShown(documentId: string | undefined, run: () => void): void {
  function isShown(): boolean {
    const { route, page, document } = getState();
    return document?.id === documentId && page?.shownRoute === route && routeParam(route, "documentId") === documentId;
  }
  if (isShown()) return void run();
  const stop = afterEvent(() => {
    if (!isShown()) return;
    stop();
    run();
  });
}

export function showSource(source: Exclude<Source, "slack">): void {
  dispatch(["chart-popover/select-category", source]);
  if (!isAsking(getState())) dispatch(["popover/open", "title-bar/chart-popover"]);
}

async function exchangeCode(source: GoogleSource, code: string, codeVerifier = ""): Promise<string | undefined> {
  try {
    const params = { source, code, codeVerifier, redirect: returnAddress() };
    return (await request({ path: "/integration/exchange-google-code", params })).accessToken;
  } catch (error) {
    log.error("Failed to get access token using code:", error);
    dispatch(["alerts/show", { type: "google/authorization-failed" }]);
    return undefined;
  }
}

/** Stores the connection or fetches the token, and goes on where the person was. Rejects when the state isn't theirs. */
async function completeAuthorization(answer: { readonly code: string; readonly state: string }): Promise<void> {
  const state = readAuthorizationState(answer.state);
  if (!state || state.secret !== awaitedSecret.current) {
    throw new AppError("This device has not asked for that authorisation", { reason: "invalid-state" });
  }
  awaitedSecret.current = undefined;
  const { source, workspaceId, documentId } = state;
  const waiter = awaiting.get(source);
  awaiting.delete(source);
  if (isGoogleSource(source)) {
    const token = await exchangeCode(source, answer.code, waiter?.verifier);
    if (token) whenShown(documentId, () => waiter?.resume(token));
    return;
  }
  const params = { ...answer, integration: source, redirect: returnAddress(), context: { workspaceId } };
  await request({ path: "/integration/complete-auth", params });
  if (source === "slack") return;
  dispatch(["integrations/set-connected", source, true]);
  whenShown(documentId, () => (waiter ? waiter.resume() : showSource(source)));
}

/** The source's panel says it, and offers to connect again. */
function takeRefusal(text: string): void {
  const state = readAuthorizationState(text);
  if (!state || state.secret !== awaitedSecret.current) return;
  const { source, documentId } = state;
  dispatch(["integrations/refused", source]);
  whenShown(documentId, () => awaiting.get(source)?.resume());
}

/** What a service has sent the person back with. */
export async function takeAnswer({ code, state = "", error }: Partial<Record<"code" | "state" | "error", string>>) {
  if (error === "access_denied") takeRefusal(state);
  else if (error) {
    log.error("Unexpected error code:", error);
    reportIntegrationError();
  } else if (code)
    await completeAuthorization({ code, state }).catch((failure) => reportIntegrationError(undefined, failure));
}

/** Nothing when the person closes the window. */
async function answerIn(popup: Window): Promise<Record<string, string> | undefined> {
  while (!popup.closed) {
    await delay(WATCH_MS);
    try {
      const { pathname, search } = popup.location;
      if (pathname === AUTHORIZATION_RETURN_PATH) return Object.fromEntries(new URLSearchParams(search));
    } catch {
      // It still shows the service's page, which is another origin's.
    }
  }
  return undefined;
}

/** In the person's browser; where the application runs in that itself, in a window of its own. */
async function authorize(source: Source, addressOf: (state: AuthorizationState) => Promise<string>): Promise<void> {
  const db = getState();
  const place = {
    workspaceId: db.workspaces.currentId ?? "",
    documentId: db.document?.id,
    slideId: editorState(db)?.currentSlideId,
  };
  const stateFor = (returnsTo: AuthorizationState["returnsTo"]) =>
    issueAuthorizationState({ source, ...place, returnsTo });
  if (entry("desktop-app")) return dispatch(["app/open-url", await addressOf(stateFor("desktop"))]);
  // Before any wait: browsers allow it only as the answer to a click.
  const popup = window.open("", "ostrel-authorization", "popup,width=520,height=640");
  if (!popup) {
    log.error("Google authorization has failed:", "popup_blocked_by_browser");
    return dispatch(["alerts/show", { type: "google/popup-blocked", timeout: 8000 }]);
  }
  try {
    popup.location.href = await addressOf(stateFor("opener"));
    const answer = await answerIn(popup);
    // Two starts share the window; the first to see the answer takes it.
    if (!answer || popup.closed) return;
    popup.close();
    await takeAnswer(answer);
  } finally {
    popup.close();
  }
}

/** For a connection that the backend keeps. `resume` runs once it stands, or has been refused. */
export function startAuthorization(integration: IntegrationId, resume: () => void): Promise<void> {
  awaiting.set(integration, { resume });
  return authorize(integration, async (state) => {
    const params = {
      integration,
      options: { state, redirect: returnAddress() },
      context: { workspaceId: state.workspaceId },
    };
    return (await request({ path: "/integration/get-auth-url", params })).url;
  }).catch((error) => reportIntegrationError(integration, error));
}

async function pkcePair(): Promise<{ readonly verifier: string; readonly challenge: string }> {
  if (entry("desktop-app")) return askShell(["google-auth/pkce-pair"]);
  const verifier = crypto.randomUUID() + crypto.randomUUID();
  const digest = new Uint8Array(await crypto.subtle.digest("SHA-256", new TextEncoder().encode(verifier)));
  return {
    verifier,
    challenge: btoa(String.fromCharCode(...digest))
      .replaceAll("+", "-")
      .replaceAll("/", "_")
      .replaceAll("=", ""),
  };
}

/** `resume` gets the access token; none when the person refuses. */
export function startGoogleAuthorization(source: GoogleSource, resume: (token?: string) => void): Promise<void> {
  const client = source === "google-sheets" ? "spreadsheet" : "analytics";
  return authorize(source, async (state) => {
    const { verifier, challenge } = await pkcePair();
    awaiting.set(source, { verifier, resume });
    const query = new URLSearchParams({
      scope: entry(`integration_google_${client}_scopes`),
      response_type: "code",
      redirect_uri: returnAddress(),
      client_id: entry(`integration_google_${client}_client_id`),
      code_challenge_method: "S256",
      code_challenge: challenge,
      state: btoa(JSON.stringify(state)),
    });
    return `${entry("google_endpoint")}/o/oauth2/v2/auth?${query}`;
  }).catch((error) => {
    log.error("Google authorization has failed:", error);
    dispatch(["alerts/show", { type: "google/authorization-failed" }]);
  });
}

/** Says what the backend refused; "not-connected" brings the connect panel back. */
export function reportIntegrationError(source?: IntegrationId, error?: unknown): void {
  if (error) log.warn("An integration failed", source, error);
  const data = errorData(error);
  const said = data.status === 400 ? errorBody(data).message : undefined;
  const fault = (["invalid-credentials", "missing-credential", "not-connected"] as const).find((one) => one === said);
  if (source && fault === "not-connected") dispatch(["integrations/set-connected", source, false]);
  const general = source ? undefined : t("page/integration-failed");
  dispatch(["alerts/show", { type: "error", message: fault ? t(`integrations/${fault}`) : general, timeout: 8000 }]);
}
