/*
 * Runs the command named in the arguments, or serves if there is none, and ends the process with 0
 * for success and 1 for failure.
 */
import { perform } from "backend/process/commands";
import { readArguments } from "backend/process/options";
import { serve, tellParent } from "backend/process/serve";
import { errorMessage } from "lib/error";
import { errorCode } from "lib/system/files/node";

try {
  const { options, words } = readArguments(process.argv.slice(2), process.env);
  if (words.length === 0 || words[0] === "serve") await serve(options);
  else console.log(await perform(options, words));
  process.exit(0);
} catch (error) {
  const isDiskFull = ["ENOSPC", "SQLITE_FULL"].includes(errorCode(error) ?? "");
  const message = isDiskFull ? "The disk is full: make some room and try again." : errorMessage(error);
  // A connected parent process gets the message over its channel; awaiting that lets it leave
  // before the exit below.
  if (process.connected) await tellParent({ type: "failed", message });
  else console.error(message);
  process.exit(1);
}
