/*
 * Tests the module container and the event log through their public functions only. The
 * container's tests use fake modules whose hooks write their names into one list, so the order of
 * that list is what is checked. The log's tests do the same with what listeners hear.
 */
import type { RouteState, RouteTransition } from "lib/router";
import { createContainer, type ModuleTable } from "runtime/app";
import { createEventLog } from "runtime/log";
import { describe, expect, it } from "vitest";

const to = (name: "app" | "login"): RouteTransition => ({ to: { name, params: {} } as RouteState, sameModule: false });

describe("the container", () => {
  function setUp(failing = new Set<string>()) {
    const calls: string[] = [];
    // The await gives up the turn, so operations that weren't queued would mix their calls. A call
    // is noted before it can fail, and the state counts the hooks that succeeded.
    const hook = (call: string) => async (count: number) => {
      await Promise.resolve();
      calls.push(call);
      // delete gives true only the first time, so each named call fails once and a second try
      // succeeds.
      if (failing.delete(call)) throw new Error(call);
      return count + 1;
    };
    const module = (name: string) => ({
      state: 0,
      start: hook(`start ${name}`),
      stop: hook(`stop ${name}`),
      onRouteEntered: hook(`enter ${name}`),
      onRouteExited: hook(`exit ${name}`),
    });
    const table: ModuleTable = {
      router: module("router"),
      auth: { ...module("auth"), deps: ["router"] },
      pages: { ...module("pages"), deps: ["auth", "router"], routes: ["app"] },
      login: { ...module("login"), deps: ["auth"], routes: ["login"] },
    };
    return { calls, table, container: createContainer(table) };
  }

  it("starts each module once, after what it depends on, and stops them the other way round", async () => {
    const { calls, container } = setUp();
    // None is awaited before the next is asked for. The second start finds everything running and
    // adds no calls.
    await Promise.all([container.start(["pages"]), container.start(["auth", "pages"]), container.stop()]);
    expect(calls).toEqual(["start router", "start auth", "start pages", "stop pages", "stop auth", "stop router"]);
  });

  it("tries a failed start again, and runs what was queued behind it", async () => {
    const { calls, container } = setUp(new Set(["start auth"]));
    // The router stays started when auth fails, so the second start takes up at auth and doesn't
    // repeat the router.
    const [first, second] = await Promise.allSettled([container.start(["pages"]), container.start(["pages"])]);
    expect([first.status, second.status]).toEqual(["rejected", "fulfilled"]);
    expect(calls).toEqual(["start router", "start auth", "start auth", "start pages"]);
  });

  it("leaves and enters on every transition, in the order asked", async () => {
    const { calls, container } = setUp();
    await container.start(["auth"]);
    // Emptied in place, because the hooks hold on to this very array.
    calls.length = 0;
    await Promise.all([to("app"), to("app"), to("login")].map(container.changeRoute));
    expect(calls).toEqual([
      "start pages",
      "enter pages",
      "exit pages",
      "enter pages",
      "exit pages",
      "start login",
      "enter login",
    ]);
  });

  it("hands a hook its dependencies' present state, and logs only transitions that went through", async () => {
    const { table } = setUp(new Set(["enter pages"]));
    const heard: unknown[] = [];
    const container = createContainer({
      ...table,
      main: {
        state: undefined,
        deps: ["router"],
        start(_, { router, log }) {
          heard.push(router);
          log.listen("router/transition", ({ data }) => heard.push(data.to.name));
        },
      },
    });
    await container.start(["main"]);
    await Promise.allSettled([to("app"), to("login")].map(container.changeRoute));
    // The 1 is the router's state after its own start. "app" is missing because its enter hook
    // failed before the transition was logged.
    expect(heard).toEqual([1, "login"]);
  });

  it("refuses a route that nobody declares", async () => {
    await expect(createContainer({}).changeRoute(to("app"))).rejects.toMatchObject({
      message: "Could not find module for route",
      data: { route: "app" },
    });
  });
});

describe("the event log", () => {
  const entry = (name: "app" | "login") => ({ type: "router/transition", data: to(name) }) as const;

  it("numbers entries within their millisecond", () => {
    const times = [1700000000000, 1700000000000, 1700000000001];
    const log = createEventLog(() => times.shift() ?? 0, "k3v9q2xz");
    const ids = [1, 2, 3].map(() => log.append(entry("app")).id);
    // Eight digits of time in base 36, the node id, then a count of four digits. The count goes
    // from 0000 to 0001 within the same millisecond and starts again at 0000 in the next.
    expect(ids).toEqual(["loyw3v28k3v9q2xz0000", "loyw3v28k3v9q2xz0001", "loyw3v29k3v9q2xz0000"]);
    expect(() => log.append({ ...entry("app"), id: "mine" } as never)).toThrow("Must not contain `:id`");
  });

  it("delivers what a listener appends after the entry at hand has reached everybody", () => {
    const log = createEventLog();
    const heard: string[] = [];
    // This listener is registered first, so if "login" were delivered at once, the second listener
    // would hear it before "app".
    log.listen("router/transition", ({ data }) => data.to.name === "app" && log.append(entry("login")));
    log.listen("router/transition", ({ data }) => heard.push(data.to.name));
    log.append(entry("app"));
    expect(heard).toEqual(["app", "login"]);
  });

  it("holds entries back during a batch, and recovers from a listener's failure", async () => {
    const log = createEventLog();
    const heard: string[] = [];
    log.listen("router/transition", ({ data }) => {
      if (data.to.name === "app") throw new Error("listener");
      heard.push(data.to.name);
    });
    // Both entries wait until the work has ended. The listener then fails on the first, the second
    // is still delivered, and only after that does the batch reject.
    const batch = log.batch(async () => {
      log.append(entry("app"));
      log.append(entry("login"));
      heard.push("end of batch");
    });
    await expect(batch).rejects.toThrow("listener");
    // Shows that the failure didn't leave the log holding entries back: this one is delivered at
    // once.
    log.append(entry("login"));
    expect(heard).toEqual(["end of batch", "login", "login"]);
  });
});
