/*
 * Drives signing in, a session that ends and signing out through a real browser window against a
 * running test backend. A test usually opens a window through the shared `ostrel`, goes through
 * the hosted log-in page, and then compares the address, the application's state and the browser's
 * storage with what should be left. Failures are brought about from outside, by faults set in the
 * backend, by changed tokens or by a stopped server. The faults outlast a single call, so the
 * order in which a test sets and lifts them decides what the application gets to see.
 */
import { write } from "lib/codec/transit";
import { atHostedPage, backendHas, changeTokens, makeUnsentFolder, signedInAs } from "tests/app/fixtures";
import { demoPeople, demoWorkspaces } from "tests/support/backend";
import { type AppWindow, eventually, setUpOstrel } from "tests/support/browser";
import { postJson } from "tests/support/client";
import { afterEach, describe, expect, it } from "vitest";

const ostrel = setUpOstrel();
const { workspaceId } = demoWorkspaces.vesper;
const trash = `/app/dashboard/${workspaceId}/trash`;

// The tests here share one backend, so a fault left set by a failed test would break the calls of
// the next one.
afterEach(() => ostrel.backend.setFaults([]));

/** Read on a page of the same origin in which the application doesn't run. */
async function leftBehind(app: AppWindow) {
  // Waiting for the hosted page first lets the application finish its own clearing. Going to the
  // other page sooner could cut that short and show storage that is only half cleared.
  await atHostedPage(app);
  await app.goto("/help/terms");
  // The callback runs in the browser and can use nothing from this module. Keys that begin with
  // "unleash:" are left out, so an empty `local` says nothing about them, and `document.cookie`
  // doesn't show HttpOnly cookies.
  return app.page.evaluate(async () => ({
    local: Object.keys(localStorage).filter((key) => !key.startsWith("unleash:")),
    databases: (await indexedDB.databases()).map(({ name }) => name),
    cookies: document.cookie,
  }));
}

describe("signing in", () => {
  it("takes one click, and leads to the link that was opened", async () => {
    const app = await ostrel.open({ at: trash });
    await app.signIn("mara");
    expect(app.address).toBe(trash);
    expect(await signedInAs(app)).toBe(demoPeople.mara.email);
    expect(await app.sub("auth/connection")).toBe("Username-Password-Authentication");
    // The variant may arrive after the page is shown, so it is polled instead of read once.
    await eventually(() => app.sub("feature-flags/variant", "invite-members-ab-test")).toBe("a");
    expect(await app.page.evaluate(() => localStorage.getItem("ostrel/auth"))).not.toContain("idToken");
    expect(app.errors).toEqual([]);
  });

  it("lasts over a reload, a restart of the backend, and tokens that expired or were refused", async () => {
    const app = await ostrel.open({ as: "tomas" });
    // These are functions so that each hardship starts only when its turn comes. They run one
    // after the other in the same window, so each meets the session that the one before it left
    // behind. The first does nothing, which leaves a plain page load.
    const hardships = [
      () => Promise.resolve(),
      () => ostrel.backend.restart(),
      () => changeTokens(app, { accessToken: "expired", expiresAt: 1 }),
      () => changeTokens(app, { accessToken: "refused" }),
    ];
    for (const hardship of hardships) {
      await hardship();
      await app.goto(trash);
      expect(await app.ready()).toBe("trash");
      // `freshSignIn` being false tells a restored session from one that went through the log-in
      // form again.
      expect(await app.state((db) => [db.session.user?.email, db.session.freshSignIn])).toEqual([
        demoPeople.tomas.email,
        false,
      ]);
    }
  });

  it("leads back to the form after a refused try, and asks for the address only once until the log-out", async () => {
    const email = "ada@kiln.example";
    await ostrel.backend.signUp(email);
    const app = await ostrel.open();
    const { page } = app;
    // A locator is looked up anew at each use, so this one serves for the log-in, reset and
    // log-out pages alike.
    const address = page.getByLabel("E-mail address");
    await address.fill(email);
    await page.getByLabel("Password").fill("a wrong one");
    await page.keyboard.press("Enter");
    await page.getByText("Wrong e-mail address or password.").waitFor();
    await page.getByText("Forgot your password?").click();
    await page.goBack();
    // The button shows that the log-in form is back. Without this wait, `goForward` could start
    // before the step back is done.
    await page.getByRole("button", { name: "Log in" }).waitFor();
    await page.goForward();
    expect(await address.inputValue()).toBe(email);
    await page.keyboard.press("Enter");
    await page.getByRole("heading", { name: "Check your mail" }).waitFor();

    // The mail may be read in another browser.
    await page.context().clearCookies();
    await page.goto((await ostrel.backend.mails(email))[0]?.link ?? "");
    await page.getByLabel("New password").fill("a new password");
    await page.keyboard.press("Enter");
    await page.getByText("Your password is changed.").waitFor();
    // The cookies were cleared before the link was opened, so the address can't come from the
    // earlier visit. It has to come with the reset itself, and the next line checks that it
    // doesn't travel readably in the page's address.
    expect(await address.inputValue()).toBe(email);
    expect(page.url()).not.toContain("ada");

    // Its session ends with the old password in the browser that has one, too.
    await page.getByLabel("Password").fill("a new password");
    await page.keyboard.press("Enter");
    await eventually(() => signedInAs(app)).toBe(email);
    const connection = "Username-Password-Authentication";
    const reset = { connection, client_id: "ostrel-web", email };
    // This request is sent from the test and not from the page, so the browser still holds its
    // session when the second reset link is opened.
    await postJson(`${ostrel.backend.url}/identity/dbconnections/change_password`, reset);
    await page.goto((await ostrel.backend.mails(email))[0]?.link ?? "");
    await page.getByLabel("New password").fill("a newer password");
    await page.keyboard.press("Enter");
    await page.getByText("Your password is changed.").waitFor();

    // Somebody else may be next at this computer.
    await page.goto(`${ostrel.backend.url}/identity/logout`);
    await page.getByRole("button", { name: "Log in" }).waitFor();
    expect(await address.inputValue()).toBe("");
  });

  it("isn't undone by a foreign link to the log-in route", async () => {
    // The query looks like a successful answer and a refused one at once. With a session in place
    // neither may count, so the person stays and no alert is shown.
    const app = await ostrel.open({ as: "mara", at: "/app/login?code=x&state=y&error=access_denied" });
    expect(await signedInAs(app)).toBe(demoPeople.mara.email);
    expect(app.alerts).toEqual([]);
  });

  it("refuses an answer that this window didn't ask for, and begins again", async () => {
    const app = await ostrel.open({ at: "/app/login?code=x&state=y" });
    await app.signIn("mara");
    // The alert came up before the sign-in, but `alerts` is kept on the test's side and so
    // outlasts the page loads in between.
    expect(app.alerts).toEqual(["Invalid state. Please try to log in again."]);
  });

  it.each([
    ["its own", "/identity/verify", true],
    ["a foreign", "https://evil.example/identity/", false],
  ])("passes %s verification callback on: %s", async (_, callback, isPassed) => {
    // A path is resolved against the backend's address, while a full address ignores that base.
    // This makes the first case the backend's own and leaves the second foreign.
    const url = new URL(callback, ostrel.backend.url).href;
    // The "&" in the id would split the query if it were passed on unescaped: "a&b" has to arrive
    // whole, not as "a" with a stray "b".
    const query = new URLSearchParams({ verification_id: "a&b", verification_callback: url, email_verified: "true" });
    const app = await ostrel.open({ at: `/app/login?${query}` });
    await atHostedPage(app);
    // The values are expected after the "#", which `slice(1)` takes off. `toEqual` treats an
    // undefined property as absent, so a foreign callback must be dropped while the id still goes
    // through. `email_verified` isn't listed and so mustn't be passed on.
    expect(Object.fromEntries(new URLSearchParams(new URL(app.page.url()).hash.slice(1)))).toEqual({
      verification_id: "a&b",
      verification_callback: isPassed ? url : undefined,
    });
  });

  it.each([
    [409, {}, "We had trouble signing you in. Please contact customer support with your email for help."],
    [
      403,
      { ssoEnabled: true, domain: "vesper.example" },
      "Looks like single sign-on (SSO) is enabled for vesper.example. Please log in with SSO.",
    ],
    [401, {}, "Something went wrong, please try to log in again."],
  ])("says why, and signs out, when the backend refuses the person with %i", async (status, body, text) => {
    const app = await ostrel.open();
    // The browser answers this call itself, so the backend never refuses anybody here. The body
    // goes through `write` because the application expects this encoding from the backend.
    await app.page.route("**/store-user-id-token", (call) => call.fulfill({ status, body: write(body) }));
    await app.page.locator("[data-email]").first().click();
    await eventually(() => app.alerts).toEqual([text]);
    // "commit" is enough, as only the arrival at the log-in address matters and not the loading of
    // the page.
    await app.page.waitForURL(/authorize/, { waitUntil: "commit" });
    expect((await leftBehind(app)).local).toEqual([]);
  });

  it.each(["/identity/oauth/token", "/store-user-id-token", "/pull-objects"])(
    "can be tried again when %s fails",
    async (path) => {
      // The three paths fail at different depths of the sign-in: getting the tokens, handing them
      // to the backend, and loading the data. The fault is set before the window opens so that the
      // first call meets it, and lifted before the click, or the second try would fail as well.
      await ostrel.backend.setFaults([{ path, status: 500 }]);
      const app = await ostrel.open({ at: trash });
      await app.signIn("mara");
      await app.page.getByText("The server has a problem").waitFor();
      await ostrel.backend.setFaults([]);
      await app.page.getByRole("button", { name: "Try again" }).click();
      // The link opened at the start has to survive the failed try, too.
      await eventually(() => app.state((db) => db.page.shownRoute?.name)).toBe("trash");
      expect(app.alerts).toEqual([]);
    },
  );
});

describe("a session that has ended", () => {
  async function endedWithUnsent(name: string): Promise<AppWindow> {
    const app = await ostrel.open({ as: "mara", at: trash });
    await makeUnsentFolder(ostrel.backend, app, name);
    // Both changes are needed: the past expiry forces a renewal, and the revoked refresh token
    // makes that renewal fail.
    await changeTokens(app, { refreshToken: "revoked", expiresAt: 1 });
    await app.page.reload();
    await atHostedPage(app);
    // Lifted only once the hosted page is reached. Any earlier, the folder could be sent while the
    // session still lasts, and nothing unsent would be left to test.
    await ostrel.backend.setFaults([]);
    return app;
  }

  it("keeps unsent changes, also from a slip to another account, and sends them after the next sign-in", async () => {
    const app = await endedWithUnsent("Kept for later");
    await app.page.locator(`[data-email="${demoPeople.petra.email}"]`).click();
    await app.page.getByRole("button", { name: "Use the other account" }).click();
    await app.signIn("mara");
    expect(app.address).toBe(trash);
    await eventually(() => backendHas(ostrel.backend, "Kept for later")).toBe(true);
  });

  it("leaves nothing of its person to the next one, who can't get past the question by a reload", async () => {
    const app = await endedWithUnsent("Not for Tomas");
    await app.page.locator(`[data-email="${demoPeople.tomas.email}"]`).click();
    const deleteChanges = app.page.getByRole("button", { name: "Delete changes" });
    await deleteChanges.waitFor();
    // The reload happens while the question is open. It has to be asked again, or the click below
    // would find no button.
    await app.page.reload();
    await deleteChanges.click();
    await app.ready();
    expect(await signedInAs(app)).toBe(demoPeople.tomas.email);
    // The whole store is searched as text, so the name is found at whatever depth it might have
    // stayed.
    expect(JSON.stringify(await app.state((db) => db.objects))).not.toContain("Not for Tomas");
  });

  it("is told of in the middle of the work, with a way back to the same page", async () => {
    const app = await ostrel.open({ as: "mara" });
    await changeTokens(app, { refreshToken: "revoked", expiresAt: 1 });
    // A random id belongs to no folder. After the sign-in, the "folder-not-found" dialog therefore
    // proves that the window came back to this very page and not to a default one.
    const folder = { name: "folder", params: { workspaceId, folderId: crypto.randomUUID() } } as const;
    expect(await app.navigate(folder)).toBe("invalid-session");
    await app.page.locator('[data-test-id="error-action-btn"]').click();
    await app.signIn("mara");
    expect(await app.state((db) => db.errorDialogs)).toEqual([{ key: "folder-not-found" }]);
  });
});

describe("signing out", () => {
  it("leaves nothing but the way back to the page, in no window", async () => {
    const app = await ostrel.open({ as: "mara", at: trash });
    const second = await app.openSecond(trash);
    // Waits until the cookie is there, since its absence after the sign-out would otherwise prove
    // nothing.
    await eventually(() => app.page.evaluate(() => document.cookie)).toContain("IS_OSTREL_USER=true");
    const tokens = await app.page.evaluate(() => localStorage.getItem("ostrel/auth") ?? "");

    await app.page.locator('[data-test-id="workspace-menu"]').click();
    await app.page.locator('[data-test-id="sign-out"]').click();
    // A database can't be deleted while another window holds it open, so the second window has to
    // let go before `leftBehind` can find none.
    await atHostedPage(second);
    expect(await leftBehind(app)).toEqual({ local: ["ostrel/pre-auth-route"], databases: [], cookies: "" });

    // A copy of the tokens is worth nothing once they have to be renewed.
    await changeTokens(app, { ...JSON.parse(tokens), expiresAt: 1 });
    await app.goto(trash);
    await atHostedPage(app);
  });

  it("leads only the same person back to the page, from every window, but anybody to a link opened since", async () => {
    const first = await ostrel.open({ as: "mara", at: trash });
    const second = await first.openSecond(trash);
    await first.dispatch(["auth/logout"]);
    await Promise.all([atHostedPage(first), atHostedPage(second)]);
    // The way back was left by another person, so this sign-in ends at the workspace's default
    // page. It mustn't use up the first window's way back either, which is followed two lines
    // below.
    await second.signIn("tomas");
    expect(second.address).toBe(`/app/dashboard/${workspaceId}`);
    await first.signIn("mara");
    expect(first.address).toBe(trash);

    await first.dispatch(["auth/logout"]);
    await atHostedPage(first);
    // Opening the link after the log-out makes it a wish of whoever sits there now, so it holds
    // for another person as well.
    await first.goto(trash);
    await atHostedPage(first);
    await first.signIn("tomas");
    expect(first.address).toBe(trash);
  });

  it("asks about changes that can't be sent, and sends those that can", async () => {
    const app = await ostrel.open({ as: "mara", at: trash });
    await makeUnsentFolder(ostrel.backend, app, "Sent at the door");
    await app.dispatch(["auth/logout"]);
    await app.page.getByRole("button", { name: "Stay signed in" }).click();
    expect(await signedInAs(app)).toBe(demoPeople.mara.email);

    await ostrel.backend.setFaults([]);
    await app.dispatch(["auth/logout"]);
    await atHostedPage(app);
    // Read once, without polling: the folder has to be with the backend before the hosted page
    // appears.
    expect(backendHas(ostrel.backend, "Sent at the door")).toBe(true);
  });

  it("waits for a backend that has died, with everything kept, and works once it is back", async () => {
    const app = await ostrel.open({ as: "mara", at: trash });
    await ostrel.backend.kill();
    try {
      await app.dispatch(["auth/logout"]);
      await eventually(() => app.state((db) => db.errorDialogs)).toHaveLength(1);
      expect(await app.page.evaluate(() => localStorage.getItem("ostrel/auth"))).not.toBeNull();
    } finally {
      // In `finally`, because the other tests need the backend even when an expectation above
      // fails.
      await ostrel.backend.restart();
    }
    await app.dispatch(["auth/logout"]);
    await atHostedPage(app);
  });

  it("does nothing offline, and says so", async () => {
    const app = await ostrel.open({ as: "mara" });
    await app.context.setOffline(true);
    // The log-out waits until the application knows that it is offline, or it would be tried as if
    // the network were there.
    await eventually(() => app.sub("app/offline")).toBe(true);
    await app.dispatch(["auth/logout"]);
    await eventually(() => app.alerts).toEqual([expect.stringContaining("offline")]);
    expect(await app.page.evaluate(() => localStorage.getItem("ostrel/auth"))).not.toBeNull();
  });
});
