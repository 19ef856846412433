import { isLive, type Keyspace, type Notification, type NotificationKind } from "api/objects";
import { ownObjects } from "app/account/auth";
import { marked, navigationFor, tabOf } from "app/collaboration/notifications/core";
import { type ObjectEntry, objectsOfKind } from "app/documents/objects/core";
import type { AppState } from "app/state";
import { type RouteState, routeParam } from "lib/router";
import { dispatch, regEventFx } from "store/events";
import type { AppEvent } from "store/registry";
import { readSub, regSub, watchSub } from "store/subs";

declare module "app/state" {
  interface AppState {
    /** A link to the notification settings has opened them in this page's life. */
    readonly notificationSettingsOpened?: boolean;
  }
}

declare module "store/registry" {
  interface Subs {
    /** The bell's number: of what is for the person, or of all where there are no tabs. */
    "notifications/unseen-count": [[], number];
  }
}

const RECEIVED_MS = 8000;
const SLACK_NOTICE_MS = 5000;

const inboxOf = (db: AppState): Keyspace => ["user-vspace", db.session.user?.userId ?? ""];

regSub("notifications/list", ({ read, select }, tab) => {
  if (tab) return read("notifications/list").filter((notification) => tabOf(notification) === tab);
  return objectsOfKind(select(ownObjects), "notification").toSorted((a, b) => b.sentAt - a.sentAt);
});

regSub("notifications/enabled", ({ read }) => !read("app/offline") && Boolean(read("user/account")?.inboxKey));

regSub("notifications/unseen-count", ({ read }) => {
  const tab = read("feature-flags/enabled", "auto-subscriptions") ? "user" : undefined;
  return read("notifications/list", tab).filter(({ seenAt }) => !seenAt).length;
});

regEventFx("notifications/mark", ({ db }, ids, mark) => {
  const changes = ids.flatMap((id): ObjectEntry[] => {
    const object = ownObjects(db)[id];
    if (!object || !isLive(object, "notification")) return [];
    const [was, is] = [object.data, marked(object.data, mark, db.sources.now())];
    return was.seenAt === is.seenAt && was.readAt === is.readAt ? [] : [["notification", id, is, object.meta]];
  });
  return changes.length > 0 ? { dispatch: ["objects/set", inboxOf(db), ...changes] } : undefined;
});

regEventFx("notifications/remove-item", ({ db }, id) => ({
  dispatch: ["objects/delete-many", inboxOf(db), ["notification", id]],
  "analytics/track": ["notifications/removed"],
}));

/** Of the thread that the address names already: to go there wouldn't open it again. */
function reopening(route: RouteState | undefined, { customAttributes }: Notification): AppEvent | undefined {
  const commentId = customAttributes.document?.commentId;
  return commentId && routeParam(route, "commentId") === commentId ? ["comments/open", commentId] : undefined;
}

regEventFx("notifications/notification-clicked", ({ db, read }, notification, source) => ({
  ...navigationFor(notification, read("window/size-class") === "phone"),
  "dispatch-n": [
    ["notifications/mark", [notification.id], "read"],
    source === "alert" ? ["alerts/close", "notifications/received"] : undefined,
  ],
  "dispatch-after": [reopening(db.route, notification)],
  "analytics/track": [
    "notifications/clicked",
    { kind: notification.customAttributes.type, location: db.route?.name, source },
  ],
}));

regEventFx("notifications/open-settings", ({ db }, route, outcome) => {
  if (db.notificationSettingsOpened) return undefined;
  const step = route === "notifications-preferences" ? "app-notifications" : "email-notifications";
  const type = outcome === "success" ? "slack-install-succeeded" : "slack-install-failed";
  return {
    db: { ...db, notificationSettingsOpened: true },
    "dispatch-n": [
      ["modal/open", "account-settings", { step }],
      outcome && ["alerts/show", { type, timeout: SLACK_NOTICE_MS }],
      outcome === "success" ? ["slack/fetch-status"] : undefined,
    ],
  };
});

/** A presentation or workspace that the person has opened is new to them no more. */
function seeInvitations(route: RouteState | undefined): void {
  const opened = new Map<NotificationKind, string | undefined>([
    ["document-share", routeParam(route, "documentId")],
    ["workspace-invite", routeParam(route, "workspaceId")],
  ]);
  const followed = readSub("notifications/list").filter(({ seenAt, customAttributes: { type, document } }) => {
    const id = type === "workspace-invite" ? document?.workspaceId : document?.documentId;
    return !seenAt && id !== undefined && opened.get(type) === id;
  });
  if (followed.length > 0) dispatch(["notifications/mark", followed.map(({ id }) => id), "seen"]);
}

/** Tells of what comes from now on, and keeps the count on the application's icon. Gives the way to stop. */
export function watchInbox(): () => void {
  const since = Date.now();
  const known = new Set(readSub("notifications/list").map(({ id }) => id));
  let toldId: string | undefined;
  const stopTelling = watchSub("notifications/list", [], (list) => {
    // An invitation goes when it is accepted on the page: the notice would lead to one that nobody knows any more.
    if (toldId && !list.some(({ id }) => id === toldId)) dispatch(["alerts/close", "notifications/received"]);
    // What an old copy on this device lacked is no news.
    const notification = list.find(({ id, sentAt, seenAt }) => !known.has(id) && !seenAt && sentAt >= since);
    for (const { id } of list) known.add(id);
    toldId = notification?.id ?? toldId;
    if (notification && readSub("popover/open-name") !== "notifications")
      dispatch(["alerts/show", { type: "notifications/received", notification, timeout: RECEIVED_MS }]);
  });
  const showCount = (count: number) => dispatch(["badge/set-count", count]);
  showCount(readSub("notifications/unseen-count"));
  const stopCounting = watchSub("notifications/unseen-count", [], showCount);
  seeInvitations(readSub("page/shown-route"));
  const stopSeeing = watchSub("page/shown-route", [], seeInvitations);
  return () => {
    stopSeeing();
    stopTelling();
    stopCounting();
  };
}
