/*
 * Merges the shell's configuration for a page; later entries win, so the caller's overrides
 * replace the sources, and the two fixed keys replace both.
 */
import { entry, type ShellToAppConfig } from "lib/config";
import { configSources } from "shell/config";
import { projectRoot } from "shell/paths";

/** The configuration for a new window's page. */
export function bridgeConfig(
  overrides: Pick<ShellToAppConfig, "base-desktop-assets-url" | "ipc-channel">,
): ShellToAppConfig {
  return {
    ...configSources(),
    ...overrides,
    "desktop-app-context-isolation": entry("desktop-app-context-isolation"),
    "frontend-resources-path": projectRoot,
  };
}
