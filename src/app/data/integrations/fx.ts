import type { AuthorizationState, IntegrationId } from "api/integrations";
import { readAuthorizationState } from "app/data/integrations/core";
import { request } from "app/services/api-client";
import { t } from "app/services/l10n";
import { entry } from "lib/config";
import { AppError } from "lib/error";
import { logger } from "lib/logging";
import { appendPath } from "lib/net/url";
import { isText, stored } from "lib/storage/local";
import { dispatch } from "store/events";

const log = logger("app/data/integrations/fx");
const awaitedSecret = stored("ostrel/authorization-secret", isText);

/** The state for a service's page. Only an answer that brings its secret back is taken. */
export function issueAuthorizationState(origin: Omit<AuthorizationState, "secret">): AuthorizationState {
  const secret = crypto.randomUUID();
  awaitedSecret.current = secret;
  return { ...origin, secret };
}

/** Stores the connection and opens the chart popover at its source. Rejects when the state isn't this person's. */
export async function completeAuthorization(answer: {
  readonly code: string;
  readonly state: string;
}): Promise<AuthorizationState> {
  const state = readAuthorizationState(answer.state);
  if (!state || state.secret !== awaitedSecret.current) {
    throw new AppError("This device has not asked for that authorisation", { reason: "invalid-state" });
  }
  awaitedSecret.current = undefined;
  const { source, workspaceId } = state;
  if (source === "google-sheets" || source === "google-analytics") {
    throw new AppError("Only connections are completed by the backend", { reason: "unsupported", source });
  }
  const redirect = appendPath(entry("base_web_url"), "/import-google-data");
  const params = { ...answer, integration: source, redirect, context: { workspaceId } };
  await request({ path: "/integration/complete-auth", params });
  if (source !== "slack") dispatch(["chart-popover/select-category", source]);
  return state;
}

export function reportIntegrationError(source?: IntegrationId, error?: unknown): void {
  if (error) log.warn("An integration failed", source, error);
  dispatch(["alerts/show", { type: "error", message: t("page/integration-failed") }]);
}
