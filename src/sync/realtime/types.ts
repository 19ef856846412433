import type { ClientId } from "api/ids";
import type { ChannelEvents, ChannelName, PresenceMember, SubscriptionRefusal } from "api/realtime";

export interface RealtimeClient {
  /** This window, as a member of presence channels. */
  readonly clientId: ClientId;
  /** Subscribed for as long as the window lives. */
  readonly global: RealtimeChannel;
  subscribe(channel: ChannelName): RealtimeChannel;
  /** Ends a waiting authorisation too, and all of the channel's bindings. */
  unsubscribe(channel: ChannelName): void;
  isConnected(): boolean;
  /** The backend has told that this person may no longer read there. */
  isClosed(channel: ChannelName): boolean;
  /** Tells each change of the connection's state but that to "connected"; gives the way to stop. */
  onDisconnected(listener: () => void): () => void;
}

export interface RealtimeChannel {
  /** Gives the way to stop. */
  bind<Name extends keyof RealtimeEvents>(
    event: Name,
    listener: (data: RealtimeEvents[Name], from?: { readonly user_id: ClientId }) => void,
  ): () => void;
  /** Dropped while the channel is not subscribed. */
  trigger(event: "client-change", data: ChannelEvents["client-change"]): void;
}

/** With the service's own. */
export interface RealtimeEvents extends ChannelEvents {
  "pusher:subscription_succeeded": { readonly members?: Readonly<Record<ClientId, PresenceMember>> };
  "pusher:subscription_error": Partial<SubscriptionRefusal> | undefined;
  "pusher:member_added": { readonly id: ClientId; readonly info: PresenceMember };
  "pusher:member_removed": { readonly id: ClientId };
}
