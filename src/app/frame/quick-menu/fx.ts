/*
 * Runs the command palette. The state holds the path of lists gone through, the query and perhaps
 * the slides it was opened for; events open it, move along the path, run an entry and close it.
 * That state counts only while the modal "commands" is open, so closing the modal is enough and
 * nothing has to be cleared. The subscriptions derive the list to show from the end of the path.
 */
import { commandToEvents } from "app/editor/commands/core";
import { isAsking, isModalOpen } from "app/frame/modal/core";
import type { QuickMenuListId } from "app/frame/quick-menu/core";
import { listOf } from "app/frame/quick-menu/lists";
import type { AppState } from "app/state";
import type { SlideId } from "model/types";
import { regEventDb, regEventFx } from "store/events";
import { isRegistered, type Read, regSub } from "store/subs";

interface QuickMenuState {
  readonly path: readonly QuickMenuListId[];
  readonly query: string;
  /** What it was opened for, in place of the selected slides. */
  readonly slides?: readonly SlideId[];
}

declare module "app/state" {
  interface AppState {
    /** Counts while the modal "commands" is open. */
    readonly quickMenu?: QuickMenuState;
  }
}

const FIRST_USE = "quick-menu-first-use";
const closed: QuickMenuState = { path: [], query: "" };

/**
 * What an earlier opening left in `quickMenu` is passed over while the modal is closed.
 */
const stateOf = (db: AppState) => (isModalOpen(db, "commands") && db.quickMenu) || closed;
/**
 * A new level starts with an empty query but keeps the slides that the palette was opened for.
 */
const atLevel = (db: AppState, path: QuickMenuState["path"]): AppState => ({
  ...db,
  quickMenu: { ...stateOf(db), path, query: "" },
});

/**
 * The style editor's subscription may not be registered, so that is asked before it is read.
 */
const isEditing = (read: Read) =>
  read("page/context") === "editor" &&
  read("document/loaded-id") !== undefined &&
  !read("document/read-only") &&
  !(isRegistered("style-editor/open") && read("style-editor/open"));

regEventFx("quick-menu/open", ({ db, read }, path, { slides, ...details } = {}) => {
  // Nothing opens without a workspace, in the player or over a question that waits for its answer.
  if (!read("workspace/current") || read("page/context") === "player" || isAsking(db)) return undefined;
  // The state is replaced as a whole, so slides from an earlier opening don't linger.
  return {
    db: { ...db, quickMenu: { path, query: "", slides } },
    "dispatch-after": [
      ["popover/close"],
      ["context-menu/close"],
      ["modal/open", "commands"],
      isEditing(read) ? ["slides/check-assignees"] : undefined,
    ],
    "analytics/track": ["quick-menu/opened", { ...details, list: path.at(-1) }],
  };
});

regEventFx("quick-menu/toggle", ({ db }, path) => ({
  dispatch: isModalOpen(db, "commands")
    ? ["quick-menu/close", { via: "keyboard" }]
    : ["quick-menu/open", path, { via: "keyboard" }],
}));

regEventFx("feature-flags/open", () => ({
  dispatch: ["quick-menu/open", ["dashboard", "sub-command/feature-flags"], { source: "help-menu" }],
}));

regEventDb("quick-menu/push", (db, list) => atLevel(db, [...stateOf(db).path, list]));

regEventFx("quick-menu/back", ({ db }) => {
  // From ["document", "sub-command/assign"] this goes back to ["document"], and from there the
  // next step closes the palette.
  const { path } = stateOf(db);
  return path.length > 1
    ? { db: atLevel(db, path.slice(0, -1)) }
    : { dispatch: ["quick-menu/close", { via: "keyboard", key: "escape" }] };
});

regEventFx("quick-menu/close", (_, { command, ...details } = {}) => ({
  "dispatch-after": [["modal/close", "commands"]],
  // Of a command with an id only its kind.
  "analytics/track": [
    "quick-menu/closed",
    { ...details, command: typeof command === "string" ? command : command?.[0] },
  ],
}));

regEventDb("quick-menu/set-query", (db, query) => ({ ...db, quickMenu: { ...stateOf(db), query } }));

// An entry without an event is translated from its id. One with `keepOpen` only sends its event;
// any other also closes the palette, and the closing is tracked with the command's id.
regEventFx("quick-menu/run", ({ read }, { id, event, keepOpen }) => {
  if (!event) return { "dispatch-after": commandToEvents(read, id) };
  if (keepOpen) return { dispatch: event };
  return { "dispatch-after": [["quick-menu/close", { via: "quick-menu", command: id }]], dispatch: event };
});

regEventFx("quick-menu/close-first-use-hint", () => ({ dispatch: ["preferences/dismiss-hint", FIRST_USE] }));

// Keys that hold on every page name the dashboard's list, which in the editor gives way to the editor's.
regSub("quick-menu/path", ({ select, read }) => {
  // The stored root only tells that there is a path; which root list shows is decided anew here.
  // In the editor ["dashboard", "sub-command/feature-flags"] becomes ["document",
  // "sub-command/feature-flags"].
  const [root, ...rest] = select((db) => stateOf(db).path);
  return root ? [isEditing(read) ? "document" : "dashboard", ...rest] : [];
});

regSub("quick-menu/list", (inputs) => listOf(inputs, inputs.read("quick-menu/path").at(-1)));
regSub("quick-menu/query", ({ select }) => select((db) => stateOf(db).query));
regSub("quick-menu/first-use", ({ read }) => !read("preferences/all").dismissedHints.includes(FIRST_USE));

// Slides named at the opening win over the targeted ones, even if that list is empty. Outside of
// editing there are none.
regSub("quick-menu/slide-ids", ({ select, read }) =>
  isEditing(read) ? (select((db) => stateOf(db).slides) ?? [...read("slides/target-ids")]) : [],
);
