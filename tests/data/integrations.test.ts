/*
 * Checks how a backend keeps a key and passes on consents and tokens, through calls that three
 * signed-in clients make. The callback for shareInTests fills the backend and the clients, which
 * the tests then share as module variables, so nothing may read them earlier; that is why the
 * redirect address is a function. The first test works with a stored key, the second with a
 * consent that ends in a code and a state, the third with a code that is exchanged for a token.
 */
import { createHash } from "node:crypto";
import { expect, it } from "vitest";
import { startBackend, type TestBackend } from "../support/backend";
import { type Client, leadsTo, statusOf, submitForm } from "../support/client";
import { workspace } from "../support/documents";
import { shareInTests } from "../support/tries";

const KEY = "a-key-that-nobody-may-read";
const context = { workspaceId: workspace[1] };
let backend: TestBackend;
let mira: Client;
let jonas: Client;
let guest: Client;

shareInTests(
  async () => {
    backend = await startBackend({ env: { OSTREL_CHARTMOGUL_KEY: KEY } });
    [mira, jonas, guest] = await Promise.all([
      backend.signIn("mira"),
      backend.signIn("jonas"),
      backend.signIn("petra"),
    ]);
  },
  () => backend.stop(),
);

const redirect = () => `${backend.url}/import-google-data`;
/**
 * The cast checks nothing: a parameter that is missing from the address comes out as undefined.
 */
const answerIn = (response: Response) =>
  Object.fromEntries(new URL(leadsTo(response)).searchParams) as { code: string; state: string };

it("keeps a workspace's key encrypted, for its members only", async () => {
  const integration = "chartmogul";
  const connect = (who: Client, apiKey: string) =>
    who.call("/integration/connect", { integration, context, credentials: { apiKey } });
  const parameters = { metric: "mrr", period: "6-months", interval: "month" } as const;
  const ask = (who: Client) =>
    who.call("/integration/request", { integration, operation: "metric", parameters, context });
  await expect(ask(mira)).rejects.toThrow("not-connected");
  await expect(connect(mira, " ")).rejects.toThrow("missing-credential");
  await expect(connect(mira, "demo")).rejects.toThrow("invalid-credentials");
  await connect(mira, KEY);
  expect(await ask(jonas)).toHaveLength(6);
  expect(await jonas.call("/integration/status", { integration, context })).toEqual({ connected: true });
  // One false stands for one row: the two refused keys have left none beside it, and its bytes do
  // not contain the key as plain text.
  expect(
    backend.sql<{ sealed: Buffer }>("SELECT sealed FROM connections").map(({ sealed }) => sealed.includes(KEY)),
  ).toEqual([false]);
  const asGuest = [connect(guest, KEY), ask(guest), guest.call("/integration/disconnect", { integration, context })];
  expect(await Promise.all(asGuest.map(statusOf))).toEqual([403, 403, 403]);
});

it("takes a consent once, from the person who asked for it", async () => {
  const integration = "google-analytics-integration";
  const state = { source: integration, ...context, returnsTo: "desktop", secret: "s" } as const;
  const start = (to: string) =>
    mira.call("/integration/get-auth-url", { integration, context, options: { state, redirect: to } });
  // Asks for a new consent at each call, since one that has been completed is refused the next
  // time.
  const granted = async () => submitForm((await start(redirect())).url, { answer: "allow" });
  const complete = (who: Client, response: Response) =>
    statusOf(
      who.call("/integration/complete-auth", { integration, context, redirect: redirect(), ...answerIn(response) }),
    );
  expect(await statusOf(start("https://elsewhere.example/import-google-data"))).toBe(400);
  expect(await complete(jonas, await granted())).toBe(400);
  const own = await granted();
  // Following the link only leads on to the app; the consent is still unused, as the 200 below
  // shows.
  expect(leadsTo(await fetch(leadsTo(own)))).toMatch(/^ostrel:\/\/app\/import\/google\/process-auth-code\?code=/);
  // The calls in the array run one after the other, so the first uses the consent up and the
  // second gets the 400.
  expect([await complete(mira, own), await complete(mira, own)]).toEqual([200, 400]);
});

it("gives a token for Google only with the verifier, and only for its source", async () => {
  const query = new URLSearchParams({
    response_type: "code",
    redirect_uri: redirect(),
    client_id: "ostrel-spreadsheets",
    code_challenge_method: "S256",
    code_challenge: createHash("sha256").update("verifier").digest("base64url"),
    state: "",
  });
  async function exchange(codeVerifier: string) {
    // Fetches a new code for each try, and stops at the redirect, because the code is in the
    // address it points to.
    const { code } = answerIn(await fetch(`${backend.url}/google/o/oauth2/v2/auth?${query}`, { redirect: "manual" }));
    return mira.call("/integration/exchange-google-code", {
      source: "google-sheets",
      code,
      codeVerifier,
      redirect: redirect(),
    });
  }
  expect(await statusOf(exchange("another"))).toBe(400);
  const { accessToken } = await exchange("verifier");
  const status = async (path: string, token: string) =>
    (await fetch(`${backend.url}/google${path}`, { headers: { authorization: `Bearer ${token}` } })).status;
  // A changed token is unknown (401); the right one is known but was given for spreadsheets, so
  // analytics refuses it (403).
  expect([
    await status("/v4/spreadsheets/survey", accessToken),
    await status("/v4/spreadsheets/survey", `${accessToken}x`),
    await status("/analytics/v3/management/accounts", accessToken),
  ]).toEqual([200, 401, 403]);
});
