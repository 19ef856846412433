// Who listens to which channel. It lives in memory: after a restart clients connect again and pull.
import type { ChannelName, ChannelSubject, PresenceMember, ServerFrame, SubscriptionRefusal } from "api/realtime";
import { type Backend, perBackend } from "backend/context";
import { displayName, getPerson } from "backend/people/people";
import { rightsOn, versionOf } from "backend/realtime/channels";
import type { UserId } from "model/types";

/**
 * Whoever receives frames. `join` and `leave` keep its map in step with the channel's set in the
 * hub, so change neither of them alone.
 */
export interface Listener {
  readonly subscriptions: Map<ChannelName, Subscription>;
  send(frame: ServerFrame): void;
}

export interface Subscription {
  readonly listener: Listener;
  readonly channel: ChannelName;
  /** Absent on "global", which needs no right. */
  readonly grant?: { readonly subject: ChannelSubject; readonly userId: UserId; rights: string };
  /** On presence channels. A window may be there by several connections. */
  member?: PresenceMember;
}

/**
 * A channel has an entry only while somebody subscribes to it, since `leave` deletes the emptied
 * set. Otherwise the map would grow with every channel ever opened.
 */
const channelsOf = perBackend(() => new Map<ChannelName, Set<Subscription>>());

/**
 * A copy, so that `reviewRights` can call `leave` in the middle of its loop.
 */
function allSubscriptions(backend: Backend): readonly Subscription[] {
  return [...channelsOf(backend).values()].flatMap((subscribers) => [...subscribers]);
}

export function subscribersOf(backend: Backend, channel: ChannelName): readonly Subscription[] {
  return [...(channelsOf(backend).get(channel) ?? [])];
}

export function broadcast(backend: Backend, frame: ServerFrame & { channel: ChannelName }, except?: Listener): void {
  for (const { listener } of subscribersOf(backend, frame.channel)) if (listener !== except) listener.send(frame);
}

/**
 * Only the number travels, not the content, which subscribers have to pull themselves.
 */
export function announceVersion(backend: Backend, channel: ChannelName, version: number): void {
  broadcast(backend, updateFrame(channel, version));
}

function updateFrame(channel: ChannelName, version: number) {
  return { event: "update", channel, data: JSON.stringify({ version }) } as const;
}

/**
 * Keyed by client id, so a window with two connections counts once: subscriptions of "a", "a" and
 * "b" give two members. Of equal ids the later subscription's member wins.
 */
function membersOf(backend: Backend, channel: ChannelName): ReadonlyMap<string, PresenceMember> {
  return new Map(subscribersOf(backend, channel).flatMap(({ member }) => (member ? [[member.clientId, member]] : [])));
}

/**
 * `closed` is left out of the JSON when not given. It tells the loss of an open subscription from
 * a refused attempt to join.
 */
export function refuse(listener: Listener, channel: ChannelName, error: string, closed?: true): void {
  listener.send({
    event: "pusher:subscription_error",
    channel,
    data: JSON.stringify({ type: "AuthError", error, status: 403, closed } satisfies SubscriptionRefusal),
  });
}

function introduce(backend: Backend, channel: ChannelName, member: PresenceMember): void {
  const data = JSON.stringify({ user_id: member.clientId, user_info: member });
  broadcast(backend, { event: "pusher_internal:member_added", channel, data });
}

/** The person's windows are introduced again, under the new name and picture. */
export function refreshMember(backend: Backend, userId: UserId): void {
  const person = getPerson(backend, userId);
  for (const subscription of allSubscriptions(backend)) {
    if (subscription.member?.userId !== userId) continue;
    // Replaced on the subscription itself, so that those who join later also get the new name from
    // `membersOf`.
    subscription.member = { ...subscription.member, displayName: displayName(person), picture: person.picture };
    introduce(backend, subscription.channel, subscription.member);
  }
}

/**
 * The order matters: the newcomer is introduced before it is in the set, so it gets no
 * `member_added` about itself, and the member list is read after it was added, so it finds itself
 * there.
 */
export function join(backend: Backend, subscription: Subscription): void {
  const { listener, channel, member } = subscription;
  // Joining again replaces the earlier subscription. Without this the old object would stay in the
  // channel's set, where the listener's map no longer leads to it, and frames would arrive twice.
  // A join refused below has given up the earlier subscription too.
  leave(backend, listener, channel);
  // The same person may come with a client id that is present, as after a reconnect; only another
  // person's is refused.
  const present = member && membersOf(backend, channel).get(member.clientId);
  if (present && present.userId !== member.userId) {
    refuse(listener, channel, "This client id is somebody else's.");
    return;
  }
  // Also of a window whose old connection hasn't been found dead yet: it has forgotten what the others told.
  if (member) introduce(backend, channel, member);
  const channels = channelsOf(backend);
  channels.set(channel, (channels.get(channel) ?? new Set()).add(subscription));
  listener.subscriptions.set(channel, subscription);
  const members = membersOf(backend, channel);
  // On channels without members `presence` is undefined and the data becomes "{}".
  const presence = member && { ids: [...members.keys()], hash: Object.fromEntries(members), count: members.size };
  listener.send({ event: "pusher_internal:subscription_succeeded", channel, data: JSON.stringify({ presence }) });
}

/**
 * Does nothing when the listener isn't subscribed, so callers need not check first.
 */
export function leave(backend: Backend, listener: Listener, channel: ChannelName): void {
  const subscription = listener.subscriptions.get(channel);
  if (!subscription) return;
  listener.subscriptions.delete(channel);
  const channels = channelsOf(backend);
  channels.get(channel)?.delete(subscription);
  if (channels.get(channel)?.size === 0) channels.delete(channel);
  const clientId = subscription.member?.clientId;
  // Asked after the removal. Of two connections of one window, the first to go leaves the client
  // id present and nobody is told; the second one's leaving is announced.
  if (clientId !== undefined && !membersOf(backend, channel).has(clientId)) {
    broadcast(backend, {
      event: "pusher_internal:member_removed",
      channel,
      data: JSON.stringify({ user_id: clientId }),
    });
  }
}

/** Whose rights have changed is told to pull, which shows them what is left; who has none left is told that. */
export function reviewRights(
  backend: Backend,
  isConcerned: (grant: NonNullable<Subscription["grant"]>) => boolean,
): void {
  for (const { listener, channel, grant } of allSubscriptions(backend)) {
    if (!grant || !isConcerned(grant)) continue;
    const rights = rightsOn(backend, grant.subject, grant.userId);
    // Equal texts mean nothing changed for this person, and no frame is sent.
    if (rights === grant.rights) continue;
    if (rights === undefined) {
      // Off the channel before the refusal, so that no later broadcast reaches the listener;
      // remaining members hear that it left.
      leave(backend, listener, channel);
      refuse(listener, channel, "This channel is no longer open to you.", true);
      continue;
    }
    // The grant is the subscription's own object, so this is what `Connection` reads at the next
    // change.
    grant.rights = rights;
    const version = versionOf(backend, grant.subject);
    // Presence channels have no version: for them only the stored rights are renewed.
    if (version !== undefined) listener.send(updateFrame(channel, version));
  }
}
