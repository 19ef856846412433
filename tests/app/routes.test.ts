/*
 * Opens the app's routes one after another and checks which page each ends on, for somebody signed
 * in and for a visitor. After that it covers the browser's history, navigations that overtake each
 * other, unsent changes and ids that don't fit their route. A single presentation, made and
 * published before the tests, serves them all. routeTo fills in the parameters of any route, and
 * the page's state, its address and its content are then compared with what is expected.
 */
import { demoFolder } from "backend/seed/folders";
import { buildPath, type Route, type RouteName } from "lib/router";
import { paths } from "lib/router/paths";
import { type Deck, makeDeck } from "tests/app/fixtures";
import { demoEditorId, demoWorkspaces } from "tests/support/backend";
import { type AppWindow, eventually, PATIENCE_MS, setUpOstrel } from "tests/support/browser";
import { Writer } from "tests/support/documents";
import { afterEach, describe, expect, it } from "vitest";

const ostrel = setUpOstrel({
  async prepare(backend) {
    const mara = await Writer.signIn(backend, "mara");
    deck = await makeDeck(mara);
    // Publishing is what lets the visitor's test read the presentation without signing in.
    await mara.client.call("/publish-document", { editorId: mara.editorId, documentId: deck.documentId });
  },
});
const { workspaceId } = demoWorkspaces.vesper;
const unknownId = crypto.randomUUID();
/** Onboarding's steps and the catalogue have tests of their own. */
const names = (Object.keys(paths) as RouteName[]).filter(
  (name) => !/^\/app\/(onboarding\/|play(book|ground))/.test(paths[name]),
);
/**
 * Each folder route gets a folder of its own kind, since a folder opened under the wrong route is
 * led elsewhere.
 */
const folders: Readonly<Partial<Record<RouteName, string>>> = {
  folder: demoFolder("springPlans").folderId,
  "private-folder": demoFolder("halfBaked").folderId,
  "shared-folder": demoFolder("platformNine").folderId,
};
/**
 * Filled by prepare before the tests run. routeTo reads it, so it may be called inside a test but
 * not while the file or a describe block is being set up.
 */
let deck: Deck;

afterEach(() => ostrel.backend.setFaults([]));

/** With everything that it names there, but for tokens, comments and templates. */
function routeTo(name: RouteName, others: object = {}): Route {
  // The spreads below go from weak to strong: made-up ids, then these known ones, then what the
  // caller passes. So a folderId in `others` wins over the one for the route, which is undefined
  // for routes that have no folder here.
  const known = { workspaceId, documentId: deck.documentId, slideId: deck.secondSlide, folderId: folders[name] };
  const unknown = ["commentId", "themeId", "templateId", "libraryItemId", "shareToken", "invitationToken"];
  const params = {
    ...Object.fromEntries(unknown.map((key) => [key, unknownId])),
    libraryFolderKey: "images",
    ...known,
    ...others,
  };
  return { name, params } as Route;
}

/** Something to read, and nothing left loading. */
async function expectContent(app: AppWindow, label: string): Promise<void> {
  const shown = () =>
    app.page.evaluate(() => {
      const page = document.querySelector<HTMLElement>(".app-page");
      return { text: Boolean(page?.textContent.trim()), loading: Boolean(page?.querySelector(".loading-view")) };
    });
  // Both conditions are read in one go and polled together, so text that shows beside a loading
  // view doesn't count yet.
  await expect
    .poll(shown, { timeout: PATIENCE_MS, interval: 20, message: label })
    .toEqual({ text: true, loading: false });
}

describe("every route", () => {
  const start = "the workspace's first page";
  /** Where those lead that don't show a page of their own. */
  const leadsTo: Readonly<Partial<Record<RouteName, RouteName | typeof start>>> = {
    login: start,
    "re-consent": start,
    app: start,
    root: start,
    "app-error": start,
    "last-workspace": start,
    "first-workspace-redirect": start,
    notifications: start,
    "email-preferences": start,
    "notifications-preferences": start,
    "slack-install": start,
    "share-join": start,
    "workspace-join": start,
    "workspace-join-document": start,
    "join-required-workspace": start,
    "google-import-auth-code": start,
    "google-import-spreadsheet": start,
    "google-import-callback": start,
    sidebar: "dashboard",
    settings: "dashboard",
    "workspace-notifications": "dashboard",
    "guest-workspace": "dashboard",
    "guest-workspace-sidebar": "dashboard",
    new: "document",
    "new-in-workspace": "document",
    "new-presentation-from-template": "template-details",
    "document-by-id": "document",
    "document-link": "document",
    "slide-link": "slide",
    "comment-link": "comment",
    "library-details": "library",
  };

  it("leads somebody who is signed in to its page", async () => {
    // A floor for the list, so that a change to the paths or the filter can't leave the loop with
    // next to nothing to test.
    expect(names.length).toBeGreaterThanOrEqual(70);
    const app = await ostrel.open({ as: "mara" });
    // The first page depends on whether the welcome is still due, so it is asked once here and
    // used for each route that leads there.
    const welcomes = await app.sub("dashboard/show-welcome", workspaceId);
    const first = welcomes ? "welcome" : "dashboard";
    for (const name of names) {
      // For example, "login" gives the first page, "new" gives "document", and "trash", which
      // isn't in the table, gives itself.
      const target = leadsTo[name] === start || name === "welcome" ? first : (leadsTo[name] ?? name);
      await app.navigate(routeTo(name)).catch((cause) => {
        throw new Error(`From ${app.address}, "${name}" doesn't open`, { cause });
      });
      // Some show a page, and only then lead on.
      const shown = async () => {
        const route = await app.ready();
        // This route may settle on the dashboard even while the welcome is due, so there the
        // dashboard counts as the first page too.
        return name === "slack-install" && route === "dashboard" ? first : route;
      };
      await expect.poll(shown, { timeout: PATIENCE_MS, message: name }).toBe(target);
      expect(await app.sub("page/failure"), name).toBeUndefined();
      expect(await app.sub("document/open-error"), name).toBeUndefined();
      await expectContent(app, name);
    }
    // The made-up tokens and templates are refused, which the browser notes; a busy machine may outlast the look-up of a brand.
    expect(
      app.errors.filter(
        (error) => !/\/join-(by-share-token|workspace-by-invitation)|\/fetch-template|brand details/.test(error),
      ),
    ).toEqual([]);
  }, 600_000);

  it("leads a visitor to the public presentation, or to the sign-in with the way back", async () => {
    // These leave nothing stored to come back to. For the other routes that end at the sign-in,
    // the exact address must be kept.
    const nothingToReturnTo: readonly RouteName[] = [
      "login",
      "app",
      "root",
      "re-consent",
      "invalid-session",
      "app-error",
      "onboarding",
    ];
    async function visit(some: readonly RouteName[]): Promise<void> {
      const app = await ostrel.open();
      await app.page.waitForURL(/authorize/, { waitUntil: "commit" });
      for (const name of some) {
        const route = routeTo(name);
        // Cleared before each route, or the way back stored by the one before would be taken for
        // this one's.
        await app.page.evaluate(() => localStorage.clear());
        await app.goto(route);
        // A path that names a document opens the published presentation without a sign-in. The two
        // exceptions lead to the sign-in although their paths name one.
        if (paths[name].includes(":document-id") && name !== "workspace-join-document" && name !== "document-by-id") {
          expect(await app.ready(), name).toMatch(/^public-|^embed$/);
          // Only a path with a slide in it can ask for the second slide; the others start at the
          // first.
          const slideId = paths[name].includes("slide-id") ? deck.secondSlide : deck.firstSlide;
          expect(await app.sub("editor/current-slide-id"), name).toBe(slideId);
        } else {
          await app.page.waitForURL(/authorize/, { waitUntil: "commit" });
          const wayBack = await app.page.evaluate(() =>
            JSON.parse(localStorage.getItem("ostrel/pre-auth-route") ?? "null"),
          );
          expect(wayBack, name).toBe(nothingToReturnTo.includes(name) ? null : buildPath(route));
        }
      }
    }
    // Three windows share the work: lane 0 takes the names at 0, 3, 6 and so on, so each name is
    // visited once.
    await Promise.all([0, 1, 2].map((lane) => visit(names.filter((_, index) => index % 3 === lane))));
  }, 600_000);
});

describe("moving about", () => {
  // Page and document are read together, so a page that was left without closing its document is
  // noticed.
  const shown = (app: AppWindow) => app.state((db) => [db.page.shownRoute?.name, db.document?.id]);

  it("back, forward and reload show the page of the address; a redirect is no trap", async () => {
    const app = await ostrel.open({ as: "mara", at: routeTo("trash") });
    await app.navigate(routeTo("slide-link"));
    await app.navigate(routeTo("folder"));
    // The history is trash, slide, folder, and the test starts at the folder. Back from the slide
    // has to reach the trash at once: had the redirect from "slide-link" left an entry of its own,
    // it would lead forward to the slide again.
    const steps = [
      [() => app.page.goBack(), "slide", deck.documentId],
      [() => app.page.goBack(), "trash", undefined],
      [() => app.page.goForward(), "slide", deck.documentId],
      [() => app.page.reload(), "slide", deck.documentId],
      [() => app.page.goForward(), "folder", undefined],
    ] as const;
    for (const [step, name, documentId] of steps) {
      await step();
      await app.ready();
      await eventually(() => shown(app)).toEqual([name, documentId]);
      expect(app.address).toBe(buildPath(routeTo(name)));
      await expectContent(app, name);
    }
    expect(app.errors).toEqual([]);
  });

  it("of two quick clicks the second wins, however late the first one's page is", async () => {
    const app = await ostrel.open({ as: "mara", at: routeTo("home") });
    let release = () => {};
    // The executor runs at once, so `release` is the real resolver before the route below can use
    // it.
    const released = new Promise<void>((resolve) => (release = resolve));
    await app.page.route(/fetch-document-(details|snapshot)/, (call) => released.then(() => call.continue()));
    // Listening starts before the dispatch, since a request that had already gone out would be
    // missed.
    const asked = app.page.waitForRequest(/fetch-document-(details|snapshot)/);
    await app.dispatch(["router/navigate", routeTo("document")]);
    const late = await asked;
    expect(await app.navigate(routeTo("trash"))).toBe("trash");

    release();
    await late.response();
    // The late answer has arrived, but the page may not have dealt with it. An idle moment gives
    // it the chance to do harm before the state is checked.
    await app.page.evaluate(() => new Promise((resolve) => requestIdleCallback(resolve)));
    expect(await shown(app)).toEqual(["trash", undefined]);
    expect(await app.sub("workspace/current-id")).toBe(workspaceId);
    // The overtaken navigation mustn't leave anything of another workspace behind either.
    expect(await app.state((db) => Object.keys(db.objects.workspace ?? {}))).toEqual([workspaceId]);
    expect(app.errors).toEqual([]);
  });

  it("the way back without a network leads to a page that knows its backend", async () => {
    const { page, context } = await ostrel.open({ as: "mara", at: routeTo("slide") });
    const slide = page.locator("#read-layer .slide");
    await slide.waitFor();
    // A full load and not a navigation within the app, so going back has to bring the earlier page
    // back from the browser, with its configuration.
    await page.goto(ostrel.backend.url + buildPath(routeTo("trash")));
    await context.setOffline(true);
    await page.goBack();
    await slide.waitFor();
    expect(await page.evaluate(() => window.ostrel_config?.base_web_url)).toBe(ostrel.backend.url);
  });

  it("an address that leads nowhere ends in the workspace", async () => {
    const app = await ostrel.open({ as: "mara", at: "/app/no/such/page" });
    expect(app.address).toContain(`/app/dashboard/${workspaceId}`);
  });

  it("staying on a page with unsent changes brings its address back", async () => {
    const app = await ostrel.open({ as: "mara", at: routeTo("trash") });
    await app.navigate(routeTo("slide"));
    // The backend refuses the push, so the comment set below stays unsent and leaving has to be
    // asked about.
    await ostrel.backend.setFaults([{ path: "/push-objects", status: 503 }]);
    const comment = { documentId: deck.documentId, editorId: demoEditorId("mara"), slideId: deck.firstSlide };
    const unsent = { ...comment, message: "Unsent", createdAt: 1, updatedAt: 1 };
    await app.dispatch(["objects/set", ["document", deck.documentId], ["comment", crypto.randomUUID(), unsent]]);
    const question = app.page.getByRole("dialog");

    // The two ways differ: the browser's back has changed the address before the app can ask,
    // while a navigation within the app can be stopped earlier. After Escape both must show the
    // slide's address and page.
    for (const leave of [
      () => app.page.evaluate(() => history.back()),
      () => app.dispatch(["router/navigate", routeTo("home")]),
    ]) {
      await leave();
      await question.waitFor();
      await app.page.keyboard.press("Escape");
      await question.waitFor({ state: "detached" });
      await eventually(() => app.address).toBe(buildPath(routeTo("slide")));
      expect(await shown(app)).toEqual(["slide", deck.documentId]);
    }

    await app.page.evaluate(() => history.back());
    await question.getByRole("button", { name: /leave/i }).click();
    await eventually(() => shown(app)).toEqual(["trash", undefined]);
  });
});

describe("a route that names the wrong thing", () => {
  it("a folder: where it really lies, or that there is none", async () => {
    const app = await ostrel.open({ as: "mara" });
    // The id belongs to a shared folder but is asked for as a plain one, so the route has to
    // change to fit the folder.
    expect(await app.navigate(routeTo("folder", { folderId: folders["shared-folder"] }))).toBe("shared-folder");
    expect(await app.navigate(routeTo("folder", { folderId: unknownId }))).toBe("dashboard");
    expect(await app.state((db) => db.errorDialogs)).toEqual([{ key: "folder-not-found" }]);
  });

  it("a slide: the first one, with a word; a skipped one in public: the first one, without", async () => {
    const app = await ostrel.open({ as: "mara" });
    await app.dispatch(["dev-flags/toggle", "no-slide-wait"]);
    // The alerts are searched as a whole and nothing clears them in between, so the case that
    // expects no word has to come before the one that does.
    const outcome = async () => [
      await app.sub("editor/current-slide-id"),
      await app.state((db) => JSON.stringify(db.alerts).includes("slide-not-found")),
    ];
    await app.navigate(routeTo("public-slide", { slideId: deck.skippedSlide }));
    expect(await outcome()).toEqual([deck.firstSlide, false]);
    await app.navigate(routeTo("slide", { slideId: unknownId }));
    expect(await outcome()).toEqual([deck.firstSlide, true]);
  });

  it("the editor on a phone: the reader; and the pages of phones show", async () => {
    const app = await ostrel.open({ as: "mara", viewport: { width: 390, height: 800 } });
    expect(await app.navigate(routeTo("slide"))).toBe("reader-slide");
    // In a wide window this same route leads to the dashboard; on a narrow one it is a page of its
    // own.
    expect(await app.navigate(routeTo("sidebar"))).toBe("sidebar");
  });
});
