import type { EffectId } from "store/effects";
import type { EventId } from "store/events";
import type { SubId } from "store/subs";

/** Declared names that nothing handles yet: using one warns and does nothing. The lists only shrink. */
// biome-ignore format: written by a script
export const pending: {
  readonly events: readonly EventId[];
  readonly effects: readonly EffectId[];
  readonly subs: readonly SubId[];
} = {
  events: [
    "account-settings/delete-account",
    "dev-panel/inspect-entity",
    "dev-panel/select-tab",
    "dev-panel/toggle",
    "dev-panel/toggle-minimized",
    "document/remote-changed",
    "fonts/upload-failed",
    "fonts/upload-processed",
    "fonts/upload-started",
    "importer/import-pptx",
    "importer/reset",
    "library/cancel-rename",
    "library/cancel-upload",
    "library/choose-upload-files",
    "library/delete-asset",
    "library/rename",
    "library/start-rename",
    "library/upload-changed",
    "library/upload-files",
    "pdf/export",
    "pptx/export",
    "pptx/export-finished",
    "slack/disconnect",
    "slack/fetch-status",
    "slack/install",
    "subscriptions/subscribe",
    "subscriptions/unsubscribe",
    "suggestions/apply-layout",
    "suggestions/closed",
    "suggestions/failed",
    "suggestions/opened",
    "suggestions/previewed",
    "suggestions/received",
    "suggestions/send-feedback",
    "workspace/fetch-editors",
    "workspace/invite-editor",
  ],
  effects: [
    "pptx/write-file",
    "suggestions/append-feedback",
    "suggestions/create-feedback-document",
  ],
  subs: [
    "dev-panel/state",
    "font-upload/state",
    "importer/state",
    "library/items",
    "library/renaming",
    "library/uploads",
    "slack/status",
    "subscriptions/list",
    "subscriptions/subscribed",
    "suggestions/current",
    "suggestions/feedback-folder-id",
    "suggestions/runs",
    "workspace/invitations",
    "workspace/invite-status",
    "workspace/settings",
  ],
};
