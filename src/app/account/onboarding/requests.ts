// What the older onboarding pages ask for. Each gives the events that lead on.

import { updateUserInfo } from "app/account/auth/user-info";
import {
  createWorkspace,
  creationEvents,
  finishOnboarding,
  joinEvent,
  joinWorkspace,
  setCompanySize,
  setMarketingOptIn,
} from "app/account/onboarding/api";
import { log } from "app/dashboard/workspace/calls";
import { returnRoute } from "app/frame/page/return-route";
import type { AnalyticsEvent } from "app/services/analytics/core";
import { dispatch } from "store/events";
import type { AppEvent, Effects } from "store/registry";
import { getState } from "store/state";

type Outcome = Promise<readonly AppEvent[]>;

function track(...events: readonly AnalyticsEvent[]): void {
  for (const event of events) dispatch(["analytics/track-event", ...event]);
}

export async function storePerson({ fullName, role }: Effects["onboarding/store-person"]): Outcome {
  // Absent or empty fields are left out of the update, so a question without an answer doesn't
  // overwrite what is stored; with neither, no request is made.
  if (fullName || role) await updateUserInfo({ ...(fullName && { name: fullName.trim() }), ...(role && { role }) });
  // A link that brings its workspace along needs no further question.
  if (returnRoute.current && /^(workspace|share)-join/.test(returnRoute.current.name)) return finish({});
  const hasWorkspace = Object.keys(getState().workspaces.byId).length > 0;
  return [hasWorkspace ? ["onboarding/invites-done"] : ["router/navigate", { name: "join-required-workspace" }]];
}

export async function create({ companySize, ...wanted }: Effects["onboarding/create-workspace"]): Outcome {
  // companySize is split off because it has a request of its own, which needs the editorId of the
  // created workspace.
  const workspace = await createWorkspace(wanted);
  const { editorId, workspaceId } = workspace;
  // The workspace exists: a failure here must not make the person create a second one.
  if (companySize) setCompanySize(editorId, companySize).catch((error) => log.warn("The company size is lost", error));
  track(...creationEvents(workspace, wanted));
  return [["router/navigate-replace", { name: "invite-members", params: { workspaceId } }]];
}

export async function join(choice: Effects["onboarding/join"]): Outcome {
  const { workspaceId } = await joinWorkspace(choice);
  track(joinEvent(choice));
  // The order matters: "onboarding/invites-done" reads the current workspace's id for finish, so
  // it has to be set first.
  return [["workspace/set-current", workspaceId], ["onboarding/invites-done"]];
}

export async function storeOptIn(optIn: boolean): Outcome {
  await setMarketingOptIn(optIn);
  // Not reached when the storing fails, so the person stays on the question. No workspace is
  // named, so the current one is left as it is.
  return finish({});
}

export async function finish({ workspaceId }: Effects["onboarding/finish"]): Outcome {
  const pending = returnRoute.current;
  // Taken and cleared before the wait, so the route is followed at most once and a later finish
  // doesn't lead there again.
  returnRoute.current = undefined;
  await finishOnboarding(pending, workspaceId);
  // finishOnboarding navigates itself, so there is no event left to lead on.
  return [];
}
