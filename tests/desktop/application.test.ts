/*
 * Drives the application through sign-in, editing, loss of the backend, backups, ended sessions
 * and an update. Each test has a machine of its own, while the display is shared. The nested group
 * also shares one backend and the writer `mara`, who makes the decks and looks up what was stored,
 * so a test must leave that backend running and free of faults. The usual path is
 * `signedInMachine`, a start with a link, `applicationWindow`, and then actions whose results are
 * looked up on disk, in the page's state or at the backend.
 */
import { leadsTo } from "tests/support/client";
// The desktop application as people use it: the real shell, browser, page and backend.

import { execFileSync, spawnSync } from "node:child_process";
import { createHash, generateKeyPairSync, randomUUID, sign } from "node:crypto";
import fs from "node:fs";
import path from "node:path";
import { deck, entityMap, html, id, textBlock } from "model/entities/fixtures";
import type { Entity, ImageBlock } from "model/types";
import type { Page } from "playwright-core";
import sharp from "sharp";
import { demoPeople, demoWorkspaces, startBackend, type TestBackend } from "tests/support/backend";
import { AppWindow, builtPage, eventually, launchBrowser, openWindow } from "tests/support/browser";
import { submitForm } from "tests/support/client";
import { askShell, clickToClose, Machine, PAGE_ORIGIN, type Running, until, windowBounds } from "tests/support/desktop";
import { type Display, startDisplay } from "tests/support/display";
import { Writer, workspace } from "tests/support/documents";
import { stallDatabases, storedCount, type } from "tests/sync/pages";
import { afterAll, beforeAll, describe, expect, onTestFailed, onTestFinished, test } from "vitest";
import { stringify } from "yaml";

const { workspaceId } = demoWorkspaces.vesper;
const pathOf = (documentId: string) => `/app/presentation/${workspaceId}/${documentId}`;

let display: Display;

/**
 * Call it within a running test: the removal is registered for that test's end, and the display
 * exists only after `beforeAll`.
 */
function newMachine(): Machine {
  const machine = new Machine(display, { OSTREL_WEB_DIR: builtPage() });
  onTestFinished(() => machine.remove());
  return machine;
}

async function applicationWindow(running: Running, pathStart = "/app"): Promise<AppWindow> {
  const app = new AppWindow(await running.window(pathStart), PAGE_ORIGIN);
  await app.ready();
  return app;
}

/** The person's browser signs in, and the system starts Ostrel once more with the link that it is sent back to. */
async function signInAsMara(machine: Machine, logIn: Page): Promise<void> {
  // The double click belongs with the count at the end: two clicks must open the external browser
  // once. That count also means this helper works once per machine, since it takes the first
  // opened address and expects no second.
  await logIn.getByText("Create an account or sign in").dblclick();
  const hostedPage = await until(() => machine.openedExternally[0]);
  const redirect = await submitForm(hostedPage, { demo: demoPeople.mara.email });
  expect(await machine.run(leadsTo(redirect)).ended).toBe(0);
  expect(machine.openedExternally).toHaveLength(1);
}

/**
 * Without an image the comparison is `undefined > 0`, and with one that is still loading or broken
 * it is `0 > 0`. Both are false, so this waits for a picture that has really loaded.
 */
const showsPicture = (page: Page) =>
  page.waitForFunction('document.querySelector("[data-test-id=current-slide] img")?.naturalWidth > 0');

describe.skipIf(process.platform !== "linux")("on the desktop", () => {
  beforeAll(async () => {
    display = await startDisplay();
  });
  afterAll(() => display.stop());

  test("sign in, restart, follow a link, outlive the backend, sign out and quit", async () => {
    const machine = newMachine();
    const first = await machine.start();
    const logIn = await first.window("/login");
    await eventually(() => windowBounds(logIn)).toEqual({ x: 400, y: 200, width: 800, height: 600 });
    await signInAsMara(machine, logIn);
    const signedIn = await applicationWindow(first, "/app/dashboard");
    expect(await signedIn.state((db) => db.session.user?.email)).toBe(demoPeople.mara.email);
    await until(() => logIn.isClosed());
    expect(await signedIn.page.evaluate('navigator.permissions.query({ name: "camera" }).then((it) => it.state)')).toBe(
      "granted",
    );

    // A link holds either a document's id or, after a dash, a path in the application. The random
    // id belongs to no document, so the window has to say so, and the check of the tab order below
    // shows that no tab stays behind for it.
    await machine.run(`ostrel://${randomUUID()}`).ended;
    await signedIn.page.getByText("This presentation doesn’t open").waitFor();
    const privatePage = `/app/dashboard/private/${workspaceId}`;
    await machine.run(`ostrel://-${privatePage}`).ended;
    await first.window(privatePage);
    await eventually(() => signedIn.state((db) => db.tabs.order)).toEqual([]);
    // The bounds that the window really got are kept, and the second start has to restore exactly
    // these.
    const bounds = await windowBounds(signedIn.page, { x: 60, y: 50, width: 1100, height: 720 });
    expect(await first.quit("SIGINT")).toBe(0);
    await until(() => machine.processes.length === 0);
    const [secrets = ""] = fs.readdirSync(path.join(machine.userData, "secrets"));
    // The mask drops the bits for the file type. What remains must be 0o600: the owner reads and
    // writes, nobody else does either.
    expect(fs.statSync(path.join(machine.userData, "secrets", secrets)).mode & 0o777).toBe(0o600);

    const second = await machine.start();
    const again = await applicationWindow(second, privatePage);
    await eventually(() => windowBounds(again.page)).toEqual(bounds);

    const backendId = () =>
      JSON.parse(fs.readFileSync(path.join(machine.userData, "backend/running.json"), "utf8")).pid;
    // SIGKILL leaves the backend no chance to tidy up or say goodbye. A different process id in
    // its file shows that another one was started in its place.
    const killed = backendId();
    process.kill(killed, "SIGKILL");
    await until(() => backendId() !== killed);

    await again.dispatch(["auth/logout"]);
    const signedOut = await second.window("/login?skip-redirect=true");
    await eventually(() => signedOut.evaluate("indexedDB.databases()")).toEqual([]);
    expect(fs.readdirSync(path.join(machine.userData, "secrets"))).toEqual([]);
    await clickToClose(signedOut.getByRole("button", { name: "Quit" }));
    expect(await second.shell.ended).toBe(0);
    await until(() => machine.processes.length === 0);
    expect(machine.log).not.toMatch(/eyJ|code=|Z error /);
    // `-l` prints the names of files that hold the text, and `-F` takes the path literally. It
    // runs after the last process has gone, because a browser may still write its data while it
    // ends.
    const traces = spawnSync("grep", ["-rlF", privatePage, path.join(machine.userData, "browser")]);
    expect(String(traces.stdout)).toBe("");
  });

  describe("with a backend elsewhere", () => {
    let backend: TestBackend;
    let mara: Writer;

    beforeAll(async () => {
      // The desktop page has an origin other than the backend's own address, so the backend is
      // told which one to expect.
      backend = await startBackend({ webDir: builtPage(), args: ["--page-origin", PAGE_ORIGIN] });
      mara = await Writer.signIn(backend, "mara");
    });
    afterAll(() => backend.stop());

    /** Until the test restarts it. One that fails before must not take those after it along. */
    async function loseBackend(): Promise<void> {
      // Registered before the kill, so that the backend comes back whichever way the test goes: by
      // the test's own call, or by this one if it fails earlier.
      onTestFailed(() => backend.restart());
      await backend.kill();
    }

    // The returned `start` puts the file with fresh tokens in front of its own arguments. Calling
    // `machine.start` on the same machine leaves the file out, which is how a test makes the
    // application rely on the session it stored itself.
    async function signedInMachine() {
      const machine = newMachine();
      machine.configure(backend.config);
      const { tokens } = await backend.signIn("mara");
      const file = machine.file("tokens.json", JSON.stringify({ api_test: { test_user_tokens: tokens } }));
      return { machine, start: (...args: string[]) => machine.start("--ui-tests-tokens-path", file, ...args) };
    }

    test("no card has an address for the browser to show, a double click on a tab's cross closes one tab, a middle click pastes nothing, and the menus open a browser and quit", async () => {
      const decks = [await mara.createDeck(), await mara.createDeck(), await mara.createDeck()];
      const { machine, start } = await signedInMachine();
      const running = await start();
      const app = await applicationWindow(running, "/app/dashboard");
      // Each deck is opened from the dashboard, which leaves three tabs in the order of `decks`.
      // The dashboard must be in front again at the end of a round, or the next card can't be
      // clicked.
      for (const { documentId } of decks) {
        await app.page.locator(`[id="${documentId}"]`).waitFor();
        expect(await app.page.locator("a[href]").count()).toBe(0);
        await app.page.locator(`[id="${documentId}"]`).click();
        await app.page.getByTestId("current-slide").waitFor();
        await app.page.locator(".dashboard-tab").click();
      }
      await app.page.getByTestId("app-bar-title").first().hover();
      // After the first click closes its tab, the next tab may slide under the pointer before the
      // second click lands. Of three tabs, the last two must remain, in order.
      await app.page.getByTestId("tab-close-btn").first().dblclick({ delay: 80 });
      await eventually(() => app.state((db) => db.tabs.order)).toEqual(
        decks.slice(1).map(({ documentId }) => documentId),
      );

      // The first title now belongs to `decks[1]`, as the first tab is closed. That is why the
      // address opened from the menu below has to end with that deck's id.
      const title = app.page.getByTestId("app-bar-title").first();
      await title.click();
      await app.page.getByTestId("title-bar-add-text-btn").click();
      await app.page.getByText("Headline", { exact: true }).click();
      await app.page.locator(".ProseMirror:focus").waitFor();
      await app.page.keyboard.type("Seats");
      await app.page.keyboard.press("ControlOrMeta+a");
      const blocks = (await app.sub("editor/current-slide"))?.children.length;
      // On Linux, selected text is what a middle click pastes, and "Seats" has just been selected.
      // The number of blocks before and after must be the same.
      await title.click({ button: "middle" });
      expect((await app.sub("editor/current-slide"))?.children).toHaveLength(blocks ?? 0);
      await app.page.getByTestId("title-bar-presentation-menu-btn").click();
      await app.page.getByText("Open in the browser").click();
      expect(await until(() => machine.openedExternally.at(-1))).toContain(`/${decks[1]?.documentId}`);
      expect(app.errors).toEqual([]);

      await app.page.getByRole("menuitem", { name: "File" }).click();
      await clickToClose(app.page.getByText("Quit", { exact: true }));
      expect(await running.shell.ended).toBe(0);
      // Such as of a window that didn't close.
      expect(machine.log).not.toMatch(/Z error /);
    });

    test("a file chosen in the editor without a backend is on the slide at once, and stored later", async () => {
      const { start } = await signedInMachine();
      const { documentId } = await mara.createDeck(workspace);
      const app = await applicationWindow(await start(`ostrel://-${pathOf(documentId)}`), pathOf(documentId));
      // The size is given by the view box alone, so the ratio expected below, 400 / 300 = 4 / 3,
      // has to come from there. The file is also made without a type or an extension, so its
      // content is all that tells what it is.
      const svg = '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 300"><circle r="200"/></svg>';
      // The slide has to be on screen before the backend goes, since it couldn't be loaded
      // afterwards.
      await app.page.locator("#read-layer .slide").waitFor();
      await loseBackend();
      await app.page.evaluate((content) => {
        window.ostrel?.dev?.dispatch(["media/upload-files", [new File([content], "circle")]]);
      }, svg);
      await app.page.locator("#read-layer img[src^='blob:']").waitFor();
      const block = (await app.sub("editor/current-slide"))?.children.at(-1) as ImageBlock;
      expect(block.imageRatio).toBe(4 / 3);

      await backend.restart();
      // The block had its address while nothing was stored there. The same address must give the
      // file once the backend runs again, so that the block needn't change.
      await eventually(async () => (await fetch(block.url)).text()).toBe(svg);
    });

    test("a picture added offline shows at once and after a crash, and is uploaded when the network is back", async () => {
      const { machine, start } = await signedInMachine();
      const assetId = randomUUID();
      // The deck refers to this address from the start, though nothing is stored there yet. Thus
      // the test is about the picture's bytes, not about sending a changed block.
      const url = `${backend.config.user_assets_endpoint}${assetId}`;
      const frame = { xStart: 0.1, xEnd: 0.5, yStart: 0.1, yEnd: 0.5 };
      const picture: Entity = { id: id(1001), kind: "block", type: "image", url, frame };
      const { documentId } = await mara.createDeck(workspace, {
        entities: (deckId) => ({ ...deck(1, 1, deckId), ...entityMap(picture) }),
      });
      const bytes = await sharp({ create: { width: 64, height: 36, channels: 3, background: "teal" } })
        .png()
        .toBuffer();

      const online = await start(`ostrel://-${pathOf(documentId)}`);
      const opened = await applicationWindow(online, pathOf(documentId));
      const { page } = opened;
      // A presentation is shown before it has reached the disk.
      await eventually(() => storedCount(opened, "doc")).toBeGreaterThan(0);
      await loseBackend();
      const posted = await page.evaluate(
        async ([route, content]) => {
          const base = window["ostrel-shell-to-app-config"]?.["base-desktop-assets-url"];
          // The bytes come into the page as a plain array of numbers and are put together again
          // here. The Blob's type becomes the Content-Type of the request.
          const body = new Blob([Uint8Array.from(content)], { type: "image/png" });
          return (await fetch(`${base}ostrel-assets/${route}`, { method: "POST", body })).text();
        },
        [`${documentId}/${assetId}?filename=teal.png&size=${bytes.length}`, [...bytes]] as const,
      );
      expect(posted).toBe(url);
      // A reload drops what the page held in memory, and the backend is down, so the picture can
      // only come from what the shell has kept.
      await page.reload();
      await showsPicture(page);
      // The night passes.
      await askShell(page, "auth/expire-access-token");
      // After SIGKILL nothing can be saved on the way out: what is on disk by now must be enough.
      // All processes have to be gone before the next start, or that start would meet the old
      // application.
      await online.quit("SIGKILL");
      await until(() => machine.processes.length === 0);

      // Started without the tokens file, so the session comes from what the first run stored, with
      // an access token that has expired and no backend to renew it.
      const offline = await applicationWindow(
        await machine.start(`ostrel://-${pathOf(documentId)}`),
        pathOf(documentId),
      );
      await showsPicture(offline.page);
      // Signing out would clear data that hasn't been sent. It has to be refused, and the
      // databases must still be there afterwards.
      await offline.dispatch(["auth/logout"]);
      await offline.page.getByText("You can’t sign out while offline").waitFor();
      expect(await offline.page.evaluate("indexedDB.databases()")).not.toEqual([]);

      await backend.restart();
      await eventually(async () => (await fetch(url)).status).toBe(200);
      expect(Buffer.from(await (await fetch(url)).arrayBuffer())).toEqual(bytes);
      // The picture can be fetched a moment before its entry leaves the folder of pending uploads,
      // so this is polled too.
      await eventually(() => fs.readdirSync(path.join(machine.userData, "user-assets/uploads"))).toEqual([]);
    });

    test("a service's answer comes back from the person's browser to the charts of their deck", async () => {
      const { machine, start } = await signedInMachine();
      const { documentId } = await mara.createDeck();
      const app = await applicationWindow(await start(`ostrel://${documentId}`), pathOf(documentId));
      const { page } = app;
      // Counting before the click finds the address that this very click opens: with none opened
      // so far it is index 0, and at the second call index 1. The service's answer leads to one
      // more address, and what that leads to is given to the application as a link, the way the
      // system would do it.
      async function connect(answerAt: (address: string) => Promise<Response>): Promise<void> {
        const asked = machine.openedExternally.length;
        await page.getByTestId("chart-popover-connect-integration-button").click();
        const answer = await answerAt(await until(() => machine.openedExternally[asked]));
        expect(await machine.run(leadsTo(await fetch(leadsTo(answer)))).ended).toBe(0);
      }
      await page.getByTestId("title-bar-add-chart-btn").click();
      await page.getByTestId("chart-popover-category-Team Analytics").click();
      // Refusing comes first, so that the same button must still work after a refusal.
      await connect((address) => submitForm(address, { answer: "refuse" }));
      await page.getByText("Access was refused").waitFor();
      await connect((address) => submitForm(address, { answer: "allow" }));
      await page.getByTestId("analytics-add-chart-devices").waitFor();

      await page.getByTestId("chart-popover-category-Google Sheets").click();
      // This service asks nothing, so there is no form to submit. The redirect isn't followed,
      // because its target is what `connect` needs to read.
      await connect((address) => fetch(address, { redirect: "manual" }));
      await page.getByRole("button", { name: "Beds sold" }).click();
      await page.getByTestId("spreadsheet-importer--apply-changes-btn").click();
      await page.locator("#read-layer .chart-surface").waitFor();
      expect(app.errors).toEqual([]);
    });

    // Returns when the dialog has closed, not when the file has been recovered. Callers have to
    // wait for the result themselves.
    async function recoverBackup(running: Running, app: AppWindow, fileName: string): Promise<void> {
      await app.dispatch(["documents/recover-backup"]);
      const dialog = await running.window("/dialog/");
      await dialog.getByText(fileName).click();
      await clickToClose(dialog.getByRole("button", { name: "Recover file" }));
      await until(() => dialog.isClosed());
    }

    test("a backup comes back as a copy beside its deck, and a damaged one changes nothing", async () => {
      const { machine, start } = await signedInMachine();
      const parent = await mara.createFolder(workspace);
      const words = textBlock(id(1001), { body: html("<p>Kept safe</p>") });
      // The deck lies in a folder of its own, so that a copy beside it can be told from one put at
      // the top of the workspace.
      const { documentId } = await mara.createDeck(workspace, {
        parent,
        entities: (deckId) => ({ ...deck(2, 1, deckId), ...entityMap(words) }),
      });
      const running = await start(`ostrel://${documentId}`);
      const app = await applicationWindow(running, pathOf(documentId));
      const backups = path.join(machine.userData, "backups");
      const document = (await mara.snapshot(documentId)).data;
      await app.dispatch(["document/autosave", { documentId, document, title: "Plans" }]);
      const name = await until(() => fs.readdirSync(backups).find((file) => file.startsWith(documentId)));
      const content = fs.readFileSync(path.join(backups, name), "utf8");

      const inFolder = async () =>
        Object.values(await mara.live(workspace, "dirent")).filter((entry) => entry.parent === parent);
      // Gives the snapshot as text, or an empty text while there is none, so that it can be polled
      // for words of the deck instead of failing on the first try.
      const isStored = (deckId: string) => mara.snapshot(deckId).then(JSON.stringify, () => "");

      await recoverBackup(running, app, name);
      // The copy has an id of its own. Only when the address has left the original does the page's
      // state give the id of the copy.
      await until(() => !app.address.includes(documentId));
      await app.page.locator("[data-test-id=current-slide]").getByText("Kept safe").waitFor();
      const copyId = await app.state((db) => db.document?.id ?? "");
      await eventually(() => isStored(copyId)).toContain("Kept safe");
      expect(await inFolder()).toEqual(
        expect.arrayContaining([
          expect.objectContaining({ documentId, name: "Plans" }),
          expect.objectContaining({ documentId: copyId, name: name.replace(".ostrel", "") }),
        ]),
      );

      const unknownId = randomUUID();
      // No deck has this id, so there is nothing to put a copy beside: the document keeps the id
      // and goes to the private space. The doubled extension shows that just one is cut:
      // `lost.ostrel.ostrel` is listed as `lost.ostrel`.
      machine.file("data/backups/lost.ostrel.ostrel", content.replaceAll(documentId, unknownId));
      await recoverBackup(running, app, "lost.ostrel.ostrel");
      await eventually(() => isStored(unknownId)).toContain("Kept safe");
      expect(Object.values(await mara.live(mara.privateSpace, "dirent"))).toContainEqual(
        expect.objectContaining({ documentId: unknownId, name: "lost.ostrel" }),
      );

      // Without its last 40 characters the content is incomplete. The folder must still hold two
      // entries, the deck and its first copy, as the lost one went elsewhere.
      machine.file("data/backups/damaged.ostrel", content.slice(0, -40));
      await recoverBackup(running, app, "damaged.ostrel");
      await eventually(() => app.sub("dialog/current")).toMatchObject({ key: "restore-failed" });
      expect(await inFolder()).toHaveLength(2);
    });

    test("changes are backed up by themselves, and those that can never be sent in a file that is told of until it is recovered", async () => {
      const { machine, start } = await signedInMachine();
      const { documentId, direntId } = await mara.createDeck();
      const running = await start(`ostrel://${documentId}`);
      const app = await applicationWindow(running, pathOf(documentId));
      const folder = path.join(machine.userData, "backups");
      const backups = () => fs.readdirSync(folder).filter((file) => file.endsWith("--Plans.ostrel"));
      // Presence needs the socket, which the page must reach from its https origin.
      await app.page.getByTestId("current-slide").waitFor();
      const visitor = await launchBrowser();
      onTestFinished(() => visitor.close());
      await openWindow(visitor, backend.url, { as: "tomas", at: pathOf(documentId) });
      await eventually(async () => Object.keys(await app.sub("presence/connected-users", documentId))).toHaveLength(1);

      // Only the sending of changes is cut off; the rest of the backend still answers. The faults
      // are lifted again at the end even if the test fails, because later tests use the same
      // backend.
      await backend.setFaults([{ path: "/push-transaction", drop: "request" }]);
      onTestFinished(() => backend.setFaults([]));
      // An interval of 50 ms brings the first backup within the time of a test.
      await app.dispatch(["feature-flags/set-override", "background-autosave", { value: { intervalMs: 50 } }]);
      await type(app, "Never sent");
      await eventually(backups).toHaveLength(1);
      // With its entry removed, the deck can't take the unsent change any more. This is what calls
      // for the second file and the notice.
      await mara.remove(workspace, "dirent", direntId);
      const notice = app.page.getByText("Your version is in a backup file");
      await notice.waitFor();
      await eventually(backups).toHaveLength(2);
      for (const file of backups()) expect(fs.readFileSync(path.join(folder, file), "utf8")).toContain("Never sent");

      await backend.setFaults([]);
      // Of the two files, the automatic backup begins with the document's id. The other is the one
      // that the notice tells of, and recovering it has to make the notice go away.
      await recoverBackup(running, app, backups().find((file) => !file.startsWith(documentId)) ?? "");
      await app.page.locator("[data-test-id=current-slide]").getByText("Never sent").waitFor();
      await notice.waitFor({ state: "detached" });
    });

    test("signing in again after the session ended leads back to the presentation, and sends what was typed", async () => {
      const { machine, start } = await signedInMachine();
      const { documentId } = await mara.createDeck();
      const running = await start(`ostrel://${documentId}`);
      const app = await applicationWindow(running, pathOf(documentId));
      await app.page.getByTestId("current-slide").waitFor();
      const secrets = path.join(machine.userData, "secrets");
      const [tokens = ""] = fs.readdirSync(secrets);
      // Pushes are dropped before anything is typed, so that the words can't reach the backend
      // ahead of the new sign-in.
      await backend.setFaults([{ path: "/push-transaction", drop: "request" }]);
      onTestFinished(() => backend.setFaults([]));
      // The reload comes before the change has reached the disk.
      await stallDatabases(app);
      await type(app, "Worth keeping");
      // The access token ran out long ago and the refresh token is worthless too, so the session
      // can't be renewed and the person has to sign in again.
      const dead = { "expires-at": 1, "access-token": "dead", "refresh-token": "dead" };
      fs.writeFileSync(path.join(secrets, tokens), JSON.stringify(dead));
      await app.page.reload();
      await clickToClose(app.page.getByRole("button", { name: "Sign in again" }));
      await until(() => app.page.isClosed());

      // Lifted before the sign-in, since the words that were typed should be sent as soon as there
      // is a session.
      await backend.setFaults([]);
      await signInAsMara(machine, await running.window("/login"));
      await running.window(pathOf(documentId));
      await eventually(() => mara.snapshot(documentId).then(JSON.stringify)).toContain("Worth keeping");
    });

    test("a session that is dead at the start leads to the sign-in", async () => {
      const machine = newMachine();
      machine.configure(backend.config);
      // The negative lifetime means that the token has already expired when it is read, and the
      // refresh token can't replace it. `signedInMachine` is of no use here, as it asks the
      // backend for working tokens.
      const dead = { access_token: "dead", refresh_token: "dead", expires_in: -1 };
      const file = machine.file("tokens.json", JSON.stringify({ api_test: { test_user_tokens: dead } }));
      const running = await machine.start("--ui-tests-tokens-path", file);
      await clickToClose((await running.window("/")).getByRole("button", { name: "Try again" }));
      await running.window("/login");
    });

    test("a newer version in the configured channel of the local feed announces itself, and runs after the restart", async () => {
      const { machine, start } = await signedInMachine();
      const { publicKey, privateKey } = generateKeyPairSync("ed25519");
      const mark = path.join(machine.home, "new-version-ran");
      const script = `process.argv.includes("--set-up-only") || require("node:fs").writeFileSync(${JSON.stringify(mark)}, "")`;
      machine.file("package/scripts/start.js", script);
      // `-C` makes the names in the archive begin with `package/`, and the dash sends the archive
      // to the output, which is returned as a buffer.
      const archive = execFileSync("tar", ["-czf", "-", "-C", machine.home, "package"]);
      const sha512 = createHash("sha512").update(archive).digest("base64");
      const feed = path.join(backend.dataDir, "releases");
      const files = {
        "beta-linux.yml": stringify({ version: "99.0.0", files: [{ url: "new.tgz", sha512, size: archive.length }] }),
        "new.tgz": archive,
        "new.tgz.sig": sign(null, Buffer.from(`99.0.0 ${sha512}`), privateKey),
      };
      fs.mkdirSync(feed, { recursive: true });
      for (const [name, content] of Object.entries(files)) fs.writeFileSync(path.join(feed, name), content);
      // The channel `beta` leads to `beta-linux.yml` in the feed. Configuration, environment and
      // key must be in place before the start.
      machine.configure({ ...backend.config, channel_name_desktop_app: "", channel_name: "beta" });
      machine.env.OSTREL_AUTO_UPDATING = "1";
      machine.env.OSTREL_UPDATE_KEY = machine.file("key.pem", publicKey.export({ type: "spki", format: "pem" }));

      const running = await start();
      const { page } = await applicationWindow(running);
      await clickToClose(page.getByRole("button", { name: "Restart and install" }));
      expect(await running.shell.ended).toBe(0);
      await until(() => fs.existsSync(mark));

      // The file is removed and the application run once more, without the feed's button. It must
      // be written again: the update stays in use after the restart that installed it.
      fs.rmSync(mark);
      await machine.run().ended;
      expect(fs.existsSync(mark)).toBe(true);
    });
  });
});
