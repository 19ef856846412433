import { createHash } from "node:crypto";
import { rmSync } from "node:fs";
import net from "node:net";
import os from "node:os";
import path from "node:path";
import { text } from "node:stream/consumers";
import { errorCode } from "lib/system/files/node";

/** Longer paths don't fit into a socket's address. */
const LONGEST_SOCKET_PATH = 100;

function socketPath(folder: string): string {
  const name = `ostrel-${createHash("sha256").update(folder).digest("hex").slice(0, 16)}`;
  if (process.platform === "win32") return `\\\\.\\pipe\\${name}`;
  const inside = path.join(folder, "instance.sock");
  if (Buffer.byteLength(inside) <= LONGEST_SOCKET_PATH) return inside;
  return path.join(process.env.XDG_RUNTIME_DIR || os.tmpdir(), `${name}.sock`);
}

function listen(address: string, onArgs: (args: readonly string[]) => void): Promise<boolean> {
  const server = net.createServer((socket) => {
    text(socket).then(
      // Whoever says nothing only wanted to know that somebody listens.
      (received) => received && onArgs(received.split("\0").filter(Boolean)),
      () => socket.destroy(),
    );
  });
  return new Promise((resolve, reject) => {
    server.once("error", (error) => (errorCode(error) === "EADDRINUSE" ? resolve(false) : reject(error)));
    server.listen(address, () => resolve(true)).unref();
  });
}

function say(address: string, message: string): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = net.connect(address, () => socket.end(message, () => resolve(true)));
    socket.on("error", () => resolve(false));
  });
}

export function isFolderClaimed(folder: string): Promise<boolean> {
  return say(socketPath(folder), "");
}

/**
 * True: the folder is this process's until it ends, and `onArgs` hears of later starts. False: its holder has been
 * sent `args`. The lock is a listening socket, so one that a killed process left behind is told by its silence.
 */
export async function claimFolder(
  folder: string,
  args: readonly string[] = [],
  onArgs: (args: readonly string[]) => void = () => {},
): Promise<boolean> {
  const address = socketPath(folder);
  if (await listen(address, onArgs)) return true;
  if (await say(address, `${args.join("\0")}\0`)) return false;
  rmSync(address, { force: true });
  return listen(address, onArgs);
}
