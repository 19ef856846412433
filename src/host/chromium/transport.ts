import type { ChildProcess } from "node:child_process";
import type { Readable, Writable } from "node:stream";
import type { ConnectOverCDPTransport } from "playwright-core";

/** Playwright makes every page believe that it has the focus, for tests. People's windows must know the truth. */
function withRealFocus(message: { readonly method?: string }): object {
  return message.method === "Emulation.setFocusEmulationEnabled" ? { ...message, params: { enabled: false } } : message;
}

/** The debugging protocol over the browser's descriptors 3 and 4: no port that another program could reach. */
export function pipeTransport(child: ChildProcess): ConnectOverCDPTransport {
  const toBrowser = child.stdio[3] as Writable;
  const fromBrowser = child.stdio[4] as Readable;
  const transport: ConnectOverCDPTransport = {
    send: (message) => toBrowser.write(`${JSON.stringify(withRealFocus(message))}\0`),
    close: () => toBrowser.end(),
  };

  let unfinished = "";
  fromBrowser.setEncoding("utf8").on("data", (chunk: string) => {
    const [first = "", ...others] = chunk.split("\0");
    const texts = [unfinished + first, ...others];
    unfinished = texts.pop() ?? "";
    // A turn of its own for each, so that what waits for one answer has run before the next message.
    for (const text of texts) setImmediate(() => transport.onmessage?.(JSON.parse(text)));
  });
  fromBrowser.on("close", () => setImmediate(() => transport.onclose?.()));
  // A broken pipe is followed by "close".
  for (const pipe of [toBrowser, fromBrowser]) pipe.on("error", () => {});
  return transport;
}
