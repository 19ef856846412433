/*
 * Links the support chat's widget with the store: its unread count comes in as events, and
 * commands go out through one effect. Whoever adds the widget calls connectSupportChat afterwards;
 * until then, or while offline, a request for support opens a mail instead.
 */
import { regEventDbIn, slice } from "app/events";
import { regFx } from "store/effects";
import { dispatch, regEventFx } from "store/events";
import { regSub } from "store/subs";

type Widget = (command: string, ...args: unknown[]) => void;

/**
 * Looked up at each use, as the widget may come into the page later than this module.
 */
const widget = () => (window as { Intercom?: Widget }).Intercom;

/** For whoever has put the chat's widget into the page; without it, support is a mail. */
export function connectSupportChat(): void {
  const call = widget();
  if (!call) return;
  call("onUnreadCountChange", (count: number) => dispatch(["support-chat/set-unread-count", count]));
  dispatch(["support-chat/connected"]);
}

const regChatDb = regEventDbIn(slice("supportChat"));
regChatDb("support-chat/connected", (db) => ({ ...db, connected: true }));
// Zero is stored as undefined, so 3 stays 3 and 0 reads as no count.
regChatDb("support-chat/set-unread-count", (db, count) => ({ ...db, unreadCount: count > 0 ? count : undefined }));

// Without the widget the command is dropped.
regFx("support-chat/call", (command) => widget()?.(...command));

regEventFx("support/contact", ({ db, read }, message) => {
  if (read("support-chat/available")) return { "support-chat/call": message ? ["showNewMessage", message] : ["show"] };
  // Encoded so that a "&" or a space in the message can't cut the address short: "a & b" becomes
  // "a%20%26%20b".
  const body = message ? `?body=${encodeURIComponent(message)}` : "";
  return { "window/open": `mailto:${db.config["support-email"]}${body}` };
});

regEventFx("support-chat/start-tour", (_, tourId, details) => ({
  "support-chat/call": ["startTour", tourId],
  "analytics/track": ["support-chat/tour-started", { tourId, ...details }],
}));

regSub("support-chat/available", ({ select }) => select((db) => db.supportChat.connected && db.online));
regSub("support-chat/unread-count", ({ select }) => select((db) => db.supportChat.unreadCount));
