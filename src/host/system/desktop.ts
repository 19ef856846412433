import { execFileSync, spawn } from "node:child_process";
import type { TitleBarAction } from "host/types";

const OPENERS: Partial<Record<NodeJS.Platform, readonly [program: string, ...args: string[]]>> = {
  darwin: ["open"],
  win32: ["rundll32", "url.dll,FileProtocolHandler"],
};

/** Some openers last as long as the browser that they started; a failure shows sooner than this. */
const OPENER_PATIENCE_MS = 5000;

/** Hands the address to the person's browser or mail program; false when the system has none that starts. */
export function openWithSystem(url: string): Promise<boolean> {
  const [program, ...args] = OPENERS[process.platform] ?? ["xdg-open"];
  return new Promise((resolve) => {
    const opener = spawn(program, [...args, url], { detached: true, stdio: "ignore" });
    opener.on("error", () => resolve(false));
    opener.on("exit", (status) => resolve(status === 0));
    opener.unref();
    setTimeout(resolve, OPENER_PATIENCE_MS, true).unref();
  });
}

export function titleBarDoubleClick(): TitleBarAction {
  if (process.platform !== "darwin") return "maximize";
  try {
    const choice = execFileSync("defaults", ["read", "-g", "AppleActionOnDoubleClick"], { encoding: "utf8" }).trim();
    if (choice === "Maximize") return "maximize";
    return choice === "Minimize" ? "minimize" : "none";
  } catch {
    // The person has never made a choice.
    return "none";
  }
}
