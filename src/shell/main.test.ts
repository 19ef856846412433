/*
 * Starts the whole shell against a simulated desktop and checks what comes out: which window opens
 * at which address, which dialogs appear, what the log and the keychain hold and what the
 * application's origin serves. Most tests write the files they need into a temporary folder, pass
 * it with arguments or configuration to startShell, and then look at the returned host and
 * desktop. Events such as a second start are emitted on that host.
 */
import fs from "node:fs";
import path from "node:path";
import { parseCommandLine } from "shell/command-line";
import { KEYCHAIN_ENTRY, keychainEntry, ORIGIN, soon, startShell, temporaryFolder } from "shell/testing";
import { describe, expect, test, vi } from "vitest";

/**
 * Strings are written as they stand, which allows broken JSON; other content is serialised.
 */
function folderWith(files: Readonly<Record<string, unknown>>): string {
  const folder = temporaryFolder();
  for (const [name, content] of Object.entries(files)) {
    // Names may contain folders, as "web/css/app.css" does.
    fs.mkdirSync(path.dirname(path.join(folder, name)), { recursive: true });
    fs.writeFileSync(path.join(folder, name), typeof content === "string" ? content : JSON.stringify(content));
  }
  return folder;
}

// An unknown flag is skipped, the last plain argument becomes the url, and an option without its
// value is left out.
test.each([
  [["--user-data-path", "data", "ostrel://a"], { userDataPath: path.resolve("data"), url: "ostrel://a" }],
  [["--unknown", "--log-path=/var/x.log", "first", "last"], { logPath: "/var/x.log", url: "last" }],
  [["ostrel://a", "--ui-tests-tokens-path"], { url: "ostrel://a" }],
  [[], {}],
])("the command line %j", (args, parsed) => {
  // The strict comparison also fails on keys that are present but undefined.
  expect(parseCommandLine(args)).toStrictEqual(parsed);
});

describe("the first window", () => {
  // A link beats the last page, and a later link beats the one from the command line. A file path
  // is no link and is ignored. In the last pages, a space gets encoded but an existing %20 stays
  // as it is. The last case, joined directly to the origin, would turn the origin into user info
  // in front of another host.
  test.each([
    { args: ["ostrel://abc"], last: "/app/x", shows: "/app/doc/abc" },
    { args: ["ostrel://abc"], early: "ostrel://app/early", shows: "/app/early" },
    { args: ["/home/me/deck.pdf"], shows: "" },
    { last: "/app/dashboard/x home?tab=1", shows: "/app/dashboard/x%20home?tab=1" },
    { last: "/app/search?q=a%20b", shows: "/app/search?q=a%20b" },
    { last: "@evil.example/app", shows: "" },
  ])("shows $shows for $args, $early and the last page $last", async ({ args, early, last, shows }) => {
    const folder = folderWith({ "settings.json": { "last-viewed-app-url": last } });
    const { host } = await startShell({ args, folder, before: (host) => early && host.emit("open-url", early) });
    expect(host.windows.map(({ url }) => url)).toEqual([ORIGIN + shows]);
  });

  // No usable entry leads straight to sign-in. Tokens that are there but not valid go through
  // logout first, which shows in the skip-redirect parameter.
  test.each([
    ["no tokens", null, 200, "/login"],
    ["an entry that is no JSON", "{oops", 200, "/login"],
    ["tokens without expiry", keychainEntry({ "expires-at": null }), 200, "/login?skip-redirect=true"],
    [
      "such tokens, which the provider refuses",
      keychainEntry({ "access-token": null }),
      400,
      "/login?skip-redirect=true",
    ],
    ["such tokens, offline", keychainEntry({ "access-token": null }), "offline", "/login?skip-redirect=true"],
  ] as const)("is the sign-in window with %s", async (_, stored, revoke, shows) => {
    const { host, desktop } = await startShell({
      stored,
      // Whether the provider accepts, refuses or can't be reached must make no difference to the
      // window.
      before: (_host, server) => server.reply("/identity/oauth/revoke", revoke),
    });
    expect(host.windows.map(({ url }) => url)).toEqual([ORIGIN + shows]);
    expect(desktop.dialogs).toEqual([]);
    // The fallback covers an entry that has been deleted; one that is still there must have lost
    // the old token.
    expect(desktop.secrets.get(KEYCHAIN_ENTRY) ?? "").not.toContain("refresh-old");
  });

  test("opens an invitation without writing its token to the log", async () => {
    // The token is part of the path, so cutting off the query would not hide it; the log has to
    // mask join tokens as well.
    const { window, log } = await startShell({ args: ["ostrel://-/app/workspace/join/s3cret"] });
    expect(window().url).toBe(`${ORIGIN}/app/workspace/join/s3cret`);
    expect(log()).not.toContain("s3cret");
  });

  test("stays away when the keychain refuses: one dialog, then the end", async () => {
    const { host, desktop } = await startShell({
      before: (host) => vi.spyOn(host.keychain, "get").mockRejectedValue(new Error("denied")),
    });
    expect(host.windows).toEqual([]);
    expect(desktop.dialogs).toEqual([
      { message: expect.stringMatching(/^Ostrel needs access to Credential Manager\.\n\n/), buttons: ["Close Ostrel"] },
    ]);
    // A refused keychain ends with status 0, unlike the failed starts below, which end with 1.
    expect(desktop.exitStatus).toBe(0);
  });

  // The cases are no path at all, a path without a file, and a file that can't be parsed.
  test.each([
    ["ui-tests", undefined, "Valid tokens path is required when running ui-tests"],
    ["local-dev", "missing.json", "Please specify a valid tokens path with --ui-tests-tokens-path."],
    ["local-dev", "broken.json", "holds no tokens"],
  ] as const)("stays away on the stage %s with the tokens file %s", async (stage, file, says) => {
    // The unquoted word breaks the JSON right where it stands. A parser's error may quote its
    // input, so the log is checked for that word too.
    const folder = folderWith({ "broken.json": '{"access_token": secret' });
    const args = file ? ["--ui-tests-tokens-path", path.join(folder, file)] : [];
    const { host, desktop, log } = await startShell({ folder, args, config: { release_stage: stage } });
    expect([host.windows, desktop.exitStatus]).toEqual([[], 1]);
    expect(log()).toContain(says);
    expect(log()).not.toContain("secret");
  });

  // The file itself is well formed and its tokens have time left, so only the release stage can
  // explain the log-in page.
  test("a released version takes no tokens from a file", async () => {
    const tokens = { api_test: { test_user_tokens: { access_token: "a", expires_in: 60 } } };
    const args = ["--ui-tests-tokens-path", path.join(folderWith({ "t.json": tokens }), "t.json")];
    const { window } = await startShell({ args, stored: null, config: { release_stage: "stable" } });
    expect(window().url).toBe(`${ORIGIN}/login`);
  });
});

test("a second start changes nothing, unless it brings a link", async () => {
  const { host, window, notices } = await startShell();
  window().minimize();
  // A plain file name is taken as the url but isn't one of the application's links, so the window
  // stays minimized.
  host.emit("second-instance", ["notes.txt"]);
  expect([notices(), window().state]).toEqual([[], "minimized"]);
  host.emit("second-instance", ["--flag", "ostrel://abc"]);
  await soon(() => expect(notices()).toEqual([["router/navigate-to-path", "/app/doc/abc"]]));
  expect(window().state).toBe("focused");
});

test("the application's origin holds the page, its files and nothing else of the disk", async () => {
  // The text file lies beside the web folder, where a path climbing one level up would find it.
  const web = path.join(folderWith({ "web/index.html": "", "web/css/app.css": "", "secret.txt": "" }), "web");
  vi.stubEnv("OSTREL_WEB_DIR", web);
  const { host } = await startShell();
  // Application paths get the index page, whatever their query. A folder, an encoded slash that
  // climbs out, a malformed escape and a null character each have to give no answer instead of an
  // exception.
  const answers = {
    "/": { file: path.join(web, "index.html") },
    "/app/presentation/a/b?c": { file: path.join(web, "index.html") },
    "/static/app/local/css/app.css": { file: path.join(web, "css/app.css") },
    "/static/app/local/css": undefined,
    "/static/app/local/..%2Fsecret.txt": undefined,
    "/static/app/local/%E0%A4%A": undefined,
    "/static/app/local/%00": undefined,
    "/favicon.ico": undefined,
  };
  for (const [url, answer] of Object.entries(answers)) expect(await host.fetch(ORIGIN + url), url).toEqual(answer);
});

test.each([
  ["linux", true],
  ["mac", false],
])("the log-in page on %s", async (platform, hasQuitButton) => {
  vi.stubEnv("OSTREL_PLATFORM", platform);
  // The quotes and the ampersand would break the link's attribute if they were not escaped.
  const { host } = await startShell({ config: { legal_tou_uri: 'https://x.example/?a=1&b="2"' } });
  const { text } = (await host.fetch(`${ORIGIN}/login`)) as { text: string };
  expect(text.includes("auth-button-quit")).toBe(hasQuitButton);
  expect(text).toContain('<a href="https://x.example/?a=1&amp;b=&quot;2&quot;" target="_blank">Terms of use</a>');
  // The same colour in both forms: hexadecimal 58, 6E and E0 are 88, 110 and 224.
  expect(text).toContain("--action: #586EE0; --action-rgb: 88,110,224;");
});
