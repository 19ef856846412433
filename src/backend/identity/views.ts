/*
 * Builds the pages of the log-in flow. Each exported view composes its markup and hands it to
 * cardReply, which makes the Reply. While a log-in is under way, the Authorization travels from
 * page to page: pageAddress puts it into the links and form targets that lead onward. A form
 * without an action posts to the address it was served from, so the route that shows such a page
 * must take its POST too. The views share the field and failure helpers further down, and keep no
 * state of their own.
 */
import { addressConfig } from "backend/config";
import { type Backend, isPrivate } from "backend/context";
import type { Reply } from "backend/http/route";
import { type Account, demoAccounts } from "backend/identity/accounts";
import { type Authorization, pageAddress } from "backend/identity/authorization";
import { minPasswordLength } from "backend/identity/passwords";
import { cardReply } from "backend/pages/card";
import { html, type Markup } from "backend/pages/html";
import { givenName, personBySub } from "backend/people/people";
import { atPresentPort } from "lib/media/asset";

/**
 * failureNote reads only the message and mailed. To fill the field again, the caller has to pass
 * the e-mail address to the view separately.
 */
export interface Failure {
  readonly message: string;
  /** What was typed. */
  readonly email?: string;
  /** A mail tells the way on. */
  readonly mailed?: boolean;
}

/**
 * Only the authorization is required. Each other field adds something to the page when it is
 * there.
 */
interface LogInState {
  readonly authorization: Authorization;
  readonly email?: string;
  readonly signedIn?: Account;
  readonly notice?: string;
  readonly failure?: Failure;
}

/**
 * The session button has a form of its own, so the required e-mail and password inputs can't hold
 * it back. Both forms, and the demonstration one, post to the same action; the handler tells them
 * apart by the fields session, demo, or email with password.
 */
export function logInView(backend: Backend, { authorization, email, signedIn, notice, failure }: LogInState): Reply {
  const action = pageAddress("authorize", authorization);
  // A failure wins over a notice: with both set, only the failure appears.
  const content = html`
    ${failure ? failureNote(backend, failure) : notice && html`<p class="callout callout__success" role="status">${notice}</p>`}
    ${
      signedIn &&
      html`<form method="post" action="${action}">
        <button class="button big full" name="session" value="yes"><span class="truncate">Continue as ${signedIn.email}</span></button>
      </form>`
    }
    <form method="post" action="${action}">
      ${emailField(email)}
      ${passwordField("Password", "current-password", Boolean(email))}
      <button class="button action big full">Log in</button>
    </form>
    <p class="other-ways">
      <a href="${pageAddress("sign-up", authorization)}">Create an account</a>
      <a href="${pageAddress("forgot-password", authorization)}">Forgot your password?</a>
    </p>`;
  // The heading is a slogan, so the title is given separately.
  return cardReply(backend, "We're ready for your big ideas", content, {
    title: "Log in",
    below: demoPeople(backend, action),
  });
}

/**
 * Exactly one field gets the focus. With an empty email it is the e-mail field, by the default of
 * emailField; with a filled one Boolean(email) is true and the password field gets it.
 */
export function signUpView(
  backend: Backend,
  authorization: Authorization,
  email: string,
  failure: Failure | undefined,
): Reply {
  const content = html`
    ${failureNote(backend, failure)}
    <form method="post">
      ${emailField(email)}
      ${passwordField("Password", "new-password", Boolean(email))}
      <button class="button action big full">Create account</button>
    </form>
    <p class="other-ways"><a href="${pageAddress("authorize", authorization)}">I have an account</a></p>`;
  return cardReply(backend, "Create an account", content);
}

/**
 * Passes true to emailField, because this is the only field: it keeps the focus even when an
 * address is already filled in.
 */
export function forgotPasswordView(
  backend: Backend,
  authorization: Authorization,
  email: string,
  failure: Failure | undefined,
): Reply {
  const content = html`
    <p class="lead">We mail you a link with which you choose a new one.</p>
    ${failureNote(backend, failure)}
    <form method="post">${emailField(email, true)}<button class="button action big full">Send link</button></form>
    <p class="other-ways"><a href="${pageAddress("authorize", authorization)}">Back to log-in</a></p>`;
  return cardReply(backend, "Forgot your password?", content);
}

/**
 * The caller words the text. The way to the outbox is added only for a private backend, where mail
 * stays on the machine.
 */
export function checkMailView(backend: Backend, authorization: Authorization, text: string): Reply {
  const content = html`
    <p class="lead">${text}</p>
    ${
      isPrivate(backend) &&
      html`<p class="lead">Mail never leaves this machine: you find it in the outbox.</p>
        <a class="button action big full" href="/outbox">Open the outbox</a>`
    }
    <p class="other-ways"><a href="${pageAddress("authorize", authorization)}">Back to log-in</a></p>`;
  return cardReply(backend, "Check your mail", content);
}

/**
 * Takes no Authorization, so it has no link back to log-in. The hidden e-mail input lets a
 * password manager file the new password under the right account; it is still posted, as hidden
 * affects only the display.
 */
export function newPasswordView(backend: Backend, email: string, failure: Failure | undefined): Reply {
  const content = html`
    <p class="lead">For ${email}.</p>
    ${failureNote(backend, failure)}
    <form method="post">
      <input type="email" name="email" autocomplete="username" value="${email}" hidden>
      ${passwordField("New password", "new-password", true)}
      <button class="button action big full">Change password</button>
    </form>`;
  return cardReply(backend, "Choose a new password", content);
}

export function backToDesktopView(backend: Backend, heading: string, address: string): Reply {
  const content = html`
    <p class="lead">Go on in the application. You can close this page.</p>
    <a class="button action big full" href="${address}">Open Ostrel</a>`;
  const page = cardReply(backend, heading, content);
  // A refresh of 0 seconds opens the address at once, and the button remains for a browser that
  // doesn't follow. The headers of the card are spread first, so that they are kept.
  return { ...page, headers: { ...page.headers, refresh: `0; url=${address}` } };
}

export function deadEndView(backend: Backend, message: string): Reply {
  const content = html`<p class="lead">${message}</p><a class="button action big full" href="/app">Go to Ostrel</a>`;
  return cardReply(backend, "This link leads nowhere", content);
}

/**
 * The default gives focus to a field that is empty or undefined; a caller can overrule it.
 */
function emailField(value: string | undefined, hasFocus = !value): Markup {
  return html`<label>
    <span class="field-label">E-mail address</span>
    <input class="input big full" type="email" name="email" autocomplete="username" value="${value}" required ${hasFocus && "autofocus"}>
  </label>`;
}

function passwordField(label: string, purpose: "current-password" | "new-password", hasFocus: boolean): Markup {
  // Used for a new password only. A log-in field states no minimum, so the browser doesn't hold
  // back an existing password that is shorter.
  const rule = html`minlength="${minPasswordLength}" placeholder="At least ${minPasswordLength} characters"`;
  return html`<label>
    <span class="field-label">${label}</span>
    <input class="input big full" type="password" name="password" autocomplete="${purpose}" required
      ${purpose === "new-password" && rule} ${hasFocus && "autofocus"}>
  </label>`;
}

/**
 * Gives undefined without a failure, so views can embed it unconditionally. The sentence about a
 * new link is chosen up front, but shown only when the failure is marked as mailed.
 */
function failureNote(backend: Backend, failure: Failure | undefined): Markup | undefined {
  const where = isPrivate(backend)
    ? html`A new link is in the <a href="/outbox">outbox</a>.`
    : "We have sent a new link.";
  return (
    failure &&
    html`<div class="callout callout__error" role="alert"><p>${failure.message} ${failure.mailed && where}</p></div>`
  );
}

/**
 * Each button posts its account's e-mail address as demo. The name falls back to that address when
 * no person, or no given name, is found; without a picture the face is the first letter, so "mila"
 * shows "M".
 */
function demoPeople(backend: Backend, action: string): Markup | undefined {
  const buttons = demoAccounts(backend).map(({ sub, email, demoNote }) => {
    const person = personBySub(backend, sub);
    const name = (person && givenName(person)) ?? email;
    const face = person?.picture
      ? html`<img src="${atPresentPort(person.picture, [addressConfig(backend).user_assets_endpoint])}" alt="">`
      : name.slice(0, 1).toUpperCase();
    return html`<button class="demo-person" name="demo" value="${email}" data-email="${email}" title="${name}">
      <span class="demo-face" style="background-color: ${person?.color}" aria-hidden="true">${face}</span>
      <span class="demo-name truncate">${name}</span>
      <span class="demo-note">${demoNote}</span>
    </button>`;
  });
  // Without this, a backend with no demonstration accounts would show the heading above an empty
  // form.
  if (buttons.length === 0) return undefined;
  return html`<form class="demo-people" method="post" action="${action}">
    <h2>Or look around as one of the demonstration people</h2>
    ${buttons}
  </form>`;
}
