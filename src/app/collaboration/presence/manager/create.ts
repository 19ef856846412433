import type { ClientId } from "api/ids";
import { channelName, type DocumentPresence, type PresenceMember, type SlidePresence } from "api/realtime";
import type { PresenceScope, PresenceState, PresentUser } from "app/collaboration/presence/core";
import { readPresenceChange } from "app/collaboration/presence/manager/schema";
import { isEqual, isPlainObject } from "lib/equal";
import { logger } from "lib/logging";
import type { Resource } from "lib/resource-proxy";
import type { RealtimeChannel, RealtimeClient } from "sync/realtime";

export type PresenceData = DocumentPresence & SlidePresence;

interface Told {
  readonly eventId: number;
  readonly data: PresenceData & Pick<PresentUser, "unheard">;
}

export interface PresenceManager extends Resource {
  start(): void;
  /** Sent at most every 100 ms; an undefined value or an empty map clears its key. */
  putUpdates(updates: PresenceData): void;
}

export interface PresenceCallbacks {
  /** Also when the manager starts. */
  readonly onChange: (state: PresenceState) => void;
  readonly onStop?: () => void;
}

const log = logger("app/collaboration/presence/manager", "sync");
const SEND_INTERVAL = 100;

/** Of the window, so that it goes on growing when a channel is left and joined again. */
let lastEventId = 0;

/** Stands for what whoever was there before this window has yet to tell. */
const UNHEARD: Told = { eventId: -1, data: { unheard: true } };

const isCleared = (value: unknown) => value === undefined || (isPlainObject(value) && Object.keys(value).length === 0);

const butPointer = (data: PresenceData) => ({ ...data, cursor: undefined });

/** The first call runs at once; all that follow within the interval make one more at its end. */
function throttle(run: () => void, interval: number): { readonly call: () => void; readonly cancel: () => void } {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isDue = false;
  function call(): void {
    isDue = timer !== undefined;
    if (isDue) return;
    timer = setTimeout(() => {
      timer = undefined;
      if (isDue) call();
    }, interval);
    run();
  }
  return { call, cancel: () => clearTimeout(timer) };
}

export function createPresenceManager(
  client: RealtimeClient,
  scope: PresenceScope,
  callbacks: PresenceCallbacks,
): PresenceManager {
  const name = channelName(["presence-manager", ...scope]);
  const members = new Map<ClientId, PresenceMember>();
  const told = new Map<ClientId, Told>();
  let localData: PresenceData = {};
  let channel: RealtimeChannel | undefined;
  let bindings: readonly (() => void)[] = [];
  let isClosed = false;
  /** From when the channel has told who is there until the connection is lost. */
  let isJoined = false;

  /** Whoever comes is told then. */
  const isAlone = () => [...members.keys()].every((clientId) => clientId === client.clientId);

  const sender = throttle(() => {
    if (!isAlone()) channel?.trigger("client-change", { eventId: ++lastEventId, data: localData });
  }, SEND_INTERVAL);

  /** However many people point, the page hears of them together. */
  const pointers = throttle(announce, SEND_INTERVAL);

  /** Who somebody is comes from the backend, whatever they tell. */
  function announce(): void {
    const others = [...members].filter(([clientId]) => clientId !== client.clientId);
    const present = others.map(([clientId, member]) => [
      clientId,
      { ...told.get(clientId)?.data, ...member, clientId },
    ]);
    callbacks.onChange({ localData, members: Object.fromEntries(present), ...(!isJoined && { offline: true }) });
  }

  /** Whoever is new to the channel has heard nothing yet. */
  function welcome(arrived: Readonly<Record<ClientId, PresenceMember>> = {}): void {
    for (const [clientId, member] of Object.entries(arrived)) members.set(clientId, member);
    if (!isCleared(localData)) sender.call();
    announce();
  }

  function dismiss(clientIds: Iterable<ClientId>): void {
    for (const clientId of [...clientIds]) {
      members.delete(clientId);
      told.delete(clientId);
    }
    announce();
  }

  function leave(): void {
    isJoined = false;
    dismiss(members.keys());
  }

  function hear(message: unknown, from?: { readonly user_id: ClientId }): void {
    const change = readPresenceChange(message);
    if (!change || !from || change.eventId <= (told.get(from.user_id)?.eventId ?? -1)) return;
    const before = told.get(from.user_id)?.data;
    told.set(from.user_id, change);
    if (before && isEqual(butPointer(before), butPointer(change.data))) pointers.call();
    else announce();
  }

  return {
    start() {
      if (channel || isClosed) return;
      channel = client.subscribe(name);
      announce();
      bindings = [
        channel.bind("pusher:subscription_succeeded", (list) => {
          isJoined = true;
          for (const clientId of Object.keys(list.members ?? {})) told.set(clientId, UNHEARD);
          welcome(list.members);
        }),
        channel.bind("pusher:subscription_error", (error) => {
          log.info("Presence is not available", name, error);
          leave();
        }),
        channel.bind("pusher:member_added", ({ id, info }) => welcome({ [id]: info })),
        channel.bind("pusher:member_removed", ({ id }) => dismiss([id])),
        channel.bind("client-change", hear),
        client.onDisconnected(() => isJoined && leave()),
      ];
    },
    putUpdates(updates) {
      const next = Object.fromEntries(
        Object.entries({ ...localData, ...updates }).filter(([, value]) => !isCleared(value)),
      );
      if (isClosed || isEqual(next, localData)) return;
      localData = next;
      sender.call();
      // What a drag shows changes at every move, and this window has it already.
      if (Object.keys(updates).some((key) => key !== "transient")) announce();
    },
    async close() {
      isClosed = true;
      sender.cancel();
      pointers.cancel();
      for (const unbind of bindings) unbind();
      if (channel) client.unsubscribe(name);
      callbacks.onStop?.();
    },
  };
}
