/*
 * Turns the program's arguments into absolute paths for the options it knows, plus a URL taken
 * from what is left over.
 */
import path from "node:path";
import { parseArgs } from "node:util";

export interface CommandLine {
  readonly userDataPath?: string;
  readonly logPath?: string;
  readonly uiTestsTokensPath?: string;
  readonly url?: string;
}

const PATH_OPTIONS = {
  "user-data-path": "userDataPath",
  "log-path": "logPath",
  "ui-tests-tokens-path": "uiTestsTokensPath",
} as const;

/** Options that it doesn't know, or that lack their value, are passed over: systems add their own. */
export function parseCommandLine(args: readonly string[]): CommandLine {
  const options = Object.fromEntries(Object.keys(PATH_OPTIONS).map((name) => [name, { type: "string" as const }]));
  const { values, positionals } = parseArgs({ args: [...args], options, strict: false });
  const paths = Object.entries(PATH_OPTIONS).flatMap(([name, key]) => {
    const value = values[name];
    // Without strict parsing, an option that lacks its value arrives as `true`, hence the check
    // for a string.
    return typeof value === "string" && value ? [[key, path.resolve(value)]] : [];
  });
  // The last one wins: of "." and "a:b" it is "a:b".
  const url = positionals.at(-1);
  return { ...Object.fromEntries(paths), ...(url && { url }) };
}
