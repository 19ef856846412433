/**
 * Holds the words for the state of saving: done, offline, failed, stopped, or with changes set
 * aside. Where a kept and an unkept text stand side by side, the first promises that the changes
 * are on this device and the second asks to keep the window open, so the choice must follow
 * whether they were really stored. `{title}` is filled by `translator`: with "Plan",
 * "sync/set-aside-refused" reads: A change to “Plan” was not accepted. A value left out would be
 * written as "undefined", which the derived parameter types guard against. `#[break]` and
 * `#[link]` have no braces and pass through unchanged.
 */
export const sync = {
  "sync/saved": "All changes are saved",

  "sync/offline": "You are offline",
  "sync/offline-kept":
    "Your changes are kept on this device and sent when you are back.#[break]If your connection works, see the #[link].",
  "sync/offline-unkept":
    "Keep this window open: your changes are sent when you are back.#[break]If your connection works, see the #[link].",
  "sync/status-page": "service status",

  "sync/failed-slow": "Ostrel is slow to answer",
  "sync/failed-server": "Ostrel can’t save right now",
  "sync/failed-session": "Your session has ended",
  "sync/failed-access": "You may no longer change this",
  "sync/failed-size": "This is too large to save",
  "sync/failed-other": "Your changes are not synced",
  "sync/kept": "Your changes are kept on this device and sent as soon as possible.",
  "sync/unkept": "Keep this window open until your changes are sent.",
  "sync/kept-log-in": "Your changes are kept on this device. Reload and log in to send them.",
  "sync/reload": "Reload",

  "sync/prompt-title": "Sync has stopped",
  "sync/prompt-what": "For a while now your changes have not reached Ostrel, and you don’t see those of others.",
  "sync/prompt-next": "Your changes are kept on this device.#[break]Reload to send them.",

  "sync/untitled": "Untitled",
  "sync/set-aside-refused": "A change to “{title}” was not accepted",
  "sync/set-aside-cleared": "Your latest changes to “{title}” can’t be sent",
  "sync/set-aside-not-stored": "Your latest changes to “{title}” are not saved",
  "sync/backup-written": "Your version is in a backup file. “Recover backup…” in the File menu opens it.",
  "sync/backup-offered": "Download a backup to keep your version. To open it again, drop it on your own presentations.",
  "sync/download-backup": "Download backup",

  "sync/write-failed": "That change could not be saved. Reload and try again.",
  "sync/resync-failed": "The presentation could not be brought up to date. Try again in a moment.",
  "sync/create-failed": "The presentation could not be created. Try again in a moment.",
} as const;
