/*
 * Serves the application's requests about outside services. Apart from exchangeGoogleCode, the
 * handlers use connectionOf to settle whose connection is meant before they read or change it.
 * Google Analytics takes three steps: getAuthUrl issues a ticket, the consent page turns it into a
 * code, and completeAuth trades that for a stored credential. Slack is already connected on the
 * consent page, and ChartMogul takes a key in a single call. askService then answers only for a
 * connection that still counts as connected, while exchangeGoogleCode stores no connection and
 * hands a token straight back.
 */
import type { IntegrationContext, IntegrationFault, IntegrationId } from "api/integrations";
import type { Backend } from "backend/context";
import { type Caller, endpoint } from "backend/http/endpoint";
import { textual, uuid } from "backend/http/schemas";
import { type Connection, connect, credentialOf, disconnect } from "backend/integrations/connections";
import { askedConsents, grantedConsents } from "backend/integrations/consent";
import { analyticsAccounts, analyticsReport, propertiesOf, revenueMetric } from "backend/integrations/figures";
import { checkReturnAddress, exchangeCode, reportName } from "backend/integrations/google";
import { forbidden, malformed } from "backend/refusal";
import { isSameSecret, randomToken } from "backend/secrets";
import { findMember } from "backend/workspaces/members";
import { z } from "zod";

const ANALYTICS = "google-analytics-integration";
const INTEGRATIONS = ["chartmogul", ANALYTICS, "slack"] as const;
/**
 * These name what a Google token is for, and are not connections: "google-analytics" here differs
 * from "google-analytics-integration" above. A state may carry either kind as its source.
 */
const GOOGLE_SOURCES = ["google-sheets", "google-analytics"] as const;

const context = z.object({ workspaceId: uuid });
const named = { integration: z.enum(INTEGRATIONS), context };
/**
 * The parameter type restricts the message to the known fault codes, so a misspelt one doesn't
 * compile.
 */
const refuse = (fault: IntegrationFault) => malformed(fault);

/** Slack belongs to the person, the others to the workspace, and so to each of its members. */
function connectionOf(
  backend: Backend,
  params: { integration: IntegrationId; context: IntegrationContext },
  { person }: Caller,
): Connection {
  const { integration } = params;
  const { workspaceId } = params.context;
  // Returns before the membership check, since the workspace plays no part in a personal
  // connection.
  if (integration === "slack") return { integration, ownerId: person.userId };
  // The workspace id comes from the request. Without this check, a caller could use, replace or
  // end the connection of a workspace they don't belong to.
  if (!findMember(backend, workspaceId, person.userId))
    throw forbidden("Only members can use a workspace's connections.");
  return { integration, ownerId: workspaceId };
}

/**
 * When no key is configured nothing matches, so ChartMogul can't be connected at all.
 */
const isChartMogulKey = ({ options }: Backend, key: string) =>
  options.chartMogulKey !== undefined && isSameSecret(key, options.chartMogulKey);

/** A key that the service no longer takes counts as none. */
function isConnected(backend: Backend, connection: Connection): boolean {
  // The stored key is compared on each call. After the configured key changes, the row is still
  // there but counts as not connected until a matching key is stored.
  const credential = credentialOf(backend, connection);
  return credential !== undefined && (connection.integration !== "chartmogul" || isChartMogulKey(backend, credential));
}

/**
 * Travels through the browser as base64 of JSON. btoa throws on characters beyond Latin-1, and the
 * pattern of secret keeps it to 1 to 100 ASCII letters, digits, underscores and hyphens. wantedIn
 * reads returnsTo from it on the way back.
 */
const state = z.object({
  source: textual(z.enum([...INTEGRATIONS, ...GOOGLE_SOURCES])),
  workspaceId: uuid,
  documentId: uuid.optional(),
  slideId: uuid.optional(),
  returnsTo: z.enum(["opener", "desktop"]).optional(),
  secret: z.string().regex(/^[\w-]{1,100}$/),
});

const getAuthUrl = endpoint({
  path: "/integration/get-auth-url",
  params: z.object({ ...named, options: z.object({ state: state.optional(), redirect: z.string() }) }),
  handle(backend, params, caller) {
    const { integration, options } = params;
    if (integration === "chartmogul") throw malformed("ChartMogul is connected with a key.");
    // Only this service sends its answer to the return address; Slack's leads to the preferences
    // page, so its redirect isn't compared.
    if (integration === ANALYTICS) checkReturnAddress(backend, options.redirect);
    // The asking person is recorded so that completeAuth can insist on the same one. A missing
    // state becomes {}, which keeps the value readable as JSON.
    const asked = { userId: caller.person.userId, state: btoa(JSON.stringify(options.state ?? {})) };
    const ticket = askedConsents(backend).issue({ ...connectionOf(backend, params, caller), ...asked });
    return { url: `${backend.addresses.app}/consent/${integration}?ticket=${ticket}` };
  },
});

const completeAuth = endpoint({
  path: "/integration/complete-auth",
  params: z.object({ ...named, code: z.string(), state: z.string(), redirect: z.string() }),
  handle(backend, params, caller) {
    // Comes before redeem, so a caller who isn't a member is turned away without spending the
    // code.
    const connection = connectionOf(backend, params, caller);
    const consent = grantedConsents(backend).redeem(params.code);
    // An unknown or spent code gives undefined, which equals no user id, so it fails here like
    // somebody else's code. Person, state, owner and integration must all match what was asked.
    const isOwn = consent?.userId === caller.person.userId && consent.state === params.state;
    if (!isOwn || consent.ownerId !== connection.ownerId || consent.integration !== connection.integration)
      throw malformed("You have not asked for that authorisation.");
    // A random token stands for the service's credential. isConnected needs only that one can be
    // read back.
    connect(backend, connection, randomToken());
  },
});

const connectWithKey = endpoint({
  path: "/integration/connect",
  params: z.object({
    integration: z.literal("chartmogul"),
    context,
    credentials: z.object({ apiKey: z.string().trim() }),
  }),
  handle(backend, params, caller) {
    const connection = connectionOf(backend, params, caller);
    const { apiKey } = params.credentials;
    // The schema has trimmed the key, so one of only spaces is empty by now and reported as
    // missing, not as invalid.
    if (!apiKey) throw refuse("missing-credential");
    if (!isChartMogulKey(backend, apiKey)) throw refuse("invalid-credentials");
    connect(backend, connection, apiKey);
  },
});

const status = endpoint({
  path: "/integration/status",
  params: z.object(named),
  handle(backend, params, caller) {
    const connected = isConnected(backend, connectionOf(backend, params, caller));
    // Spreading false adds nothing, so the names appear only for a connected Slack.
    return {
      connected,
      ...(connected && params.integration === "slack" && { userName: caller.person.name, teamName: "Demo team" }),
    };
  },
});

const endConnection = endpoint({
  path: "/integration/disconnect",
  params: z.object(named),
  // Ending a connection that doesn't exist deletes no row and still succeeds.
  handle: (backend, params, caller) => disconnect(backend, connectionOf(backend, params, caller)),
});

/**
 * The const type parameters keep the names as literal types, so the switch in askService can
 * narrow the parameters by operation. Each operation is tied to one integration: "metric" with
 * Google Analytics fails the schema.
 */
const operation = <const Id extends IntegrationId, const Name extends string, Parameters extends z.ZodType>(
  integration: Id,
  name: Name,
  parameters: Parameters,
) => z.object({ integration: z.literal(integration), operation: z.literal(name), parameters, context });

const askService = endpoint({
  path: "/integration/request",
  params: z.discriminatedUnion("operation", [
    operation(
      ANALYTICS,
      "accounts",
      z
        .unknown()
        .optional()
        .transform(() => undefined),
    ),
    operation(ANALYTICS, "properties", z.object({ accountId: z.string() })),
    operation(
      ANALYTICS,
      "report",
      z.object({
        ids: reportName,
        startDate: z.string(),
        endDate: z.string(),
        metrics: reportName,
        dimensions: reportName,
      }),
    ),
    operation(
      "chartmogul",
      "metric",
      z.object({ metric: z.string(), period: z.string(), interval: z.enum(["day", "week", "month"]) }),
    ),
  ]),
  handle(backend, params, caller) {
    // Comes first, so without a connection even a request for unknown figures is told
    // "not-connected".
    if (!isConnected(backend, connectionOf(backend, params, caller))) throw refuse("not-connected");
    switch (params.operation) {
      case "accounts":
        return analyticsAccounts.map(({ id, name }) => ({ id, name }));
      case "properties":
        return propertiesOf(params.parameters.accountId);
      case "report":
        return analyticsReport(params.parameters);
      case "metric":
        return revenueMetric(params.parameters);
    }
  },
});

const exchangeGoogleCode = endpoint({
  path: "/integration/exchange-google-code",
  params: z.object({
    source: textual(z.enum(GOOGLE_SOURCES)),
    code: z.string(),
    codeVerifier: z.string(),
    redirect: z.string(),
  }),
  handle(backend, { source, code, codeVerifier, redirect }) {
    // The address must be the one to which sign-in returned the code. The caller isn't consulted:
    // code and verifier decide.
    checkReturnAddress(backend, redirect);
    return { accessToken: exchangeCode(backend, source, code, codeVerifier) };
  },
});

export const integrationEndpoints = [
  getAuthUrl,
  completeAuth,
  connectWithKey,
  status,
  endConnection,
  askService,
  exchangeGoogleCode,
];
