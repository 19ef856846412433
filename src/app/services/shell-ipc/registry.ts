/*
 * Adds the shell's notices to the store's events, which lets `listenToShell` dispatch them.
 */
import type { ShellNotices } from "api/shell";

declare module "store/registry" {
  interface Events extends ShellNotices {}
}
