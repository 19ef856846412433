import { execFile } from "node:child_process";
import { promisify } from "node:util";

/** Runs one of the system's programs, without a command shell; rejects when it fails. */
export async function run(program: string, ...args: readonly string[]): Promise<void> {
  await promisify(execFile)(program, args, { timeout: 60_000, windowsHide: true });
}
