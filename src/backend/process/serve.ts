/*
 * Runs the backend as a long-lived process, from the check that the data folder is free to the
 * orderly stop. When another process forked it, that one is told once that it is ready; otherwise
 * the address is printed.
 */
import { addressConfig } from "backend/config";
import type { BackendOptions } from "backend/context";
import { logFailure } from "backend/log";
import { findRunning, noteRunning, noteStopped } from "backend/process/control";
import type { StartMessage } from "backend/process/messages";
import { startServer } from "backend/server";

export function tellParent(message: StartMessage): Promise<void> {
  return new Promise((resolve) =>
    process.send && process.connected ? process.send(message, () => resolve()) : resolve(),
  );
}

/** Runs until it is asked to end, or until the process that forked it has gone. */
export async function serve(options: BackendOptions): Promise<void> {
  // Set up before the start, so that a signal that arrives during it is remembered and acted on
  // once the start is through.
  const asked = new Promise((resolve) => {
    for (const event of ["SIGINT", "SIGTERM", "disconnect"]) process.once(event, resolve);
    // The parent may have gone before the listener was there, and "disconnect" would not come
    // again.
    if (process.send && !process.connected) resolve(undefined);
  });
  process.on("unhandledRejection", (error) => logFailure("Work in the background failed", error));

  const other = await findRunning(options.dataDir);
  if (other) throw new Error(`Another backend (process ${other.pid}) is using ${options.dataDir}. End it first.`);
  const { backend, notices, ports, stop } = await startServer(options);
  noteRunning(backend, ports.app);
  await tellParent({ type: "ready", addresses: backend.addresses, config: addressConfig(backend), notices });
  if (!process.send) console.log([...notices, `Ostrel is at ${backend.addresses.app}`].join("\n"));

  await asked;
  // The note goes first, so that no command is sent to a backend that is shutting down.
  noteStopped(backend);
  await stop();
}
