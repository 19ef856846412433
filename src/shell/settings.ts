/*
 * Keeps a few values between runs in one JSON file in the person's data folder. Each read and
 * write goes to the file, with nothing held in memory, and a value is checked when it is read, not
 * when it is written. Failures are logged and never reach the caller. The host must be set first,
 * as the folder comes from it.
 */
import { existsSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import path from "node:path";
import type { WindowBounds } from "host/types";
import { isPlainObject } from "lib/equal";
import { logger } from "lib/logging";
import { state } from "shell/state";

export interface Settings {
  "window-bounds": WindowBounds;
  /** Path without host and scheme. */
  "last-viewed-app-url": string;
}

const log = logger("shell/settings");

/**
 * The mapped type demands a check for each key of `Settings`, so a new setting doesn't compile
 * without one. Bounds may have a negative x or y, but not a width or height of 0.
 */
const checks: { readonly [Key in keyof Settings]: (value: unknown) => value is Settings[Key] } = {
  "window-bounds": (value): value is WindowBounds =>
    isPlainObject(value) &&
    [value.x, value.y].every(Number.isInteger) &&
    [value.width, value.height].every((size) => Number.isInteger(size) && Number(size) > 0),
  "last-viewed-app-url": (value): value is string => typeof value === "string" && value.startsWith("/app"),
};

const settingsFile = () => path.join(state.host.userDataPath, "settings.json");

function readAll(): Readonly<Record<string, unknown>> {
  try {
    // Spreading turns a file that holds just `null` into an empty object.
    return existsSync(settingsFile()) ? { ...JSON.parse(readFileSync(settingsFile(), "utf8")) } : {};
  } catch (error) {
    log.error("Error while reading a setting:", error);
    return {};
  }
}

/** Nothing when it is missing, damaged or of another form. */
export function readSetting<Key extends keyof Settings>(key: Key): Settings[Key] | undefined {
  const value = readAll()[key];
  return checks[key](value) ? value : undefined;
}

/** Written before it returns: settings are stored while the application quits. */
export function writeSetting<Key extends keyof Settings>(key: Key, value: Settings[Key]): void {
  const temporary = `${settingsFile()}.new`;
  try {
    // The other keys are read again and carried over, unknown ones included.
    writeFileSync(temporary, JSON.stringify({ ...readAll(), [key]: value }, null, 2));
    // The rename swaps in a complete file, so an interrupted write leaves the old settings in
    // place.
    renameSync(temporary, settingsFile());
  } catch (error) {
    log.error("Error while writing a setting:", error);
  }
}
