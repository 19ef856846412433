/*
 * Turns command-line arguments and environment variables into the backend's options, and passes on
 * the remaining words for the command. Values are checked here, so a wrong port or public address
 * throws before anything is started.
 */
import { join, resolve } from "node:path";
import { fileURLToPath } from "node:url";
import { parseArgs } from "node:util";
import type { BackendOptions } from "backend/context";
import { entry } from "lib/config";
import { userDataFolder } from "lib/system/user-data/node";

export const optionsHelp = `Options:
  --data FOLDER           where the data are; the desktop application's when not given
  --port N                the first of the two ports; 0 for any
  --files-port N          the second, when it isn't the next one
  --page-origin ORIGIN    another origin at which the page runs
  --public-url URL        with --public-files-url: where other machines reach the two ports, through an https proxy`;

export function readArguments(args: readonly string[], environment: NodeJS.ProcessEnv) {
  // parseArgs is strict unless told otherwise: an unknown option, or one without its value,
  // throws.
  const { values, positionals } = parseArgs({
    args: [...args],
    allowPositionals: true,
    options: {
      data: { type: "string" },
      port: { type: "string" },
      "files-port": { type: "string" },
      "page-origin": { type: "string", multiple: true },
      "public-url": { type: "string" },
      "public-files-url": { type: "string" },
    },
  });
  // Folders are made absolute against the current working folder. The environment variables are
  // read with || so that an empty one counts as not set, while an option falls back only when it
  // is missing.
  const options: BackendOptions = {
    dataDir: resolve(values.data ?? join(userDataFolder(entry("desktop-app-user-data-dir")), "backend")),
    webDir: resolve(environment.OSTREL_WEB_DIR || fileURLToPath(new URL("../../../dist/web", import.meta.url))),
    pageOrigins: values["page-origin"] ?? [],
    port: portNumber(values.port),
    filesPort: portNumber(values["files-port"]),
    publicAddresses: publicAddresses(values["public-url"], values["public-files-url"]),
    chartMogulKey: environment.OSTREL_CHARTMOGUL_KEY || "demo",
    testFaults: environment.OSTREL_TEST_FAULTS === "1",
  };
  return { options, words: positionals };
}

function portNumber(text: string | undefined): number | undefined {
  if (text === undefined) return undefined;
  // The pattern is needed because Number alone would take "" as 0 and "1e3" as 1000. So "0" and
  // "65535" pass, while "-1", "80.5" and "65536" throw.
  if (!/^\d+$/.test(text) || Number(text) > 65535) throw new Error(`"${text}" is not a port.`);
  return Number(text);
}

function publicAddresses(app: string | undefined, files: string | undefined): BackendOptions["publicAddresses"] {
  if (app === undefined && files === undefined) return undefined;
  // Only the origin is kept: a path is dropped, and so is an explicit port 443 on https. What
  // can't be parsed gives undefined and is refused below, as is giving just one of the two.
  const [appOrigin, filesOrigin] = [app, files].map((address) => URL.parse(address ?? "")?.origin);
  // Compared as origins, so two addresses that differ only in their path count as the same.
  if (!appOrigin || !filesOrigin || appOrigin === filesOrigin) {
    throw new Error("--public-url and --public-files-url have to be two different addresses.");
  }
  return { app: appOrigin, files: filesOrigin };
}
