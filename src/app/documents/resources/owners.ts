import { type HeldResources, holdResources, type ResourceSpec } from "lib/resource-proxy";

/** Who holds resources for as long as a page shows, or a person is signed in. */
export const owners = { page: "router", session: "session", userInfo: "user-info" } as const;

/**
 * A resource that failed to open stays failed for as long as it is held. So after a failure this lets go, unless
 * `isCurrent` says that the owner has moved on, and the next call opens anew.
 */
export function holdOrLetGo(
  owner: string,
  specs: readonly (ResourceSpec | undefined)[],
  isCurrent = () => true,
): Promise<HeldResources> {
  return holdResources(owner, specs).catch(async (error) => {
    if (isCurrent()) await holdResources(owner, []);
    throw error;
  });
}
