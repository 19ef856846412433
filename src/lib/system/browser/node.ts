import { accessSync, constants, statSync } from "node:fs";
import path from "node:path";

type Environment = Readonly<Record<string, string | undefined>>;

export interface InstalledBrowser {
  readonly executablePath: string;
  /** For every start of it. */
  readonly args: string[];
  /** Chromium refuses to start its sandbox as root; everybody else gets it. */
  readonly chromiumSandbox: boolean;
}

const commandNames = [
  "chromium",
  "chromium-browser",
  "google-chrome-stable",
  "google-chrome",
  "chrome",
  "microsoft-edge-stable",
  "microsoft-edge",
  "msedge",
];

/** Without these the browser calls its maker at every start. */
const quietFlags = [
  "--no-first-run",
  "--no-default-browser-check",
  "--disable-background-networking",
  "--disable-component-update",
  "--disable-sync",
];

function usualPlaces(platform: NodeJS.Platform, env: Environment): readonly string[] {
  if (platform === "darwin") {
    const folders = ["/Applications", `${env.HOME}/Applications`];
    return ["Chromium", "Google Chrome", "Microsoft Edge"].flatMap((name) =>
      folders.map((folder) => `${folder}/${name}.app/Contents/MacOS/${name}`),
    );
  }
  if (platform === "win32") {
    const folders = [env.LOCALAPPDATA, env.PROGRAMFILES, env["PROGRAMFILES(X86)"]].filter(Boolean);
    return [
      "Chromium\\Application\\chrome.exe",
      "Google\\Chrome\\Application\\chrome.exe",
      "Microsoft\\Edge\\Application\\msedge.exe",
    ].flatMap((file) => folders.map((folder) => `${folder}\\${file}`));
  }
  return ["/usr/bin/chromium", "/snap/bin/chromium", "/opt/google/chrome/chrome", "/opt/microsoft/msedge/msedge"];
}

function isExecutable(file: string): boolean {
  try {
    accessSync(file, constants.X_OK);
    return statSync(file).isFile();
  } catch {
    return false;
  }
}

/** The file that a command's name stands for on the PATH. */
export function findCommand(name: string, env: Environment = process.env): string | undefined {
  const file = process.platform === "win32" ? `${name}.exe` : name;
  const folders = (env.PATH ?? "").split(path.delimiter).filter(Boolean);
  return folders.map((folder) => path.join(folder, file)).find(isExecutable);
}

/** The one that OSTREL_BROWSER names (a file or a command), else the first Chromium, Chrome or Edge. */
export function findBrowser(env: Environment = process.env): string | undefined {
  const chosen = env.OSTREL_BROWSER;
  if (chosen) return isExecutable(chosen) ? path.resolve(chosen) : findCommand(chosen, env);
  const onPath = commandNames.map((name) => findCommand(name, env)).find(Boolean);
  return onPath ?? usualPlaces(process.platform, env).find(isExecutable);
}

/** Fits `chromium.launch` of playwright-core. Without a browser it fails with a sentence that says the way out. */
export function installedBrowser(env: Environment = process.env): InstalledBrowser {
  const executablePath = findBrowser(env);
  if (!executablePath) {
    throw new Error(
      env.OSTREL_BROWSER
        ? `OSTREL_BROWSER names "${env.OSTREL_BROWSER}", which can't be started: set it to the program file of Chromium, Chrome or Edge, or unset it.`
        : "Ostrel needs Chromium, Chrome or Edge and found none: install one, or set OSTREL_BROWSER to its program file.",
    );
  }
  const isRoot = process.getuid?.() === 0;
  return { executablePath, args: [...quietFlags, ...(isRoot ? ["--no-sandbox"] : [])], chromiumSandbox: !isRoot };
}
