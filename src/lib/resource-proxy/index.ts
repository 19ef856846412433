// The one registry through which the window opens, shares and closes its long-lived data resources.

import { createCell, type Watchable } from "lib/async/watchable";
import { AppError } from "lib/error";
import { type Handle, SharedResource } from "lib/resource-proxy/shared-resource";
import type {
  HeldResources,
  Openers,
  Resource,
  ResourceEntry,
  ResourceId,
  ResourceOf,
  ResourceSpec,
  ResourceType,
  ResourceTypes,
} from "lib/resource-proxy/types";

export { InvalidTransitionError } from "lib/resource-proxy/transitions";
export type * from "lib/resource-proxy/types";

type AnyOpener = (id: ResourceId, opts: object) => Promise<Resource>;

let openers: Partial<Openers> = {};
let resources = new Map<string, SharedResource>();
let owners = new Map<string, ReadonlyMap<string, Handle>>();

const changes = createCell(0);
let listed: readonly ResourceEntry[] | undefined;

export const entries: Watchable<readonly ResourceEntry[]> = {
  get() {
    listed ??= [...resources].map(([key, { id, state, resource }]) => ({
      id,
      state,
      resource: state === "open" ? resource : undefined,
      owners: [...owners].filter(([, handles]) => handles.has(key)).map(([owner]) => owner),
    }));
    return listed;
  },
  watch: changes.watch,
};

function announce(): void {
  listed = undefined;
  changes.set(changes.get() + 1);
}

/** The window's registry, anew; before any page holds a resource. */
export function createProxy(factory: Openers): void {
  openers = factory;
  resources = new Map();
  owners = new Map();
  announce();
}

/** Equal ids give equal keys. */
export function resourceKey(id: ResourceId): string {
  return JSON.stringify(id);
}

function sharedResource(id: ResourceId): SharedResource {
  const open = openers[id[0]] as AnyOpener | undefined;
  if (!open) throw new AppError("Unknown resource type", { resourceId: id });
  const shared = resources.get(resourceKey(id)) ?? new SharedResource(id, (opts) => open(id, opts), announce);
  resources.set(resourceKey(id), shared);
  return shared;
}

/** From now on the owner holds exactly these: opens what is missing, lets go of the rest. Rejects when one fails to open. */
export function holdResources(owner: string, specs: readonly (ResourceSpec | undefined)[]): Promise<HeldResources> {
  const wanted = specs
    .filter((spec) => spec !== undefined)
    .map(({ id, opts }) => ({ shared: sharedResource(id), opts }));
  const before = owners.get(owner);
  const handles = new Map<string, Handle>();
  for (const { shared, opts = {} } of wanted) {
    const key = resourceKey(shared.id);
    if (!handles.has(key)) handles.set(key, before?.get(key) ?? shared.acquire(opts));
  }
  for (const [key, handle] of before ?? []) if (!handles.has(key)) handle.release();
  if (handles.size > 0) owners.set(owner, handles);
  else owners.delete(owner);
  announce();
  return whenAllOpen(handles);
}

async function whenAllOpen(handles: ReadonlyMap<string, Handle>): Promise<HeldResources> {
  const open = new Map(
    await Promise.all([...handles].map(async ([key, { promise }]) => [key, await promise] as const)),
  );
  return {
    get<Id extends ResourceId>(id: Id) {
      const resource = open.get(resourceKey(id));
      if (!resource) throw new AppError("The resource is not among those held", { resourceId: id });
      return resource as ResourceOf<Id>;
    },
  };
}

/** Nothing when it was never asked for; throws while it is not open. */
export function getResource<const Id extends ResourceId>(id: Id): ResourceOf<Id> | undefined {
  const shared = resources.get(resourceKey(id));
  if (shared && shared.state !== "open") {
    const message = `Attempted to retrieve a resource from a non-open proxy - in state: :${shared.state}`;
    throw new AppError(message, { reason: "not-open", state: shared.state });
  }
  return findResource(id);
}

/** Nothing unless it is open. */
export function findResource<const Id extends ResourceId>(id: Id): ResourceOf<Id> | undefined {
  const shared = resources.get(resourceKey(id));
  return shared?.state === "open" ? (shared.resource as ResourceOf<Id>) : undefined;
}

/** Like `findResource`, but an opening that is under way is waited for. Holds nothing. */
export function awaitResource<const Id extends ResourceId>(id: Id): Promise<ResourceOf<Id> | undefined> {
  return new Promise((resolve) => {
    const stop = entries.watch(check);
    function check(): void {
      if (resources.get(resourceKey(id))?.state === "opening") return;
      stop();
      resolve(findResource(id));
    }
    check();
  });
}

/** Of the resources of a type that are open or opening. */
export function heldIds<Type extends ResourceType>(type: Type): readonly ResourceId<Type>[] {
  const held = [...resources.values()].filter(({ state }) => state === "open" || state === "opening");
  const ids: readonly (readonly unknown[])[] = held.map(({ id }) => id);
  return ids.filter((id): id is ResourceId<Type> => id[0] === type);
}

export function openResources<Type extends ResourceType>(type: Type): readonly ResourceTypes[Type]["resource"][] {
  const open = entries.get().flatMap(({ id, resource }) => (id[0] === type && resource ? [resource] : []));
  return open as ResourceTypes[Type]["resource"][];
}

export function ownersOf(id: ResourceId): readonly string[] {
  return entries.get().find((entry) => resourceKey(entry.id) === resourceKey(id))?.owners ?? [];
}
