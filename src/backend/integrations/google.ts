// Stands in for Google: its sign-in grants at once, and its spreadsheets and reports are fixed.
import { AUTHORIZATION_RETURN_PATH, type GoogleSource } from "api/integrations";
import { configOf } from "backend/config";
import type { Backend } from "backend/context";
import { checked, queryFields } from "backend/http/body";
import { jsonReply, type Reply, type Route, type WebRequest } from "backend/http/route";
import { returnWith } from "backend/integrations/consent";
import { analyticsAccounts, analyticsReport, propertiesOf, spreadsheets } from "backend/integrations/figures";
import { tickets } from "backend/integrations/tickets";
import { malformed, notFound } from "backend/refusal";
import { hashToken, isSameSecret, sign } from "backend/secrets";
import { HOUR } from "lib/time";
import { z } from "zod";

/**
 * Each code remembers its source and challenge, so exchangeCode can hold the exchange to both.
 */
const codes = tickets<{ readonly source: GoogleSource; readonly challenge: string }>();

/**
 * Insists on the prefix that analyticsReport cuts off by length.
 */
export const reportName = z.templateLiteral(["ga:", z.string()]);

/**
 * Compares the whole address, so even an added query or slash is refused. It is the address that
 * returnWith redirects to.
 */
export function checkReturnAddress({ addresses }: Backend, address: string): void {
  if (address !== addresses.app + AUTHORIZATION_RETURN_PATH) throw malformed("Answers aren't sent to that address.");
}

/**
 * Only the code flow with an S256 challenge passes. A SHA-256 hash of 32 bytes takes 43 characters
 * in base64url without padding.
 */
const signInQuery = z.object({
  client_id: z.string(),
  redirect_uri: z.string(),
  response_type: z.literal("code"),
  code_challenge_method: z.literal("S256"),
  code_challenge: z.string().length(43),
  state: z.string(),
});

function signIn(backend: Backend, request: WebRequest): Reply {
  const { client_id, redirect_uri, code_challenge: challenge, state } = checked(signInQuery, queryFields(request));
  checkReturnAddress(backend, redirect_uri);
  const config = configOf(backend);
  // The client id decides which source the code is for. An unknown id goes back to the application
  // as an error with its state, instead of failing on this page.
  const source = new Map<string, GoogleSource>([
    [config.integration_google_spreadsheet_client_id, "google-sheets"],
    [config.integration_google_analytics_client_id, "google-analytics"],
  ]).get(client_id);
  return returnWith(
    backend,
    source ? { code: codes(backend).issue({ source, challenge }), state } : { error: "invalid_client", state },
  );
}

/**
 * Source and expiry are readable in the token and covered by the signature, so a token can be
 * checked without being stored, and changing either part spoils it.
 */
const tokenFor = (backend: Backend, source: string, until: number) =>
  `${source}.${until}.${sign(backend, "google", source, until)}`;

/** A code is good once, and only with the verifier whose challenge it was asked with. */
export function exchangeCode(backend: Backend, source: GoogleSource, code: string, verifier: string): string {
  // Redeemed before the comparison, so a wrong source or verifier spends the code too. An unknown
  // code gives undefined, which matches no source.
  const granted = codes(backend).redeem(code);
  if (granted?.source !== source || !isSameSecret(granted.challenge, hashToken(verifier)))
    throw malformed("invalid-credentials");
  return tokenFor(backend, source, Date.now() + HOUR);
}

/**
 * Wraps an answer in a route that first checks the token. A bad or expired token gets 401; a valid
 * one for the other source gets 403.
 */
function api(source: GoogleSource, path: string, answer: (request: WebRequest) => unknown): Route {
  const refusal = (code: number, reason: string) => jsonReply({ error: { code, errors: [{ reason }] } }, code);
  function handle(backend: Backend, request: WebRequest): Reply {
    // A missing header becomes "", whose expiry is NaN and never later than now. Otherwise the
    // token is rebuilt from its own scope and expiry and compared as a whole, so an expiry written
    // in another notation fails as well.
    const token = request.incoming.headers.authorization?.replace(/^Bearer /, "") ?? "";
    const [scope = "", until] = token.split(".");
    const isValid = Number(until) > Date.now() && isSameSecret(token, tokenFor(backend, scope, Number(until)));
    if (!isValid) return refusal(401, "authError");
    return scope === source ? jsonReply(answer(request)) : refusal(403, "insufficientPermissions");
  }
  return { method: "GET", path: `/google${path}`, handle };
}

function spreadsheet({ params }: WebRequest) {
  const found = spreadsheets.find(({ id }) => id === params.id);
  if (!found) throw notFound("There is no such spreadsheet.");
  // A sheet without rows becomes an OBJECT with undefined data, which JSON leaves out. The row
  // ["Sleep", "72%"] becomes two values, each under formattedValue, while an empty row becomes {}.
  const sheets = Object.entries<readonly (readonly string[])[] | undefined>(found.sheets).map(([title, rows]) => ({
    properties: { title, sheetType: rows ? "GRID" : "OBJECT" },
    data: rows && [
      {
        rowData: rows.map((row) =>
          row.length > 0 ? { values: row.map((formattedValue) => ({ formattedValue })) } : {},
        ),
      },
    ],
  }));
  return { spreadsheetId: found.id, sheets };
}

/**
 * The dates are hyphenated in the query, and renamed before they reach analyticsReport.
 */
const reportQuery = z.object({
  ids: reportName,
  metrics: reportName,
  dimensions: reportName,
  "start-date": z.string(),
  "end-date": z.string(),
});

/**
 * Sign-in is listed directly because it runs before there is a token. The others go through api,
 * which adds "/google" to their paths.
 */
export const googleRoutes: readonly Route[] = [
  { method: "GET", path: "/google/o/oauth2/v2/auth", handle: signIn },
  api("google-sheets", "/drive/v3/files", () => ({ files: spreadsheets.map(({ id, name }) => ({ id, name })) })),
  api("google-sheets", "/v4/spreadsheets/:id", spreadsheet),
  api("google-analytics", "/analytics/v3/management/accounts", () => ({
    items: analyticsAccounts.map(({ id, name }) => ({ id, name })),
  })),
  api("google-analytics", "/analytics/v3/management/accounts/:id/webproperties", ({ params }) => ({
    items: propertiesOf(params.id ?? "").map(({ defaultViewId, name }) => ({ defaultProfileId: defaultViewId, name })),
  })),
  api("google-analytics", "/analytics/v3/data/ga", (request) => {
    const query = checked(reportQuery, queryFields(request));
    return { rows: analyticsReport({ ...query, startDate: query["start-date"], endDate: query["end-date"] }) };
  }),
];
