import { existsSync, readFileSync } from "node:fs";
import { mergeSources } from "lib/config/derive";
import { envOverrides, readConfigEnv } from "lib/config/env";
import type { Config, ConfigFile } from "lib/config/types";

export interface ProcessSources {
  /** Places of "config.json": the first that exists counts. */
  readonly files?: readonly string[];
  /** What only the desktop host knows. */
  readonly hostValues?: Partial<Config>;
  readonly environment?: NodeJS.ProcessEnv;
}

/**
 * The sources of a process that is no page, merged, for `setConfig`: a file's stage group, the host's values, the
 * environment. The variable CONFIG_PATH names a file in place of `files`.
 */
export function readProcessSources({ files = [], hostValues, environment = process.env }: ProcessSources = {}) {
  const path = environment.CONFIG_PATH || files.find((candidate) => existsSync(candidate));
  const file = path ? readConfigFile(path) : undefined;
  return mergeSources(
    file?.[file.default],
    hostValues,
    readConfigEnv(environment, file?.env_overrides ?? envOverrides),
  );
}

function readConfigFile(path: string): ConfigFile | undefined {
  try {
    return JSON.parse(readFileSync(path, "utf8"));
  } catch (error) {
    console.error(`Couldn't load ${path}!`, error);
    return undefined;
  }
}
