import { type ChildProcess, fork } from "node:child_process";
import path from "node:path";
import { delay } from "lib/async/promise";
import type { Config } from "lib/config";
import { errorMessage } from "lib/error";
import { logger } from "lib/logging";
import { SECOND } from "lib/time";
import { projectRoot } from "shell/paths";

const log = logger("shell/backend");

/** What the backend says once, when it listens or has given up. */
type StartMessage =
  | {
      readonly type: "ready";
      readonly addresses: { readonly app: string; readonly files: string };
      readonly config: Partial<Config>;
      readonly notices: readonly string[];
    }
  | { readonly type: "failed"; readonly message: string };

type Started = Extract<StartMessage, { type: "ready" }> & { readonly child: ChildProcess };

/** It ends when this process does, however that happens: their channel closes. */
function launch(args: readonly string[]): Promise<Started> {
  const child = fork(path.join(projectRoot, "scripts", "ostrel-backend.js"), ["serve", ...args], {
    cwd: projectRoot,
    execArgv: [],
    stdio: ["ignore", "ignore", "pipe", "ipc"],
    // Ctrl+C in the terminal must not take the backend away from pages that are still saving.
    detached: process.platform !== "win32",
  });
  child.stderr?.on("data", (chunk) => log.warn(String(chunk).trimEnd()));
  return new Promise((resolve, reject) => {
    child.once("message", (message: StartMessage) =>
      message.type === "ready" ? resolve({ ...message, child }) : reject(new Error(message.message)),
    );
    child.once("error", reject);
    child.once("close", () => reject(new Error("The backend ended while it started: shell.log says why.")));
  });
}

/** At the same ports, which the open windows know. */
function restartWhenItEnds({ child, addresses }: Started, args: readonly string[], tell: (text: string) => void): void {
  const ports = ["--port", new URL(addresses.app).port, "--files-port", new URL(addresses.files).port];
  child.once("exit", async (status, signal) => {
    log.warn(`The backend ended (${signal ?? status}); it is started again.`);
    await delay(SECOND);
    try {
      restartWhenItEnds(await launch([...args, ...ports]), args, tell);
    } catch (error) {
      const wayOn = "Your changes are kept on this device. Quit Ostrel and start it again.";
      tell(`Ostrel's backend has stopped.\n\n${errorMessage(error)}\n\n${wayOn}`);
    }
  });
}

/**
 * Starts the local backend as a process of its own, which lets pages of this origin call it; gives the addresses it
 * listens at, for every window's configuration. `tell` gets what the person has to know. OSTREL_PORT sets the port.
 */
export async function startBackend(
  folder: string,
  pageOrigin: string | undefined,
  tell: (text: string) => void = log.error,
): Promise<Partial<Config>> {
  const args = ["--data", folder, ...(pageOrigin ? ["--page-origin", pageOrigin] : [])];
  const port = process.env.OSTREL_PORT;
  const started = await launch(port ? [...args, "--port", port] : args);
  log.info("The backend listens at", started.addresses.app);
  restartWhenItEnds(started, args, tell);
  for (const notice of started.notices) tell(notice);
  return started.config;
}
