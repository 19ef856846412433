import { regEventDbIn, slice } from "app/events";
import type { AppState } from "app/state";
import { regEventFx } from "store/events";
import { regSub } from "store/subs";

const regUpdateDb = regEventDbIn(slice("update"));

// While an update waits, the shell looks for a newer one every minute. Whoever has chosen "Later" hears of that only.
regUpdateDb("auto-updater/checking-for-update", (db) =>
  db.waitingVersion ? db : { shown: true, status: "checking-for-update", progress: 0 },
);

// Progress comes many times a second: once closed, the notice stays closed until the download is done.
regUpdateDb("auto-updater/download-progress", (db, { percent }) => ({
  ...db,
  shown: db.shown || db.status !== "download-progress",
  status: "download-progress",
  progress: percent,
}));

regUpdateDb("auto-updater/update-downloaded", (db, { version }) =>
  db.waitingVersion === version
    ? db
    : { shown: true, status: "update-downloaded", progress: 100, waitingVersion: version },
);
regUpdateDb("auto-updater/update-not-available", () => ({ shown: true, status: "update-not-available", progress: 0 }));

regUpdateDb("update-dialog/close", (db) => ({ ...db, shown: false }));
regUpdateDb("update-banner/close", (db) => ({ ...db, shown: false }));

const forgetWaiting = (db: AppState): AppState => ({ ...db, update: { ...db.update, waitingVersion: undefined } });

regEventFx("update-dialog/check", ({ db }) => ({
  db: forgetWaiting(db),
  "shell/send": ["auto-updater/check-for-updates"],
}));
regEventFx("update-dialog/install", () => ({ "shell/send": ["auto-updater/quit-and-install"] }));

regEventFx("app-update/simulate-available", ({ db }) => ({
  db: forgetWaiting(db),
  dispatch: ["auto-updater/update-downloaded", { version: db.config.version }],
}));

regSub("update-dialog/status", ({ select }) => select((db) => db.update.status));
regSub("update-dialog/progress", ({ select }) => select((db) => db.update.progress));

// The flag chooses which of the two tells of an update.
regSub(
  "update-dialog/shown",
  ({ select, read }) => select((db) => db.update.shown) && read("feature-flags/enabled", "auto-updater-dialog"),
);
regSub(
  "update-banner/shown",
  ({ select, read }) => select((db) => db.update.shown) && !read("feature-flags/enabled", "auto-updater-dialog"),
);
