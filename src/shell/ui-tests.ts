/*
 * Signs a test person in without the browser, by putting tokens from a JSON file where the session
 * keeps its own. The stage decides whether that happens, then the file is checked, read and its
 * tokens validated before they are kept. Any unusable file stops with an error.
 */
import { readFile } from "node:fs/promises";
import type { TestTokensFile } from "api/identity";
import { entry } from "lib/config";
import { logger } from "lib/logging";
import { isFile } from "lib/system/files/node";
import { keepTokens, parseRawTokens } from "shell/auth";
import { isValidTokens } from "shell/token-store";

const log = logger("shell/ui-tests");

/**
 * Missing fields throw inside the `try` as bad JSON does, so both give undefined, which the
 * caller's validity check turns into an error naming only the file.
 */
async function readTokens(file: string) {
  const text = await readFile(file, "utf8");
  try {
    const parsed: TestTokensFile = JSON.parse(text);
    return parseRawTokens(parsed.api_test.test_user_tokens, Date.now());
  } catch {
    // The parser's message would quote the tokens.
    return undefined;
  }
}

/** On the stages "ui-tests" and "local-dev": signs the person in whose tokens the file holds. */
export async function seedTestTokens(file: string | undefined): Promise<void> {
  // On "ui-tests" the file is a must; on "local-dev" leaving it out means an ordinary sign-in.
  const isWanted = entry("ui-tests") || (entry("local-dev") && file !== undefined);
  if (!isWanted) return;
  if (!file || !(await isFile(file))) {
    throw new Error(
      entry("ui-tests")
        ? "Valid tokens path is required when running ui-tests, please specify it with --ui-tests-tokens-path."
        : "Please specify a valid tokens path with --ui-tests-tokens-path.",
    );
  }
  const tokens = await readTokens(file);
  if (!isValidTokens(tokens)) throw new Error(`${file} holds no tokens under "api_test" and "test_user_tokens".`);
  log.info("Setting tokens for ui-tests");
  await keepTokens(tokens);
}
