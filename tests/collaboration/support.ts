import { once } from "node:events";
import type { CallMessage, CallRequest } from "api/calls";
import type { DemoPerson } from "backend/seed/cast";
import type { DocumentId } from "model/types";
import { text } from "playground/stories/slides/samples";
import type { Locator, Page } from "playwright-core";
import { createDeck, type EditedDeck, type Editor, openEditor } from "tests/editor/support";
import type { setUpOstrel } from "tests/support/browser";
import type { Writer } from "tests/support/documents";
import { onTestFinished } from "vitest";
import { WebSocket as Socket } from "ws";

type Ostrel = ReturnType<typeof setUpOstrel>;

/** A camera and a microphone that need no asking, and connections that need no network. */
export const CALL_FLAGS = [
  "--use-fake-device-for-media-stream",
  "--use-fake-ui-for-media-stream",
  "--allow-loopback-in-peer-connection",
  "--disable-features=WebRtcHideLocalIpsWithMdns",
];

export const button = (within: Page | Locator, name: string | RegExp) =>
  within.getByRole("button", { name, exact: true });

/** A slide for each headline. */
export function deckOf(ostrel: Ostrel, ...headlines: readonly string[]): Promise<EditedDeck> {
  return createDeck(ostrel, ...headlines.map((headline) => [text("headline-big", [200, 200, 1400, 200], headline)]));
}

/** Once what it shows of other people has come. */
export async function openTogether(ostrel: Ostrel, deck: EditedDeck, as: DemoPerson): Promise<Editor> {
  const editor = await openEditor(ostrel, deck, as);
  await editor.page.getByTestId("live-session-button").waitFor();
  await editor.page.evaluate(watchMedia);
  return editor;
}

declare global {
  interface Window {
    /** All that the page has been given by a camera, a microphone or a screen. */
    givenTracks: MediaStreamTrack[];
  }
}

/** Runs in the page. It also keeps the page from trying any address but the machine's own. */
export function watchMedia(): void {
  window.givenTracks = [];
  for (const method of ["getUserMedia", "getDisplayMedia"] as const) {
    const ask = navigator.mediaDevices[method].bind(navigator.mediaDevices);
    navigator.mediaDevices[method] = async (constraints) => {
      const stream = await ask(constraints);
      window.givenTracks.push(...stream.getTracks());
      return stream;
    };
  }
  const { send } = WebSocket.prototype;
  WebSocket.prototype.send = function (data) {
    if (!/"candidate:/.test(String(data)) || / 127\.0\.0\.1 /.test(String(data))) send.call(this, data);
  };
}

/** A caller without a window, once the room has answered. */
export async function dialIn(
  { client, editorId }: Writer,
  documentId: DocumentId,
  own: { clientId?: string; token?: string } = {},
) {
  const { clientId = crypto.randomUUID() } = own;
  const { url, token } = await client.call("/join-room", { editorId, documentId, clientId, create: true });
  const socket = new Socket(url);
  onTestFinished(() => socket.terminate());
  const heard: CallMessage[] = [];
  socket.on("message", (message) => heard.push(JSON.parse(String(message))));
  const send = (request: CallRequest) => socket.send(JSON.stringify(request));
  await once(socket, "open");
  send({ type: "join", token: own.token ?? token });
  await once(socket, "message");
  return { clientId, socket, heard, send };
}
