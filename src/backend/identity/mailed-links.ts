/*
 * Handles the links that arrive by mail, and the call with which an application asks for a reset
 * mail. The secret in the path finds a grant, which names the account and where to lead the person
 * afterwards. A verification link marks the address and redirects, while a reset link shows a form
 * and changes the password when it is sent. Both ends add a query parameter from which the log-in
 * page picks its notice.
 */
import { configOf } from "backend/config";
import type { Backend } from "backend/context";
import { jsonReply, type Reply, type Route, redirect, type WebRequest } from "backend/http/route";
import { emailAddress } from "backend/http/schemas";
import { findAccount, markVerified, setPassword } from "backend/identity/accounts";
import { desktopRedirect, webRedirect } from "backend/identity/authorization";
import { checkedPassword, formRoutes, pageRoute } from "backend/identity/forms";
import { findGrant, revokeAllGrants } from "backend/identity/grants";
import { requestReset } from "backend/identity/hosted-pages";
import { providerCall } from "backend/identity/oauth";
import { hashPassword } from "backend/identity/passwords";
import { backToDesktopView, newPasswordView } from "backend/identity/views";
import { notFound } from "backend/refusal";
import { setQueryParams } from "lib/net/url";
import { z } from "zod";

/**
 * The grant isn't used up by reading, so a reset link can be opened, and its form refused for a
 * short password, and still work. Expired, used and unknown links, and those of deleted accounts,
 * get the same answer.
 */
function readLink(backend: Backend, kind: "verification" | "reset", { params }: WebRequest) {
  const grant = findGrant(backend, kind, params.token ?? "");
  const account = grant && findAccount(backend, grant.sub);
  if (!account) throw notFound("This link has expired or was used. On the log-in page you can ask for a new one.");
  return { account, returnTo: grant.returnTo };
}

/** A browser that hands an address to the desktop application keeps showing its page, so there has to be one. */
function leadBack(backend: Backend, heading: string, returnTo: string, query: Readonly<Record<string, string>>): Reply {
  // `returnTo` isn't checked here. It was compared with the allowed addresses, or built by the
  // backend, before the grant was stored.
  const address = setQueryParams(returnTo, query);
  return returnTo === desktopRedirect(backend) ? backToDesktopView(backend, heading, address) : redirect(address);
}

/** The link stays good: programs that check mail open links before the person does. */
const verify = pageRoute("GET", "/identity/verify/:token", (backend, request) => {
  const { account, returnTo } = readLink(backend, "verification", request);
  markVerified(backend, account.sub);
  return leadBack(backend, "Your address is verified", returnTo, { email_verified: "true", email: account.email });
});

/**
 * The link is read on GET and again on POST, so one that expires while the form is open ends in a
 * dead-end page.
 */
const newPassword = formRoutes("/identity/new-password/:token", {
  read: (backend, request) => readLink(backend, "reset", request),
  show: (backend, { account }, _, failure) => newPasswordView(backend, account.email, failure),
  async submit(backend, { account: { sub }, returnTo }, _, form) {
    // The length is checked before the slow hashing, and the hashing is finished before the
    // synchronous transaction begins.
    const passwordHash = await hashPassword(checkedPassword(form.password));
    backend.db.transaction(() => {
      setPassword(backend, sub, passwordHash);
      // Whoever holds this link received the mail, which proves the address as well as a
      // verification link would.
      markVerified(backend, sub);
      // Whoever knew the old password is signed out when their access token ends.
      revokeAllGrants(backend, sub);
    });
    return leadBack(backend, "Your password is changed", returnTo, { password_reset: "true" });
  },
});

/**
 * This takes the same path as the hosted form but answers in JSON, and its refusals are worded by
 * `providerCall`.
 */
const changePassword = providerCall(
  "/dbconnections/change_password",
  z.object({ connection: z.literal("Username-Password-Authentication"), client_id: z.string(), email: emailAddress }),
  (backend, { client_id, email }, remoteAddress) => {
    // The call carries no redirect address, so the client id decides: the web client returns to
    // the web log-in, and any other id to the desktop application.
    const isWeb = client_id === configOf(backend).auth_client_id_web_2;
    requestReset(backend, remoteAddress, email, isWeb ? webRedirect(backend.addresses.app) : desktopRedirect(backend));
    return jsonReply("If the address has an account, a link for a new password is on its way.");
  },
);

export const mailedLinkRoutes: readonly Route[] = [verify, ...newPassword, changePassword];
