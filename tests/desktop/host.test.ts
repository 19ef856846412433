// The real shell and browser around a tiny page, which does what the application's own page never would.

import { once } from "node:events";
import fs from "node:fs";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import path from "node:path";
import { text } from "node:stream/consumers";
import { read } from "lib/codec/transit";
import { backendAddresses } from "lib/config";
import type { Frame, Page } from "playwright-core";
import { eventually } from "tests/support/browser";
import {
  askShell,
  clickToClose,
  Machine,
  PAGE_ORIGIN,
  type Running,
  tellShell,
  until,
  windowBounds,
} from "tests/support/desktop";
import { type Display, startDisplay } from "tests/support/display";
import { shareInTests } from "tests/support/tries";
import { afterAll, beforeAll, describe, expect, test } from "vitest";

/**
 * The script keeps each message of the shell, still encoded, in the global `notices`, where
 * `noticesOf` picks it up and decodes it. The input is the field for the tests of menu roles and
 * keys.
 */
const PAGE = `<!doctype html><title>Fixture</title><link rel="icon" href="/static/app/local/favicon.svg"><input>
<script>notices = []; window["ostrel-ipc"]?.["on-shell-msg"]((text) => notices.push(text))</script>`;
const PICTURE = '<svg xmlns="http://www.w3.org/2000/svg" width="7" height="7"/>';
/**
 * The readable beginnings matter: the test of the log searches for `secret-`, which both the
 * access and the refresh token contain.
 */
const tokens = { access_token: "secret-access", id_token: "a.b.c", refresh_token: "secret-refresh", expires_in: 3600 };

/** Other people's site, and the backend as far as these tests need one. */
const web = createServer(async (request, response) => {
  const { url = "" } = request;
  // The order of the branches counts, as the last identity branch would match the first two
  // addresses as well. Authorizing answers at once with a link that carries a code, as if the
  // person had agreed. Exchanging the code `0ld` fails with 400, while other codes get the tokens.
  if (url.startsWith("/identity/authorize")) response.writeHead(302, { Location: "ostrel://login?code=c0de" }).end();
  else if (url === "/identity/oauth/token" && (await text(request)).includes("0ld")) response.writeHead(400).end("{}");
  else if (url.startsWith("/identity")) response.end(JSON.stringify(tokens));
  else if (url.startsWith("/photos")) response.writeHead(200, { "Content-Type": "image/svg+xml" }).end(PICTURE);
  else response.writeHead(200, { "Content-Type": "text/html" }).end("<button>Embedded</button>");
});
let site: string;
let display: Display;
const machines: Machine[] = [];

/**
 * Needs `display` and `site`, which are set in `beforeAll`. Each machine is also noted in
 * `machines`, so that `afterAll` removes it even if its test failed halfway.
 */
function newMachine(env: NodeJS.ProcessEnv = {}) {
  const machine = new Machine(display, env);
  machines.push(machine);
  machine.env.OSTREL_WEB_DIR = path.dirname(machine.file("web/index.html", PAGE));
  machine.configure(backendAddresses({ api: site, files: site }));
  const tokensFile = machine.file("tokens.json", JSON.stringify({ api_test: { test_user_tokens: tokens } }));
  return { machine, signedIn: ["--ui-tests-tokens-path", tokensFile] };
}

const noticesOf = async (page: Page) => (await page.evaluate<string[]>("notices")).map(read);

beforeAll(async () => {
  display = await startDisplay();
  // Port 0 lets the system choose a free one, which is known only once the server listens.
  await once(web.listen(0), "listening");
  site = `http://localhost:${(web.address() as AddressInfo).port}`;
});

afterAll(async () => {
  // The machines go before the display and the site that they use.
  await Promise.all(machines.map((machine) => machine.remove()));
  display.stop();
  web.close();
});

describe.skipIf(process.platform !== "linux")("one running application", () => {
  let machine: Machine;
  let app: Running;
  let page: Page;
  let embedded: Frame;

  // The picture's address on the site is encoded so that it fits into one segment of the path on
  // the assets server.
  const assetUrl = (name: string) =>
    page.evaluate(
      (origin) =>
        `${window["ostrel-shell-to-app-config"]?.["base-desktop-assets-url"]}ostrel-assets/avatars/${encodeURIComponent(origin)}`,
      `${site}/photos/${name}`,
    );
  // `decode()` rejects when a picture can't be loaded, which turns into false here. The referrer
  // policy stands before `src` in the object because assigning `src` starts the request.
  const showsPicture = (target: Page | Frame, src: string, referrerPolicy = "") =>
    target.evaluate(
      (attributes) =>
        Object.assign(new Image(), attributes)
          .decode()
          .then(
            () => true,
            () => false,
          ),
      { referrerPolicy, src },
    );

  shareInTests(
    async () => {
      const made = newMachine();
      machine = made.machine;
      app = await machine.start(...made.signedIn);
      page = await app.window("/");
      // The embedded page has another origin than the application's page around it. The tests use
      // it to see what a foreign page can reach.
      await page.evaluate(
        (src) => document.body.append(Object.assign(document.createElement("iframe"), { src })),
        site,
      );
      embedded = await until(() => page.frames().find((frame) => frame.url().startsWith(site)));
    },
    () => machine.remove(),
  );

  test("only the application's top page has the bridge, and never gets the refresh token", async () => {
    expect(await page.evaluate('Object.keys(window["ostrel-ipc"])')).toHaveLength(3);
    // The comparison is exact: a refresh token in the answer, as an additional field, would fail
    // it.
    expect(read((await askShell(page, "auth/get-tokens")) ?? "")).toEqual({
      accessToken: "secret-access",
      idToken: "a.b.c",
      expiresAt: expect.any(Number),
    });
    await expect(askShell(page, "no/such-kind")).rejects.toThrow("no handler");
    expect(await embedded.evaluate("Object.getOwnPropertyNames(window).filter((name) => /ostrel/.test(name))")).toEqual(
      [],
    );
  });

  test("the presenter view shares the page's state, has the bridge and sees its pictures", async () => {
    // Listening starts before the window is opened, or its event could pass unnoticed.
    const opening = app.context.waitForEvent("page");
    // Filled before the host can ask about it, it has its opener's address by then.
    await page.evaluate(`{
      popup = open("", "ostrel-auxiliary-window", "width=1000,height=600");
      popup.document.open();
      popup.document.write("Notes");
      popup.document.close();
      const until = Date.now() + 500;
      while (Date.now() < until);
    }`);
    const popup = await opening;
    // Both conditions together: the bridge must arrive, and what the opener wrote must not be
    // replaced on the way.
    await popup.waitForFunction('window["ostrel-ipc"] && document.body.textContent === "Notes"');
    expect(await askShell(popup, "auth/get-tokens")).toContain("secret-access");
    expect(await showsPicture(popup, await assetUrl("in-popup"))).toBe(true);
    await eventually(() => windowBounds(popup)).toMatchObject({ x: 300, y: 200 });
    await popup.close();
  });

  test("an embedded page gets no window by using the presenter view's name", async () => {
    await embedded.evaluate('void (popup = open("", "ostrel-auxiliary-window", "width=1000,height=600"))');
    await embedded.waitForFunction("popup.closed");
    await until(() => app.context.pages().length === 1);
  });

  test("the assets server answers the application's page, and no other", async () => {
    // The page is answered even when it sends no referrer, and the frame is refused with or
    // without one. A missing referrer must neither shut out the page nor let in the frame.
    expect(await showsPicture(page, await assetUrl("own"), "no-referrer")).toBe(true);
    expect(await showsPicture(embedded, await assetUrl("foreign"))).toBe(false);
    expect(await showsPicture(embedded, await assetUrl("foreign"), "no-referrer")).toBe(false);
  });

  test("links leave for the person's browser, and the window stays where it is", async () => {
    const deck = "/app/presentation/0b9f7a52-6c1e-4f0a-9d55-2f3c1e7a9b10";
    // Navigation and new windows are tried with web and mail addresses, and once from the embedded
    // page.
    const steps = [
      [page, `location.href = "${site}/by-navigation"`, `${site}/by-navigation`],
      [page, `void open("${site}/by-open")`, `${site}/by-open`],
      [page, 'location.href = "mailto:help@ostrel.example"', "mailto:help@ostrel.example"],
      [embedded, `void open("${site}/by-embed")`, `${site}/by-embed`],
    ] as const;
    for (const [from, script, address] of steps) {
      await from.evaluate(script);
      await until(() => machine.openedExternally.includes(address));
    }
    // As in a menu, which keeps its clicks to itself. A mail address makes no request that would tell of its window.
    await page.evaluate(() => {
      const menu = document.body.appendChild(document.createElement("div"));
      menu.innerHTML = '<a id="mail" target="_blank" href="mailto:menu@ostrel.example">Contact us</a>';
      menu.addEventListener("click", (event) => event.stopPropagation());
    });
    await page.click("#mail");
    await until(() => machine.openedExternally.includes("mailto:menu@ostrel.example"));
    // An address made in the page itself is neither followed nor handed to the person's browser.
    await page.evaluate(`location.href = URL.createObjectURL(new Blob(["elsewhere"], { type: "text/html" }))`);
    // This address is on the backend's site but has a path of the application. It has to reach the
    // page as a message to navigate, not open outside.
    await page.evaluate(`location.href = "${site}${deck}"`);
    await eventually(() => noticesOf(page)).toContainEqual(["router/navigate-to-path", deck]);
    // Four steps and the link in the menu make five. One more would mean that the blob or the
    // presentation had gone outside too.
    expect(machine.openedExternally).toHaveLength(steps.length + 1);
    await until(() => app.context.pages().length === 1);
    expect(page.url()).toBe(`${PAGE_ORIGIN}/`);
  });

  test("files are saved one after the other, without a click or a question between", async () => {
    await page.evaluate(async () => {
      for (const download of ["first.txt", "second.txt"]) {
        const href = URL.createObjectURL(new Blob([download]));
        Object.assign(document.createElement("a"), { href, download }).click();
        // The pause lets the first download begin before the second is asked for. Scripted clicks
        // carry no action of a person, which is when a browser tends to ask about several
        // downloads.
        await new Promise((done) => setTimeout(done, 500));
      }
    });
    await eventually(async () => fs.readdirSync(path.join(machine.home, "Downloads"))).toContain("second.txt");
  });

  test("the roles of a menu that the page draws edit its fields", async () => {
    await page.fill("input", "twice");
    // Selecting and cutting empties the field, and pasting two times gives "twicetwice". Undo
    // takes back the second paste, which leaves "twice", and redo brings it back.
    for (const role of ["selectall", "cut", "paste", "paste"]) await tellShell(page, "menu/perform-role", role);
    await page.waitForFunction('document.querySelector("input").value === "twicetwice"');
    const undone = 'document.querySelector("input").value === "twice"';
    await tellShell(page, "menu/perform-role", "undo");
    await page.waitForFunction(undone);
    await tellShell(page, "menu/perform-role", "redo");
    await page.waitForFunction(`!(${undone})`);
    // Editors and grids take the keys, and keep the browser from acting.
    await page.evaluate(() => {
      document.title = "Pressed:";
      window.onkeydown = (event) => {
        event.preventDefault();
        document.title += ` ${event.ctrlKey ? "Ctrl+" : ""}${event.key}`;
      };
    });
    for (const role of ["selectall", "delete", "undo", "redo"]) await tellShell(page, "menu/perform-role", role);
    // The roles arrive as keys that the page can hear. Redo comes with a capital Z, thus with
    // Shift. As the page prevents them all, the field must still hold "twicetwice" at the end.
    await page.waitForFunction('document.title === "Pressed: Ctrl+a Delete Ctrl+z Ctrl+Z"');
    await page.evaluate("onkeydown = null");
    expect(await page.inputValue("input")).toBe("twicetwice");
  });

  test("the browser's own keys and page menu are off, but the page hears them first and fields keep theirs", async () => {
    const outcomes = await page.evaluate(() => {
      const field = document.querySelector("input") as Element;
      // Dispatching is synchronous, so the answer is complete on return. "browser" means that
      // nothing prevented the event. "page only" means that it reached the window's listener
      // unprevented and was prevented after that, so the page had its turn first. False means that
      // it was prevented before or not heard.
      const outcome = (target: Element, event: Event) => {
        let isHeard = false;
        addEventListener(event.type, () => (isHeard = !event.defaultPrevented), { once: true });
        const goesOn = target.dispatchEvent(event);
        return isHeard && (goesOn ? "browser" : "page only");
      };
      const init = { bubbles: true, cancelable: true };
      const press = (target: Element, key: string) =>
        outcome(target, new KeyboardEvent("keydown", { ...init, key, ctrlKey: true }));
      const rightClick = (target: Element) => outcome(target, new MouseEvent("contextmenu", init));
      return {
        newWindow: press(field, "n"),
        closeWindow: press(field, "w"),
        viewSource: press(document.body, "u"),
        find: press(field, "f"),
        underline: press(field, "u"),
        paste: press(field, "v"),
        pageMenu: rightClick(document.body),
        fieldMenu: rightClick(field),
      };
    });
    // Ctrl+U shows that the target decides: on the body it would show the source and is stopped,
    // in a field it goes on.
    expect(outcomes).toEqual({
      newWindow: "page only",
      closeWindow: "page only",
      viewSource: "page only",
      find: "page only",
      underline: "browser",
      paste: "browser",
      pageMenu: "page only",
      fieldMenu: "browser",
    });
  });

  test("a window made too small is put back, and the unread count shows on its icon", async () => {
    await windowBounds(page, { x: 10, y: 10, width: 500, height: 300 });
    // 500 by 300 is below the smallest size, so the window has to grow back to 720 by 420.
    await eventually(() => windowBounds(page)).toMatchObject({ width: 720, height: 420 });
    await tellShell(page, "badge/set-count", 3);
    // A link element is never visible, so waiting for it to be attached is the most that can be
    // asked.
    await page.waitForSelector('link[href^="data:image/png"]', { state: "attached" });
  });

  test("the newest backup is listed first, and comes back through the dialog", async () => {
    const older = machine.file("data/backups/older.ostrel", "older");
    // Set to 1000 seconds after the epoch, so that this file is certainly older than the next one.
    fs.utimesSync(older, 1000, 1000);
    // The tag in the name must be shown as text. The exact list below also leaves out `notes.txt`,
    // which has another extension.
    machine.file("data/backups/<b>newer.ostrel", "newer");
    machine.file("data/backups/notes.txt", "no backup");
    // Not awaited here: the answer comes only after a choice in the dialog, which the next lines
    // make.
    const answer = askShell(page, "autosave/recover");
    const dialog = await app.window("/dialog/");
    expect(await dialog.locator("label .host-dialog-name").allTextContents()).toEqual([
      "<b>newer.ostrel",
      "older.ostrel",
    ]);
    await dialog.getByText("<b>newer.ostrel").click();
    await clickToClose(dialog.getByRole("button", { name: "Recover file" }));
    expect(read((await answer) ?? "")).toEqual({ fileName: "<b>newer.ostrel", content: "newer" });
    await until(() => dialog.isClosed());

    const cancelled = askShell(page, "autosave/recover");
    const again = await app.window("/dialog/");
    // A second request while the dialog is open gets an empty answer at once and doesn't wait for
    // the first.
    expect(read((await askShell(page, "autosave/recover")) ?? "")).toBeUndefined();
    // The browser drops keys until a page has been drawn, and the window may go before the last one is confirmed.
    await until(() =>
      again.keyboard.down("Escape").then(
        () => again.isClosed(),
        () => true,
      ),
    );
    expect(read((await cancelled) ?? "")).toBeUndefined();
  });

  test("signing out clears the page's data; without a browser of its own, the system signs in in the host's, and what failed before is forgotten", async () => {
    await page.evaluate(
      'localStorage.kept = "yes"; new Promise((done) => (indexedDB.open("decks").onsuccess = done)).then()',
    );
    // The program that opens links now fails, so that signing in has to fall back on a window of
    // the host's own browser.
    machine.program("xdg-open", "exit 3");
    // The page that asks is closed by signing out, so its answer may fail to arrive, which is no
    // error here.
    askShell(page, "auth/shell-logout").catch(() => {});
    const logIn = await app.window("/login?skip-redirect=true");
    await until(() => page.isClosed());
    await logIn.waitForFunction("localStorage.length === 0");
    await eventually(() => logIn.evaluate("indexedDB.databases()")).toEqual([]);
    await expect(askShell(logIn, "auth/get-tokens")).rejects.toThrow();

    // The server refuses this code, which brings up the dialog. The sign-in after it must succeed
    // all the same.
    expect(await machine.run("ostrel://login?code=0ld").ended).toBe(0);
    await (await app.window("/dialog/")).getByText("You aren't signed in yet.").waitFor();
    await clickToClose(logIn.getByText("Create an account or sign in"));
    // The hosted page and the dialog close a moment later than the new window opens.
    await until(() => app.context.pages().every((open) => open.url() === `${PAGE_ORIGIN}/`));
    // The old page is closed, so the shared variable gets the new one for the test that follows.
    page = await app.window("/");
    expect(await askShell(page, "auth/get-tokens")).toContain("secret-access");
  });

  test("closing the window quits, also with a dialog open, and leaves no process and no token in the log", async () => {
    // The request is left open on purpose and fails when its window goes; what counts is that the
    // dialog doesn't hold up quitting.
    askShell(page, "autosave/recover").catch(() => {});
    await app.window("/dialog/");
    await tellShell(page, "window/close");
    expect(await app.shell.ended).toBe(0);
    await until(() => machine.processes.length === 0);
    expect(machine.log + app.shell.output()).not.toMatch(/secret-|c0de/);
    // Exactly one such line, although tokens were stored at the start and again after the second
    // sign-in.
    expect(machine.log.match(/has no keychain/g)).toHaveLength(1);
    expect(machine.log).not.toMatch(/Z error /);
  });
});

test.skipIf(process.platform !== "linux")(
  "a hidden window comes back where it was, and a killed shell takes its browser along",
  async () => {
    // With this setting the application runs on without a window, so that a later link can bring
    // the window back.
    const { machine, signedIn } = newMachine({ OSTREL_QUIT_WHEN_ALL_WINDOWS_CLOSED: "0" });
    const app = await machine.start(...signedIn, "ostrel://app/first");
    const page = await app.window("/app/first");
    const bounds = await windowBounds(page, { x: 40, y: 30, width: 900, height: 700 });
    await tellShell(page, "window/close");
    await until(() => app.context.pages().length === 0);
    await app.letGo();

    // The second start hands over its link and ends. The window returns with its old path and
    // bounds, and the link reaches it as a message to navigate.
    expect(await machine.run("ostrel://abc").ended).toBe(0);
    const again = await app.window("/app/first");
    await eventually(() => noticesOf(again)).toContainEqual(["router/navigate-to-path", "/app/doc/abc"]);
    await eventually(() => windowBounds(again)).toEqual(bounds);

    // A killed shell can't end its browser any more, so the browser has to notice and go by
    // itself.
    await app.quit("SIGKILL");
    await until(() => machine.processes.length === 0);
  },
);
