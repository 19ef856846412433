/*
 * Makes the application the handler for links of a scheme, in the way each platform expects: a
 * desktop entry on Linux, registry keys on Windows, a small scripted bundle on macOS.
 * `registerScheme` picks one by platform, and each writes its description first and then has the
 * system's own programs take it in. Any failing step rejects the whole registration.
 */
import { rm } from "node:fs/promises";
import os from "node:os";
import path from "node:path";
import { run } from "host/system/run";
import type { HostOptions } from "host/types";
import { readTextIfThere, writeFileAtomically } from "lib/system/files/node";

type Application = Pick<HostOptions, "name" | "iconFile" | "command" | "userDataPath">;

/** One argument of a desktop entry's "Exec". Plain ones stay bare: xdg-open reads no quotes. */
function execArgument(argument: string): string {
  // An empty argument doesn't match, so it is written as a pair of quotes and keeps its place.
  if (/^[\w./:=@+-]+$/.test(argument)) return argument;
  const quoted = `"${argument.replace(/["`$\\]/g, "\\$&")}"`;
  // The entry's format unescapes once more before the quotes are read, so backslashes are doubled:
  // $x is first \$x, then \\$x. A percent sign would start a field code such as %u. Line breaks
  // come last, or their new backslash would be doubled too.
  return quoted.replaceAll("\\", "\\\\").replaceAll("%", "%%").replaceAll("\n", "\\n");
}

async function registerOnLinux(scheme: string, { name, iconFile, command }: Application): Promise<void> {
  const dataHome = process.env.XDG_DATA_HOME || path.join(os.homedir(), ".local", "share");
  const fileName = `${scheme}.desktop`;
  const lines = [
    "[Desktop Entry]",
    "Type=Application",
    `Name=${name}`,
    // Docks take a window's icon from the entry that names its class.
    `Icon=${iconFile}`,
    `Exec=${command.map(execArgument).join(" ")} %u`,
    `MimeType=x-scheme-handler/${scheme};`,
    `StartupWMClass=${name}`,
    "NoDisplay=true",
  ];
  // The file has to exist before xdg-mime names it as the default.
  await writeFileAtomically(path.join(dataHome, "applications", fileName), `${lines.join("\n")}\n`);
  await run("xdg-mime", "default", fileName, `x-scheme-handler/${scheme}`);
}

async function registerOnWindows(scheme: string, { name, command }: Application): Promise<void> {
  const key = `HKCU\\Software\\Classes\\${scheme}`;
  const commandLine = [...command, "--", "%1"].map((argument) => `"${argument}"`).join(" ");
  await run("reg", "add", key, "/ve", "/d", `URL:${name}`, "/f");
  // The presence of this value marks the key as a link scheme. /f overwrites without a question
  // that nobody could answer.
  await run("reg", "add", key, "/v", "URL Protocol", "/d", "", "/f");
  await run("reg", "add", `${key}\\shell\\open\\command`, "/ve", "/d", commandLine, "/f");
}

const LSREGISTER =
  "/System/Library/Frameworks/CoreServices.framework/Frameworks/LaunchServices.framework/Support/lsregister";

/** macOS hands links to application bundles only, so a scripted one passes them on. */
async function registerOnMac(scheme: string, { name, command, userDataPath }: Application): Promise<void> {
  const bundle = path.join(userDataPath, `${name} Links.app`);
  const source = path.join(bundle, "Contents", "source.applescript");
  const words = command.map((argument) => `quoted form of ${JSON.stringify(argument)}`).join(' & " " & ');
  const script = [
    "on open location theLink",
    `do shell script ${words} & " " & quoted form of theLink & " >/dev/null 2>&1 &"`,
    "end open location",
  ].join("\n");
  // The source is written last, so a build that failed halfway finds no match next time and starts
  // afresh. An unchanged script skips the build but is still registered below.
  if ((await readTextIfThere(source)) !== script) {
    const urlTypes = JSON.stringify([{ CFBundleURLName: name, CFBundleURLSchemes: [scheme] }]);
    await rm(bundle, { recursive: true, force: true });
    await run("osacompile", "-o", bundle, "-e", script);
    await run("plutil", "-insert", "CFBundleURLTypes", "-json", urlTypes, path.join(bundle, "Contents", "Info.plist"));
    await writeFileAtomically(source, script);
  }
  await run(LSREGISTER, "-f", bundle);
}

/** From now on the system starts the application's command for links of the scheme, with the link at the end. */
export function registerScheme(scheme: string, application: Application): Promise<void> {
  if (process.platform === "win32") return registerOnWindows(scheme, application);
  if (process.platform === "darwin") return registerOnMac(scheme, application);
  return registerOnLinux(scheme, application);
}
