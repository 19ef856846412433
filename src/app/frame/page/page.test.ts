// @vitest-environment happy-dom
import "modules/features";
import type { UserInfo } from "api/objects";
import { issueAuthorizationState } from "app/data/integrations/fx";
import { initialState } from "app/db";
import { nextAndPrevious, switchToDocumentTab } from "app/frame/page/core";
import { editorPage, integrationCallbackPage, workspaceRedirectPage } from "app/frame/page/lifecycle/util";
import type { AppState } from "app/state";
import { setAppender } from "lib/logging";
import type { RouteState } from "lib/router";
import { dispatchSync } from "store/events";
import { getState, initState } from "store/state";
import { readSub, regSub } from "store/subs";
import { beforeEach, describe, expect, it, vi } from "vitest";

/**
 * Vitest lifts `vi.mock` above the imports, so the function that its factory hands out has to be
 * hoisted as well; a plain constant wouldn't exist yet.
 */
const request = vi.hoisted(() => vi.fn(async (): Promise<unknown> => undefined));
vi.mock("app/services/api-client/request", () => ({ request }));

/**
 * The empty defaults are there for the type checker alone, since two numbers always give two
 * strings.
 */
const [workspaceId = "", documentId = ""] = [1, 2].map((n) => `0000000${n}-0000-4000-8000-000000000000`);

// Every test starts with empty storage, no counted requests and a fresh state, so numbers such as
// `calls` begin at 0.
beforeEach(() => {
  localStorage.clear();
  request.mockReset();
  setAppender(() => undefined);
  initState(initialState());
});

describe("tabs", () => {
  // Builds the state without storing it, as the functions under test take it as an argument. Each
  // id serves both as the key and as the tab's own `documentId`.
  function withTabs(order: readonly string[]): AppState {
    const tab = (id: string) => ({
      documentId: id,
      workspaceId: "w",
      editorId: "e",
      slideId: "s",
      mode: "player" as const,
    });
    return { ...getState(), tabs: { order, documents: Object.fromEntries(order.map((id) => [id, tab(id)])) } };
  }

  // The order is spread into letters, so "abc" stands for three tabs. Closing the first shows the
  // one after it, closing the last the one before it, and an id that has no tab gives nothing.
  it.each([
    ["a", "a", undefined],
    ["abc", "a", "b"],
    ["abc", "c", "b"],
    ["abc", "x", undefined],
  ])("of %s, closing %s shows %s", (order, closed, next) => {
    expect(nextAndPrevious(withTabs([...order]), closed)?.documentId).toBe(next);
  });

  // A tab in the mode "player" leads to the route "player-slide" with its stored slide. Other
  // events may be dispatched along with the navigation.
  it("open again in their mode, at their slide", () => {
    expect(switchToDocumentTab(withTabs(["a"]), "a")?.["dispatch-n"]).toContainEqual([
      "router/navigate",
      { name: "player-slide", params: { workspaceId: "w", documentId: "a", slideId: "s" } },
    ]);
  });
});

describe("a link to the person's workspace", () => {
  const workspace = (id: string, createdAt: number) => ({ workspaceId: id, createdAt });
  // The page answers by throwing an error that carries a `redirect`, which is turned into the
  // result here. An error without one is thrown on, so that a real failure isn't taken for an
  // answer.
  const leadsFrom = (route: RouteState) =>
    workspaceRedirectPage.activate?.(route, () => true).catch((thrown) => thrown.redirect ?? Promise.reject(thrown));

  // Signs somebody in whose workspaces are already loaded and switches the welcome screen off, so
  // that only the choice of the workspace decides where the link leads.
  function belongTo(byId: object): void {
    const state = getState();
    const config = { ...state.config, "show-welcome-screen": false };
    const session = { ...state.session, user: { name: "Ada", email: "ada@kiln.example" } as UserInfo };
    initState({ ...state, config, session, workspaces: { byId: byId as {}, loaded: true, invitations: {} } });
  }

  // "old" was created first (1) and "young" second (2). The last one used wins if the person still
  // belongs to it, otherwise the oldest does, as for "deleted". The redirect to the first
  // workspace ignores the last one used, and the outcome "failed" becomes the end of the tab's
  // name.
  it.each<[RouteState, string, object]>([
    [{ name: "last-workspace", params: {} }, "young", { workspaceId: "young" }],
    [{ name: "last-workspace", params: {} }, "deleted", { workspaceId: "old" }],
    [{ name: "first-workspace-redirect", params: {} }, "young", { workspaceId: "old" }],
    [
      { name: "notifications-preferences", params: { outcome: "failed" } },
      "old",
      { workspaceId: "old", tab: "notifications-preferences-failed" },
    ],
  ])("%j after %s", async (route, lastUsed, params) => {
    belongTo({ young: workspace("young", 2), old: workspace("old", 1) });
    localStorage.setItem("ostrel/last-workspace", JSON.stringify(lastUsed));
    expect(await leadsFrom(route)).toEqual({ name: "dashboard", params });
  });

  it("asks somebody who has none to join one", async () => {
    belongTo({});
    expect(await leadsFrom({ name: "app", params: {} })).toEqual({ name: "join-required-workspace" });
  });
});

describe("a service's answer", () => {
  const origin = { source: "google-analytics-integration", workspaceId, documentId } as const;
  const backToDeck = { name: "document", params: { workspaceId, documentId } };

  // Plays the service that sends the person back, with the state as JSON in base64. `calls` adds
  // up over the answers within one test, because the mock is reset only between tests.
  async function answer(state: object, params: object = { code: "c" }) {
    const route = {
      name: "google-import-callback",
      params: { ...params, state: btoa(JSON.stringify(state)) },
    } as const;
    const { redirect } = await (integrationCallbackPage.activate?.(route, () => true) ?? Promise.reject()).catch(
      (thrown) => thrown,
    );
    return { redirect, calls: request.mock.calls.length, told: getState().alerts.queue.length > 0 };
  }

  // The first answer uses the secret up. The same state again makes no second request, so `calls`
  // stays at 1, and the person is told. A fresh secret is then issued, so the last answer fails
  // for its wrong secret and not for want of a stored one.
  it("counts once, and only with the secret that this device gave", async () => {
    const state = issueAuthorizationState(origin);
    expect(await answer(state)).toEqual({ redirect: backToDeck, calls: 1, told: false });
    expect(await answer(state)).toEqual({ redirect: backToDeck, calls: 1, told: true });
    issueAuthorizationState(origin);
    expect(await answer({ ...origin, secret: "guessed" })).toMatchObject({ calls: 1 });
  });

  // Somebody who refused knows it already and gets no alert, whereas an error of the server is
  // told. Neither sends a request.
  it.each([
    ["access_denied", false],
    ["server_error", true],
  ])("that is the error %s leads back", async (error, told) => {
    expect(await answer(issueAuthorizationState(origin), { error })).toEqual({ redirect: backToDeck, calls: 0, told });
  });

  // The workspace's id would become part of the route, so one that isn't an id leads to "app"
  // instead of back to a presentation.
  it("whose state names no workspace leads to the start", async () => {
    expect(await answer({ ...origin, workspaceId: "../x", secret: "" })).toMatchObject({
      redirect: { name: "app" },
      calls: 0,
    });
  });
});

describe("leaving a presentation during a call", () => {
  // Puts the person in a call in this presentation and in no other.
  regSub("live-collab/in-call", (_, id) => id === documentId);
  const params = { workspaceId, documentId };
  // Resolves when the page may be left and rejects when the person stays.
  const leaveFor = (entered: RouteState) => editorPage.deactivate?.({ name: "document", params }, entered);
  // The dialog opens some time after the page was asked to close, so this polls until its props
  // are there.
  const question = () => vi.waitUntil(() => readSub("modal/props", "leave-confirmation"));

  // `leaving` can't be awaited before the question is answered, as it settles only through
  // `onConfirm` or `onCancel`.
  it("waits for the answer, with no menu over the question", async () => {
    dispatchSync(["popover/open", "help-menu"]);
    const leaving = leaveFor({ name: "player", params });
    const { onConfirm } = await question();
    expect(readSub("popover/open")).toBeUndefined();
    onConfirm();
    await expect(leaving).resolves.toBeUndefined();
  });

  it("can be called off", async () => {
    const leaving = leaveFor({ name: "dashboard", params: { workspaceId } });
    (await question()).onCancel();
    await expect(leaving).rejects.toMatchObject({ data: { reason: "leave-cancelled" } });
  });

  // Nobody answers here: if a question were asked, the promise would stay open and the test would
  // time out.
  it("isn't asked about for another of its slides", async () => {
    await expect(leaveFor({ name: "slide", params: { ...params, slideId: "s" } })).resolves.toBeUndefined();
  });
});
