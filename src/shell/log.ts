import { appendFileSync, mkdirSync, renameSync, statSync } from "node:fs";
import path from "node:path";
import { format } from "node:util";
import { entry } from "lib/config";
import { isAtLeast, setAppender } from "lib/logging";
import { withoutJoinTokens } from "lib/net/url";

const LARGEST_LOG = 5_000_000;

function append(file: string, line: string): void {
  try {
    if ((statSync(file, { throwIfNoEntry: false })?.size ?? 0) > LARGEST_LOG) renameSync(file, `${file}.old`);
    appendFileSync(file, `${line}\n`, { mode: 0o600 });
  } catch {
    // A full disk must not stop what was to be logged.
  }
}

/** Everything goes into the file, or into "shell.log" when the location is a folder; errors also to the terminal. */
export function logTo(location: string): void {
  const isFolder = statSync(location, { throwIfNoEntry: false })?.isDirectory();
  const file = isFolder ? path.join(location, "shell.log") : location;
  mkdirSync(path.dirname(file), { recursive: true });
  setAppender(({ level, source, message }) => {
    if (!isAtLeast(level, entry("log_level"))) return;
    const text = withoutJoinTokens(format("%s", ...message()));
    append(file, `${new Date().toISOString()} ${level} [${source}] ${text}`);
    if (isAtLeast(level, "error")) console.error(text);
  });
}

/** For the log: queries hold authorisation codes, signatures and tokens. */
export function withoutQuery(url: string | undefined): string | undefined {
  return url?.replace(/[?#].*/s, "");
}
