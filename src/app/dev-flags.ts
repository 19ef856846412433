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

  /** Pictures are not loaded */
  "images-disabled": boolean;
  /** The list of layers in the design panel */
  "show-layers": boolean;
  /** More marks around selected blocks */
  "block-overlay": boolean;
}

export type DevFlagName = keyof DevFlags;
