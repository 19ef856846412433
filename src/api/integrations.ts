import type { DocumentId, SlideId, WorkspaceId } from "model/types";

/** Slack belongs to the person, the others to the workspace. */
export type IntegrationId = "chartmogul" | "google-analytics-integration" | "slack";

export interface IntegrationContext {
  readonly workspaceId: WorkspaceId;
}

/** Asked for data without the backend. */
export type GoogleSource = "google-sheets" | "google-analytics";

/** Goes to the service's page and comes back with its answer. */
export interface AuthorizationState {
  readonly source: IntegrationId | GoogleSource;
  readonly workspaceId: WorkspaceId;
  readonly documentId?: DocumentId;
  readonly slideId?: SlideId;
  /** Where the answer is wanted, if not in the window that shows the service's page. */
  readonly returnsTo?: "opener" | "desktop";
  /** Random, remembered on this device, good for one answer. */
  readonly secret: string;
}

export interface IntegrationOperations {
  accounts: {
    integration: "google-analytics-integration";
    parameters: undefined;
    answer: readonly { id: string; name: string }[];
  };
  /** `defaultViewId` is what reports ask by. */
  properties: {
    integration: "google-analytics-integration";
    parameters: { accountId: string };
    answer: readonly { defaultViewId: string; name: string }[];
  };
  report: {
    integration: "google-analytics-integration";
    parameters: {
      ids: `ga:${string}`;
      startDate: string;
      endDate: string;
      metrics: `ga:${string}`;
      dimensions: `ga:${string}`;
    };
    answer: readonly (readonly [dimension: string, value: string])[];
  };
  metric: {
    integration: "chartmogul";
    parameters: { metric: string; period: string; interval: "day" | "week" | "month" };
    answer: readonly (readonly [date: string, value: string])[];
  };
}

/** What a refusal with the status 400 says. */
export type IntegrationFault = "invalid-credentials" | "missing-credential" | "not-connected";

/** Where services send the person with their answer. */
export const AUTHORIZATION_RETURN_PATH = "/import-google-data";
