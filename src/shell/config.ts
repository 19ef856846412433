import path from "node:path";
import { type Config, entry, mergeSources, setConfig } from "lib/config";
import { readProcessSources } from "lib/config/node";
import { projectRoot, webFolder } from "shell/paths";

let sources: Partial<Config> = {};

/**
 * Assembles the shell's configuration: the local backend's addresses, under the file, the host's values and the
 * environment. Called again as each of them becomes known.
 */
export function loadConfig(hostValues?: Partial<Config>, backend?: Partial<Config>): void {
  const files = [path.join(projectRoot, "config.json"), path.join(webFolder(), "config.json")];
  sources = mergeSources(backend, readProcessSources({ files, hostValues }));
  setConfig(sources);
}

/** All that differs from the defaults, which pages know themselves. */
export function configSources(): Partial<Config> {
  return sources;
}

/** Path at the application's origin of one of the build's files. */
export function resourceUrl(file: string): string {
  return entry("resources-url") + file;
}

export const pageLook = () => ({ styleSheet: resourceUrl("css/app.css"), icon: resourceUrl("favicon.svg") });
