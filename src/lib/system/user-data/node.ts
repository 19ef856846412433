import { homedir } from "node:os";
import { join } from "node:path";

/** Where this system keeps an application's data for the person. */
export function userDataFolder(application: string): string {
  if (process.platform === "darwin") return join(homedir(), "Library", "Application Support", application);
  if (process.platform === "win32")
    return join(process.env.APPDATA || join(homedir(), "AppData", "Roaming"), application);
  return join(process.env.XDG_CONFIG_HOME || join(homedir(), ".config"), application);
}
