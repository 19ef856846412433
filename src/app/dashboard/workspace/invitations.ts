import type { Answer } from "api/endpoints";
import { request } from "app/services/api-client";
import { errorData } from "lib/error";
import type { EditorId } from "model/types";
import type { AppEvent } from "store/registry";

export interface Invitations {
  readonly editorId: EditorId;
  readonly emails: readonly string[];
  /** Absent: the setting stays as it is. */
  readonly discoverableDomain?: boolean;
}

const NOBODY: Answer<"/create-invitations"> = { created: [], failedEmails: [] };

/** Invites and sets the domain at once. Gives the addresses refused, and the event that tells how it ended. */
export async function sendInvitations({ editorId, emails, discoverableDomain }: Invitations) {
  const [{ created, failedEmails }] = await Promise.all([
    emails.length > 0
      ? request({ path: "/create-invitations", params: { editorId, emails } }).catch(doneIfAllInvited)
      : NOBODY,
    discoverableDomain !== undefined &&
      request({ path: "/set-workspace-discoverable-domain", params: { editorId, discoverableDomain } }),
  ]);
  const outcome: AppEvent =
    failedEmails.length > 0
      ? ["workspace/invite-members-failed", { emails: failedEmails }]
      : ["workspace/invites-sent", { invitations: created, discoverableDomain }];
  return { failedEmails, outcome };
}

function doneIfAllInvited(error: unknown): typeof NOBODY {
  if (errorData(error).status !== 409) throw error;
  return NOBODY;
}
