import { createQueue } from "lib/async/task-queue";
import { AppError } from "lib/error";
import type { RouteName, RouteTransition } from "lib/router";
import { createEventLog, type EventLog } from "runtime/log";
import type { View } from "views";

/** Module: what the modules that depend on it get. Each module adds itself. */
export interface ModuleApis {
  log: EventLog;
}

export type ModuleKey = keyof ModuleApis;

/** "log" comes without being asked for. */
export type Deps<Key extends ModuleKey> = { readonly [Dep in Key | "log"]: ModuleApis[Dep] };

/** Gives the module's next state, the old one when nothing changed. */
export type Hook<State, Dep extends ModuleKey, Args extends readonly unknown[]> = (
  state: State,
  deps: Deps<Dep>,
  ...args: Args
) => State | Promise<State>;

export interface ModuleDefinition<Key extends ModuleKey, State = undefined, Dep extends ModuleKey = never> {
  readonly deps?: readonly Dep[];
  readonly state: State;
  readonly start?: Hook<State, Dep, [container: AppContainer]>;
  readonly stop?: Hook<State, Dep, []>;
  /** Without it, dependents get the state. */
  readonly api?: (state: State) => ModuleApis[Key];
  readonly routes?: readonly RouteName[];
  /** Also when the route left was the module's own. */
  readonly onRouteEntered?: Hook<State, Dep, [transition: RouteTransition]>;
  readonly onRouteExited?: Hook<State, Dep, [transition: RouteTransition]>;
  /** What the window shows on its routes; nothing leaves the window as it is. */
  readonly view?: (state: State) => Promise<View> | undefined;
}

// biome-ignore lint/suspicious/noExplicitAny: each module has a state of its own, which only its hooks look into
type AnyModule<Key extends ModuleKey = ModuleKey> = ModuleDefinition<Key, any, ModuleKey>;

export type ModuleTable = { readonly [Key in Exclude<ModuleKey, "log">]?: AnyModule<Key> };

/** Its operations run one after another. */
export interface AppContainer {
  /** Route: the module that declares it. */
  routeIndex(): ReadonlyMap<RouteName, ModuleKey>;
  /** Each after the modules it depends on; one that runs is left alone. */
  start(keys: readonly ModuleKey[]): Promise<void>;
  /** Tells the modules left, then starts and tells the one entered, and gives its view. */
  changeRoute(transition: RouteTransition): Promise<View | undefined>;
  /** Every running module, each before those it depends on. */
  stop(): Promise<void>;
}

export function createContainer(table: ModuleTable): AppContainer {
  const log = createEventLog();
  const operations = createQueue();
  const states = new Map<ModuleKey, unknown>();
  /** In the order of their start. */
  const started = new Set<ModuleKey>();
  let routeActive: ModuleKey | undefined;

  const operate = <Result>(work: () => Promise<Result>) => operations.enqueue(() => log.batch(work));
  const stateOf = (key: ModuleKey) => (states.has(key) ? states.get(key) : moduleOf(key).state);

  function moduleOf(key: ModuleKey): AnyModule {
    const definition = key === "log" ? { state: log } : table[key];
    if (!definition) throw new AppError(`There is no module "${key}"`, { module: key });
    return definition;
  }

  function apiOf(key: ModuleKey): unknown {
    const { api } = moduleOf(key);
    return api ? api(stateOf(key)) : stateOf(key);
  }

  async function runHook<Args extends readonly unknown[]>(
    key: ModuleKey,
    hook: Hook<unknown, ModuleKey, Args> | undefined,
    ...args: Args
  ): Promise<void> {
    if (!hook) return;
    const deps = Object.fromEntries(["log" as const, ...(moduleOf(key).deps ?? [])].map((dep) => [dep, apiOf(dep)]));
    states.set(key, await hook(stateOf(key), deps as Deps<ModuleKey>, ...args));
  }

  async function startModules(keys: readonly ModuleKey[], dependents: readonly ModuleKey[] = []): Promise<void> {
    for (const key of keys) {
      if (started.has(key)) continue;
      if (dependents.includes(key)) throw new Error(`Modules depend on each other: ${[...dependents, key].join(", ")}`);
      const { deps = [], start } = moduleOf(key);
      await startModules(deps, [...dependents, key]);
      await runHook(key, start, container);
      started.add(key);
    }
  }

  async function enterRoute(key: ModuleKey, transition: RouteTransition) {
    const left = routeActive;
    routeActive = undefined;
    if (left) await runHook(left, moduleOf(left).onRouteExited, transition);
    await startModules([key]);
    await runHook(key, moduleOf(key).onRouteEntered, transition);
    routeActive = key;
    log.append({ type: "router/transition", data: transition });
    // Wrapped, so that the next operation doesn't wait for a view that is still loading.
    return { view: moduleOf(key).view?.(stateOf(key)) };
  }

  const container: AppContainer = {
    routeIndex() {
      const keys = Object.keys(table) as ModuleKey[];
      return new Map(keys.flatMap((key) => (moduleOf(key).routes ?? []).map((route) => [route, key] as const)));
    },
    start: (keys) => operate(() => startModules(keys)),
    async changeRoute(transition) {
      const route = transition.to.name;
      const key = container.routeIndex().get(route);
      if (!key) throw new AppError("Could not find module for route", { route });
      return (await operate(() => enterRoute(key, transition))).view;
    },
    stop: () =>
      operate(async () => {
        routeActive = undefined;
        for (const key of [...started].reverse()) {
          started.delete(key);
          await runHook(key, moduleOf(key).stop);
        }
      }),
  };
  return container;
}
