/*
 * Writes the configuration to the console in a shape that suits where it runs. A page gets styled
 * groups, while a process gets one object with every key, or just the important ones when
 * CONFIG_PATH is set. The full list is masked first; the important one comes straight from the
 * config.
 */
import type { Config } from "lib/config/types";

/**
 * Logged unmasked, so a key that CREDENTIAL matches must stay out.
 */
const IMPORTANT: readonly (keyof Config)[] = [
  "ci_build_number",
  "dist_id",
  "document_sync_api_endpoint",
  "platform",
  "release_stage",
  "version",
];
/**
 * The dots match "_" and "-" alike, so both spellings of a client id count.
 */
const CREDENTIAL = /(client.id(.web.2)?|_key|_token|_secret|google_app_id|application_id)$/;

/** Lists the configuration in the console, credentials masked. */
export function logConfig(config: Config): void {
  if (config["unit-tests"]) return;
  const all = Object.entries(maskedConfig(config));
  const important = IMPORTANT.map((key) => [key, config[key]] as const);

  if (globalThis.window) {
    logGroup("groupCollapsed", "all", "#00a665", all);
    if (config.release_stage_group !== "dev") logGroup("group", "important", "#4465b4", important);
  } else if (globalThis.process && !process.env.CONFIG_PATH) {
    console.log(Object.fromEntries(all));
  } else {
    console.log("ostrel.config - important");
    logLines(important);
  }
}

type Lines = readonly (readonly [key: string, value: unknown])[];

function logGroup(open: "group" | "groupCollapsed", title: string, background: string, lines: Lines): void {
  const style = `color: white;font-weight: bold;background: ${background};font-size: 9px;padding: 2px 3px;border-radius: 3px;`;
  console[open](`%costrel.config — ${title}`, style);
  logLines(lines);
  console.groupEnd();
}

function logLines(lines: Lines): void {
  for (const [key, value] of lines) console.log(key, value);
}

/** Sorted by key, without the values of credentials. */
export function maskedConfig(config: Config): Readonly<Record<string, unknown>> {
  // An empty or null credential stays as it is, so the log shows that it is unset.
  const all = Object.entries(config)
    .map(([key, value]) => [key, value && CREDENTIAL.test(key) ? "********" : value] as const)
    .sort(([a], [b]) => (a < b ? -1 : 1));
  return Object.fromEntries(all);
}
