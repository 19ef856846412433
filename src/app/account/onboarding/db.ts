import type { JoinableWorkspace } from "api/endpoints";
import type { CompanySize, PrimaryUse } from "api/objects";
import type { WorkspaceId } from "model/types";

export interface OnboardingState {
  /** Of the request that the page on the screen has made. */
  readonly status?: "submitting" | "error";
  readonly joiningId?: WorkspaceId;
  /** Absent while they are being fetched. */
  readonly joinable?: readonly JoinableWorkspace[] | "failed";
  /** Addresses that the last invitation refused. */
  readonly failedEmails?: readonly string[];
  /** Given before there was a workspace to keep them. */
  readonly answers?: { readonly primaryUse?: PrimaryUse; readonly companySize?: CompanySize };
}
