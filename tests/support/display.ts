import { spawn } from "node:child_process";
import { once } from "node:events";
import type { Readable } from "node:stream";

export interface Display {
  /** For the programs that are to show their windows on it. */
  readonly env: NodeJS.ProcessEnv;
  stop(): void;
}

export const SCREEN = { width: 1600, height: 1000 };

/** A virtual display of its own, on a number that is free. */
export async function startDisplay(): Promise<Display> {
  const screen = `${SCREEN.width}x${SCREEN.height}x24`;
  const server = spawn("Xvfb", ["-displayfd", "3", "-screen", "0", screen, "-nolisten", "tcp", "-noreset"], {
    stdio: ["ignore", "ignore", "ignore", "pipe"],
  });
  await once(server, "spawn");
  const [number] = await once(server.stdio[3] as Readable, "data");
  return { env: { DISPLAY: `:${String(number).trim()}`, WAYLAND_DISPLAY: "" }, stop: () => server.kill() };
}
