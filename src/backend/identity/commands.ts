/*
 * Lets a command obtain tokens without a browser or a password. It takes the first demonstration
 * account, issues tokens for it directly and writes them as JSON in the nesting that
 * `TestTokensFile` asks for.
 */
import { writeFileSync } from "node:fs";
import type { TestTokensFile, TokenAnswer } from "api/identity";
import { configOf } from "backend/config";
import type { Backend } from "backend/context";
import type { Command } from "backend/feature";
import { type Account, demoAccounts } from "backend/identity/accounts";
import { issueGrant } from "backend/identity/grants";
import { issueTokens } from "backend/identity/tokens";
import { notFound } from "backend/refusal";

/**
 * The refresh grant is stored under the same client id as the tokens, since a later refresh is
 * refused if the two differ.
 */
function signIn(backend: Backend, account: Account): Promise<TokenAnswer> {
  const clientId = configOf(backend).auth_client_id;
  const refreshToken = issueGrant(backend, "refresh", { sub: account.sub, clientId });
  return issueTokens(backend, account, { clientId, refreshToken });
}

export const tokensCommand: Command = {
  name: "tokens",
  argument: "FILE",
  description: "Writes signed-in tokens of the demonstration account, for --ui-tests-tokens-path",
  async run(backend, path) {
    const [account] = demoAccounts(backend);
    if (!account) throw notFound("This backend has no demonstration account.");
    const file: TestTokensFile = { api_test: { test_user_tokens: await signIn(backend, account) } };
    // The file holds working tokens, so mode 0600 creates it readable and writable for its owner
    // alone.
    writeFileSync(path, JSON.stringify(file, undefined, 2), { mode: 0o600 });
    return `The tokens of ${account.email} are in ${path}.`;
  },
};
