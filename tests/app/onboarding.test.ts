/*
 * Takes new people through the way in, in a browser window against a running backend: account,
 * name, workspace, invitations, questions and opt-in, up to the welcome or the page that a link
 * named. Each test acts through the page with small helpers and then checks what came of it, in
 * the backend's tables and mails or in the page's own subscriptions. The tests share one backend,
 * so they use different addresses and workspace names and look rows up by those. Delays and
 * failures are injected as faults on that backend, which have to be gone before the next test
 * starts.
 */
import { rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { editorRoute } from "api/rules/routes";
import { place, pptxFile, shape, words } from "app/import-export/importer/pptx/fixtures";
import { buildPath } from "lib/router";
import type { Locator } from "playwright-core";
import { answerOptIn, button, fillCredentials, giveName, heading, password, signUp } from "tests/app/entering";
import { chooseFile, openImported } from "tests/import-export/import-support";
import { demoEditorId, demoPeople, demoWorkspaces } from "tests/support/backend";
import { type AppWindow, eventually, setUpOstrel } from "tests/support/browser";
import { createAccount } from "tests/support/client";
import { Writer } from "tests/support/documents";
import { shownText, typing } from "tests/sync/pages";
import { startedDeck } from "tests/templates/support";
import { afterEach, expect, onTestFinished, test } from "vitest";

const ostrel = setUpOstrel();

// Faults belong to the shared backend, so a delay or a 503 left behind would hit the next test. An
// empty list replaces whatever was set, and returning the call lets vitest wait for it.
afterEach(() => ostrel.backend.setFaults([]));

/** The same without the pages. */
async function arrive(email: string, at = "/app"): Promise<AppWindow> {
  // The account has to exist before the log-in below. With another address in `at`, a test can see
  // whether a link survives the steps that come in between.
  await createAccount(ostrel.backend, email, password);
  const app = await ostrel.open({ at });
  await fillCredentials(app.page, email, "Log in");
  return app;
}

/** The page waits two seconds for a company's logo, which a busy machine may miss: it then asks again. */
async function offersLogo({ page }: AppWindow): Promise<boolean> {
  // count() doesn't wait, so without this a page that is still loading would pass for one without
  // a logo.
  await page.getByLabel("Name of the workspace").waitFor();
  const isOffered = (await page.locator(".new-workspace-logo img").count()) > 0;
  // The answer is the one read before the reload. So true means that the logo is on the page as it
  // stands, while false makes the caller's polling come back to a page that has asked again.
  if (!isOffered) await page.reload();
  return isOffered;
}

async function signOut({ page }: AppWindow): Promise<void> {
  await page.locator('[data-test-id="workspace-menu"]').click();
  await page.locator('[data-test-id="sign-out"]').click();
  await heading(page, "We're ready for your big ideas");
  // The heading has been waited for by now, so a count of zero speaks of the finished page: nobody
  // who signs out is offered their old session.
  expect(await page.getByText("Continue as").count()).toBe(0);
}

/**
 * The value is bound to the question mark, so a name with an apostrophe such as "Ben's own" needs
 * no quoting.
 */
const stored = (sql: string, value: string) => ostrel.backend.sql(sql, value);
const workspacesNamed = (name: string) => stored("SELECT * FROM workspaces WHERE name = ?", name);

test("a new person goes through every step to the welcome, a colleague follows the invitation, and both sign out", async () => {
  const ada = await ostrel.open({ at: "/" });
  const { page } = ada;
  await signUp(ada, "ada@kiln.example");
  await giveName(ada, "Ada Okoye");

  // Nothing is open to her, so she makes a workspace, which is offered under her company's name and logo.
  await eventually(() => offersLogo(ada)).toBe(true);
  expect(await page.getByLabel("Name of the workspace").inputValue()).toBe("Kiln");
  // The suggested name alone isn't enough. The button stays off until a use is picked, as the next
  // click does.
  expect(await button(page, "Create workspace").isDisabled()).toBe(true);
  await button(page, "Work").click();
  await button(page, "Create workspace").click();
  await page.getByLabel("E-mail addresses").pressSequentially("tom@kiln.example, eva@kiln.example, Tom@Kiln.example");
  // This tick is what puts kiln.example into discoverableDomains, which is looked up further down.
  await page.getByLabel("may join by themselves").check();
  await button(page, "Invite 2 people").click();
  await button(page, /^Design/).click();
  await button(page, "Continue").click();
  await page.getByLabel("2 to 10").check();
  await button(page, "Continue").click();
  await answerOptIn(ada, "Yes, keep me posted");
  await heading(page, "Come in, Ada");

  // Polled, because the last step shows in the page before the backend need have everything. The
  // answers are stored as codes: "2 to 10" becomes "2-10", and the yes to the mails becomes 1.
  await eventually(() => workspacesNamed("Kiln")).toMatchObject([
    { primaryUse: "work", companySize: "2-10", picture: expect.stringContaining("/ostrel-assets/") },
  ]);
  expect(stored("SELECT * FROM people WHERE email = ?", "ada@kiln.example")).toMatchObject([
    { name: "Ada Okoye", role: "design", marketingOptIn: 1 },
  ]);
  expect(stored("SELECT * FROM discoverableDomains WHERE domain = ?", "kiln.example")).toHaveLength(1);
  expect(await ostrel.backend.mails("eva@kiln.example")).toHaveLength(1);

  const [invitation] = await ostrel.backend.mails("tom@kiln.example");
  const tom = await ostrel.open({ at: invitation?.link });
  await tom.page.getByText("Ada Okoye invites you to Kiln.").waitFor();
  await tom.page.getByRole("link", { name: "Create an account" }).click();
  await heading(tom.page, "Create an account");
  // The address comes from the invitation and isn't typed. Going back afterwards undoes this look,
  // so that signUp starts from the page that the mail's link opened.
  expect(await tom.page.getByLabel("E-mail address").inputValue()).toBe("tom@kiln.example");
  await tom.page.goBack();
  await signUp(tom, "tom@kiln.example");
  // The invitation outlives a reload between the steps.
  await heading(tom.page, "Welcome to Ostrel");
  await tom.page.reload();
  await giveName(tom, "Tom Reyes");
  await heading(tom.page, "Come in, Tom");
  expect(await tom.sub("workspace/current")).toMatchObject({ name: "Kiln", role: "member" });
  // Ada's window does nothing here and must still learn that Tom has come. Eva has only been
  // invited, so the two members are Ada and Tom.
  await eventually(async () => (await ada.sub("workspace/current"))?.members).toBe(2);
  // Going back from the welcome must end on a welcome again, not in a step that he has finished.
  await tom.page.goBack();
  await tom.page.waitForURL(/welcome/);
  // Inviting others later is no step on his own way in.
  for (const way of ["Skip", "Back to your workspace"]) {
    // The route is dispatched directly, as if he chose to invite people later. Each of the two
    // ways out has to end in the welcome and not in the questions that follow this page for a
    // founder.
    await tom.dispatch(["router/navigate-to-route", "invite-members"]);
    await button(tom.page, way).click();
    await heading(tom.page, "Come in, Tom");
  }

  await Promise.all([signOut(ada), signOut(tom)]);
  // Errors about brand details are left out, since the look-up of the logo may run out of time on
  // a busy machine. Anything else fails the test.
  expect([...ada.errors, ...tom.errors].filter((error) => !error.includes("brand details"))).toEqual([]);
  // The events are searched as one long text, so each name has to occur somewhere; their order and
  // number aren't checked.
  const collected = JSON.stringify(ostrel.backend.sql("SELECT event FROM trackedEvents"));
  for (const name of ["app_init", "onboarding_create-account", "workspace-created"]) expect(collected).toContain(name);
});

test("a reload at any step loses neither the step nor the link that the person came by", async () => {
  const mara = await Writer.signIn(ostrel.backend, "mara");
  // The link points to a presentation in another person's workspace. It only has to be kept
  // through the steps and be the address at their end.
  const link = buildPath(editorRoute(demoWorkspaces.vesper.workspaceId, (await mara.createDeck()).documentId));
  // At 2.5 seconds the answer comes after the two that the page waits, so the workspace is made
  // without a picture.
  await ostrel.backend.setFaults([{ path: "/media/brandfetch/search", delay: 2500 }]);
  const app = await arrive("ida@fernway.example", link);
  const { page } = app;
  // Waiting first makes sure that the reload hits this step and not the one before. The locator
  // can be handed back because Playwright looks its element up anew for each action, so it finds
  // the one on the reloaded page.
  async function reloadAt(control: Locator): Promise<Locator> {
    await control.waitFor();
    await page.reload();
    return control;
  }

  await (await reloadAt(button(page, "Get started"))).click();
  await (await reloadAt(page.getByLabel("Your name"))).fill("Ida Berg");
  await page.keyboard.press("Enter");
  await (await reloadAt(button(page, "Work"))).click();
  await button(page, "Create workspace").click();
  const addresses = await reloadAt(page.getByLabel("E-mail addresses"));
  // Only the first of the two is an address, so the button counts one person. Sending is refused
  // all the same until the other is gone, and the message quotes it.
  await addresses.pressSequentially("jo@fernway.example, bo@fernway");
  await button(page, "Invite 1 person").click();
  await page.getByText("“bo@fernway” isn’t an e-mail address").waitFor();
  // The button still says one person after the field is emptied: the address before the comma is
  // already held apart from the text in the field. The mail to jo, checked at the end, shows that
  // it was kept.
  await addresses.fill("");
  await button(page, "Invite 1 person").click();
  await button(page, /^Design/).waitFor();
  await page.reload();
  await reloadAt(page.getByLabel("No, thank you"));
  await answerOptIn(app, "No, thank you");

  await eventually(() => app.address).toBe(link);
  expect(await ostrel.backend.mails("jo@fernway.example")).toHaveLength(1);
  // A look-up that is too slow leaves the workspace its initials.
  expect(workspacesNamed("Fernway")).toMatchObject([{ picture: null }]);
});

test("neither a script that didn't come nor a session that ends is the end of the steps", async () => {
  await createAccount(ostrel.backend, "uma@gmail.com", password);
  const app = await ostrel.open();
  const { page } = app;
  // The steps' script is cut off while the log-in goes through, so the page has to offer another
  // try instead of staying blank.
  await page.route("**/assets/enter-*.js", (call) => call.abort());
  await fillCredentials(page, "uma@gmail.com", "Log in");
  await button(page, "Try again").waitFor();
  // The block has to go before the click, or the second try would be aborted like the first.
  await page.unrouteAll();
  await button(page, "Try again").click();
  await giveName(app, "Uma");

  await button(page, "Personal").click();
  // Removing the stored sign-in behind the page's back ends the session in the middle of a step.
  // Creating the workspace then fails, and trying again leads to the log-in. After it she is at
  // the choice of a workspace, without being asked her name again.
  await page.evaluate(() => localStorage.removeItem("ostrel/auth"));
  await button(page, "Create workspace").click();
  await button(page, "Try again").click();
  // The address is all that matters here, so the wait ends as soon as the navigation is committed;
  // fillCredentials deals with the page itself.
  await page.waitForURL(/authorize/, { waitUntil: "commit" });
  await fillCredentials(page, "uma@gmail.com", "Log in");
  await button(page, "Create a new workspace").waitFor();
});

test("the way back from the questions after a new workspace leads into it, not to a second one", async () => {
  const app = await arrive("kai@gmail.com");
  const { page } = app;
  await giveName(app, "Kai");
  await button(page, "Personal").click();
  await button(page, "Create workspace").click();
  await page.getByLabel("E-mail addresses").waitFor();
  // The workspace exists by now. Showing its form again would invite him to make another, so the
  // way back has to end in the welcome.
  await page.goBack();
  await heading(page, "Come in, Kai");
  // The steps that he left unanswered keep him in no page for a further workspace.
  await app.dispatch(["router/navigate-to-route", "new-workspace"]);
  await button(page, "Back to your workspace").click();
  await heading(page, "Come in, Kai");
});

test("a step that fails says so and can be sent again, and one that is sent twice counts once", async () => {
  const { backend } = ostrel;
  // Set before he arrives, because the workspaces that he could join are fetched as soon as he has
  // given his name.
  await backend.setFaults([{ path: "/fetch-joinable-workspaces", status: 503 }]);
  const app = await arrive("ben@vesper.example");
  const { page } = app;
  await giveName(app, "Ben");
  await button(page, "Try again").waitFor();
  // The new list replaces the old one, so the look-up works again on the next try. Joining now
  // fails, and creating takes half a second, which leaves room for sending it twice.
  await backend.setFaults([
    { path: "/join-workspace", status: 503 },
    { path: "/create-workspace", delay: 500 },
  ]);
  await button(page, "Try again").click();

  await button(page, "Join Vesper Line").click();
  await page.getByRole("alert").getByText("That didn’t get through").waitFor();
  // The button must be usable again after the failure; one that stayed off would leave him stuck.
  expect(await button(page, "Join Vesper Line").isEnabled()).toBe(true);

  await button(page, "open a room of your own").click();
  // Neither name nor logo of the workspace that he has just declined.
  expect(await page.getByLabel("Name of the workspace").inputValue()).not.toMatch(/vesper/i);
  expect(await page.locator(".new-workspace-logo img").count()).toBe(0);
  await button(page, "Personal").click();
  const logo = {
    name: "logo.svg",
    mimeType: "image/svg+xml",
    buffer: Buffer.from('<svg xmlns="http://www.w3.org/2000/svg"/>'),
  };
  await page.locator("#upload-image").setInputFiles(logo);
  await page.getByLabel("Name of the workspace").fill("Ben's own");
  await page.keyboard.press("Enter");
  // This second Enter falls within the half second that the first request takes. A form that
  // didn't guard against it would make two workspaces, and the check for one row at the end would
  // fail.
  await page.keyboard.press("Enter");
  await button(page, "Skip").click();
  // Role and company size are only asked of people at work.
  await answerOptIn(app, "No, thank you");
  await heading(page, "Come in, Ben");

  expect(workspacesNamed("Ben's own")).toHaveLength(1);
  // The row is there before its picture need be, so the picture is polled while the number of rows
  // is read once.
  await eventually(() => workspacesNamed("Ben's own")[0]?.picture).toBeTruthy();
  // The picture is fetched from its stored address, outside the page, and must be the uploaded SVG
  // to the letter.
  expect(await (await fetch(String(workspacesNamed("Ben's own")[0]?.picture))).text()).toBe(String(logo.buffer));
});

// The right that is shared decides what the newcomer becomes: "view" makes a guest of the
// workspace, "member" a full member. The third entry is what workspace/current has to say in each
// case.
test.each([
  ["view", "guest@outside.example", { guest: true }],
  ["member", "colleague@outside.example", { guest: false, role: "member" }],
] as const)(
  "somebody new with a share link (%s) is told who invites them, gives a name and sees the presentation",
  async (privilege, email, as) => {
    const mara = await Writer.signIn(ostrel.backend, "mara");
    const { documentId } = await mara.createDeck();
    await mara.push(documentId, [typing("Shared with you")]);
    await mara.share(documentId, email, privilege);
    const [mail] = await ostrel.backend.mails(email);
    // Sharing comes first, so the mail goes to an address that has no account yet.
    await createAccount(ostrel.backend, email, password);
    const app = await ostrel.open({ at: mail?.link });
    await app.page.getByText("Mara Lindqvist invited you to").waitFor();
    expect(await app.page.getByLabel("E-mail address").inputValue()).toBe(email);
    await fillCredentials(app.page, email, "Log in");
    await giveName(app, "Sam");
    // After the name comes the presentation itself: somebody with a share link gets no step for a
    // workspace of their own.
    await shownText(app, "Shared with you").waitFor();
    expect(await app.sub("workspace/current")).toMatchObject({ name: "Vesper Line", ...as });
    expect(app.errors).toEqual([]);
  },
);

test("a new workspace's name is typed over the suggestion, which comes late", async () => {
  const { page } = await ostrel.open({ as: "petra", at: { name: "new-workspace", params: {} } });
  const name = page.getByTestId("new-workspace-name-field");
  await eventually(() => name.inputValue()).toBe("Harbour");
  // Nothing is clicked before typing, so the field must have the focus and the suggestion must be
  // selected. Otherwise "Harbour" would remain in the name or the keys would go nowhere.
  await page.keyboard.type("Kite Club");
  expect(await name.inputValue()).toBe("Kite Club");
});

test("somebody new with another person's invitation is told whose it is, and finds their own as it comes", async () => {
  const mara = await ostrel.backend.signIn();
  await mara.call("/create-invitations", { editorId: demoEditorId("mara"), emails: ["right@harbour.example"] });
  const [invitation] = await ostrel.backend.mails("right@harbour.example");
  const app = await arrive("wrong@harbour.example", invitation?.link);
  await giveName(app, "Wim");
  await app.page.getByText("right@harbour.example").waitFor();
  // Closing the notice must not accept the other person's invitation, hence the empty list of
  // workspaces below.
  await app.page.keyboard.press("Escape");
  await heading(app.page, "No workspace to join");
  expect(await app.sub("workspaces/list")).toEqual([]);
  const editorId = demoEditorId("mara");
  const invite = () => mara.call("/create-invitations", { editorId, emails: ["wrong@harbour.example"] });
  // The defaults turn an empty answer into an empty id, which keeps the types simple; the wait for
  // "Accept" below would then fail, as nobody was invited.
  const [{ invitationId = "" } = {}] = (await invite()).created;
  await button(app.page, "Accept").waitFor();
  await mara.call("/revoke-invitation", { editorId, invitationId });
  // The page isn't reloaded between these steps. The invitation has to appear, vanish when it is
  // revoked, and appear once more, all by itself.
  await heading(app.page, "No workspace to join");
  await invite();
  await button(app.page, "Accept").click();
  await eventually(() => app.sub("workspace/current")).toMatchObject({ name: "Vesper Line" });
  await answerOptIn(app, "No, thank you");
  // The invitation is nothing new any more.
  await eventually(() => app.sub("notifications/unseen-count")).toBe(0);
});

test("somebody who joins a team at work is asked their role, and gets to a presentation by each card of the welcome", async () => {
  const app = await ostrel.open({ as: "noor" });
  // The stored way back names a workspace with a random id, which can't be opened. It mustn't draw
  // her away from the welcome of the team that she joins.
  await app.page.evaluate(() =>
    localStorage.setItem("ostrel/pre-auth-route", JSON.stringify(`/app/dashboard/${crypto.randomUUID()}`)),
  );
  await app.goto("/app");
  await giveName(app, "Noor Haddad");
  await button(app.page, "Join Vesper Line").click();
  await button(app.page, /^Sales/).click();
  await button(app.page, "Continue").click();
  await answerOptIn(app, "No, thank you");
  await app.page.getByText("everyone in Vesper Line").waitFor();

  const { workspaceId } = demoWorkspaces.vesper;
  // Read from the page's own state, so it tells whether the welcome is due and not whether it is
  // on the screen.
  const isWelcomed = () => app.sub("dashboard/show-welcome", workspaceId);
  const decks = new Set<string>();
  for (const card of ["Browse templates", "Start a presentation", "Import PowerPoint"]) {
    await app.page.getByRole("button", { name: card }).click();
    // Only looking round doesn't send it away.
    expect(await isWelcomed()).toBe(true);
    if (card === "Import PowerPoint") {
      await chooseFile(app, "Rota.pptx", pptxFile([{ shapes: shape(place, words("Who sells what")) }]));
      await openImported(app);
    } else {
      await app.page.getByTestId("use-template-button").first().click();
      await startedDeck(app);
    }
    // Without an open document the id is empty, no row matches it, and the check below fails.
    const documentId = (await app.sub("document/current-id")) ?? "";
    decks.add(documentId);
    // Whoever leaves before it is sent is asked.
    await eventually(() =>
      stored("SELECT * FROM documents WHERE seqId > 0 AND documentId = ?", documentId),
    ).toHaveLength(1);
    // Whoever has begun isn't welcomed again, so the hint has to come back for the next card.
    await eventually(isWelcomed).toBe(false);
    const userId = demoPeople.noor.userId;
    await app.dispatch(["objects/set", ["user-vspace", userId], ["preference", "dismissedHints", { value: [] }]]);
    await eventually(isWelcomed).toBe(true);
    await app.navigate({ name: "welcome", params: { workspaceId } });
  }
  // A set drops duplicates, so a card that reopened an earlier presentation would leave fewer than
  // three.
  expect(decks.size).toBe(3);
});

test("without the flag the older pages lead to the same welcome", async () => {
  // The file has to be there before the window opens, and it is removed even if the test fails,
  // since the backend is shared.
  const flags = join(ostrel.backend.dataDir, "flags.json");
  writeFileSync(flags, JSON.stringify({ "invite-members-ab-test": "b" }));
  onTestFinished(() => rmSync(flags));
  const app = await arrive("xi@gmail.com");
  const { page } = app;
  await page.getByLabel("Your name").fill("Xi Chen");
  for (const [question, answer] of [
    [/^What will/, "Work"],
    [/your role/, "Sales"],
    [/^How big/, "Only me"],
  ] as const) {
    // Checked before each answer, so the button is seen to stay off with none, one and two of the
    // three questions answered.
    expect(await button(page, "Continue").isDisabled()).toBe(true);
    await button(page, question).click();
    await page.getByRole("option", { name: answer }).click();
  }
  await button(page, "Continue").click();
  await heading(page, "No workspace to join");
  await button(page, "Create a new workspace").click();
  await page.getByLabel("Name of the workspace").fill("Xi's team");
  await page.keyboard.press("Enter");

  const address = page.getByLabel("E-mail address 1");
  // The button counts "li@" as one person, but sending marks the field as invalid instead of going
  // on.
  await address.fill("li@");
  await button(page, "Invite 1 person").click();
  expect(await address.getAttribute("aria-invalid")).toBe("true");
  // Somebody with an address at gmail.com isn't offered to let everyone of that domain in.
  expect(await page.getByText("may join by themselves").count()).toBe(0);
  await address.fill("li@fernway.example");
  await button(page, "Invite 1 person").click();
  await answerOptIn(app, "No, thank you");
  await heading(page, "Come in, Xi");

  // "Only me" is stored as a company size of "1".
  expect(workspacesNamed("Xi's team")).toMatchObject([{ primaryUse: "work", companySize: "1" }]);
  expect(await ostrel.backend.mails("li@fernway.example")).toHaveLength(1);

  await button(page, "Browse templates").click();
  await page.getByRole("link", { name: "Town hall" }).click();
  await button(page, "Use template").click();
  await page.locator("#read-layer .slide").getByText("All of us").waitFor();
});
