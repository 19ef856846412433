/*
 * Builds the final configuration from partial sources. Keys are first brought to one spelling and
 * laid over the defaults; then platform and stage are settled, since flags, group, updater state
 * and addresses follow from them. Values outside the known lists fall back rather than fail.
 */
import { defaults } from "lib/config/defaults";
import type { AutoUpdaterState, Config, Platform, ReleaseStage } from "lib/config/types";
import type { LogLevel } from "lib/logging";

/**
 * Written with hyphens, as `oneOf` compares the hyphenated input with them; a name with an
 * underscore would never match.
 */
const RELEASE_STAGES: readonly ReleaseStage[] = [
  "local-dev",
  "playground",
  "unit-tests",
  "integration-tests",
  "ui-tests",
  "branch",
  "canary-dev",
  "local-prod",
  "branch-prod",
  "canary",
  "stable",
  "app-store",
];
const LOG_LEVELS: readonly LogLevel[] = ["trace", "debug", "info", "warn", "error", "fatal", "report"];
const DESKTOP_PLATFORMS = ["linux", "mac", "win"] as const;

export interface Runtime {
  readonly navigatorPlatform?: string;
  readonly userAgent?: string;
}

const hyphenated = (text: string) => text.replaceAll("_", "-");
/**
 * From the hyphenated form to the spelling in use, so "ui_tests" is looked up as "ui-tests". A key
 * that isn't listed keeps the spelling it came with.
 */
const spellings = new Map([...Object.keys(defaults), ...RELEASE_STAGES].map((key) => [hyphenated(key), key]));

/** A later source wins, key by key; "ui_tests" and "ui-tests" are one key. */
export function mergeSources(...sources: readonly (Partial<Config> | undefined)[]): Partial<Config> {
  // Without the filter, a later source that merely mentions a key as undefined would wipe out an
  // earlier value.
  const entries = sources.flatMap((source) => Object.entries(source ?? {})).filter(([, value]) => value !== undefined);
  return Object.fromEntries(entries.map(([key, value]) => [spellings.get(hyphenated(key)) ?? key, value]));
}

/** The sources over the defaults, with the keys that follow from them. */
export function deriveConfig(sources: Partial<Config>, runtime: Runtime): Config {
  const given = { ...defaults, ...mergeSources(sources) };
  const platform = oneOf(defaults.platforms, given.platform, defaults.platform);
  // An unknown stage must not switch the developers' tools on.
  const stage = oneOf(RELEASE_STAGES, given.release_stage, "stable");
  const group = groupOf(platform);
  const mobile = group === "mobile";
  // The flags come after `given`, so a source can't contradict them: `mac: true` together with the
  // platform "web" still ends as false.
  const base = {
    ...given,
    ...flagsFor(defaults.platforms, platform),
    ...flagsFor(RELEASE_STAGES, stage),
    platform,
    platform_group: group,
    release_stage: stage,
    log_level: oneOf(LOG_LEVELS, given.log_level, defaults.log_level),
    "desktop-app": group === "desktop",
    "mobile-app": mobile,
    "mobile-shell": mobile && given["mobile-shell"] === true,
    "mobile-tablet": mobile && /iPad/.test(runtime.userAgent ?? ""),
  };
  const runtimePlatform = runtimePlatformOf(runtime);
  // Needs the finished `base`, because the updater state depends on the settled platform and
  // group, not on what was given.
  return {
    ...base,
    "auto-updater": autoUpdaterConfig(base),
    "resources-url": given["resources-url"] ?? `/static/app/${given.dist_id}/`,
    "platform-ui": given["platform-ui"] ?? platform,
    "base-platform-url": base.web ? given.base_web_url : given["base-desktop-url"],
    ...(runtimePlatform && { "runtime-platform": runtimePlatform }),
    "config-processed": true,
  };
}

export function autoUpdaterConfig(config: Partial<Config>): AutoUpdaterState {
  if (config.auto_updating !== true) return { state: "disabled" };
  // Must come before the desktop check below, which a Mac would pass too.
  if (config.platform === "mac" && config.in_applications_folder !== true) {
    return { state: "error", errorMessage: "error--auto-updating-not-in-applications-folder", fx: "desktop-shell-ipc" };
  }
  if (config.platform_group === "desktop") return { state: "enabled", fx: "desktop-shell-ipc" };
  if (config.platform_group === "mobile" && config["mobile-shell"]) return { state: "enabled" };
  return { state: "disabled" };
}

function oneOf<Name extends string>(names: readonly Name[], given: unknown, fallback: Name): Name {
  // "UI_Tests" is compared as "ui-tests"; a missing value becomes the text "undefined", matches
  // nothing and gives the fallback.
  const wanted = hyphenated(String(given).toLowerCase());
  return names.find((name) => name === wanted) ?? fallback;
}

function flagsFor<Name extends string>(names: readonly Name[], own: Name): Record<Name, boolean> {
  return Object.fromEntries(names.map((name) => [name, name === own])) as Record<Name, boolean>;
}

function groupOf(platform: Platform): Config["platform_group"] {
  if (platform === "web") return "web";
  return platform === "ios" || platform === "android" ? "mobile" : "desktop";
}

function runtimePlatformOf({ navigatorPlatform, userAgent = "" }: Runtime): Config["runtime-platform"] {
  if (!navigatorPlatform) return undefined;
  // Asked first, since "Linux x86_64" on such a machine would otherwise be taken for linux.
  if (/\bCrOS\b/.test(userAgent)) return "chrome-os";
  return DESKTOP_PLATFORMS.find((name) => navigatorPlatform.toLowerCase().startsWith(name));
}
