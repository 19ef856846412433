/*
 * Runs the whole shell on a host in memory and checks what a person or a page would notice.
 * startShell gives a window whose pageOpens, pageNavigates and pageSends play the part of the
 * page, while `desktop` and `notices` show what came of it. Starts that are given the same folder
 * share their settings, which is how a restart is tested.
 */
import fs from "node:fs";
import path from "node:path";
import type { MemoryHost } from "host/memory";
import { write } from "lib/codec/transit";
import { ORIGIN, soon, startShell, temporaryFolder } from "shell/testing";
import { describe, expect, test, vi } from "vitest";

const DECK = "/app/presentation/0b9f7a52-6c1e-4f0a-9d55-2f3c1e7a9b10";
/**
 * Begins where the first display, 1920 wide, ends.
 */
const second = { id: "second", bounds: { x: 1920, y: 0, width: 1280, height: 800 } };
const withSecondDisplay = ({ desktop }: MemoryHost) => {
  desktop.displays = [...desktop.displays, second];
};

describe("the application window", () => {
  // Three starts on one folder. The second is moved to x 500 but quits on a player page, so the
  // third must still find x 30 and the dashboard that the first one left.
  test("opens where it was left and with its last page, unless it was presenting", async () => {
    const { folder, window, desktop } = await startShell();
    expect(window().options.bounds).toEqual({ width: 1400, height: 840 });
    const bounds = { x: 30, y: 40, width: 900, height: 700 };
    Object.assign(window(), { bounds, url: `${ORIGIN}/app/dashboard/w/home?a=b` });
    window().close();
    expect(desktop.exitStatus).toBe(0);

    const presenting = await startShell({ folder });
    Object.assign(presenting.window(), { bounds: { ...bounds, x: 500 }, url: `${ORIGIN}/app/player/w/d` });
    presenting.host.quit();

    const last = (await startShell({ folder })).window();
    expect([last.bounds, last.url]).toEqual([bounds, `${ORIGIN}/app/dashboard/w/home?a=b`]);
  });

  // The first case overlaps no display: its width is cut from 2400 to 1920, which leaves 0 as the
  // only x, and y is raised from -900 to 0. The second shows 1620 by 1000 of itself, enough to be
  // found, but is larger than the display and no neighbour shows the rest. The third shows 420 by
  // 700 and would fit, so it stays. Unreadable bounds give way to the default size.
  test.each([
    [
      "on a display that is gone",
      { x: 2500, y: -900, width: 2400, height: 700 },
      { x: 0, y: 0, width: 1920, height: 700 },
    ],
    ["of a larger display", { x: 300, y: 80, width: 2000, height: 1250 }, { x: 0, y: 0, width: 1920, height: 1080 }],
    ["half off the display", { x: 1500, y: 50, width: 900, height: 700 }, { x: 1500, y: 50, width: 900, height: 700 }],
    ["that are nonsense", { x: "left", width: -1 }, { width: 1400, height: 840 }],
  ])("with stored bounds %s", async (_, stored, bounds) => {
    const folder = temporaryFolder();
    fs.writeFileSync(path.join(folder, "settings.json"), JSON.stringify({ "window-bounds": stored }));
    expect((await startShell({ folder })).window().options.bounds).toEqual(bounds);
  });

  test("hides in place of closing when so configured, until the application quits", async () => {
    const { host, window, notices, desktop } = await startShell({
      config: { "desktop-quit-when-all-windows-closed": false },
    });
    // This close only hides the window, so there is no exit status yet, and activating shows the
    // same window again. Quitting has to get past the hiding, or a window would be left at the
    // end.
    window().close();
    expect(desktop.exitStatus).toBeUndefined();
    host.emit("activate");
    window().events.trigger("full-screen", true);
    expect(notices()).toEqual([["app/app-window-hidden"], ["app/app-window-shown"], ["app/full-screen-entered"]]);
    host.quit();
    expect(host.windows).toEqual([]);
  });

  // Each action is done twice in a row: maximizing toggles, while minimizing again changes
  // nothing.
  test.each([
    ["maximize", ["maximized", "normal"]],
    ["minimize", ["minimized", "minimized"]],
    ["none", ["normal", "normal"]],
  ] as const)("double clicks on its title bar %s", async (action, states) => {
    const { desktop, tell, window } = await startShell();
    desktop.titleBarAction = action;
    for (const state of states) {
      await tell("app-bar/title-bar-double-click");
      expect(window().state).toBe(state);
    }
  });
});

describe("the presenter view", () => {
  // On the only display x is (1920 - 1000) / 2 = 460 and y is (1080 - 600) / 2 = 240. On the
  // second one x is 1920 + (1280 - 1000) / 2 = 2060 and y is (800 - 600) / 2 = 100. The size of 0
  // by 0 in the first case must be replaced by the default one.
  test.each([
    ["the only display", undefined, { width: 0, height: 0 }, { x: 460, y: 240 }],
    ["the other display", withSecondDisplay, { width: 1000, height: 600 }, { x: 2060, y: 100 }],
  ])(
    "is centred on %s, has its size also before the browser knows it, and its page is answered",
    async (_, before, asked, place) => {
      const { window, tell, ask } = await startShell({ before });
      const presenter = window().pageOpens({ frameName: "ostrel-studio", ...asked });
      // The place is set only after the host has answered with its displays, so it has to be
      // waited for.
      await soon(() => expect(presenter?.bounds).toEqual({ ...place, width: 1000, height: 600 }));
      await tell("speaker-view/focus");
      expect(presenter?.state).toBe("focused");
      await presenter?.load(ORIGIN);
      expect(await ask("auth/get-tokens", presenter)).toMatchObject({ accessToken: "access-old" });
    },
  );

  // Each request fails one condition of isAuxiliaryRequest: the empty address, the top page, or
  // the name. It then falls to the link handlers, which open no window.
  test.each([
    { frameName: "ostrel-auxiliary-window", url: "https://evil.example/" },
    { frameName: "ostrel-auxiliary-window", byTopPage: false },
    { frameName: "other" },
  ])("is not what %j gets", async (request) => {
    expect((await startShell()).window().pageOpens(request)).toBeUndefined();
  });
});

test("links in a page stay inside, leave for the browser, or lead nowhere", async () => {
  const { window, desktop, notices, server } = await startShell();
  // The path doesn't decide: a dashboard page of the server and a presentation path on another
  // host both go to the browser.
  const outside = [`${server.url}/app/dashboard/w/home`, `https://other.example${DECK}`, "mailto:a@b.example"];
  const refused = [
    "file:///etc/passwd",
    "javascript:alert(1)",
    "ostrel://login?code=x",
    "smb://host/share",
    "nonsense",
  ];
  // The address must stay the same for all of these, as even the links that are followed inside
  // reach the page as a notice and not as a load.
  for (const url of [`${server.url}${DECK}/x?query`, `${server.url}/app/player/w/d`, ...outside, ...refused]) {
    window().pageNavigates(url);
    expect(window().url, url).toBe(ORIGIN);
  }
  // Exact equality also proves that none of the refused links was handed to the system.
  expect(desktop.openedExternally).toEqual(outside);
  // A new tab keeps its query in the notice, whereas the presentation link above loses its own.
  window().pageOpens({ url: `${ORIGIN}/app/new?from=tab` });
  expect(notices()).toEqual(
    [`${DECK}/x`, "/app/player/w/d", "/app/new?from=tab"].map((to) => ["router/navigate-to-path", to]),
  );
  // An address on the page's own origin is let through as an ordinary navigation.
  window().pageNavigates(`${ORIGIN}/app/own`);
  expect(window().url).toBe(`${ORIGIN}/app/own`);
});

// The part after the scheme counts as a path only after `app/` or `-/`; “apples” merely begins
// with the same letters and is taken for a document.
test.each([
  ["ostrel://abc", "/app/doc/abc"],
  ["ostrel://app/new?x=1", "/app/new?x=1"],
  ["ostrel://-/app/dashboard/w/home?x=1", "/app/dashboard/w/home"],
  ["ostrel://apples", "/app/doc/apples"],
])("the link %s leads to %s", async (link, to) => {
  const { host, notices } = await startShell();
  host.emit("open-url", link);
  expect(notices()).toEqual([["router/navigate-to-path", to]]);
});

test("“Open Ostrel” on the page that has signed the person in leaves the window where it is", async () => {
  const link = "ostrel://login?code=spent";
  // The link is first used as a start argument; the same one arriving again must send the page
  // nowhere.
  const { host, notices, window } = await startShell({ args: [link] });
  expect(window().url).toBe(ORIGIN);
  host.emit("open-url", link);
  expect(notices()).toEqual([]);
});

describe("the channel", () => {
  // The last address begins with the text of ORIGIN but has another host, so comparing prefixes
  // would accept it.
  test.each([{ byTopPage: false }, { url: "https://evil.example/" }, { url: `${ORIGIN}.evil.example/` }])(
    "doesn't answer %j",
    async (from) => {
      const { window } = await startShell();
      await expect(window().pageSends(write(["auth/get-tokens"]), { answered: true, ...from })).rejects.toThrow();
    },
  );

  test("takes a kind as text or as keyword, and survives what it can't read", async () => {
    const { window, desktop } = await startShell();
    // Broken text, an unknown kind, and a value that is no list. A sender that waits for an answer
    // gets a rejection; one that doesn't must see no error, and the channel has to work
    // afterwards.
    for (const text of ["{not transit", '["~:no/such-kind"]', "7"]) {
      await expect(window().pageSends(text, { answered: true })).rejects.toThrow();
      await window().pageSends(text);
    }
    await window().pageSends('["badge/set-count",3]');
    expect(desktop.badge).toBe(3);
    // A count of 0 removes the badge instead of showing a zero.
    await window().pageSends('["~:badge/set-count",0]');
    expect(desktop.badge).toBeUndefined();
  });

  test("hands the environment's overrides to the page, with their flags", async () => {
    // Set before the start, because the window's config is made during it.
    vi.stubEnv("OSTREL_SHOW_WELCOME_SCREEN", "0");
    expect((await startShell()).window().options.config).toMatchObject({
      "show-welcome-screen": false,
      "show-welcome-screen-overridden-from-env": true,
      platform: "linux",
      "base-desktop-assets-url": expect.stringMatching(/^http:\/\/localhost:\d+\/$/),
    });
  });
});
