/*
 * Shapes the state of a moment into what the trackers send. One part describes the person, with
 * workspaces and support chat options, for identifying; another joins an event's own properties
 * with its surroundings and decides which integrations the collection service may pass it to. The
 * rest builds the context entities that go with the collector's events. All of it works from the
 * Moment it is given, so a tracker that loaded late still reports the state in which the event
 * happened.
 */
import type { UserInfo, Workspace } from "api/objects";
import type { ListedWorkspace } from "app/dashboard/workspace";
import { displayVersion } from "app/frame/update/version";
import type { AnalyticsEvent, Properties } from "app/services/analytics/core";
import { directReceivers, MESSAGING_EVENTS, SUPPORT_CHAT_EVENTS } from "app/services/analytics/routing";
import type { Moment } from "app/services/analytics/services/types";
import type { AppState } from "app/state";
import type { ContextEntity } from "lib/collector";
import { domain } from "lib/text/email";
import { capitalize } from "lib/text/string";

/**
 * The lists overlap: an owner who is no guest is in both owned and member. A workspace counts as
 * pro only when its details are in byId, since the plan is read from there.
 */
function memberships({ db, workspaces }: Moment) {
  const ids = (isWanted: (workspace: ListedWorkspace) => boolean) =>
    workspaces.filter(isWanted).map(({ workspaceId }) => workspaceId);
  return {
    owned: ids(({ role }) => role === "owner"),
    member: ids(({ guest }) => !guest),
    guest: ids(({ guest }) => guest),
    pro: ids(({ workspaceId }) => db.workspaces.byId[workspaceId]?.plan === "pro"),
  };
}

/**
 * Undefined when no workspace is chosen, and also when the chosen one has no entry in byId.
 */
function currentWorkspace({ workspaces }: AppState): Workspace | undefined {
  return workspaces.currentId === undefined ? undefined : workspaces.byId[workspaces.currentId];
}

function groupPayload({ workspaceId, name, plan, members, createdAt }: Workspace) {
  // createdAt has to be a valid date, as toISOString throws a RangeError on others.
  return { id: workspaceId, traits: { name, plan, members, createdAt: new Date(createdAt).toISOString() } };
}

function supportChatOptions(moment: Moment, user: UserInfo) {
  const { config } = moment.db;
  const { owned, member, guest, pro } = memberships(moment);
  const options = {
    hideDefaultLauncher: true,
    Env: config.intercom_env,
    ...(config.platform_group === "desktop" && { "Desktop App installed": true }),
    "Workspace Member": member.length,
    "Workspace Owner": owned.length,
    "Workspace Guest": guest.length,
    "Workspace Pro": pro.length,
  };
  // Without the setting, or without hashes for this person, the options go out with no hash at
  // all.
  const hashes = config["intercom-identity-verification"] ? user.chatHashes : undefined;
  if (!hashes) return { Intercom: options };
  // The hash's place depends on the platform: beside the options under a lower-case key on iOS,
  // inside them as userHash on Android and as user_hash elsewhere.
  if (config.platform === "ios") return { Intercom: options, intercom: { user_hash: hashes.ios } };
  return {
    Intercom: {
      ...options,
      ...(config.platform === "android" ? { userHash: hashes.android } : { user_hash: hashes.web }),
    },
  };
}

export function identifyPayload(moment: Moment, user: UserInfo) {
  const { db, sessionId } = moment;
  const { owned, member, guest, pro } = memberships(moment);
  const current = currentWorkspace(db);
  // Comparing by identity works because the current workspace comes from the same byId. With a, b
  // and c, and b current, the groups are sent as c, a, b.
  const others = Object.values(db.workspaces.byId).filter((workspace) => workspace !== current);
  return {
    id: user.userId,
    traits: {
      name: user.name,
      email: user.email,
      domain: domain(user.email),
      "app-platform": capitalize(db.config.platform_group),
      "release-stage": db.config.release_stage,
      "workspace-ownership": owned,
      "workspace-membership": member,
      "guest-membership": guest,
      "workspace-ownership-count": owned.length,
      "workspace-membership-count": member.length,
      "workspace-guest-count": guest.length,
      "pro-workspace-membership-count": pro.length,
    },
    options: {
      context: { app: { version: displayVersion(db.config.version) }, device: { id: db.sources.clientId } },
      integrations: {
        FullStory: false,
        Amplitude: { session_id: sessionId },
        ...(db.config.intercom ? supportChatOptions(moment, user) : {}),
      },
    },
    // The service takes the last group for the person's present one.
    groups: [...others.reverse(), ...(current ? [current] : [])].map(groupPayload),
  };
}

function surroundings({ db, sessionId }: Moment, properties: Properties): Properties {
  // An event that names its own workspace gets no name, plan or features from the current one,
  // which may be a different workspace.
  const workspace = properties.workspaceId ? undefined : currentWorkspace(db);
  return {
    platformGroup: db.config.platform_group,
    buildNumber: db.config.ci_build_number,
    route: db.route?.name,
    sessionId,
    clientId: db.sources.clientId,
    documentId: properties.documentId ?? db.document?.id,
    workspaceId: properties.workspaceId ?? db.workspaces.currentId,
    ...(workspace && {
      workspaceName: workspace.name,
      workspacePlan: workspace.plan,
      workspaceFeatures: workspace.features,
    }),
  };
}

export function trackPayload(moment: Moment, [name, given = {}]: AnalyticsEvent) {
  const { db, sessionId } = moment;
  const direct = directReceivers(moment, name);
  // What the event says itself wins over the surroundings.
  const properties = { ...surroundings(moment, given), ...given };
  const groupId = String(properties.workspaceId ?? "");
  // Only joining a workspace brings a group along, and only when that workspace is already in the
  // state.
  const joined = name === "workspace/joined" ? db.workspaces.byId[groupId] : undefined;
  // The Appboy and Intercom switches keep an event from arriving twice: each is on only for events
  // of its list that we don't deliver directly. In the mobile shell Appboy stays off in any case.
  return {
    name,
    properties,
    options: {
      context: { groupId },
      integrations: {
        Amplitude: { session_id: sessionId },
        Appboy: !db.config["mobile-shell"] && !direct.messaging && MESSAGING_EVENTS.has(name),
        Intercom: !direct.chat && SUPPORT_CHAT_EVENTS.has(name),
      },
    },
    group: joined && groupPayload(joined),
  };
}

export function appMetaContext(moment: Moment, properties: Properties = {}): ContextEntity {
  // Keeps the three leading numbers: "4.12.0-beta.3" becomes "4.12.0". A version of another form
  // gives undefined.
  const appVersion = /^\d+\.\d+\.\d+/.exec(moment.db.config.version)?.[0];
  // Of the event's properties only documentId and workspaceId have an effect here.
  return ["entities/app-meta", "1-0-2", { ...surroundings(moment, properties), appVersion }];
}

export function userContext(moment: Moment, { userId, name, email }: UserInfo): ContextEntity {
  return ["entities/app-user", "1-0-0", { userId, name, email, ...memberships(moment) }];
}

/** How an action was started, when the event says so. */
export function triggerContexts({ method, source, input, position }: Properties = {}): readonly ContextEntity[] {
  const data = { method, source, input, position };
  // One known value is enough for the entity, and the others then stay undefined in it; with none
  // there is no entity.
  return Object.values(data).some((value) => value !== undefined) ? [["entities/trigger", "1-0-3", data]] : [];
}
