/*
 * Gets outside data in two ways: through the backend, which is told the operation and the current
 * workspace, or straight from Google with the caller's token. Google's answers are checked against
 * a schema, while the backend's are only cast to the operation's type.
 */
import type { IntegrationOperations } from "api/integrations";
import { workspaceOf } from "app/data/sources/db";
import { request } from "app/services/api-client";
import { entry } from "lib/config";
import { ensureOk } from "lib/net/fetch";
import { getState } from "store/state";
import type * as z from "zod/mini";

/** The backend asks the service, with the workspace's connection. */
export async function integrationRequest<Operation extends keyof IntegrationOperations>(
  operation: Operation,
  parameters: IntegrationOperations[Operation]["parameters"],
): Promise<IntegrationOperations[Operation]["answer"]> {
  // Any operation but "metric" goes to Google Analytics, a newly added one too.
  const integration = operation === "metric" ? "chartmogul" : "google-analytics-integration";
  const params = { integration, operation, parameters, context: { workspaceId: workspaceOf(getState()) } };
  return (await request({ path: "/integration/request", params: params as never })) as never;
}

/** The token travels in a header: addresses end up in logs. */
export async function fetchFromGoogle<Answer>(
  path: string,
  token: string,
  schema: z.ZodMiniType<Answer>,
): Promise<Answer> {
  const response = await fetch(entry("google_endpoint") + path, { headers: { Authorization: `Bearer ${token}` } });
  return schema.parse(await (await ensureOk(response)).json());
}

/** "2024-03-09" or "20240309" as people read it. */
export function shownDate(
  text: string,
  options: Intl.DateTimeFormatOptions = { month: "short", day: "numeric" },
): string {
  // "20240309" becomes "2024-03-09", which is read as midnight UTC. Formatting in UTC as well
  // keeps it "Mar 9" west of Greenwich. Text that is no date comes back as it is.
  const time = Date.parse(text.replace(/^(\d{4})(\d\d)(\d\d)$/, "$1-$2-$3"));
  return Number.isNaN(time) ? text : new Date(time).toLocaleDateString("en-US", { ...options, timeZone: "UTC" });
}
