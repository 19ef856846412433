/*
 * Signs people in and lets them change or delete their account. Signing in works from a verified
 * id token and finds the person or creates one, while the other endpoints are handed a person who
 * exists already. Login account and person are separate records that share a sub, so a new address
 * or a deletion has to reach both.
 */
import type { SsoRequired } from "api/endpoints";
import { configOf } from "backend/config";
import type { Backend } from "backend/context";
import { tell } from "backend/happenings";
import { endpoint, publicEndpoint } from "backend/http/endpoint";
import { emailAddress } from "backend/http/schemas";
import { type Account, accountByEmail, deleteAccount, setAccountEmail } from "backend/identity/accounts";
import { requiresSingleSignOn } from "backend/identity/single-sign-on";
import { verifyIdToken } from "backend/identity/tokens";
import { dropKeyspace } from "backend/objects/store";
import {
  createPerson,
  givenName,
  type Person,
  personByEmail,
  personBySub,
  updatePerson,
  verifiedAddresses,
} from "backend/people/people";
import { conflict, deadToken, forbidden } from "backend/refusal";
import { leaveAllWorkspaces } from "backend/workspaces/membership";
import { domain } from "lib/text/email";
import { z } from "zod";

/** Public only because there is no person yet: the token is needed all the same. */
const storeUserIdToken = publicEndpoint({
  path: "/store-user-id-token",
  params: z.object({ idToken: z.string() }),
  // The verification is awaited before the transaction opens, and the transaction then holds the
  // lookups and the creation together. Comparing the two subs keeps a caller from signing in with
  // somebody else's id token.
  async handle(backend, { idToken }, { sub }) {
    const account = await verifyIdToken(backend, idToken);
    if (account.sub !== sub) throw deadToken("The id token and the access token are not of the same account.");
    return backend.db.transaction(() => signIn(backend, account));
  },
});

/**
 * Single sign-on is checked before the person is looked up, so it also turns away people who
 * signed up earlier by another way, once their domain requires it.
 */
function signIn(backend: Backend, account: Account) {
  const { sub, email } = account;
  if (account.connection !== "sso" && requiresSingleSignOn(backend, domain(email))) {
    const details: SsoRequired = { ssoEnabled: true, domain: domain(email) };
    throw forbidden("This address logs in by single sign-on.", details);
  }
  // The sub decides who somebody is. A known address under a new sub is refused below instead of
  // being joined to the existing person.
  const known = personBySub(backend, sub);
  if (known) return { editorId: known.editorId, newUser: false };
  if (personByEmail(backend, email)) throw conflict("This address belongs to another account.");
  // The sign-up page shows the terms that are in force.
  const legalConsentVersion = configOf(backend)["legal-consent-version"];
  return { editorId: createPerson(backend, { sub, email, legalConsentVersion }).editorId, newUser: true };
}

const updateLegalConsentVersion = endpoint({
  path: "/update-legal-consent-version",
  params: z.object({ version: z.int().min(0) }),
  handle(backend, { version }, { person }) {
    // The consent never goes back: with 3 stored, a request with 2 keeps 3 and one with 5 stores
    // 5. The answer tells which version holds.
    const legalConsentVersion = Math.max(version, person.legalConsentVersion);
    updatePerson(backend, person.userId, { legalConsentVersion });
    return { legalConsentVersion };
  },
});

const setMarketingOptIn = endpoint({
  path: "/set-marketing-opt-in",
  params: z.object({ optIn: z.boolean() }),
  // Stored as a number, 1 for true and 0 for false.
  handle: (backend, { optIn }, { person }) => updatePerson(backend, person.userId, { marketingOptIn: Number(optIn) }),
});

const setUserEmail = endpoint({
  path: "/set-user-email",
  params: z.object({ email: emailAddress }),
  handle(backend, { email }, { person }) {
    // Being verified isn't enough: the address may still be another account's login, which the
    // next check finds out.
    if (!verifiedAddresses(backend, person.userId).includes(email)) {
      throw forbidden("This address is not one of your verified ones.");
    }
    const holder = accountByEmail(backend, email);
    // The holder may be the person's own account, so choosing the present address again is no
    // conflict.
    if (holder && holder.sub !== person.sub) throw conflict("Another account logs in with this address.");
    setAccountEmail(backend, person.sub, email);
    // The person's copy of the address follows the account's. Someone without a given name gets
    // the new address as name, so that the old one doesn't linger there.
    updatePerson(backend, person.userId, { email, name: givenName(person) ?? email });
  },
});

const deleteUser = endpoint({
  path: "/delete-user",
  params: z.object({}),
  handle: (backend, _, { person }) => deletePerson(backend, person),
});

/** The row stays, without anything personal: what the person wrote still names their editors. */
function deletePerson(backend: Backend, { userId, editorId, sub }: Person): void {
  leaveAllWorkspaces(backend, userId);
  // Told while the row still has its contents, so that listeners can look the person up.
  tell(backend, "person-leaving", { userId });
  backend.db.run("DELETE FROM addresses WHERE userId = ?", userId);
  // The row keeps its userId and editorId, by which other records refer to it.
  backend.db.run(
    "UPDATE people SET sub = '', email = '', name = '', picture = NULL, role = NULL, deletedAt = ? WHERE userId = ?",
    Date.now(),
    userId,
  );
  // Comes after the update, so that whoever reads the person now finds the emptied row.
  tell(backend, "person-changed", { userId });
  // A person has two keyspaces, one under the editorId and one under the userId, and both go.
  dropKeyspace(backend, ["editor", editorId]);
  dropKeyspace(backend, ["user-vspace", userId]);
  // The sub comes from the person passed in, since the row has lost it by now.
  deleteAccount(backend, sub);
}

export const accountEndpoints = [
  storeUserIdToken,
  updateLegalConsentVersion,
  setMarketingOptIn,
  setUserEmail,
  deleteUser,
];
