/*
 * Talks to the identity service and the account calls of a running backend over HTTP, without a
 * browser. Most tests submit the hosted forms, trade the resulting code for tokens and then try
 * what should no longer work, such as a used link or a revoked token. Time isn't waited for: the
 * expiry dates in the database are moved back instead. Where tests share the backend, they also
 * share its demo people, so a change to one of them has to be undone or come last.
 */
import { readFileSync, statSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { TokenAnswer } from "api/identity";
import type { KeyspaceObject } from "api/objects";
import { createRemoteJWKSet, jwtVerify } from "jose";
import { read } from "lib/codec/transit";
import { errorData } from "lib/error";
import {
  demoEditorId,
  demoPeople,
  demoWorkspaces,
  startBackend,
  statusOf,
  type TestBackend,
} from "tests/support/backend";
import {
  authorization,
  clientId,
  codeIn,
  createAccount,
  leadsTo,
  logIn,
  postJson,
  redirectUri,
  signInAs,
  submitForm,
} from "tests/support/client";
import { shareInTests } from "tests/support/tries";
import { expect, test } from "vitest";

const password = "correct horse battery";
const demo = demoPeople.mara.email;
let backend: TestBackend;

// `backend` is assigned only when the first function runs, so the helpers below read it when they
// are called and not when they are defined.
shareInTests(
  async () => {
    backend = await startBackend();
  },
  () => backend.stop(),
);

const askToken = (fields: object) =>
  postJson(`${backend.url}/identity/oauth/token`, { client_id: clientId, ...fields });
const refresh = ({ refresh_token }: TokenAnswer) => askToken({ grant_type: "refresh_token", refresh_token });
const tryLogIn = (email: string, password: string) =>
  submitForm(authorization(backend.url).page(), { email, password });
const newestLink = async (email: string) => (await backend.mails(email))[0]?.link ?? "";

/**
 * Logs the demo person in and returns the complete body for one exchange. The code goes with this
 * verifier and this redirect address, and a test spoils the grant by overriding one of them.
 */
async function codeGrant(query?: Record<string, string>) {
  const { verifier, page } = authorization(backend.url, query);
  const code = codeIn(await submitForm(page(), { demo }));
  return { grant_type: "authorization_code", code, code_verifier: verifier, redirect_uri: redirectUri };
}

test("a new address has to be verified before its first log-in, which makes the person once", async () => {
  const email = "ada@kiln.example";
  const web = { redirect_uri: `${backend.url}/app/login` };
  // The address is typed with a leading space and capitals. All later steps use the plain
  // lower-case form, so the backend has to bring both to the same one.
  await submitForm(authorization(backend.url, web).page("sign-up"), { email: " Ada@Kiln.example", password });
  const link = await newestLink(email);
  expect(await (await tryLogIn(email, password)).text()).toContain("Please verify your email before logging in.");

  // With "manual" the redirect isn't followed, and its target can be read from the header.
  const verified = await fetch(link, { redirect: "manual" });
  expect(verified.headers.get("location")).toBe(`${web.redirect_uri}?email_verified=true&email=ada%40kiln.example`);
  const first = await signInAs(backend, { email, password });
  expect(first.newUser).toBe(true);
  // The second log-in must find the person made by the first, hence the same personal editor.
  expect(await signInAs(backend, { email, password })).toMatchObject({
    newUser: false,
    personalEditorId: first.personalEditorId,
  });
  expect((await tryLogIn(email, "wrong password")).status).toBe(403);
});

test("signing up with a taken address changes no password and doesn't tell that it is taken", async () => {
  const email = "taken@kiln.example";
  // `page` is declared a line further down. That works because `signUp` is first called after the
  // declaration has run.
  const signUp = async (password: string) => (await submitForm(page("sign-up"), { email, password })).text();
  const { page } = authorization(backend.url);
  const firstAnswer = await signUp(password);
  await fetch(await newestLink(email), { redirect: "manual" });
  // The whole answer is compared, so even a small difference in wording would give the taken
  // address away.
  expect(await signUp("somebody else's password")).toBe(firstAnswer);
  expect((await tryLogIn(email, "somebody else's password")).status).toBe(403);
  expect((await tryLogIn(email, password)).status).toBe(200);
});

test("a stranger who signs up for an address after its owner doesn't get in by the owner's click", async () => {
  const email = "twice@kiln.example";
  const { page } = authorization(backend.url);
  await submitForm(page("sign-up"), { email, password });
  await submitForm(page("sign-up"), { email, password: "a stranger's password" });
  // Plays the owner who opens every link in the mailbox, including the one caused by the stranger.
  // Opening it doesn't make the stranger's password valid. The owner gets in only after entering a
  // password in the form behind the newest link.
  for (const { link } of await backend.mails(email)) await fetch(link, { redirect: "manual" });
  expect((await tryLogIn(email, "a stranger's password")).status).toBe(403);
  await submitForm(await newestLink(email), { password });
  expect((await tryLogIn(email, password)).status).toBe(200);
});

test.each([
  ["another verifier", { code_verifier: "x".repeat(43) }],
  ["another redirect address", { redirect_uri: "ostrel://login/" }],
  ["another client", { client_id: "ostrel-web" }],
])("a code with %s is refused, and used up", async (_, change) => {
  const grant = await codeGrant();
  const refusal = await askToken({ ...grant, ...change });
  expect([refusal.status, (await refusal.json()).error]).toEqual([403, "invalid_grant"]);
  // The grant is correct this time, but the failed exchange has already used up its code.
  expect((await askToken(grant)).status).toBe(403);
});

test("a code counts once and for a minute, and its id token is signed with the published key", async () => {
  const grant = await codeGrant({ nonce: "n-1" });
  const tokens: TokenAnswer = await (await askToken(grant)).json();
  const keys = createRemoteJWKSet(new URL(`${backend.url}/identity/.well-known/jwks.json`));
  // Checks the signature against the keys that the backend publishes, and the audience and issuer
  // along with it.
  const { payload } = await jwtVerify(tokens.id_token, keys, { audience: clientId, issuer: `${backend.url}/identity` });
  expect(payload).toMatchObject({ email: demo, email_verified: true, nonce: "n-1" });
  expect((await askToken(grant)).status).toBe(403);

  const late = await codeGrant();
  // Moving the expiry back by 60,000 ms has the same effect as waiting a minute.
  backend.sql("UPDATE grants SET expiresAt = expiresAt - 60000 WHERE kind = 'code'");
  expect((await askToken(late)).status).toBe(403);
});

test("no code and no log-out leads to a foreign address, and typed text never becomes markup", async () => {
  const foreign = authorization(backend.url, { redirect_uri: "https://evil.example/app/login" });
  expect((await submitForm(foreign.page(), { demo })).status).toBe(400);
  const logOut = `${backend.url}/identity/logout?post_logout_redirect_uri=https://evil.example/`;
  expect((await fetch(logOut, { redirect: "manual" })).headers.get("location")).toBe(`${backend.url}/app`);
  // The form shows the typed address again after a failed log-in, and there it must appear
  // escaped.
  expect(await (await tryLogIn('"><script>alert(1)</script>', "x")).text()).not.toContain("<script>alert");
});

test("the hosted page's session signs in silently until the log-out", async () => {
  const { page } = authorization(backend.url);
  // `fetch` keeps no cookies, so the name and value before the first ";" are sent along by hand.
  const cookie = (await submitForm(page(), { demo })).headers.get("set-cookie")?.split(";")[0] ?? "";
  const get = async (address: string) => leadsTo(await fetch(address, { headers: { cookie }, redirect: "manual" }));
  expect(await get(`${page()}&prompt=none&state=s`)).toMatch(/code=.*state=s/);
  // `prompt=login` asks for the form in spite of the session, so there is no redirect to read.
  expect(await get(`${page()}&prompt=login`)).toBe("");
  await get(`${backend.url}/identity/logout`);
  // The same cookie is still sent after the log-out. It fails because the backend has ended the
  // session, not because the browser forgot it.
  expect(await get(`${page()}&prompt=none`)).toContain("error=login_required");
});

test("a refresh token stays the same, outlives a crash, lives from its last use, and ends when revoked", async () => {
  const tokens = await logIn(backend.url, { demo });
  const age = (days: number) =>
    backend.sql("UPDATE grants SET expiresAt = expiresAt - ? WHERE kind = 'refresh'", days * 86_400_000);
  await backend.kill();
  await backend.restart();
  // Twice 29 days make 58, more than an unused token lasts, as the 31 days below show. The second
  // round passes only if the first refresh has extended the life of the token.
  for (const days of [29, 29]) {
    age(days);
    expect(await (await refresh(tokens)).json()).toMatchObject({
      refresh_token: tokens.refresh_token,
      expires_in: 3600,
    });
  }
  const revoke = () =>
    postJson(`${backend.url}/identity/oauth/revoke`, { client_id: clientId, token: tokens.refresh_token });
  // The entries are evaluated in order, so the refresh comes after both revocations. Revoking a
  // second time is no error.
  expect([(await revoke()).status, (await revoke()).status, (await refresh(tokens)).status]).toEqual([200, 200, 403]);

  const unused = await logIn(backend.url, { demo });
  age(31);
  expect((await refresh(unused)).status).toBe(403);
});

test("a reset link works once, ends the old password and sessions, and is asked for without telling who has an account", async () => {
  const email = "reset@kiln.example";
  const { tokens } = await backend.signUp(email, password);
  const ask = async (email: string) => {
    const fields = { connection: "Username-Password-Authentication", client_id: "ostrel-web", email };
    return (await postJson(`${backend.url}/identity/dbconnections/change_password`, fields)).text();
  };
  expect(await ask(email)).toBe(await ask("nobody@kiln.example"));
  const link = await newestLink(email);
  // A password that is refused doesn't use up the link, which the next line needs.
  expect((await submitForm(link, { password: "short" })).status).toBe(400);
  const done = await submitForm(link, { password: "a new password" });
  expect(done.headers.get("location")).toBe(`${backend.url}/app/login?password_reset=true`);
  expect((await submitForm(link, { password: "a third password" })).status).toBe(404);
  expect([(await tryLogIn(email, password)).status, (await tryLogIn(email, "a new password")).status]).toEqual([
    403, 200,
  ]);
  expect((await refresh(tokens)).status).toBe(403);
});

test("the eleventh try in ten minutes is refused, also with the right password", async () => {
  const email = "guessed@kiln.example";
  await createAccount(backend, email, password);
  // The guesses run at the same time, so the count has to hold for simultaneous tries, too. All of
  // them are done before the right password is sent.
  await Promise.all(Array.from({ length: 9 }, () => tryLogIn(email, "guess")));
  expect((await tryLogIn(email, password)).status).toBe(429);
});

test("passwords and refresh tokens aren't kept in the clear, and only the owner reads the keys", async () => {
  const { tokens } = await backend.signUp("secret@kiln.example", "never in the clear");
  const stored = JSON.stringify([backend.sql("SELECT * FROM accounts"), backend.sql("SELECT * FROM grants")]);
  expect(stored).not.toContain("never in the clear");
  expect(stored).not.toContain(tokens.refresh_token);
  // The mask keeps the permission bits of the group and of others: 0o600 gives 0, while 0o644
  // would give 0o044 and fail.
  expect(statSync(join(backend.dataDir, "keys.json")).mode & 0o077).toBe(0);
});

test("another verified address can become the main one, which colleagues then see", async () => {
  const { call } = await backend.signIn();
  const shown = async () => (await call("/fetch-editors", { editorId: demoEditorId("mara") })).editors[0]?.email;
  await call("/set-user-email", { email: "Mara.Lindqvist@nightschool.example" });
  expect(await shown()).toBe("mara.lindqvist@nightschool.example");
  // Puts the demo address back, as other tests log in with it.
  await call("/set-user-email", { email: demo });
});

test("a second account for somebody's other address is 409, and a single-sign-on domain 403 with the domain", async () => {
  const other = "mara.lindqvist@nightschool.example";
  expect(await statusOf(backend.signUp(other))).toBe(409);
  const mara = await backend.signIn();
  expect(await statusOf(mara.call("/set-user-email", { email: other }))).toBe(409);
  expect(await statusOf(mara.call("/set-user-email", { email: "boss@vesper.example" }))).toBe(403);

  // Written while the backend is running, which has to take it up without a restart. The capital
  // letter checks that the domain is compared and reported in lower case.
  writeFileSync(join(backend.dataDir, "sso-domains.json"), '["Fernway.example"]');
  const refusal = errorData(await backend.signUp("ida@fernway.example").catch((error) => error));
  expect([refusal.status, read(String(refusal.body))]).toMatchObject([
    403,
    { ssoEnabled: true, domain: "fernway.example" },
  ]);
});

test("the tokens command writes tokens that the running backend takes", async () => {
  const file = join(backend.dataDir, "tokens.json");
  await backend.command("tokens", file);
  // The refresh is answered by the process that was running before the command, so it must see
  // what the command has stored.
  expect((await refresh(JSON.parse(readFileSync(file, "utf8")).api_test.test_user_tokens)).status).toBe(200);
});

test("a deleted account's workspaces pass on or go, and nothing personal stays in its records", async () => {
  // Tomas signs in as well because somebody has to look at the workspace once mara is gone. Her
  // deletion can't be undone, so on a shared backend no test that needs her may come after this
  // one.
  const [mara, tomas] = [await backend.signIn("mara"), await backend.signIn("tomas")];
  await mara.call("/delete-user", {});
  expect(await statusOf(mara.call("/fetch-workspaces", { userId: mara.userId }))).toBe(401);
  expect((await refresh(mara.tokens)).status).toBe(403);
  const { editors } = await tomas.call("/fetch-editors", { editorId: demoEditorId("tomas") });
  // The list has to match in length, so there is exactly one owner, and it is tomas.
  expect(editors.filter(({ role }) => role === "owner")).toMatchObject([{ userId: tomas.userId }]);
  const noor = await backend.signIn("noor");
  expect(await noor.call("/fetch-joinable-workspaces", {})).toMatchObject([demoWorkspaces.vesper]);
  const records = backend.sql<{ body: string }>(
    "SELECT body FROM objects WHERE kind IN ('editor-record', 'user-info')",
  );
  // The stored text is searched as it is, in either case, so the name would be found in whichever
  // field it stayed.
  expect(records.filter(({ body }) => /mara/i.test(body))).toEqual([]);

  const notifications = backend
    .sql<{ body: string }>("SELECT body FROM objects WHERE kind = 'notification' AND deletedAt IS NULL")
    .map(({ body }) => (read(body) as KeyspaceObject<"notification">).data);
  expect(notifications.filter(({ title }) => /mara/i.test(title))).toEqual([]);
  // The notifications themselves stay, but their actor has a neutral name, with an editor id and a
  // color still in place.
  const nobody = { username: "Deleted account", editorId: expect.any(String), color: expect.any(String) };
  expect(notifications.map(({ customAttributes }) => customAttributes.actor)).toContainEqual(nobody);
});
