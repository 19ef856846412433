import type { ShellBridge, ShellMessage, ShellNotice, ShellRequest, ShellRequests } from "api/shell";
import { read, write } from "lib/codec/transit";
import { AppError } from "lib/error";
import { dispatch } from "store/events";

function bridge(): ShellBridge | undefined {
  return globalThis.window?.["ostrel-ipc"];
}

/** Nothing happens outside the desktop application. */
export function send(message: ShellMessage): void {
  bridge()?.["send-to-shell"](write(message));
}

/** Rejects when the shell's handler does, and outside the desktop application. */
export async function request<Kind extends keyof ShellRequests>(
  message: ShellRequest<Kind>,
): Promise<ShellRequests[Kind]["answer"]> {
  const shell = bridge();
  if (!shell) throw new AppError(`"${message[0]}" needs the desktop application.`, { reason: "no-shell" });
  return read(await shell["invoke-from-shell"](write(message))) as ShellRequests[Kind]["answer"];
}

let listening = false;

/** From now on what the shell sends is dispatched as an event; what it sent earlier is lost. */
export function listenToShell(): void {
  if (listening) return;
  listening = true;
  bridge()?.["on-shell-msg"]((text) => dispatch(read(text) as ShellNotice));
}
