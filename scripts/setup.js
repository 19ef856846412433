// What a fresh clone needs before it can be started or tested. Plain JavaScript without packages, in a syntax that old
// versions of Node still read, so that they get as far as being told that they are too old.

import { spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import fs from "node:fs";
import path from "node:path";
import { fileURLToPath, pathToFileURL } from "node:url";

export const root = path.resolve(fileURLToPath(import.meta.url), "../..");

const inRoot = (...names) => path.join(root, ...names);
const readText = (file) => (fs.existsSync(file) ? fs.readFileSync(file, "utf8") : undefined);
const readJson = (file) => JSON.parse(readText(file) || "{}");
const digest = (text) => createHash("sha256").update(text).digest("hex");

/** Whether the program succeeded. */
function run(program, args, options = {}) {
  return spawnSync(program, args, { cwd: root, stdio: "inherit", ...options }).status === 0;
}

function npm(...args) {
  // On Windows npm is a batch file, which only a command shell runs.
  return run("npm", [...args, "--no-audit", "--no-fund"], { shell: process.platform === "win32" });
}

/** One of the scripts of package.json; whether it succeeded. */
export const npmRun = (script) => npm("run", script);

function ensureWritable(folder, purpose) {
  let existing = folder;
  while (!fs.existsSync(existing)) existing = path.dirname(existing);
  try {
    fs.accessSync(existing, fs.constants.W_OK);
  } catch {
    throw new Error(
      `Ostrel can't write to ${existing} to ${purpose}: give yourself write access, or copy the project to a folder of your own.`,
    );
  }
}

export function checkNode(version = process.versions.node) {
  const least = readJson(inRoot("package.json")).engines.node.replace(">=", "");
  const [has, needs] = [version, least].map((text) => text.split(".").map(Number));
  const differs = needs.findIndex((part, place) => part !== has[place]);
  if (has[differs] < needs[differs]) {
    throw new Error(`Ostrel needs Node ${least} or newer, and this is ${version}: install one from nodejs.org.`);
  }
}

function arePackagesAsLocked() {
  const installed = readJson(inRoot("node_modules", ".package-lock.json")).packages || {};
  return Object.entries(readJson(inRoot("package-lock.json")).packages).every(([folder, { version, optional }]) => {
    if (folder === "" || (optional && !installed[folder])) return true;
    return installed[folder]?.version === version && fs.existsSync(inRoot(folder));
  });
}

const BUILD_TOOLS = 'Python 3, make and a C++ compiler (on Debian: "apt-get install build-essential python3")';

/** The database's module is compiled for one version of Node, and stops loading under another. */
function ensureNativeModules() {
  const stamp = inRoot("node_modules", ".ostrel-native");
  const wanted = digest(
    [process.versions.modules, process.platform, process.arch, readText(inRoot("package-lock.json"))].join(),
  );
  if (readText(stamp) === wanted) return;
  const loads = (script) => run(process.execPath, ["-e", script], { stdio: "ignore" });
  const database = 'new (require("better-sqlite3"))(":memory:")';
  if (!loads(database)) {
    ensureWritable(inRoot("node_modules"), "build its database module");
    console.log("Building the database module for this version of Node…");
    if (!npm("rebuild", "better-sqlite3") || !loads(database)) {
      throw new Error(`The database module better-sqlite3 won't build: install ${BUILD_TOOLS} and try again.`);
    }
  }
  if (!loads('require("sharp")')) {
    throw new Error("The picture module sharp won't load on this system: delete node_modules and try again.");
  }
  try {
    fs.writeFileSync(stamp, wanted);
  } catch {
    // In a folder that can only be read, the modules are tried at every start.
  }
}

export function ensurePackages() {
  if (!fs.existsSync(inRoot("package-lock.json"))) {
    throw new Error("This copy of Ostrel lacks package-lock.json, which names its packages: get a complete one.");
  }
  if (!arePackagesAsLocked()) {
    ensureWritable(inRoot("node_modules"), "install its packages");
    console.log("Installing Ostrel's packages; the first time this takes a few minutes…");
    const command = fs.existsSync(inRoot("node_modules")) ? ["install", "--no-save"] : ["ci"];
    // Without scripts first, so that a registry out of reach isn't taken for a module that won't build.
    if (!npm(...command, "--include=dev", "--ignore-scripts")) {
      throw new Error("The packages could not be installed: check that npm reaches its registry, and try again.");
    }
  }
  ensureNativeModules();
}

/** Every start waits for it. Node's own recursive listing and joined paths take twice as long for thousands of files. */
function filesBelow(folder) {
  return fs.readdirSync(inRoot(folder), { withFileTypes: true }).flatMap((entry) => {
    const name = `${folder}/${entry.name}`;
    return entry.isDirectory() ? filesBelow(name) : name;
  });
}

/** Changes when one of these files, or one below these folders, does. */
function fingerprintOf(files, folders, counts) {
  const sources = [...files, ...folders.flatMap(filesBelow)].filter(
    (file) => !/\.(test|bench)\.tsx?$/.test(file) && counts(file),
  );
  const lines = sources.flatMap((file) => {
    const stats = fs.statSync(inRoot(file), { throwIfNoEntry: false });
    return stats?.isFile() ? [`${file} ${stats.size} ${stats.mtimeMs}`] : [];
  });
  return digest([root, ...lines.sort()].join("\n"));
}

const pageFingerprint = () =>
  fingerprintOf(
    ["package-lock.json", "vite.config.ts", "index.html"],
    ["src", "resources", "scripts"],
    (file) => !/^src[\\/](backend|host|shell)[\\/]/.test(file),
  );

/** Builds the page when its sources have changed. A folder that OSTREL_WEB_DIR names is taken as it is, once built. */
export function ensureBuild() {
  const folder = path.resolve(root, process.env.OSTREL_WEB_DIR || path.join("dist", "web"));
  const isBuilt = fs.existsSync(path.join(folder, "index.html"));
  if (isBuilt && process.env.OSTREL_WEB_DIR) return;
  const stamp = path.join(folder, ".built-from");
  const fingerprint = pageFingerprint();
  if (isBuilt && readText(stamp) === fingerprint) return;
  ensureWritable(folder, "build its page");
  console.log("Building the page…");
  if (!run(process.execPath, [inRoot("node_modules", "vite", "bin", "vite.js"), "build", "--logLevel", "error"])) {
    throw new Error("The page could not be built: mend what the lines above name, and try again.");
  }
  fs.writeFileSync(stamp, fingerprint);
}

let loader;

/** One of the project's TypeScript files, by its path below "src". Needs the packages. */
export async function importSource(file) {
  loader = loader || import("tsx/esm/api").then(({ register }) => register({ tsconfig: inRoot("tsconfig.json") }));
  await loader;
  return import(pathToFileURL(inRoot("src", file)).href);
}

/** What runs apart from the page, and the folders below "src" that each is made of. */
const programs = {
  shell: { source: "shell/start.ts", rooms: ["api", "host", "lib", "model", "shell"] },
  backend: { source: "backend/main.ts", rooms: ["api", "backend", "lib", "model"] },
};

/** The program as JavaScript; nothing where it can't be built. */
function builtProgram(name) {
  const rooms = programs[name].rooms.map((room) => path.join("src", room));
  const fingerprint = fingerprintOf(["package-lock.json", "scripts/build-program.js"], rooms, () => true);
  const folder = inRoot("dist", "programs", `${name}-${fingerprint.slice(0, 16)}`);
  if (!fs.existsSync(folder))
    run(process.execPath, [inRoot("scripts", "build-program.js"), programs[name].source, folder], { stdio: "ignore" });
  return fs.existsSync(folder) ? path.join(folder, "main.js") : undefined;
}

/** "shell" or "backend". Reading their TypeScript at each start would take a third of the time. */
export function importProgram(name) {
  const built = builtProgram(name);
  return built ? import(pathToFileURL(built).href) : importSource(programs[name].source);
}

export function hasDisplay(env = process.env) {
  return ["darwin", "win32"].includes(process.platform) || Boolean(env.DISPLAY || env.WAYLAND_DISPLAY);
}

/** The browser, and on Linux the virtual display of the desktop's tests. As root on Debian they are installed. */
export async function ensureTestTools() {
  const { findBrowser, findCommand, installedBrowser } = await importSource("lib/system/browser/node.ts");
  const lacksDisplay = () => process.platform === "linux" && !findCommand("Xvfb");
  const missing = [!findBrowser() && !process.env.OSTREL_BROWSER && "chromium", lacksDisplay() && "xvfb"].filter(
    Boolean,
  );
  if (missing.length > 0 && process.getuid?.() === 0 && findCommand("apt-get")) {
    console.log(`Installing ${missing.join(" and ")}…`);
    const options = { env: { ...process.env, DEBIAN_FRONTEND: "noninteractive" } };
    run("apt-get", ["update", "-qq"], options);
    run("apt-get", ["install", "-y", "-qq", ...missing], options);
  }
  installedBrowser();
  if (lacksDisplay()) {
    throw new Error(
      'The desktop\'s tests need a virtual display: install Xvfb (on Debian: "sudo apt-get install xvfb").',
    );
  }
}

function sentenceFor(error) {
  if (error.code === "ENOSPC") return "The disk is full: make some room and try again.";
  if (!["EACCES", "EPERM", "EROFS"].includes(error.code)) return error.message;
  // The lock is a socket, whose errors name an address.
  return `Ostrel can't write to ${error.path || error.address}: give yourself write access, or choose another folder for its data with --user-data-path.`;
}

/** Runs a script's steps; what stops them is said in one sentence, without a stack. */
export function runScript(steps) {
  steps().catch((error) => {
    console.error(sentenceFor(error));
    process.exit(1);
  });
}
