/*
 * Reads a fixed list of flags from the flag client and hands them on as one layer each time the
 * client reports "initialized" or "update". Listeners for "initialized" and "error" are set on
 * connecting; the one for "update" comes with the first context. For a flag that is on, the
 * variant's payload is checked and parsed on the way.
 */
import type { ClientContext, FlagClient, FlagValue, Layer, OnError } from "lib/flags/types";

export interface RemoteOptions {
  readonly client: FlagClient;
  readonly flagNames: readonly string[];
  /** False: the service is never asked. */
  readonly fetchServerFlags: boolean;
  /** First with what the client remembers, then with each change. */
  readonly onUpdate: (layer: Layer) => void;
  readonly onError: OnError;
}

export interface RemoteFlags {
  /** The first call starts asking the service. Resolves with its answer. */
  updateContext(context: ClientContext): Promise<void>;
  stop(): void;
}

export function connectFlags({ client, flagNames, fetchServerFlags, onUpdate, onError }: RemoteOptions): RemoteFlags {
  const refresh = () =>
    onUpdate(Object.fromEntries(flagNames.map((name) => [name, remoteValue(client, name, onError)])));
  let started: Promise<void> | undefined;

  async function start(context: ClientContext): Promise<void> {
    // Set in `start`, which runs once, so later contexts add no second listener.
    client.on("update", refresh);
    // The context goes first, so that what `start` asks for already carries it.
    await client.updateContext(context);
    if (fetchServerFlags) await client.start();
  }

  client.on("initialized", refresh);
  client.on("error", (error) => onError("Unleash client error", error));
  return {
    updateContext(context) {
      // Waits for the first start, so a later context can't overtake it.
      if (started) return started.then(() => client.updateContext(context));
      started = start(context);
      return started;
    },
    stop: () => client.stop(),
  };
}

function remoteValue(client: FlagClient, flag: string, onError: OnError): FlagValue {
  const enabled = client.isEnabled(flag);
  const variant = enabled ? variantOf(client, flag, onError) : undefined;
  return variant ? { enabled, variant } : { enabled };
}

function variantOf(client: FlagClient, flag: string, onError: OnError): FlagValue["variant"] {
  const { name, payload } = client.getVariant(flag);
  // The name Unleash gives when no variant applies; the flag then counts as plainly on.
  if (name === "disabled") return undefined;
  if (!payload) {
    onError(`Variant lacks payload, flag: ${flag}, variant:${name}`);
    return undefined;
  }
  if (payload.type === "json") {
    try {
      return { name, value: JSON.parse(payload.value) };
    } catch {
      onError(`Variant payload parse error, flag: ${flag}, variant: ${name}, type: ${payload.type}`);
      // The flag stays on and keeps its variant's name, but has no value.
      return { name };
    }
  }
  if (payload.type !== "string") {
    // Reported, yet not dropped: a payload of type "number" holding "5" gives the text "5".
    onError(`Variant payload unsupported type, flag: ${flag}, variant:${name}, type:${payload.type}`);
  }
  return { name, value: payload.value };
}
