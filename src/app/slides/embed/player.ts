import { entry } from "lib/config";
import { isPlainObject } from "lib/equal";
import type { BlockId } from "model/types";

export type EmbedPlayerState = "loaded" | "playing" | "paused" | "ended";

/** The protocol of window messages that embedded players speak. */
const PROTOCOL = { context: "player.js", version: "0.0.11" };

const STATE_AFTER = new Map<unknown, EmbedPlayerState>([
  ["getPaused", "loaded"],
  ["play", "playing"],
  ["pause", "paused"],
  ["ended", "ended"],
]);

const states = new Map<BlockId, EmbedPlayerState>();

/** Nothing for a page that is no player. */
export function embedPlayerState(blockId: BlockId): EmbedPlayerState | undefined {
  return states.get(blockId);
}

function eventOf(data: unknown): unknown {
  try {
    const message: unknown = typeof data === "string" ? JSON.parse(data) : data;
    return isPlainObject(message) && message.context === PROTOCOL.context ? message.event : undefined;
  } catch {
    return undefined;
  }
}

/** Follows what the player in the frame does; gives the way to stop. */
export function attachEmbedPlayer(blockId: BlockId, frame: HTMLIFrameElement): () => void {
  // A page that the sandbox gave no origin can't be addressed by one.
  const byOrigin = entry("ostrel-scheme-embed-player-origin") && frame.sandbox.contains("allow-same-origin");
  const origin = byOrigin ? new URL(frame.src).origin : "*";
  const send = (method: string, value?: string) =>
    frame.contentWindow?.postMessage(JSON.stringify({ ...PROTOCOL, method, value, listener: value ?? method }), origin);

  function onMessage({ source, data }: MessageEvent): void {
    const event = source === frame.contentWindow ? eventOf(data) : undefined;
    if (event === "ready") {
      for (const name of ["play", "pause", "ended"]) send("addEventListener", name);
      send("getPaused");
    }
    const state = STATE_AFTER.get(event);
    if (state && (state !== "loaded" || !states.has(blockId))) states.set(blockId, state);
  }

  const attached = new AbortController();
  frame.ownerDocument.defaultView?.addEventListener("message", onMessage, { signal: attached.signal });
  // A player that was ready before anybody listened says so again when it is asked.
  frame.addEventListener("load", () => send("addEventListener", "ready"), { signal: attached.signal });
  return () => {
    attached.abort();
    states.delete(blockId);
  };
}
