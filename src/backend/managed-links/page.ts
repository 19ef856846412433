// What a visitor meets before the presentation: that the link is off, the question for its code, that for consent.
import { MAX_LINK_TEXT } from "api/rules/sharing";
import type { Backend } from "backend/context";
import { checked, readFields } from "backend/http/body";
import { type Reply, type Route, redirect, type WebRequest } from "backend/http/route";
import { asksConsent } from "backend/managed-links/links";
import { type Consent, findOpenLink, issuePass, type OpenLink } from "backend/managed-links/passes";
import { cardReply } from "backend/pages/card";
import { html } from "backend/pages/html";
import { allowance } from "backend/rate-limit";
import { isSameSecret } from "backend/secrets";
import { buildPath } from "lib/router";
import { MINUTE } from "lib/time";
import { z } from "zod";

const CLOSED_MINUTES = 15;
/**
 * Counted per link and address, as takeCode builds the key, so a visitor who is shut out of one
 * link can still try another.
 */
const mayGuess = allowance({ times: 10, within: CLOSED_MINUTES * MINUTE });

/**
 * Only what follows the last hyphen counts: "spring-launch-0a1b" looks up "0a1b". The name before
 * it can be anything, so addresses with an old name keep working.
 */
const linkOf = (backend: Backend, { params }: WebRequest) =>
  findOpenLink(backend, params.nameAndSlug?.split("-").at(-1) ?? "");

/**
 * One page for a link that is off and one that never existed, so the visitor can't tell which it
 * is.
 */
function unavailablePage(backend: Backend): Reply {
  const content = html`<p class="lead">It was switched off, or never existed. Ask whoever sent it for a new one.</p>`;
  return { ...cardReply(backend, "This link is not available", content), status: 404 };
}

/**
 * Without a failure this is the first question, with status 200. The form has no action, so it
 * posts to the address it is shown at, where takeCode answers.
 */
function codePage(backend: Backend, failure?: { readonly status: number; readonly message: string }): Reply {
  const content = html`
    <p class="lead">This presentation is protected. Whoever sent you the link has the code.</p>
    ${failure && html`<div class="callout callout__error" role="alert"><p>${failure.message}</p></div>`}
    <form method="post">
      <label>
        <span class="field-label">Access code</span>
        <input class="input big full" type="password" name="code" maxlength="${MAX_LINK_TEXT}" autocomplete="off" required autofocus>
      </label>
      <button class="button action big full">Open presentation</button>
    </form>`;
  return { ...cardReply(backend, "Enter the access code", content), status: failure?.status ?? 200 };
}

/** For somebody who may come in. */
function letIn(backend: Backend, { link, document }: OpenLink): Reply {
  // Each call issues a pass with the consent written into it. The question page therefore carries
  // two passes, one per button, and the visitor's choice is simply which one they follow.
  const player = (consent: Consent) =>
    buildPath({
      name: "public-player",
      params: { documentId: link.documentId, visit: issuePass(backend, link, consent) },
    });
  if (!asksConsent(backend, link, document)) return redirect(player("unasked"));
  const content = html`
    <p class="lead">Whoever sent this link would like to know which slides you open. Either way they learn that it was opened, and with what kind of device and browser.</p>
    <a class="button action big full" href="${player("given")}">Allow and open</a>
    <a class="button big full" href="${player("refused")}">Open without allowing</a>`;
  return cardReply(backend, "May your slide views be counted?", content);
}

function showLink(backend: Backend, request: WebRequest): Reply {
  const open = linkOf(backend, request);
  if (!open) return unavailablePage(backend);
  return open.link.accessCodeEnabled ? codePage(backend) : letIn(backend, open);
}

async function takeCode(backend: Backend, request: WebRequest): Promise<Reply> {
  // The body is awaited before the link is looked up, so the link is as it stands when the answer
  // is made. No await follows, so no other request can come between testing the allowance and
  // counting a wrong code.
  const { code } = checked(z.object({ code: z.string() }), await readFields(request));
  const open = linkOf(backend, request);
  if (!open) return unavailablePage(backend);
  const { linkId, accessCode, accessCodeEnabled } = open.link;
  // The code may have been switched off while the form was open; then whatever was typed doesn't
  // matter.
  if (!accessCodeEnabled) return letIn(backend, open);
  const guesser = `${linkId} ${request.remoteAddress}`;
  // Asks without using up a try, since only wrong codes are to count. After ten of them within the
  // time even the right code gets the 429, because this comes before the comparison.
  if (!mayGuess(backend, guesser, { counts: false })) {
    return codePage(backend, { status: 429, message: `Too many wrong codes. Try again in ${CLOSED_MINUTES} minutes.` });
  }
  // Trimmed as the form trims the code when it is saved, so a space copied along does no harm.
  if (isSameSecret(code.trim(), accessCode)) return letIn(backend, open);
  mayGuess(backend, guesser);
  return codePage(backend, { status: 403, message: "That is not the code. Check it and try again." });
}

export const linkPageRoutes: readonly Route[] = [
  { method: "GET", path: "/link/:nameAndSlug", handle: showLink },
  { method: "POST", path: "/link/:nameAndSlug", handle: takeCode },
];
