/** Type of resource: the rest of its id, its options, and what opens. Whoever opens them adds the entries. */
export interface ResourceTypes {}
export type ResourceType = keyof ResourceTypes;

/** Compared by value. */
export type ResourceId<Type extends ResourceType = ResourceType> = {
  [T in Type]: readonly [type: T, ...id: ResourceTypes[T]["id"]];
}[Type];

/** The options of whoever opens first count. */
export type ResourceSpec<Type extends ResourceType = ResourceType> = {
  [T in Type]: { readonly id: ResourceId<T>; readonly opts?: ResourceTypes[T]["opts"] };
}[Type];

export type ResourceOf<Id extends ResourceId> = ResourceTypes[Id[0]]["resource"];

export interface Resource {
  /** Left to the proxy. */
  close(): Promise<void>;
}

export type Opener<Type extends ResourceType> = (
  id: ResourceId<Type>,
  opts: ResourceTypes[Type]["opts"],
) => Promise<ResourceTypes[Type]["resource"]>;
export type Openers = { readonly [Type in ResourceType]: Opener<Type> };

export type ResourceState = "closed" | "opening" | "open" | "closing" | "error";

export interface ResourceEntry {
  readonly id: ResourceId;
  readonly state: ResourceState;
  /** While open. */
  readonly resource?: Resource;
  readonly owners: readonly string[];
}

export interface HeldResources {
  get<const Id extends ResourceId>(id: Id): ResourceOf<Id>;
}
