import type { FlagValue } from "lib/flags/types";

export type { FlagValue };

/** Flag: the value of its variants, if it has any. A comment reads: what it switches on */
export interface FeatureFlags {
  /** The cookie that tells the website of a log-in */
  "website-login-indicator-cookie": undefined;
  "only-admins-edit-templates": undefined;
  /** Following a presentation by itself, and the inbox's second tab */
  "auto-subscriptions": undefined;
  "in-app-player-chin": undefined;
  "recorder-video-quality": undefined;
  "recorder-v2": undefined;
  /** Follow mode, and presence of those who view */
  "player-multipresenter": undefined;
  /** "Layout ideas" */
  "layout-suggestions": undefined;
  "key-layouts": undefined;
  /** Nobody asks */
  "key-layouts-search": undefined;
  "key-layouts-annotator": undefined;
  "focus-effect": undefined;
  "focus-effect-auto-grouping": undefined;
  /** Offers to group what looks like the group just made */
  "group-auto-detection": undefined;
  "colorable-logos": undefined;
  "slack-integration": undefined;
  "background-sync-error-handling": undefined;
  /** Backup files on the desktop */
  "background-autosave": undefined;
  "force-document-manager-persistence": undefined;
  "group-text-reflow": undefined;
  "own-braze-event-tracking": undefined;
  /** Also transparent fills and swatches */
  "advanced-color-picker": undefined;
  "more-layout-options": undefined;
  "fullstory-integration": undefined;
  "auto-updater-dialog": undefined;
  "advanced-analytics-mvp": undefined;
  /** Read-only people follow by snapshots */
  "document-manager-switchover": undefined;
  trash: undefined;
  "editor-source-field": undefined;
  "workspace-sidebar-reorg": undefined;
  "move-create-presentation-cta": undefined;
  "shapes-shrink-text-to-fit": undefined;
  "disable-text-reflow": undefined;
  "invite-members-ab-test": "a" | "b";
  "template-search": undefined;
  "remove-image-background": undefined;
  "onboarding-v2": undefined;
  "block-reveal": undefined;

  "screen-share": undefined;
  /** Playing without controls */
  "video-options": undefined;
  "pptx-embedded-fonts": undefined;
}

export type FlagName = keyof FeatureFlags;

export type FlagStatus = "release-candidate" | "looking-for-feedback" | "experimental" | "do-not-use";

export interface FlagDefinition {
  readonly name: FlagName;
  readonly title: string;
  readonly doc: string;
  readonly team: { readonly name: string; readonly icon: string };
  /** "2022-03-24" */
  readonly createdAt: string;
  readonly status: FlagStatus;
}

export type FlagLayer = { readonly [Name in FlagName]?: FlagValue };

/** A higher layer's value takes the place of a lower one's: runtime, session, local, remote. */
export interface FlagLayers {
  readonly merged: FlagLayer;
  readonly flags: FlagLayer;
  readonly localOverrides: FlagLayer;
  readonly sessionOverrides: FlagLayer;
  readonly runtimeOverrides: FlagLayer;
}
