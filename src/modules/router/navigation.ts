/*
 * Keeps the address, the browser history and the current route in step. Calls to navigate and the
 * browser's own back and forward moves pass through one queue, so a leave guard is answered before
 * the next change begins. An accepted change is written to the history first and then told to the
 * listeners. A refused one brings the browser back to the entry shown.
 */
import { createQueue } from "lib/async/task-queue";
import { entry } from "lib/config";
import { errorData } from "lib/error";
import { logger } from "lib/logging";
import { appendPath } from "lib/net/url";
import { buildPath, type Href, matchPath, type Route, type RouteName, type RouteState } from "lib/router";
import { sessionHistory } from "modules/router/history";
import type { View } from "views";

export interface NavigationOptions {
  /** The current history entry. */
  readonly replace?: boolean;
  /** Also to where one is. */
  readonly force?: boolean;
  readonly scrollTo?: string;
}

/** Asked before the address changes; false keeps the person where they are. */
export type LeaveGuard = (entered: RouteState) => Promise<boolean>;

export interface RouterApi {
  /** One runs and the newest waits; those between are dropped without an error. */
  navigate(route: Route, options?: NavigationOptions): Promise<void>;
  navigateToPath(path: string, options?: NavigationOptions): Promise<void>;
  getCurrentRoute(): RouteState | undefined;
  matchPath(path: string): RouteState | undefined;
  /** Tells each change; gives the way to stop. */
  subscribe(listener: (route: RouteState) => void): () => void;
  /** Takes the place of the guard before. */
  guardLeaving(guard: LeaveGuard): void;
  readonly href: Href;
  stop(): void;
  /** The view of the module whose route is shown. */
  readonly rootView: View;
}

export interface Router extends Omit<RouterApi, "rootView"> {
  /** From the window's address; one that leads nowhere is replaced by the default route. */
  start(): void;
}

const log = logger("modules/router/navigation");

/**
 * Gives a path by default; with `absolute`, the platform's base address is put before it.
 */
export const href: Href = (route, options) =>
  options?.absolute ? appendPath(entry("base-platform-url"), buildPath(route)) : buildPath(route);

export function createRouter(names: readonly RouteName[], defaultRoute: Route): Router {
  const session = sessionHistory();
  const queue = createQueue({ maxSize: 1 });
  const listeners = new Set<(route: RouteState) => void>();
  const stopped = new AbortController();
  let mayLeave: LeaveGuard = () => Promise.resolve(true);
  let current: RouteState | undefined;

  // The abort is checked when the task's turn comes, so a task still waiting when the router stops
  // does nothing. Being dropped for a newer task is normal and resolves quietly, while other
  // errors reach the caller.
  async function enqueue(task: () => Promise<void>): Promise<void> {
    try {
      await queue.enqueue(() => (stopped.signal.aborted ? undefined : task()));
    } catch (error) {
      if (errorData(error).reason !== "queue-full") throw error;
    }
  }

  // `current` is set first so that a listener asking for the current route gets the new one. The
  // copy keeps the round steady when a listener subscribes or unsubscribes during it.
  function arrive(route: RouteState): void {
    current = route;
    for (const listener of [...listeners]) listener(route);
  }

  // Builds the path and matches it back, which gives the same form of state as an address typed by
  // hand. Matching against the route's own name alone keeps another route with a similar path from
  // winning.
  function resolve(route: Route, { replace, scrollTo }: NavigationOptions): RouteState {
    const matched = matchPath(
      names.filter((name) => name === route.name),
      buildPath(route),
    );
    if (!matched) throw new Error("No module declares this route");
    return { ...matched, replaced: replace, opts: route.opts, scrollTo };
  }

  async function goTo(route: RouteState, force = false): Promise<void> {
    const isThere = current !== undefined && buildPath(current) === buildPath(route);
    // Being there already skips the guard, unless forced. `moveBack` resolves at once if the
    // browser hasn't moved, and otherwise undoes a move that can't be followed.
    if ((isThere && !force) || !(await mayLeave(route))) return session.moveBack();
    // A forced visit to the same address replaces its entry, so going back doesn't lead to the
    // same page twice.
    session.write(buildPath(route), isThere || route.replaced === true);
    arrive(route);
  }

  function atAddress(): RouteState {
    return matchPath(names, session.address()) ?? resolve(defaultRoute, { replace: true });
  }

  function followTo(route: RouteState): void {
    // Taking over the browser's index comes first. The default route then replaces the entry that
    // matched nothing, under the same index.
    session.follow();
    if (route.replaced) session.write(buildPath(route), true);
    arrive(route);
  }

  async function followBrowser(): Promise<void> {
    // `moveBack` causes a popstate of its own. By then the browser is at the entry shown, so this
    // ends here and the guard isn't asked again.
    if (!session.hasMoved()) return;
    // The address is read again after the guard, because the browser may have moved on while the
    // person was deciding.
    if (await mayLeave(atAddress())) followTo(atAddress());
    else await session.moveBack();
  }

  async function navigate(route: Route, options: NavigationOptions = {}): Promise<void> {
    try {
      const target = resolve(route, options);
      await enqueue(() => goTo(target, options.force));
    } catch (error) {
      log.error("Cannot navigate to route:", { route: route.name }, error);
      throw error;
    }
  }

  return {
    navigate,
    async navigateToPath(path, options) {
      const route = matchPath(names, path);
      // `force` stands last and so wins over the caller's options. An unknown path is logged and
      // the promise still resolves.
      if (route) await navigate(route, { ...options, force: true });
      else log.error("Path not found:", path);
    },
    getCurrentRoute: () => current,
    matchPath: (path) => matchPath(names, path),
    subscribe(listener) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    guardLeaving(guard) {
      mayLeave = guard;
    },
    href,
    start() {
      addEventListener("popstate", () => enqueue(followBrowser), { signal: stopped.signal });
      // The first route bypasses the queue and the guard, as nothing is being left yet.
      followTo(atAddress());
    },
    stop: () => stopped.abort(),
  };
}
