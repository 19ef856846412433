/*
 * Serves the pages on which a person logs in, signs up, asks for a new password and logs out. The
 * first three read the application's request from the query on GET and POST alike, so the redirect
 * address is checked anew each time. A successful log-in issues a code and leads back to the
 * application, while sign-up and reset end in a mail whose link remembers where to return. Sign-up
 * and reset answer alike whether or not the address is known.
 */
import { type Backend, pageOrigins } from "backend/context";
import { queryFields } from "backend/http/body";
import { type Reply, type Route, redirect, type WebRequest } from "backend/http/route";
import { normalEmail } from "backend/http/schemas";
import {
  type Account,
  accountByEmail,
  createAccount,
  demoAccounts,
  findAccount,
  setPassword,
} from "backend/identity/accounts";
import {
  type Authorization,
  backToApplication,
  countAttempt,
  desktopRedirect,
  issueCode,
  readAuthorization,
} from "backend/identity/authorization";
import { checkedEmail, checkedPassword, type Form, formRoutes, pageRoute } from "backend/identity/forms";
import { revokeAllGrants } from "backend/identity/grants";
import { mailReset, mailVerification } from "backend/identity/mails";
import { hashPassword, matchesPassword } from "backend/identity/passwords";
import {
  beginSession,
  endSession,
  rememberAddress,
  rememberedAddress,
  sessionAccount,
} from "backend/identity/sessions";
import { backToDesktopView, checkMailView, forgotPasswordView, logInView, signUpView } from "backend/identity/views";
import { forbidden } from "backend/refusal";
import { shareGreetingFor } from "backend/share-links/mailed";
import { greetingFor } from "backend/workspaces/invitations";

const logIn = formRoutes("/identity/authorize", {
  read: readAuthorization,
  // What happens depends on `prompt` and the session. With a session, no prompt or `none` gives a
  // code at once, and `select_account` shows the form with that account on offer. Without a
  // session, `none` sends an error back and the rest show the form. `login` takes no notice of a
  // session.
  show(backend, authorization, request, failure) {
    const signedIn = authorization.prompt === "login" ? undefined : sessionAccount(backend, request);
    // After a failure the form has to appear even for someone with a session, or the message would
    // be lost in a redirect.
    if (!failure && signedIn && authorization.prompt !== "select_account") {
      return signedInReply(backend, authorization, signedIn);
    }
    // `none` forbids any page, so the application is told by redirect that a log-in is needed.
    if (authorization.prompt === "none") {
      return backToApplication(authorization, { error: "login_required", error_description: "Login required" });
    }
    const query = queryFields(request);
    const token = authorization.invitation ?? "";
    // The one `invitation` field can hold either kind of token: the workspace greeting is tried
    // first, then the one for a shared link.
    const invitation = greetingFor(backend, token) ?? shareGreetingFor(backend, token);
    const given = query.email ?? query.login_hint ?? invitation?.email;
    // What was just typed wins over an address from the query or the invitation, and the cookie
    // comes last.
    const email = failure?.email ?? given ?? rememberedAddress(request);
    const notice = noticeOf(query) ?? invitation?.text;
    const page = logInView(backend, { authorization, email, signedIn, notice, failure });
    // The forms that this one leads to have it too.
    return { ...page, headers: { ...page.headers, ...(!failure && rememberAddress(backend, given)) } };
  },
  async submit(backend, authorization, request, form) {
    const account = await identify(backend, authorization, request, form);
    // An application that always asks for the password never ends the session, so it gets none.
    const headers = authorization.prompt === "login" ? undefined : beginSession(backend, request, account);
    return signedInReply(backend, authorization, account, headers);
  },
});

/**
 * The query only chooses among fixed sentences, and its own words don't become the notice.
 */
function noticeOf(query: Readonly<Record<string, string>>): string | undefined {
  if (query.password_reset === "true") return "Your password is changed. Log in with the new one.";
  if (query.account_deleted === "true") return "Your account is deleted.";
  return query.email_verified === "true" ? "Your address is verified. Log in to begin." : undefined;
}

/**
 * Three kinds of form arrive here: the choice of a demonstration account, going on with the
 * session, and a typed address with a password. The first two skip the password and the count of
 * tries.
 */
async function identify(backend: Backend, authorization: Authorization, request: WebRequest, form: Form) {
  // The address is looked for among the demonstration accounts alone, so this field can't name an
  // ordinary account.
  if (form.demo !== undefined) return known(demoAccounts(backend).find(({ email }) => email === form.demo));
  // Under `login` the session isn't enough, so such a form falls through to the password check.
  if (form.session !== undefined && authorization.prompt !== "login") return known(sessionAccount(backend, request));

  const email = normalEmail(form.email ?? "");
  // Counting comes before the password check, so a try over the limit doesn't cost a slow key
  // derivation.
  countAttempt(backend, request.remoteAddress, email);
  const claimed = accountByEmail(backend, email);
  // This runs for an unknown address too, with no hash, so that both cases take about as long.
  const isRight = await matchesPassword(form.password ?? "", claimed?.passwordHash);
  // The account is read again because it may have changed during the `await`. If the password was
  // reset in those moments, the hashes differ and the old password is refused; if the account was
  // deleted, nothing is found.
  const account = isRight && claimed && findAccount(backend, claimed.sub);
  if (!account || account.passwordHash !== claimed.passwordHash) throw forbidden("Wrong e-mail address or password.");
  if (account.verifiedAt === undefined) {
    // This is reached only with the right password, so others can't learn that an account is
    // unverified, or cause this mail. The refusal keeps the person on the form, with `mailed`
    // telling the view that a link was sent.
    mailVerification(backend, account, authorization.redirect_uri);
    throw forbidden("Please verify your email before logging in.", { mailed: true });
  }
  return account;
}

/**
 * A demonstration account or session can vanish between showing the page and sending the form.
 */
function known(account: Account | undefined): Account {
  if (!account) throw forbidden("That account is not available any more. Log in with a password.");
  return account;
}

const signUp = formRoutes("/identity/sign-up", {
  read: readAuthorization,
  show: (backend, authorization, request, failure) =>
    signUpView(backend, authorization, failure?.email ?? rememberedAddress(request), failure),
  async submit(backend, authorization, request, form) {
    const email = checkedEmail(form.email);
    const password = checkedPassword(form.password);
    // Counted after the two checks, so a mistyped address or a short password doesn't use up a
    // try.
    countAttempt(backend, request.remoteAddress, email);
    // Hashing is done before the transaction, whose callback is synchronous and can't wait for it.
    // It also happens for an address that is taken, so the time doesn't give that away.
    const passwordHash = await hashPassword(password);
    // In one transaction, a new account isn't left without its link, nor an old one with its
    // password cleared and no way to choose another.
    backend.db.transaction(() => register(backend, email, passwordHash, authorization.redirect_uri));
    return checkMailView(backend, authorization, `A link is on its way to ${email}. Open it, and you can log in.`);
  },
});

/** Only the mail tells whether the address has an account. */
function register(backend: Backend, email: string, passwordHash: string, returnTo: string): void {
  const account = accountByEmail(backend, email);
  if (!account) {
    mailVerification(backend, createAccount(backend, { email, passwordHash }), returnTo);
  } else if (account.verifiedAt !== undefined) {
    // The password typed at sign-up is dropped here, and the existing one stays until the mailed
    // link is used.
    mailReset(backend, account, returnTo, "You wanted to sign up, but this address has an account already.");
  } else {
    // Either password may be a stranger's, which the address's owner would verify with a click. So they choose anew.
    revokeAllGrants(backend, account.sub);
    // Without a hash no password matches, so nobody can log in by password until the owner has
    // chosen one. The grants go before the new mail, since revoking afterwards would kill its link
    // as well.
    setPassword(backend, account.sub, undefined);
    mailReset(backend, account, returnTo, "This address was signed up more than once, so choose the password here.");
  }
}

const forgotPassword = formRoutes("/identity/forgot-password", {
  read: readAuthorization,
  show: (backend, authorization, request, failure) =>
    forgotPasswordView(backend, authorization, failure?.email ?? rememberedAddress(request), failure),
  submit(backend, authorization, request, form) {
    const email = checkedEmail(form.email);
    // The result isn't looked at, because the answer below has to read the same with and without
    // an account.
    requestReset(backend, request.remoteAddress, email, authorization.redirect_uri);
    return checkMailView(
      backend,
      authorization,
      `If ${email} has an account, a link for a new password is on its way.`,
    );
  },
});

/**
 * The hosted form and the programming interface share this, and so its limit on tries. For an
 * unknown address it returns without a word, so a caller can't tell and can't pass it on.
 */
export function requestReset(backend: Backend, remoteAddress: string, email: string, returnTo: string): void {
  countAttempt(backend, remoteAddress, email);
  const account = accountByEmail(backend, email);
  if (!account) return;
  backend.db.transaction(() => mailReset(backend, account, returnTo, "You asked for a new password."));
}

/**
 * The session ends whatever the address says. The target may be any path on one of our page
 * origins; a missing, unreadable or foreign address leads to the application's start page instead.
 */
function logOut(backend: Backend, request: WebRequest): Reply {
  const wanted = URL.parse(request.url.searchParams.get("post_logout_redirect_uri") ?? "");
  const target = wanted && pageOrigins(backend).includes(wanted.origin) ? wanted.href : `${backend.addresses.app}/app`;
  return redirect(target, endSession(backend, request));
}

export const hostedPages: readonly Route[] = [
  ...logIn,
  ...signUp,
  ...forgotPassword,
  pageRoute("GET", "/identity/logout", logOut),
];

/** A redirect into the desktop application would leave the browser on the form, as if nothing had happened. */
function signedInReply(
  backend: Backend,
  authorization: Authorization,
  account: Account,
  headers?: Reply["headers"],
): Reply {
  // The redirect is built for the desktop application as well, since its `location` is the address
  // that the page below hands over.
  const back = backToApplication(authorization, { code: issueCode(backend, account, authorization) }, headers);
  if (authorization.redirect_uri !== desktopRedirect(backend)) return back;
  const page = backToDesktopView(backend, "You are signed in", back.headers?.location ?? "");
  // The session headers are added again because this is a new reply. Taking all headers of `back`
  // would bring `location` along.
  return { ...page, headers: { ...page.headers, ...headers } };
}
