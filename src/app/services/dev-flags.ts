import type { FlagStatus } from "app/services/feature-flags/core";
import { isPlainObject } from "lib/equal";
import { stored } from "lib/storage/local";
import { getState } from "store/state";

/** Switches of this browser, off unless a developer turns them on: what it does */
export interface DevFlags {
  "log-block-resize": boolean;
  "no-snapping": boolean;
  /** Boxes in place of blocks */
  "dummy-blocks": boolean;
  "layer-inspector": boolean;
  "no-slide-rendering": boolean;
  "no-theme-styles": boolean;
  /** Handles on custom shapes */
  "path-handles": boolean;
  "theme-builder": boolean;
  /** Drafts in the gallery */
  "unpublished-templates": boolean;
  "no-slide-wait": boolean;
  /** No trace of events in the console */
  "quiet-events": boolean;
  /** Managers don't register with it: what a closed one has not sent waits until it is opened again */
  "no-sync-supervisor": boolean;

  /** Pictures are not loaded */
  "images-disabled": boolean;
  /** The list of layers in the design panel */
  "show-layers": boolean;
  /** More marks around selected blocks */
  "block-overlay": boolean;
}

export type DevFlagName = keyof DevFlags;

export const devFlags: readonly {
  readonly name: DevFlagName;
  readonly label: string;
  readonly description?: string;
  readonly status?: FlagStatus | "deprecated";
  /** Takes effect after reloading. */
  readonly persistent?: boolean;
}[] = [
  { name: "log-block-resize", label: "Log block resizing" },
  { name: "no-snapping", label: "No snapping" },
  { name: "dummy-blocks", label: "Dummy blocks", description: "Boxes in place of blocks" },
  { name: "layer-inspector", label: "Layer inspector" },
  { name: "no-slide-rendering", label: "No slide rendering" },
  { name: "no-theme-styles", label: "No theme styles" },
  { name: "path-handles", label: "Path handles", description: "Handles on custom shapes" },
  { name: "theme-builder", label: "Theme builder" },
  { name: "unpublished-templates", label: "Unpublished templates", description: "Drafts in the gallery" },
  { name: "no-slide-wait", label: "Don't wait for a missing slide" },
  { name: "quiet-events", label: "Quiet events", description: "No trace of events in the console", persistent: true },
  { name: "no-sync-supervisor", label: "No sync supervisor", description: "Nothing is sent in the background" },
  { name: "images-disabled", label: "Don't load pictures" },
  { name: "show-layers", label: "Show layers", description: "The list of layers in the design panel" },
  { name: "block-overlay", label: "Block overlay", description: "More marks around selected blocks" },
];

export const storedDevFlags = stored("ostrel/dev-flags", (value): value is Partial<DevFlags> => isPlainObject(value));

export function isEnabled(flag: DevFlagName): boolean {
  return getState().devFlags[flag] === true;
}
