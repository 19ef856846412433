// @vitest-environment happy-dom
import { initialState } from "app/db";
import type { SizeClass } from "app/frame/db";
import type { AppState } from "app/state";
import { TitleBar } from "components/frame/title-bar/views";
import { setConfig } from "lib/config";
import type { RouteName, RouteState } from "lib/router";
import { show, signedIn, startStore } from "tests/support/frame";
import { expect, test } from "vitest";

/**
 * Order matters: the test collects the parts found in the order of these entries and compares
 * lists, so an expected list must keep it too. "workspace menu" has to come before "settings".
 */
const parts = {
  back: '[data-test-id^="back-to-dashboard"]',
  headline: "h1",
  "view only": ".title-bar-badge",
  "workspace menu": '[data-test-id="workspace-menu"]',
  settings: '[data-test-id="workspace-settings-phone"]',
  "phone bar": ".phone-bar",
};

/**
 * An empty visit is somebody signed in who may write, with the document loaded.
 */
interface Visit {
  readonly anonymous?: boolean;
  readonly mayOnlyRead?: boolean;
  readonly loading?: boolean;
}

/**
 * Builds just the slices of state that a visit changes, on top of the initial page and window.
 */
function stateAt(name: RouteName, sizeClass: SizeClass, visit: Visit): Partial<AppState> {
  const { page, window } = initialState(setConfig({}));
  // Each route other than the dashboard gets a document.
  const documentId = name === "dashboard" ? undefined : "deck";
  const route = { name, params: { workspaceId: "vesper", documentId } } as RouteState;
  // Reading only means that "document:write" is missing; no flag is set for it.
  const permissions = new Set(visit.mayOnlyRead ? [] : ["document:write"]);
  const document = {
    id: documentId,
    entities: {},
    meta: { title: "Plans", public: false, permissions },
  } as AppState["document"];
  // While loading, the route already names the document but the state has none yet.
  return {
    ...(!visit.anonymous && signedIn),
    route,
    page: { ...page, shownRoute: route },
    window: { ...window, sizeClass },
    document: documentId && !visit.loading ? document : undefined,
  };
}

test.each<[RouteName, SizeClass, Visit, (keyof typeof parts)[]]>([
  ["dashboard", "desktop", {}, ["workspace menu"]],
  ["slide", "desktop", {}, []],
  ["dashboard", "phone", {}, ["workspace menu", "settings", "phone bar"]],
])("on %s at %s size, %j, the bar holds %j", async (name, sizeClass, visit, expected) => {
  startStore(stateAt(name, sizeClass, visit));
  const { element } = await show(<TitleBar />);
  const shown = Object.entries(parts).filter(([, selector]) => element.querySelector(selector));
  expect(shown.map(([part]) => part)).toEqual(expected);
});
