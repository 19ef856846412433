import path from "node:path";
import { fileURLToPath } from "node:url";
import { entry } from "lib/config";
import { userDataFolder } from "lib/system/user-data/node";

/** The folder that holds "src" and "resources". */
export const projectRoot = path.resolve(fileURLToPath(import.meta.url), "../../..");

export const publicFolder = path.join(projectRoot, "resources", "public");

/** The built page and its files. */
export function webFolder(): string {
  return path.resolve(projectRoot, process.env.OSTREL_WEB_DIR || path.join("dist", "web"));
}

/** Where everything of the person's lies, unless the command line names another folder. */
export function defaultUserDataPath(): string {
  return userDataFolder(entry("desktop-app-user-data-dir"));
}
