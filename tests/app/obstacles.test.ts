/*
 * Puts the app in front of things that go wrong or aren't allowed, and checks which page or
 * message a person ends up with. Mara's `Writer` mostly prepares the data behind the app's back;
 * then a window opens as somebody, at a route or a mail's link. Failures are made in two places:
 * `setFaults` lets the backend refuse chosen paths, while routes set on the page stop requests
 * before they leave it. What the person gets is read from the page's text, from the name that
 * `navigate` returns, or from the app's state.
 */
import { editorRoute } from "api/rules/routes";
import type { DemoPerson } from "backend/seed/cast";
import { demoFolder } from "backend/seed/folders";
import { type Deck, makeDeck } from "tests/app/fixtures";
import { demoEditorId, demoPeople, demoWorkspaces } from "tests/support/backend";
import { type AppWindow, eventually, setUpOstrel } from "tests/support/browser";
import { Writer } from "tests/support/documents";
import { afterEach, describe, expect, it } from "vitest";

/**
 * `mara` is declared further down, which works because `prepare` assigns it only after the module
 * has run to its end.
 */
const ostrel = setUpOstrel({
  async prepare(backend) {
    mara = await Writer.signIn(backend, "mara");
  },
});
const { workspaceId } = demoWorkspaces.vesper;
const dashboard = { name: "dashboard", params: { workspaceId } } as const;
const editor = ({ documentId }: Deck) => editorRoute(workspaceId, documentId);
let mara: Writer;

// Faults belong to the backend and not to a window, so without this those of a failed test would
// still be there in the next.
afterEach(() => ostrel.backend.setFaults([]));

const newDeck = () => makeDeck(mara);
/**
 * Holds in the editor and in the player, so the tests can use it whichever of them somebody's
 * rights lead to.
 */
const slideShows = (app: AppWindow) => app.page.locator('[data-test-id="current-slide"]').waitFor();
const goOn = (app: AppWindow) => app.page.locator('[data-test-id="error-action-btn"]').click();

/** Only the page itself still comes, as it does from the desktop's shell. */
function cutOffBackend(app: AppWindow) {
  // `/app/x` and `/static/x` get through, while `/fetch-workspaces` is aborted. The `\b` keeps a
  // path such as `/apple` from passing as `/app`.
  return app.page.route(
    ({ pathname }) => !/^\/(app|static)\b/.test(pathname),
    (call) => call.abort(),
  );
}

describe("without the backend", () => {
  it("what this device has opens, even with tokens that have expired", async () => {
    const deck = await newDeck();
    const app = await ostrel.open({ as: "mara", at: editor(deck) });
    // The presentation has to have been open once with the backend there, or the device would have
    // nothing to show later.
    await slideShows(app);
    await app.navigate(dashboard);
    // Whatever number stands after `expiresAt` becomes 1, a moment just after the start of 1970.
    // The rest of the record stays, so the person is still signed in, only with tokens long
    // expired.
    await app.page.evaluate(() => {
      localStorage.setItem(
        "ostrel/auth",
        localStorage.getItem("ostrel/auth")?.replace(/"expiresAt":\d+/, '"expiresAt":1') ?? "",
      );
    });
    await cutOffBackend(app);
    // The reload clears the memory, so all that follows comes from what the device has stored.
    await app.page.reload();
    expect(await app.ready()).toBe("dashboard");
    expect((await app.sub("workspaces/list")).map(({ name }) => name)).toContain(demoWorkspaces.vesper.name);
    await app.navigate(editor(deck));
    await slideShows(app);
  });

  // Each row gives the words expected and a pair of functions that cut off and reconnect. Both
  // cases must end alike, though one fails in the browser and the other at the server.
  it.each([
    [
      "the network",
      "You are offline",
      (app: AppWindow) => app.context.setOffline(true),
      (app: AppWindow) => app.context.setOffline(false),
    ],
    ["the server", "Ostrel can’t reach its server", () => ostrel.backend.kill(), () => ostrel.backend.restart()],
  ])(
    "a presentation that it lacks says so, and opens by itself once %s is back",
    async (_, notice, cutOff, reconnect) => {
      // The first presentation gets the app running. The second is never opened while the
      // connection is there, so this device lacks it.
      const [known, deck] = [await newDeck(), await newDeck()];
      const app = await ostrel.open({ as: "mara", at: editor(known) });
      await slideShows(app);
      await cutOff(app);
      await app.navigate(editor(deck));
      await app.page.getByText(notice).first().waitFor();
      await reconnect(app);
      // Nothing is clicked after reconnecting: the app has to try again by itself.
      await eventually(() => app.sub("editor/current-slide-id")).toBe(deck.firstSlide);
      await slideShows(app);
    },
  );
});

describe("a failing backend", () => {
  it("is told of in the page's place, at its address, and trying again goes on", async () => {
    const deck = await newDeck();
    const app = await ostrel.open({ as: "mara" });
    // Both paths are refused, so that neither way of fetching the document can succeed.
    await ostrel.backend.setFaults(
      ["/fetch-document-details", "/fetch-document-snapshot"].map((path) => ({ path, status: 500 })),
    );
    // The route is reached all the same: the failure is shown inside the page, and its address
    // stays. That is what lets trying again go on to the same presentation.
    expect(await app.navigate(editor(deck))).toBe("document");
    await app.page.getByText("The server has a problem").waitFor();
    await ostrel.backend.setFaults([]);
    await goOn(app);
    await slideShows(app);
  });

  it("that never named the workspaces isn't taken for a person without any", async () => {
    // Set before the window opens, so that the list fails from its first fetch on.
    await ostrel.backend.setFaults([{ path: "/fetch-workspaces", status: 500 }]);
    const app = await ostrel.open({ as: "petra" });
    // `loaded` tells an answer that never came from an empty list. Only the second would mean that
    // the person has no workspace.
    expect(await app.state((db) => [db.page.failure, db.workspaces.loaded])).toEqual(["backend", false]);
  });
});

it("a page whose files a newer version has replaced comes by trying again", async () => {
  const app = await ostrel.open({ as: "jonas" });
  // Only now, with the app itself running, do its scripts go missing, so just the ones for the
  // next page are affected.
  await app.page.route("**/assets/*.js", (call) => call.fulfill({ status: 404 }));
  await app.navigate({ name: "workspace-editors", params: { workspaceId } });
  await app.page.getByText("This page didn’t open").waitFor();
  // Lifted before the retry, which has to fetch the same files again.
  await app.page.unroute("**/assets/*.js");
  await goOn(app);
  await eventually(() => app.state((db) => db.page.shownRoute?.name)).toBe("workspace-editors");
});

it("a picker and a panel whose scripts can't be fetched say so in their own place", async () => {
  const deck = await newDeck();
  const app = await ostrel.open({ as: "mara" });
  // Matches names such as `/shapes-abc.js` and `/selection-abc.js`. All other scripts load, so the
  // editor itself opens.
  await app.page.route(/\/(shapes|selection)-[^/]*\.js$/, (call) => call.abort());
  await app.navigate(editor(deck));
  await slideShows(app);
  // The same words are looked for in two places. Each check below filters its own container by
  // them, so a notice in the wrong place doesn't count.
  const notice = app.page.getByText("Your changes are safe.");
  await app.dispatch(["popover/open", "title-bar/shape-popover"]);
  await app.page.locator(".popover").filter({ has: notice }).waitFor();
  await app.dispatch(["popover/close"]);
  // With something selected, the panel needs the script that was held back.
  await app.dispatch(["editor/select-all"]);
  await app.page.getByTestId("design-panel").filter({ has: notice }).waitFor();
});

describe("rights", () => {
  it("a colleague's private presentation names its owner, and leads back", async () => {
    // In Mara's private space, where Jonas has no rights although both belong to the workspace.
    const deck = await makeDeck(mara, mara.privateSpace);
    const app = await ostrel.open({ as: "jonas", at: editor(deck) });
    await app.page.getByText(demoPeople.mara.name).first().waitFor();
    // A refused presentation must leave nothing half open: an error, but neither a document nor a
    // tab.
    expect(await app.state((db) => [db.documentOpenError?.code, db.document, db.tabs.order])).toEqual([
      "access-error",
      undefined,
      [],
    ]);
    await goOn(app);
    await eventually(() => app.state((db) => db.page.shownRoute?.name)).toBe("dashboard");
  });

  it("one that doesn't exist says so", async () => {
    // A random id that no document has. The code differs from that of the private presentation
    // above, so the app can tell the two cases apart.
    const app = await ostrel.open({ as: "jonas", at: editorRoute(workspaceId, crypto.randomUUID()) });
    expect(await app.sub("document/open-error")).toMatchObject({ code: "no-access" });
  });

  // The same link serves both rights. The privilege decides where it leads: to the player for
  // "view", to the editor for "edit".
  it.each([
    ["view", "player-slide"],
    ["edit", "slide"],
  ] as const)("a guest who may %s follows the mail's link, and lands on %s", async (privilege, name) => {
    const { documentId, secondSlide } = await newDeck();
    const { email } = demoPeople.petra;
    await mara.share(documentId, email, privilege);
    const [mail] = await ostrel.backend.mails(email);
    // Opened without `as`, so nobody is signed in yet and the link has to survive the log-in.
    const app = await ostrel.open({ at: mail?.link });
    await app.signIn("petra");
    await slideShows(app);
    expect(await app.navigate(editorRoute(workspaceId, documentId, secondSlide))).toBe(name);
    // After a reload, both the guest's standing and the slide must be found again from the address
    // and what is stored.
    await app.page.reload();
    await app.ready();
    expect(
      await app.state((db) => [db.page.location.guest, db.editors[db.document?.id ?? ""]?.currentSlideId]),
    ).toEqual([true, secondSlide]);
    // A guest has no dashboard in this workspace, so asking for it leads to the page for guests.
    expect(await app.navigate(dashboard)).toBe("guest-workspace");
    expect(app.errors).toEqual([]);
  });

  it("a guest has a phone's pages, and where nothing is shared with them, what comes takes them along", async () => {
    const { email, editorId } = demoPeople.petra;
    // Each call makes a presentation of its own, so the second time something new is shared and
    // not the old one again.
    const share = async () => mara.share((await newDeck()).documentId, email, "view");
    await share();
    const app = await ostrel.open({ as: "petra", viewport: { width: 390, height: 800 } });
    for (const name of ["workspace-notifications", "settings"] as const) {
      expect(await app.navigate({ name, params: { workspaceId } })).toBe(name);
    }
    // Taken away while the window is open: the list has to empty itself without a reload.
    await mara.client.call("/remove-guest-access", { editorId: mara.editorId, granteeEditorId: editorId });
    await eventually(() => app.sub("workspaces/list")).toEqual([]);
    expect(await app.navigate({ name: "app" })).toBe("join-required-workspace");
    // Nothing is done in the window here. The new share alone has to bring it from the page for
    // people without a workspace to the one for guests.
    await share();
    await eventually(() => app.state((db) => db.page.shownRoute?.name)).toBe("guest-workspace");
  });

  it("a visitor signs in for a presentation that isn't public, and then sees it", async () => {
    const deck = await newDeck();
    const app = await ostrel.open({ at: { name: "public-player", params: deck } });
    // The question mark after `db` lets the polling go on while the page has no state yet.
    await eventually(() => app.state((db) => db?.errorPage?.page.code)).toBe("public-document-unavailable");
    // The same presentation, now at its address in the editor, which offers the log-in instead of
    // an error.
    await app.goto(editor(deck));
    await app.signIn("mira");
    await slideShows(app);
  });

  // Who asks, the page they get, and the dialogs that say why. Tomas gets the settings and no
  // dialog; Jonas is sent to the dashboard, with one that names the missing role.
  it.each<[DemoPerson, string, string[]]>([
    ["tomas", "workspace-settings", []],
    ["jonas", "dashboard", ["role-required"]],
  ])("%s asks for the workspace's settings and gets %s", async (person, name, dialogs) => {
    const app = await ostrel.open({ as: person });
    expect(await app.navigate({ name: "workspace-settings", params: { workspaceId } })).toBe(name);
    expect(await app.state((db) => db.errorDialogs.map(({ key }) => key))).toEqual(dialogs);
  });

  it("a link into a workspace that is open to the person's domain takes them in", async () => {
    const deck = await newDeck();
    const leyla = await ostrel.backend.signIn("leyla");
    // She has to be out of the workspace first, or opening the link would prove nothing.
    await leyla.call("/leave-workspace", { editorId: leyla.personalEditorId, workspaceId });
    const app = await ostrel.open({ at: editor(deck) });
    await app.signIn("leyla");
    await slideShows(app);
    // She comes in as a member. `guest` would be true for somebody who was only let in to the one
    // presentation.
    expect(await app.sub("workspace/current")).toMatchObject({ workspaceId, guest: false });
  });

  it("a presentation in a folder that is shared for viewing opens in the player", async () => {
    const { space, folderId: parent } = demoFolder("boardPapers");
    // Nothing is shared by name here: the right to view comes from the folder the presentation
    // lies in.
    const { documentId } = await mara.createDeck(space, { parent });
    const app = await ostrel.open({ as: "mira" });
    // An address of the editor, which the app answers with the player because Mira may only view.
    expect(await app.navigate(editorRoute(workspaceId, documentId))).toBe("player");
    // She is a member looking into something shared, which the app must keep apart from being a
    // guest.
    expect(await app.state((db) => db.page.location)).toMatchObject({
      sharedSpace: true,
      sharedFolder: true,
      guest: false,
    });
  });

  it("somebody else's invitation tells whose it is", async () => {
    const email = "newcomer@elsewhere.example";
    await mara.client.call("/create-invitations", { editorId: mara.editorId, emails: [email] });
    const [mail] = await ostrel.backend.mails(email);
    // The link is followed by Petra, who is signed in under another address than the one invited.
    const app = await ostrel.open({ as: "petra", at: mail?.link });
    await app.page.getByText(`It was sent to ${email}.`).waitFor();
    await app.page.getByText(`You are signed in as ${demoPeople.petra.email}.`).waitFor();
  });

  it("whoever has accepted only older terms is asked first, and then goes on to the page wanted", async () => {
    const app = await ostrel.open({ as: "mira" });
    // Raises the version asked for above the one that Mira has accepted, while the app is running.
    await app.dispatch(["config/set", "legal-consent-version", 3]);
    expect(await app.navigate({ name: "trash", params: { workspaceId } })).toBe("re-consent");
    const accept = app.page.getByRole("button", { name: "Accept and continue" });
    // The button stays shut until the box is ticked.
    expect(await accept.isDisabled()).toBe(true);

    // The first try fails on purpose. The page must say so and stay, and accepting again must then
    // work without a new start.
    await ostrel.backend.setFaults([{ path: "/update-legal-consent-version", status: 503 }]);
    await app.page.getByLabel("I have read the terms").check();
    await accept.click();
    await app.page.getByRole("alert").getByText("That didn’t get through").waitFor();
    await ostrel.backend.setFaults([]);
    await accept.click();
    // The page asked for at first is remembered through both tries.
    await eventually(() => app.state((db) => db.page.shownRoute?.name)).toBe("trash");
    expect(await app.sub("user/account")).toMatchObject({ legalConsentVersion: 3 });
  });
});

describe("a deleted workspace", () => {
  it("is left with a word by whoever is in it, and by whoever follows a link there", async () => {
    const { userId } = mara.client;
    // A workspace made just for this test, so the deletion doesn't touch the one the other tests
    // use.
    const doomed = await mara.client.call("/create-workspace", { name: "Doomed", userId });
    const route = { name: "dashboard", params: { workspaceId: doomed.workspaceId } } as const;
    const app = await ostrel.open({ as: "mara", at: route });
    await mara.client.call("/delete-workspace", { editorId: doomed.editorId });

    // Which is said depends on whether the list of workspaces or the page's own objects notice first.
    await app.page.getByText("You are no longer in").first().waitFor();
    // Only one of the two ways ends on an error page, and only there is a button needed to go on.
    if ((await app.ready()) === "app-error") await goOn(app);
    // She ends up in the demo workspace, which she still belongs to.
    await eventually(() => app.sub("workspace/current-id")).toBe(workspaceId);

    // The second half of the test: the route is now an old link, followed from within another
    // workspace.
    await app.navigate(route);
    await app.page.getByText("That workspace no longer exists").waitFor();
    expect(await app.sub("workspace/current-id")).toBe(workspaceId);
  });
});

it.for([
  ["the dashboard", "leyla"],
  ["the editor", "jonas"],
] as const)("somebody who is removed from the workspace while in %s hears it once", async ([where, person]) => {
  // The window is open before the removal, so the news has to reach a page that is in use.
  const app = await ostrel.open({ as: person, at: where === "the editor" ? editor(await newDeck()) : dashboard });
  const targetEditorId = demoEditorId(person, "vesper");
  await mara.client.call("/delete-editor", { editorId: mara.editorId, targetEditorId, revokeShares: true });
  await eventually(() => app.sub("workspaces/list")).toEqual([]);
  // The address must let go of the workspace too, or a reload would lead back into it.
  await eventually(() => app.address).not.toContain(workspaceId);
  await app.ready();
  // The word can come as an error page or as an alert, and both notice the removal on their own.
  // One of them gives a length of 1 and passes; both together give 2 and fail, as does silence.
  // Without an error page the first entry is undefined, and the filter drops it.
  const told = await app.state((db) => [db.errorPage?.page.code, ...db.alerts.queue.map(({ type }) => type)]);
  expect(told.filter((word) => word === "keyspace-access-lost" || word === "workspace/removed")).toHaveLength(1);
});
