import { deriveConfig, mergeSources } from "lib/config/derive";
import type { Config } from "lib/config/types";

export { type BackendOrigins, backendAddresses, defaultOrigins } from "lib/config/defaults";
export { autoUpdaterConfig, deriveConfig, mergeSources } from "lib/config/derive";
export { envOverrides, readConfigEnv } from "lib/config/env";
export { logConfig } from "lib/config/log";
export { configFileOf, stageConfigScript } from "lib/config/stage";
export type * from "lib/config/types";

let current: Config | undefined;

/** A page finds its sources in the window; another process has the defaults until it calls `setConfig`. */
export function readConfig(): Config {
  const page = globalThis.window;
  return current ?? setConfig(mergeSources(page?.ostrel_config, page?.["ostrel-shell-to-app-config"]));
}

/** Makes these sources, over the defaults, the configuration of the running process. */
export function setConfig(sources: Partial<Config>): Config {
  const navigator = globalThis.window?.navigator;
  current = deriveConfig(sources, { navigatorPlatform: navigator?.platform, userAgent: navigator?.userAgent });
  return current;
}

/** The value of a key in the running process's configuration. */
export function entry<Key extends keyof Config>(key: Key): Config[Key] {
  return readConfig()[key];
}

/** An address at the identity provider. `auth_endpoint` is a host name or has its own scheme: http only on this machine. */
export function identityUrl(path: string, endpoint = entry("auth_endpoint")): string {
  const url = new URL(/^https?:\/\//.test(endpoint) ? endpoint : `https://${endpoint}`);
  if (!["localhost", "127.0.0.1", "[::1]"].includes(url.hostname)) url.protocol = "https:";
  return url.href.replace(/\/$/, "") + path;
}
