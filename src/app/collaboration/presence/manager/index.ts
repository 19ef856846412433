import type { DocumentPresence, SlidePresence } from "api/realtime";
import { currentPlace, isOnCanvas } from "app/collaboration/presence/core";
import { createPresenceManager } from "app/collaboration/presence/manager/create";
import { windowRealtime } from "app/documents/sync/realtime";
import { logger } from "lib/logging";
import { getResource, type Opener, type ResourceId, type ResourceSpec, resourceKey } from "lib/resource-proxy";
import type { DocumentId, SlideId } from "model/types";
import { dispatch } from "store/events";
import { getState } from "store/state";

export type { PresenceManager } from "app/collaboration/presence/manager/create";

const log = logger("app/collaboration/presence/manager", "sync");
const CLEARING_DELAY = 5000;

export const openPresenceManager: Opener<"presence-manager"> = async ([, ...scope], { autoStart = true }) => {
  const manager = createPresenceManager(windowRealtime(), scope, {
    onChange: (state) => dispatch(["presence/changed", scope, state]),
    onStop: () => dispatch(["presence/changed", scope, undefined]),
  });
  if (autoStart) manager.start();
  return manager;
};

export type PresenceUpdate = { readonly silent?: boolean } & (
  | { readonly scope: "document"; readonly id: DocumentId; readonly updates: DocumentPresence }
  | { readonly scope: "slide"; readonly id: readonly [DocumentId, SlideId]; readonly updates: SlidePresence }
);

/** The one way to tell the others something. Does nothing while the manager is not open; `silent: false` then warns. */
export function putUpdates({ scope, id, updates, silent = true }: PresenceUpdate): void {
  const resourceId = ["presence-manager", scope, id] as ResourceId<"presence-manager">;
  try {
    const manager = getResource(resourceId);
    if (!manager) throw new Error("It was never opened");
    manager.putUpdates(updates);
  } catch (error) {
    if (!silent)
      log.warn(
        `Attempted to put updates to non-existing or closed PresenceManager:${resourceKey(resourceId)}\n${error}`,
      );
  }
}

/** The slide's first, then the document's; one whose ids are missing is left out. */
export function presenceResources({
  documentId,
  slideId,
  opts,
}: {
  readonly documentId?: DocumentId;
  readonly slideId?: SlideId;
  readonly opts?: { readonly autoStart?: boolean };
}): readonly ResourceSpec<"presence-manager">[] {
  if (!documentId) return [];
  const ofDocument = { id: ["presence-manager", "document", documentId], opts } as const;
  return slideId ? [{ id: ["presence-manager", "slide", [documentId, slideId]], opts }, ofDocument] : [ofDocument];
}

/** Tells it to the others on the slide that this window shows. */
export function putUpdatesHere(updates: SlidePresence): void {
  const id = currentPlace(getState());
  if (id) putUpdates({ scope: "slide", id, updates });
}

/** A pointer-move handler that tells where the person points: over the slide, and once more on leaving it. */
export function cursorReporter(
  canvasRect: () => Pick<DOMRect, "left" | "top" | "width"> | undefined,
): (event: Pick<PointerEvent, "clientX" | "clientY">) => void {
  let wasInside = false;
  return ({ clientX, clientY }) => {
    const rect = canvasRect();
    if (!rect?.width) return;
    const cursor = [(clientX - rect.left) / rect.width, (clientY - rect.top) / rect.width] as const;
    const isInside = isOnCanvas(cursor);
    if (isInside || wasInside) putUpdatesHere({ cursor });
    wasInside = isInside;
  };
}

const clearings = new Map<string, ReturnType<typeof setTimeout>>();

/** Clears the key 5 s after the last call that gave it a value: others must not be left with half a gesture. */
export function clearPresenceLater({
  key,
  value,
  documentId,
  slideId,
}: {
  readonly key: keyof SlidePresence;
  readonly value: object | undefined;
  readonly documentId: DocumentId;
  readonly slideId: SlideId;
}): void {
  if (Object.keys(value ?? {}).length === 0) return;
  const name = [key, documentId, slideId].join();
  function clear(): void {
    clearings.delete(name);
    putUpdates({ scope: "slide", id: [documentId, slideId], updates: { [key]: undefined } });
  }
  clearTimeout(clearings.get(name));
  clearings.set(name, setTimeout(clear, CLEARING_DELAY));
}
