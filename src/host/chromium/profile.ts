import { createHash } from "node:crypto";
import { mkdir, readFile, rm } from "node:fs/promises";
import os from "node:os";
import path from "node:path";
import { claimFolder } from "host/system/single-instance";
import type { WindowBounds } from "host/types";
import { isFile, readTextIfThere, writeFileAtomically } from "lib/system/files/node";

const FIRST_PREFERENCES = {
  // The browser's offers to save a password or an address, or to translate, have no place in an application.
  credentials_enable_service: false,
  autofill: { profile_enabled: false },
  translate: { enabled: false },
  // The page says itself where a download has gone. The browser's own notice hangs from a bar that the window lacks.
  download_bubble: { partial_view_enabled: false },
  // It would keep titles and invitation links beyond a sign-out.
  history: { saving_disabled: true },
  // Exports may follow each other without a click between. Its question would hold them back, when they count as saved.
  profile: { content_settings: { exceptions: { automatic_downloads: { "[*.]ostrel.localhost,*": { setting: 1 } } } } },
};

/** A browser that is installed as a snap can't reach the hidden folders in which applications keep their data. */
function profilesFolder(userDataPath: string, executablePath: string): string {
  if (!executablePath.startsWith("/snap/")) return userDataPath;
  const name = `ostrel-${createHash("sha256").update(userDataPath).digest("hex").slice(0, 8)}`;
  return path.join(os.homedir(), "snap", path.basename(executablePath), "common", name);
}

/** Where the browser notes addresses and titles besides its history. Only while it doesn't run. */
export async function forgetVisits(profile: string): Promise<void> {
  const remove = (name: string) => rm(path.join(profile, "Default", name), { recursive: true, force: true });
  await Promise.allSettled(["Sessions", "Favicons", "Favicons-journal"].map(remove));
}

const preferencesPath = (profile: string) => path.join(profile, "Default", "Preferences");

/** The browser mends a file that it can't read. */
function readPreferences(
  profile: string,
): Promise<{ readonly browser?: { readonly app_window_placement?: Readonly<Record<string, object>> } }> {
  return readFile(preferencesPath(profile), "utf8")
    .then(JSON.parse)
    .catch(() => FIRST_PREFERENCES);
}

/** Whether a window of one of these names has stood anywhere. */
export async function knowsPlaces(profile: string, names: readonly string[]): Promise<boolean> {
  const places = (await readPreferences(profile)).browser?.app_window_placement ?? {};
  return names.some((name) => name in places);
}

function edges({ x, y, width, height }: WindowBounds, prefix = "") {
  return { [`${prefix}left`]: x, [`${prefix}top`]: y, [`${prefix}right`]: x + width, [`${prefix}bottom`]: y + height };
}

/** As if windows of these names had stood there. Only while the browser doesn't run. */
export async function rememberPlaces(
  profile: string,
  places: readonly (readonly [name: string, bounds: WindowBounds])[],
  room?: WindowBounds,
): Promise<void> {
  const preferences = await readPreferences(profile);
  const entries = places.map(([name, bounds]) => [
    name,
    { ...edges(bounds), ...(room && edges(room, "work_area_")), maximized: false },
  ]);
  const browser = { ...preferences.browser, app_window_placement: Object.fromEntries(entries) };
  await writeFileAtomically(preferencesPath(profile), JSON.stringify({ ...preferences, browser }));
}

const lastWindowPath = (profile: string) => path.join(profile, "last-window");

/** The kind that was remembered last. */
export const lastWindow = (profile: string) => readTextIfThere(lastWindowPath(profile));

export async function rememberWindow(profile: string, kind: string): Promise<void> {
  // Without it, the next start has to move its window.
  await writeFileAtomically(lastWindowPath(profile), kind).catch(() => {});
}

/** A profile serves one browser at a time, so instances that run side by side get one each. */
export async function claimProfile(userDataPath: string, executablePath: string): Promise<string> {
  for (let number = 1; ; number++) {
    const name = number === 1 ? "browser" : `browser-${number}`;
    const profile = path.join(profilesFolder(userDataPath, executablePath), name);
    await mkdir(profile, { recursive: true, mode: 0o700 });
    if (!(await claimFolder(profile))) continue;
    const preferences = preferencesPath(profile);
    if (!(await isFile(preferences))) await writeFileAtomically(preferences, JSON.stringify(FIRST_PREFERENCES));
    return profile;
  }
}
