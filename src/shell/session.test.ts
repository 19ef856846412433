import { createHash } from "node:crypto";
import {
  json,
  KEYCHAIN_ENTRY,
  keychainEntry,
  ORIGIN,
  soon,
  startShell,
  type TestShell,
  tokenAnswer,
} from "shell/testing";
import { describe, expect, test } from "vitest";

const TOKEN = "/identity/oauth/token";
const REVOKE = "/identity/oauth/revoke";
/**
 * One millisecond after the epoch, so long past; the access and refresh tokens are still the
 * default "access-old" and "refresh-old".
 */
const expired = keychainEntry({ "expires-at": 1 });

/**
 * A keychain without the entry reads as null, which is what the sign-out tests compare with.
 */
const storedBy = ({ desktop }: TestShell) => JSON.parse(desktop.secrets.get(KEYCHAIN_ENTRY) ?? "null");
const lastQuery = ({ desktop }: TestShell) => new URL(desktop.openedExternally.at(-1) ?? "").searchParams;

/**
 * The exchange runs on after the link is emitted, so this waits until the oldest open window has
 * left the log-in page. Queuing the answer here also replaces replies an earlier step left for the
 * token path.
 */
async function signIn(shell: TestShell): Promise<void> {
  shell.server.reply(TOKEN, tokenAnswer("first", { refresh_token: "refresh-first" }));
  shell.host.emit("open-url", "ostrel://login?code=the-code");
  await soon(() => expect(shell.window().url).not.toContain("/login"));
}

describe("signing in", () => {
  test("proves the challenge, keeps the tokens and goes on to the link that waited", async () => {
    const shell = await startShell({ stored: null, args: ["ostrel://abc"] });
    await shell.window().pageSends("log-in");
    const asked = lastQuery(shell);
    expect([...asked.keys()].join()).toBe(
      "redirect_uri,client_id,response_type,code_challenge,code_challenge_method,prompt,audience,scope",
    );
    // The same link comes again inside `signIn`, as from a browser that hands it over twice.
    // `signIn` queues its answer in the same turn, before this first exchange can reach the
    // server.
    shell.host.emit("open-url", "ostrel://login?code=the-code");
    await signIn(shell);

    const grants = shell.server.callsTo(TOKEN).map(({ body }) => JSON.parse(body));
    // The array must match in length too, so a second exchange of the code would fail here.
    expect(grants).toMatchObject([{ code: "the-code", redirect_uri: asked.get("redirect_uri") }]);
    // PKCE with SHA-256: the challenge in the browser's address is the base64url digest of the
    // verifier, which is sent only with the code.
    expect(createHash("sha256").update(grants[0].code_verifier).digest("base64url")).toBe(asked.get("code_challenge"));
    expect(shell.host.windows.map(({ url }) => url)).toEqual([`${ORIGIN}/app/doc/abc`]);
    expect(shell.desktop.exitStatus).toBeUndefined();
    // Exactly these three fields, so the id token isn't kept. The precision of -5 allows 50
    // seconds either way around the hour that `expires_in: 3600` grants.
    expect(Object.entries(storedBy(shell))).toEqual([
      ["expires-at", expect.closeTo(Date.now() + 3_600_000, -5)],
      ["access-token", "access-first"],
      ["refresh-token", "refresh-first"],
    ]);
    // "-first" catches the access and the refresh token at once, and "head.claims" the id token.
    expect(shell.log()).not.toMatch(/the-code|-first|head\.claims/);
  });

  test("a refused code is said, and the person can try again", async () => {
    const shell = await startShell({ stored: null });
    shell.server.reply(TOKEN, json({ error: "invalid_grant" }, 400));
    shell.host.emit("open-url", "ostrel://abc");
    shell.host.emit("open-url", "ostrel://login?code=stale");
    await soon(() => expect(shell.desktop.dialogs).toHaveLength(1));
    // Works because a failed exchange ends the signing-in state without waiting for the dialog to
    // be closed. The path of the first link survives as well, as it is only used up when the
    // application window opens.
    await signIn(shell);
    expect(shell.window().url).toBe(`${ORIGIN}/app/doc/abc`);
  });

  test.each([
    ["password_reset=true&code=c", "&password_reset=true"],
    ["email_verified=true&email=a%20b%26c@x.example", "&email_verified=true&email=a%20b%26c%40x.example"],
  ])("the link with %s leads back to the hosted page", async (query, ending) => {
    // In the first case the link carries a code too, and still no exchange may follow. In the
    // second the address is decoded and encoded anew: the blank stays "%20" and "@" becomes "%40".
    const { host, desktop, server } = await startShell({ stored: null });
    host.emit("open-url", `ostrel://login?${query}`);
    expect(desktop.openedExternally.map((url) => url.slice(-ending.length))).toEqual([ending]);
    expect(server.callsTo(TOKEN)).toEqual([]);
  });

  test.each([
    ["closing it", ({ window }: TestShell) => window().close()],
    ["its quit button", ({ window }: TestShell) => window().pageSends("quit")],
  ])("the sign-in window ends the application by %s", async (_, act) => {
    // With this setting the application may outlive its windows, so an exit status of 0 has to
    // come from the sign-in window itself.
    const shell = await startShell({ stored: null, config: { "desktop-quit-when-all-windows-closed": false } });
    // The same message from anything but the top page must not quit.
    await shell.window().pageSends("quit", { byTopPage: false });
    expect(shell.desktop.exitStatus).toBeUndefined();
    await act(shell);
    expect(shell.desktop.exitStatus).toBe(0);
  });
});

describe("the page's tokens", () => {
  test("are renewed once for many who ask, and a new refresh token replaces the old", async () => {
    const shell = await startShell({ stored: expired });
    // Were the two asks below to cause two requests, the second would use up "third" too early and
    // the answers would differ.
    shell.server.reply(TOKEN, tokenAnswer("second", { refresh_token: "refresh-second" }), tokenAnswer("third"));
    const answers = await Promise.all([shell.ask("auth/get-tokens"), shell.ask("auth/get-tokens")]);
    const tokens = { accessToken: "access-second", idToken: "head.claims.signature", expiresAt: expect.any(Number) };
    expect(answers).toEqual([tokens, tokens]);

    // The second token has an hour left, so without this the next ask would have no reason to
    // fetch the third.
    await shell.ask("auth/expire-access-token");
    expect(await shell.ask("auth/get-tokens")).toMatchObject({ accessToken: "access-third" });
    expect(shell.server.callsTo(TOKEN).map(({ body }) => JSON.parse(body).refresh_token)).toEqual([
      "refresh-old",
      "refresh-second",
    ]);
    // The third answer brought no refresh token; the one before it must stay, or the next renewal
    // would have nothing to send.
    expect(storedBy(shell)["refresh-token"]).toBe("refresh-second");
  });

  // Sorts failures into those that end the session and those that don't. Being offline, a 503 or a
  // malformed answer gives an error, or the old token while that is still good; a refusal with 403
  // or a missing refresh token ends the session. The first case renews a good token because the
  // keychain holds no id token.
  test.each([
    ["good, after a restart: renewed for the id token", keychainEntry(), tokenAnswer("new"), "access-new"],
    ["good, offline", keychainEntry(), "offline", "access-old"],
    ["expired, offline", expired, "offline", "HTTP request failed"],
    ["expired, the provider in trouble", expired, 503, "Auth0 API request failed."],
    [
      "expired, answered with a malformed id token",
      expired,
      tokenAnswer("new", { id_token: "x" }),
      "Couldn't get new access-token",
    ],
    ["expired and refused", expired, 403, "session ended"],
    ["expired, without refresh token", keychainEntry({ "expires-at": 1, "refresh-token": null }), 500, "session ended"],
  ] as const)("%s", async (_, stored, reply, outcome) => {
    const { server, ask } = await startShell({ stored });
    server.reply(TOKEN, reply);
    // Brings the three possible results into one string: the access token, "session ended" for an
    // answer without tokens, or the error's message.
    const got = await ask("auth/get-tokens").then(
      (tokens) => (tokens as { accessToken: string } | undefined)?.accessToken ?? "session ended",
      (error) => error.message,
    );
    expect(got).toContain(outcome);
  });

  test("an outside authorisation gets a pair of its own each time", async () => {
    const { ask } = await startShell();
    expect(await ask("google-auth/pkce-pair")).not.toEqual(await ask("google-auth/pkce-pair"));
  });
});

describe("signing out", () => {
  test.each([200, 400])(
    "goes on when the provider answers %i, and the next sign-in finds the window's place",
    async (status) => {
      const shell = await startShell({ stored: null });
      await shell.window().pageSends("log-in");
      // Kept to show further down that the second sign-in makes a challenge of its own.
      const firstChallenge = lastQuery(shell).get("code_challenge");
      await signIn(shell);
      const bounds = { x: 30, y: 40, width: 1080, height: 700 };
      await shell.window().setBounds(bounds);
      shell.server.reply(REVOKE, status);
      await shell.ask("auth/shell-logout");

      // The refresh token is the one revoked, whatever status the provider then answers.
      expect(JSON.parse(shell.server.callsTo(REVOKE)[0]?.body ?? "").token).toBe("refresh-first");
      expect(shell.host.windows.map(({ url }) => url)).toEqual([`${ORIGIN}/login?skip-redirect=true`]);
      expect([storedBy(shell), shell.desktop.timesPageDataCleared, shell.desktop.exitStatus]).toEqual([
        null,
        1,
        undefined,
      ]);
      // Asked through the sign-in window, the only one open now.
      await expect(shell.ask("auth/get-tokens")).rejects.toThrow();

      await shell.window().pageSends("log-in");
      expect(shell.desktop.openedExternally).toHaveLength(2);
      expect(lastQuery(shell).get("code_challenge")).not.toBe(firstChallenge);
      await signIn(shell);
      // The place outlasts the clearing of the page's data, which was counted once above.
      expect(shell.window().bounds).toEqual(bounds);
      expect(await shell.ask("auth/get-tokens")).toMatchObject({ accessToken: "access-first" });
    },
  );

  test("offline changes nothing, and says so", async () => {
    const shell = await startShell();
    shell.server.reply(REVOKE, "offline");
    // The revocation fails on the network while an application window is open, so leaving stops
    // before the windows, the page's data or the keychain are touched.
    await shell.ask("auth/shell-logout");
    expect(shell.notices()).toEqual([["dialog/show", "error", "error--trying-to-logout-when-offline"]]);
    expect([shell.window().url, shell.desktop.timesPageDataCleared]).toEqual([ORIGIN, 0]);
    expect(storedBy(shell)["refresh-token"]).toBe("refresh-old");
  });

  test("isn't undone by a renewal that was under way", async () => {
    const shell = await startShell({ stored: expired });
    const renewed = JSON.stringify({ access_token: "late", expires_in: 3600 });
    // The 50 milliseconds keep the renewal open while the sign-out runs; a late store would show
    // up as an entry with the access token "late".
    shell.server.reply(TOKEN, (response) => void setTimeout(() => response.end(renewed), 50));
    shell.server.reply(REVOKE, 200);
    await Promise.all([shell.ask("auth/get-tokens"), shell.ask("auth/shell-logout")]);
    expect(storedBy(shell)).toBeNull();
  });
});
