// One entry for each area. Its file in "modules/areas" imports all that registers its handlers and views.
import "modules/areas/ground";
import { type Area, declareAreas } from "store/areas";

/**
 * A name that ends in a slash stands for a family of names, one without it for a single name. Each
 * load is a function, so import() fetches nothing until it is called. A module is evaluated once
 * however many areas import it, so areas that overlap don't register the same view twice.
 */
const areas = {
  "account-settings": {
    load: () => import("modules/areas/account-settings"),
    names: ["account-settings", "account-settings/"],
  },
  slack: {
    // The account settings import this same module. With an entry of its own, "slack/" can be
    // served without the settings dialog and the filing handlers.
    load: () => import("app/account/settings/slack"),
    names: ["slack/"],
  },
  library: {
    load: () => import("modules/areas/library"),
    names: ["library/"],
  },
  "font-upload": {
    load: () => import("modules/areas/font-upload"),
    names: ["font-upload", "font-upload/", "fonts/"],
  },
  members: {
    // The invitation is written out because the "workspace/" family is listed under the workspace
    // area, which the members area imports as well.
    load: () => import("modules/areas/members"),
    names: ["members/", "workspace/invite-editor"],
  },
  "workspace-settings": {
    load: () => import("modules/areas/workspace-settings"),
    names: ["workspace-settings/"],
  },
  calls: {
    load: () => import("modules/areas/calls"),
    names: ["live-collab/", "live-session/", "camera-error"],
  },
  "chart-snapshots": {
    // The "charts/" names are divided: this one is here, "charts/insert-chart" and
    // "charts/replace-data" are under charts. The bare family in either list would take in the
    // names of the other.
    load: () => import("modules/areas/chart-snapshots"),
    names: ["charts/snapshot"],
  },
  backups: {
    load: () => import("app/documents/backups/restore"),
    names: ["documents/recover-backup"],
  },
  "chart-sources": {
    load: () => import("modules/areas/chart-sources"),
    names: [
      ...["chart-popover", "chart-popover/", "spreadsheet-importer", "spreadsheet-importer/"],
      ...["integrations/", "google-analytics/", "chartmogul/", "google/"],
    ],
  },
  charts: {
    load: () => import("modules/areas/charts"),
    names: ["chart/", "charts/insert-chart", "charts/replace-data", "data-workbench/"],
  },
  suggestions: {
    load: () => import("modules/areas/suggestions"),
    names: ["suggestions/"],
  },
  tables: {
    load: () => import("modules/areas/tables"),
    names: ["table/"],
  },
  "comment-panel": {
    // No name leads here, so the area has to be asked for by its key. The "comments/" family is
    // listed under the comments area, which this one imports before it adds the panel.
    load: () => import("modules/areas/comment-panel"),
    names: [],
  },
  comments: {
    load: () => import("modules/areas/comments"),
    names: ["comments/"],
  },
  dashboard: {
    // The "dashboard/" family is listed under filing, so that the editor can use those names
    // without bringing in the routes of the dashboard page.
    load: () => import("modules/areas/dashboard"),
    names: [],
  },
  "changed-access": {
    load: () => import("app/frame/page/lifecycle/changed-access"),
    names: ["document-access/"],
  },
  "document-actions": {
    // Written out in full because both beginnings are shared: "documents/recover-backup" is listed
    // under backups, "document/rename" under filing and "document/leave" under editor.
    load: () => import("app/documents/actions/fx"),
    names: ["documents/open", "documents/opening", "documents/duplicate", "document/duplicate"],
  },
  downloads: {
    load: () => import("modules/areas/downloads"),
    names: ["pdf/", "downloads/"],
  },
  "export-incentive": {
    load: () => import("modules/areas/export-incentive"),
    names: ["export-incentive"],
  },
  "pptx-export": {
    load: () => import("modules/areas/pptx-export"),
    names: ["pptx/"],
  },
  editor: {
    // Some of these cross families. "table/set-count" is here while "table/" is under tables, and
    // "slides/leave-deleted" is under undo although "slides/" is here. Check the other lists
    // before widening a name to its family.
    load: () => import("modules/areas/editor"),
    names: [
      "editor/",
      "option-panels/",
      "color-picker/",
      "key-layouts/update-slide-layout",
      "design-panel/",
      "table/set-count",
      "interaction/",
      "canvas/",
      "swap/",
      "layers/",
      "links/",
      "embed/fetch-link-metadata",
      "arrange/",
      "paste/",
      "clipboard/paste",
      "slides/",
      "document/leave",
    ],
  },
  "editor-views": {
    load: () => import("modules/areas/editor-views"),
    names: [],
  },
  icons: {
    load: () => import("components/kit/icon/further-drawings"),
    names: [],
  },
  undo: {
    load: () => import("app/documents/undo/events"),
    names: ["history/", "slides/leave-deleted"],
  },
  filing: {
    // "workspace/leave" stands under filing-dialogs too, which imports this area and adds the
    // dialogs. The spreads merely group the names by line; the result is one flat list.
    load: () => import("modules/areas/filing"),
    names: [
      ...["dashboard/", "folder-picker/", "preferences/", "subscriptions/", "public-profile/", "workspace/leave"],
      ...["document/rename", "document/start-renaming", "document/stop-renaming", "document/copy-link"],
      ...["share/link-copied", "share-link/leave", "workspace/leave-as-guest", "workspace/leave-ended"],
    ],
  },
  trash: {
    load: () => import("modules/areas/trash"),
    names: ["trash/"],
  },
  "filing-dialogs": {
    // Most of these also fall within "dashboard/" under filing. They are repeated here because
    // they need the dialogs as well as the handlers. A new dialog of this kind needs its name in
    // this list.
    load: () => import("modules/areas/filing-dialogs"),
    names: [
      ...["dashboard/move-presentation-modal", "dashboard/move-folder-modal", "dashboard/move-confirmation-modal"],
      ...["dashboard/offline-move-modal", "dashboard/change-workspace-modal", "dashboard/name-modal"],
      ...["dashboard/guest-create-workspace-modal", "workspace/leave", "members/remove-guest-access"],
      ...["dashboard/overruled", "dashboard/bring-home"],
    ],
  },
  inbox: {
    load: () => import("modules/areas/inbox"),
    names: ["notifications/", "slack-install-succeeded", "slack-install-failed"],
  },
  media: {
    // The "editor/" names here also fall within the family listed under editor. They are written
    // out because their handlers are in modules that the media area imports, not the editor area.
    // Loading media brings the editor area along, so the reverse dependency would make a circle.
    load: () => import("modules/areas/media"),
    names: [
      "media/",
      "media-picker",
      "media-picker/",
      "media-search/",
      "media-drag/",
      "asset/",
      "video/",
      "video-upload/",
      "upload-indicator/",
      "image/detect-focal-point",
      "editor/reset-proportions",
      "editor/insert-embed",
      "editor/resolve-embed",
      "editor/embed-resolved",
      "editor/embed-failed",
      "editor/load-picture",
      "editor/insert-image",
      "editor/insert-library-video",
      "editor/set-image",
      "editor/replace-image",
      "paste/image-at",
    ],
  },
  outline: {
    load: () => import("modules/areas/outline"),
    names: ["outline/"],
  },
  pickers: {
    // The bare "sticker-picker" is the name under which the view is registered; the one with a
    // slash covers the names below it. Neither includes the other, so both are listed.
    load: () => import("modules/areas/pickers"),
    names: [
      "shape-picker/",
      "sticker-picker",
      "sticker-picker/",
      "table-size-picker/",
      "embed-popover/",
      "embed/open-popover",
    ],
  },
  importer: {
    // "pptx-importer" doesn't begin with "pptx/", so the family of the exporter doesn't take it
    // in.
    load: () => import("modules/areas/importer"),
    names: ["importer/", "pptx-importer", "pptx-imported"],
  },
  presenting: {
    load: () => import("modules/areas/presenting"),
    names: ["presenting/", "viewer/", "reader/"],
  },
  sharing: {
    // The "share-link/" names are written out because "share-link/leave" is listed under filing,
    // which works without the share dialog.
    load: () => import("modules/areas/sharing"),
    names: [
      ...["sharing/", "share-dialog/", "public-link/", "managed-link/", "managed-links/"],
      ...["share-link/fetch", "share-link/fetched", "share-link/create", "share-link/created"],
      ...["share-link/set-privilege", "share-link/revoke", "share-link/unrevoke"],
      ...["presentation-analytics/copy-link", "presentation-analytics/load-views"],
    ],
  },
  "folder-sharing": {
    load: () => import("modules/areas/folder-sharing"),
    names: ["shared-folder/", "share-folder"],
  },
  "viewer-events": {
    // The "presentation-analytics/" names are spread over three areas. Tracking has its own small
    // one, so that recording a visit doesn't load the share dialog or the analytics modals.
    load: () => import("app/sharing/presentation-analytics/tracking"),
    names: ["presentation-analytics/track", "presentation-analytics/store-session"],
  },
  "viewer-analytics": {
    load: () => import("modules/areas/viewer-analytics"),
    names: ["presentation-analytics/open", "presentation-analytics/close-modal", "views-modal/"],
  },
  talk: {
    load: () => import("modules/areas/talk"),
    names: ["multipresenter/", "speaker-view/"],
  },
  studio: {
    load: () => import("modules/areas/studio"),
    names: ["clip/", "take/"],
  },
  styles: {
    load: () => import("modules/areas/styles"),
    names: ["styles/", "style-editor/", "text-style/"],
  },
  workspace: {
    load: () => import("modules/areas/workspace"),
    names: ["workspace/", "workspace-created", "onboarding/", "welcome-screen/action"],
  },
  "quick-menu": {
    load: () => import("modules/areas/quick-menu"),
    names: ["quick-menu/", "feature-flags/open", "commands"],
  },
  templates: {
    // The families with a slash are here, while the bare "template-picker" and "template-details"
    // are under template-gallery. Handlers can thus run without the gallery's views being fetched.
    load: () => import("modules/areas/templates"),
    names: ["templates/", "template-details/", "template-picker/", "document/create-from-template"],
  },
  "template-dialogs": {
    load: () => import("modules/areas/template-dialogs"),
    names: ["create-template", "convert-template", "template-created"],
  },
  "template-gallery": {
    load: () => import("modules/areas/template-gallery"),
    names: ["template-picker", "template-details"],
  },
  "template-generator": {
    load: () => import("modules/areas/template-generator"),
    names: ["template-generator/"],
  },
  "template-diagnostics": {
    load: () => import("app/templates/diagnostics/subs"),
    names: [],
  },
  "slide-picker": {
    load: () => import("modules/areas/slide-picker"),
    names: ["slide-picker", "slide-picker/"],
  },
  text: {
    load: () => import("modules/areas/text"),
    names: ["text-editor/", "speaker-notes/"],
  },
  "version-history": {
    load: () => import("modules/areas/version-history"),
    names: ["version-history", "version-history/"],
  },
} satisfies Record<string, Area>;

/**
 * Gives the store the keys above as a type, so a misspelt area can be caught when compiling. This
 * works because "satisfies" checks the entries without widening the keys to string, as a type
 * annotation would.
 */
declare module "store/areas" {
  interface Areas extends Record<keyof typeof areas, true> {}
}

// Runs as soon as this module is evaluated, and has to stay below the table, which can't be read
// before its declaration.
declareAreas(areas);
