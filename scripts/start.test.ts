import { spawnSync } from "node:child_process";
import fs from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { describe, expect, onTestFinished, test } from "vitest";

const root = path.join(import.meta.dirname, "..");

/** The start scripts in a project of one package, with an npm that does what `npmDoes` says. */
function smallProject(npmDoes: string, files: Readonly<Record<string, object>> = {}) {
  const folder = fs.mkdtempSync(path.join(tmpdir(), "ostrel-start-"));
  // Removes the folder even when the expectation fails.
  onTestFinished(() => fs.rmSync(folder, { recursive: true }));
  const write = (name: string, text: string) => {
    fs.mkdirSync(path.dirname(path.join(folder, name)), { recursive: true });
    // The mode matters for bin/npm, which has to be executable.
    fs.writeFileSync(path.join(folder, name), text, { mode: 0o755 });
  };
  // They must be copies: setup.js derives the project's root from its own place, and so works on
  // the temporary folder.
  for (const name of ["scripts/start.js", "scripts/setup.js"])
    write(name, fs.readFileSync(path.join(root, name), "utf8"));
  const all = {
    "package.json": { type: "module", engines: { node: ">=20.9" } },
    "package-lock.json": { packages: { "": {}, "node_modules/a": { version: "2.0.0" } } },
    ...files,
  };
  for (const [name, content] of Object.entries(all)) write(name, JSON.stringify(content));
  // Prints its first argument before it does anything else, so that failed calls are counted too.
  write("bin/npm", `#!/bin/sh\necho "npm $1"\n${npmDoes}\n`);
  // The folder's own bin comes first in PATH, ahead of the real npm.
  return start(folder, [], { PATH: `${path.join(folder, "bin")}:${process.env.PATH}`, NODE_PATH: "" });
}

function start(project: string, args: readonly string[], env: NodeJS.ProcessEnv) {
  const script = path.join(project, "scripts/start.js");
  const { status, stdout, stderr } = spawnSync(process.execPath, [script, ...args], {
    encoding: "utf8",
    env: { ...process.env, ...env },
  });
  // Picks "ci" out of a line "npm ci". A stack trace would add lines to said and fail the
  // comparison with a single sentence.
  return { status, npmCalls: stdout.match(/(?<=^npm )\w+/gm) ?? [], said: stderr.trim().split("\n") };
}

/**
 * The lock file asks for 2.0.0: with "1.0.0" the package is stale and npm install is called, with
 * "2.0.0" the start goes on to the database module. Without these files there is no node_modules,
 * and npm ci is called.
 */
const installed = (version: string) => ({
  "node_modules/.package-lock.json": { packages: { "node_modules/a": { version } } },
  "node_modules/a/package.json": {},
});

// The npm used here is a shell script, and PATH is joined with a colon.
describe.skipIf(process.platform === "win32")("what npm start can't mend, it says in one sentence", () => {
  test.each([
    [
      "an old Node",
      "",
      { "package.json": { type: "module", engines: { node: ">=120.1" } } },
      [],
      /needs Node 120.1 or/,
    ],
    ["no registry", "exit 1", {}, ["ci"], /reaches its registry/],
    ["no registry for a stale package", "exit 1", installed("1.0.0"), ["install"], /reaches its registry/],
    ["no compiler", "exit 1", installed("2.0.0"), ["rebuild"], /won't build: install .* compiler/],
  ])("%s", (_, npmDoes, files, npmCalls, sentence) => {
    expect(smallProject(npmDoes, files)).toEqual({ status: 1, npmCalls, said: [expect.stringMatching(sentence)] });
  });

  test("no browser", () => {
    // DISPLAY makes the script choose the desktop, where it looks for the browser before it would
    // build the page.
    const { status, said } = start(root, [], { DISPLAY: ":0", OSTREL_BROWSER: "/nowhere/chromium" });
    expect([status, said]).toEqual([1, [expect.stringMatching(/can't be started: set it to/)]]);
  });
});
