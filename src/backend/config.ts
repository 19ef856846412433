import { type Backend, perBackend } from "backend/context";
import { backendAddresses, type Config, deriveConfig, mergeSources } from "lib/config";
import { readProcessSources } from "lib/config/node";

/** Every configuration key that leads to this backend. */
export function addressConfig({ addresses }: Backend) {
  return backendAddresses({ api: addresses.app, files: addresses.files });
}

/** What the web build is configured with: our addresses, under what a file or the environment says. */
export const configSources = perBackend(
  (backend): Partial<Config> => mergeSources(addressConfig(backend), readProcessSources(), { platform: "web" }),
);

export const configOf = perBackend((backend) => deriveConfig(configSources(backend), {}));
