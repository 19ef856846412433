// The page on which a person lets a service be connected, and the page that services send them back to.
import { AUTHORIZATION_RETURN_PATH } from "api/integrations";
import { configOf } from "backend/config";
import type { Backend } from "backend/context";
import { checked, queryFields, readFields } from "backend/http/body";
import { type Reply, type Route, redirect, type WebRequest } from "backend/http/route";
import type { Connection } from "backend/integrations/connections";
import { connectSlack } from "backend/integrations/slack";
import { tickets } from "backend/integrations/tickets";
import { html, type Markup } from "backend/pages/html";
import { articleReply, notFoundReply } from "backend/pages/layout";
import type { UserId } from "model/types";
import { z } from "zod";

/**
 * Records who asked and for which owner, so that completion can be compared with the request.
 */
export interface Consent extends Connection {
  readonly userId: UserId;
  /** Goes back as it came. */
  readonly state: string;
}

/**
 * A consent moves through two stores. getAuthUrl issues it here under the ticket in the page's
 * address; if allowed, answerConsent issues it again in grantedConsents, under the code that
 * completeAuth redeems. With separate stores, an unanswered ticket can't pass for a code.
 */
export const askedConsents = tickets<Consent>();
export const grantedConsents = tickets<Consent>();

const EXPIRED = "This request is too old, or has been answered. Start again from Ostrel.";

export function returnWith({ addresses }: Backend, answer: Readonly<Record<string, string>>): Reply {
  return redirect(`${addresses.app}${AUTHORIZATION_RETURN_PATH}?${new URLSearchParams(answer)}`);
}

/**
 * Only peeks, so the ticket is still there when the form posts back to this same address, query
 * included. The service comes from the ticket, not from the path.
 */
function consentPage(backend: Backend, request: WebRequest): Reply {
  const consent = askedConsents(backend).peek(queryFields(request).ticket ?? "");
  if (!consent) return notFoundReply(EXPIRED);
  const [service, wish] =
    consent.integration === "slack"
      ? ["Slack", "send you your notifications"]
      : ["Google Analytics", "read reports for everybody in your workspace"];
  return articleReply(
    `Connect ${service}`,
    html`<p class="lead">Ostrel would like to ${wish}.</p>
      <p>This page stands in for ${service}: no account of yours is asked.</p>
      <form method="post">
        <button class="button action big" name="answer" value="allow">Allow</button>
        <button class="button big" name="answer" value="refuse">Refuse</button>
      </form>`,
  );
}

async function answerConsent(backend: Backend, request: WebRequest): Promise<Reply> {
  // The body is checked before the ticket is redeemed, so a malformed form doesn't use the ticket
  // up. Any answer other than "allow" is a refusal.
  const isGranted = checked(z.object({ answer: z.string() }), await readFields(request)).answer === "allow";
  const consent = askedConsents(backend).redeem(queryFields(request).ticket ?? "");
  if (!consent) return notFoundReply(EXPIRED);
  const { state, integration } = consent;
  // Slack ends here: it is connected directly, no code is issued, and the person lands on their
  // preferences with the outcome.
  if (integration === "slack") {
    if (isGranted) connectSlack(backend, consent.userId);
    return redirect(`/app/preferences/notifications?outcome=${isGranted ? "success" : "failed"}`);
  }
  return returnWith(
    backend,
    isGranted ? { code: grantedConsents(backend).issue(consent), state } : { error: "access_denied", state },
  );
}

/**
 * Undoes the btoa and JSON of getAuthUrl: "e30=" is {}, which has no returnsTo. A state that can't
 * be read also gives undefined, and handBack then treats it as an ordinary browser visit.
 */
function wantedIn(state: string): unknown {
  try {
    return JSON.parse(atob(state)).returnsTo;
  } catch {
    return undefined;
  }
}

/** A window that the application has opened is read and closed by that. */
function handBack(backend: Backend, request: WebRequest): Reply {
  // Has no leading slash, because it follows either "/" or the desktop scheme's "://". The whole
  // query goes along, so code, state and error all arrive.
  const path = `app/import/google/process-auth-code${request.url.search}`;
  const page = (content: Markup) => articleReply("Back to Ostrel", content);
  const place = wantedIn(queryFields(request).state ?? "");
  if (place === "opener") return page(html`<p class="lead">You can close this window.</p>`);
  if (place !== "desktop") return redirect(`/${path}`);
  const link = `${configOf(backend)["desktop-app-scheme"]}://${path}`;
  const reply = page(
    html`<p class="lead">Go on in the application.</p><p><a class="button action big" href="${link}">Open Ostrel</a></p>`,
  );
  // Opens the desktop application at once; the button in the page is the fallback.
  return { ...reply, headers: { ...reply.headers, refresh: `0; url=${link}` } };
}

export const consentRoutes: readonly Route[] = [
  { method: "GET", path: "/consent/:integration", handle: consentPage },
  { method: "POST", path: "/consent/:integration", handle: answerConsent },
  { method: "GET", path: AUTHORIZATION_RETURN_PATH, handle: handBack },
];
