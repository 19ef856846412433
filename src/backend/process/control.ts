/*
 * Lets a second process find the backend that works on a data folder and give it commands. On
 * start the backend leaves a note there with its process id, port and a key; findRunning reads the
 * note and tries it out, and sendCommand posts to the route at the bottom, which ends in
 * runCommand. The same key is derived again for each request, so the note and the running backend
 * have to share the signing secret.
 */
import { readFileSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Backend } from "backend/context";
import type { Feature } from "backend/feature";
import { checked, readFields } from "backend/http/body";
import { isFromThisMachine, type Route, textReply } from "backend/http/route";
import { forbidden, notFound } from "backend/refusal";
import { isSameSecret, sign } from "backend/secrets";
import { z } from "zod";

const controlPath = "/operator/command";

const runningFile = z.object({ pid: z.int(), port: z.int(), key: z.string() });
export type Running = z.infer<typeof runningFile>;

const runningPath = (dataDir: string) => join(dataDir, "running.json");
const operatorKey = (backend: Backend) => sign(backend, "operator");

/** Whoever can read the data folder may give commands. */
export function noteRunning(backend: Backend, port: number): void {
  const running: Running = { pid: process.pid, port, key: operatorKey(backend) };
  // The note holds the key, so on POSIX systems a newly created one is readable by its owner
  // alone.
  writeFileSync(runningPath(backend.options.dataDir), JSON.stringify(running), { mode: 0o600 });
}

export function noteStopped(backend: Backend): void {
  rmSync(runningPath(backend.options.dataDir), { force: true });
}

/** The backend that works on this folder now. After a crash the note is still there, so it has to answer. */
export async function findRunning(dataDir: string): Promise<Running | undefined> {
  try {
    const running = runningFile.parse(JSON.parse(readFileSync(runningPath(dataDir), "utf8")));
    // Signal 0 sends nothing and only asks whether the process exists; it throws when it doesn't,
    // which spares the request.
    process.kill(running.pid, 0);
    // The id may meanwhile belong to another program, so the port has to accept the key too. A
    // post without a command does just that and changes nothing.
    return (await post(running, {})).ok ? running : undefined;
  } catch {
    // A missing note, broken JSON, a dead process and a refused connection all mean the same here:
    // nobody is running.
    return undefined;
  }
}

export async function sendCommand(running: Running, name: string, argument: string): Promise<string> {
  const response = await post(running, { command: { name, argument } });
  // The reply's text becomes the error, so the caller sees the reason that the running backend
  // gave.
  if (!response.ok) throw new Error(await response.text());
  return response.text();
}

export async function runCommand(backend: Backend, name: string, argument: string): Promise<string> {
  const command = backend.features.flatMap((feature) => feature.commands ?? []).find((known) => known.name === name);
  if (!command) throw notFound(`There is no command "${name}".`);
  return backend.db.transaction(() => command.run(backend, argument));
}

function post({ port, key }: Running, body: object): Promise<Response> {
  return fetch(`http://127.0.0.1:${port}${controlPath}`, { method: "POST", body: JSON.stringify({ key, ...body }) });
}

const order = z.object({ key: z.string(), command: z.object({ name: z.string(), argument: z.string() }).optional() });

const takeCommand: Route = {
  method: "POST",
  path: controlPath,
  async handle(backend, request) {
    const { key, command } = checked(order, await readFields(request));
    // Both have to hold, the local connection and the key, and they are checked before the command
    // is looked at.
    if (!isFromThisMachine(request) || !isSameSecret(key, operatorKey(backend))) throw forbidden("Not the operator.");
    return textReply(command ? await runCommand(backend, command.name, command.argument) : "");
  },
};

export const control: Feature = { routes: [takeCommand] };
