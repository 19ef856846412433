// The requests of both onboardings.
import type { JoinableWorkspace } from "api/endpoints";
import type { CompanySize, Workspace } from "api/objects";
import { isKeptThroughOnboarding, preAuthRoute } from "app/account/auth/dom";
import type { NewWorkspace, WorkspaceChoice } from "app/account/onboarding/core";
import { sendInvitations } from "app/dashboard/workspace/invitations";
import { redirectAfterOnboarding } from "app/frame/page/lifecycle/util";
import { signedInUser } from "app/frame/page/lifecycle/visit";
import { type AnalyticsEvent, workspaceJoinedEvent } from "app/services/analytics/core";
import { request } from "app/services/api-client";
import type { Route } from "lib/router";
import type { EditorId, WorkspaceId } from "model/types";
import { dispatch, dispatchSync } from "store/events";
import { readSub } from "store/subs";

export function fetchJoinableWorkspaces(): Promise<readonly JoinableWorkspace[]> {
  return request({ path: "/fetch-joinable-workspaces", params: {} });
}

/** A logo is uploaded afterwards. */
export async function createWorkspace(wanted: NewWorkspace): Promise<Workspace> {
  const params = { name: wanted.workspaceName, userId: signedInUser().userId, primaryUse: wanted.primaryUse };
  const workspace = await request({ path: "/create-workspace", params });
  // Synchronous, so the workspace is in the store before the promise resolves and a caller makes
  // it current or navigates to it.
  dispatchSync(["workspace/add", workspace]);
  const { editorId, workspaceId } = workspace;
  // Not awaited: the workspace is returned while its logo may still be uploading. A failure
  // becomes "workspace/picture-failed" instead of rejecting, since a rejection would tell the
  // caller that no workspace was made. Without a url nothing is dispatched.
  logoUrl(wanted, editorId).then(
    (url) => url && dispatch(["workspace/set-logo", { editorId, workspaceId, url }]),
    (error) => dispatch(["workspace/picture-failed", error]),
  );
  return workspace;
}

async function logoUrl(
  { logoType, logoFile, brandLogo }: NewWorkspace,
  editorId: EditorId,
): Promise<string | undefined> {
  if (logoType === "brand") return brandLogo;
  // A "file" choice without a file counts as no logo, like "initials".
  if (logoType === "initials" || !logoFile) return undefined;
  const { uploadImage } = await import("app/media/asset/fx");
  const { url, sent } = await uploadImage({ file: logoFile, scope: editorId, silent: true, bareUrl: true });
  // The url is known before the upload is through. Waiting here keeps the workspace from pointing
  // at an image that isn't there yet, and sends a failed upload to the error handler in
  // createWorkspace.
  await sent;
  return url;
}

export function creationEvents(
  { workspaceId }: Workspace,
  { workspaceName, primaryUse }: NewWorkspace,
): readonly AnalyticsEvent[] {
  // Only built here, so the caller decides when to send them. The creator also counts as someone
  // who joined.
  return [
    ["workspace-created"],
    workspaceJoinedEvent({ workspaceId, workspaceName, source: "creator" }),
    ["primary-use-selected", { primaryUse }],
  ];
}

export async function joinWorkspace({ workspaceId, invitation }: WorkspaceChoice): Promise<Workspace> {
  const workspace = await request({ path: "/join-workspace", params: { workspaceId, invitation } });
  dispatchSync(["workspace/add", workspace]);
  return workspace;
}

export function joinEvent({
  workspaceId,
  workspaceName,
  invitation,
  workspacesCount,
}: WorkspaceChoice): AnalyticsEvent {
  // An invitation outranks discovery, and its event carries no workspacesCount.
  if (invitation) return ["invitation-accepted", { workspaceId, workspaceName }];
  const [name, properties] = workspaceJoinedEvent({ workspaceId, workspaceName, source: "discovery" });
  return [name, { ...properties, workspacesCount }];
}

export async function acceptInvitation(invitationToken: string): Promise<void> {
  const params = { userId: signedInUser().userId, invitationToken };
  // The request is awaited before dispatchSync is called, so a refused invitation rejects and
  // leaves the store as it was.
  dispatchSync(["workspace/add", await request({ path: "/join-workspace-by-invitation", params })]);
}

export async function joinByShareToken(shareToken: string): Promise<void> {
  const { workspace } = await request({ path: "/join-by-share-token", params: { shareToken } });
  // The answer may hold no workspace; the promise then resolves all the same and the store stays
  // unchanged.
  if (workspace) dispatchSync(["workspace/add", workspace]);
}

/** Gives the addresses refused. `discoverable` is left out for domains of public mail services. */
export async function inviteMembers(options: {
  readonly editorId: EditorId;
  readonly emails: readonly string[];
  readonly discoverable?: boolean;
}): Promise<readonly string[]> {
  const { editorId, emails, discoverable: discoverableDomain } = options;
  const { failedEmails, outcome } = await sendInvitations({ editorId, emails, discoverableDomain });
  // Dispatched even when some addresses were refused; those go back to the caller as well.
  dispatch(outcome);
  return failedEmails;
}

export function setCompanySize(editorId: EditorId, companySize: CompanySize): Promise<void> {
  return request({ path: "/set-workspace-company-size", params: { editorId, companySize } });
}

export function setMarketingOptIn(optIn: boolean): Promise<void> {
  return request({ path: "/set-marketing-opt-in", params: { optIn } });
}

/** To a link that waits, else to where the person was heading; "/app" leads into the workspace named. */
export async function finishOnboarding(pending: Route | undefined, workspaceId?: WorkspaceId): Promise<void> {
  // Comes before the navigation, so that "app" opens with this workspace as the current one.
  if (workspaceId) dispatchSync(["workspace/set-current", workspaceId]);
  // A page kept from before signing in wins: `pending` is then not looked at.
  if (isKeptThroughOnboarding(preAuthRoute.current ?? "")) await redirectAfterOnboarding(workspaceId);
  else dispatch(["router/navigate", pending && isStillOfUse(pending) ? pending : { name: "app" }]);
}

/** A session that runs out leaves its page behind as the one to return to, and a new person has no business there. */
function isStillOfUse(route: Route): boolean {
  const params: Readonly<Record<string, unknown>> = route.params ?? {};
  // Without a workspaceId the name decides: "join-required-workspace" matches, so finishOnboarding
  // goes to "app" instead. A route with a workspaceId is kept if it also names a document,
  // otherwise only if that workspace is in the person's list.
  if (params.workspaceId === undefined) return !/required-workspace|subscribe/.test(route.name);
  return (
    "documentId" in params || readSub("workspaces/list").some(({ workspaceId }) => workspaceId === params.workspaceId)
  );
}
