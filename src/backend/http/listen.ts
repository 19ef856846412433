import { once } from "node:events";
import { createServer, type Server } from "node:http";
import type { AddressInfo, Socket } from "node:net";
import { errorCode } from "lib/system/files/node";
import { MINUTE } from "lib/time";

export interface Ports {
  readonly app: number;
  readonly files: number;
}

export interface Listener {
  readonly server: Server;
  readonly port: number;
  /** Ends open connections too. */
  close(): Promise<void>;
}

const pairsToTry = 50;

/** Listens at the wanted ports, or at the next pair of which both are free. */
export async function listenAtPair(wanted: Ports, host: string): Promise<Record<keyof Ports, Listener>> {
  for (let step = 0; step < pairsToTry; step++) {
    const app = await listen(wanted.app + 2 * step, host);
    const files = app && (await listen(wanted.files + 2 * step, host));
    if (app && files) return { app, files };
    await app?.close();
  }
  throw new Error(
    `The ports ${wanted.app} to ${wanted.app + 2 * pairsToTry - 1} are taken. End the programs that use them, or name another port with --port.`,
  );
}

async function listen(port: number, host: string): Promise<Listener | undefined> {
  // A video of 2 GB takes its time, and a client must never find the connection it has just chosen closed.
  const server = createServer({ requestTimeout: 0, keepAliveTimeout: 2 * MINUTE });
  const sockets = new Set<Socket>();
  server.on("connection", (socket) => {
    sockets.add(socket);
    socket.once("close", () => sockets.delete(socket));
  });
  try {
    await once(server.listen(port, host), "listening");
  } catch (error) {
    if (errorCode(error) === "EADDRINUSE") return undefined;
    throw error;
  }
  return {
    server,
    port: (server.address() as AddressInfo).port,
    async close() {
      const closed = once(server.close(), "close");
      for (const socket of sockets) socket.destroy();
      await closed;
    },
  };
}
