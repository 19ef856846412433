/*
 * Holds the onboarding questions as a table: `enter` decides whether a step is shown, `submit`
 * sends the answer and names the next step. Steps share one mutable `Flow`, in which earlier ones
 * leave the list of joinable workspaces and the workspace joined or created, and later ones read
 * it to skip questions that don't apply. An invitation or share link cuts the path short at the
 * join step. Otherwise the marketing question comes last, and its `submit` finishes the flow.
 */
import type { Workspace } from "api/objects";
import { isPublicEmailDomain } from "api/rules/workspace";
import { updateUserInfo } from "app/account/auth/user-info";
import {
  acceptInvitation,
  createWorkspace,
  creationEvents,
  fetchJoinableWorkspaces,
  finishOnboarding,
  inviteMembers,
  joinByShareToken,
  joinEvent,
  joinWorkspace,
  setCompanySize,
  setMarketingOptIn,
} from "app/account/onboarding/api";
import { lacksName, type StepName } from "app/account/onboarding/core";
import { fetchBrandDetails } from "app/frame/page/lifecycle/util";
import { signedInUser } from "app/frame/page/lifecycle/visit";
import { classifyError } from "app/services/api-client";
import { entry } from "lib/config";
import type { Route } from "lib/router";
import { domain } from "lib/text/email";
import type { Flow, OnboardingStep } from "modules/onboarding/flow";
import { getState } from "store/state";

const show = () => ({ props: {} });
const ownDomain = () => domain(signedInUser().email);

export const steps: { readonly [Step in StepName]: OnboardingStep<Step> } = {
  "onboarding/start": {
    enter(flow) {
      // Not awaited, so the first step shows while the list loads. The `catch` below only marks a
      // rejection as handled; the stored promise still rejects for the join step.
      flow.joinable = fetchJoinableWorkspaces();
      // A failure counts only when the join step needs the list.
      flow.joinable.catch(() => undefined);
      return show();
    },
    submit: () => ({ next: lacksName(signedInUser()) ? "onboarding/name" : "onboarding/join-workspace" }),
  },

  "onboarding/name": {
    enter: show,
    async submit(_, { name }) {
      await updateUserInfo({ name });
      return { next: "onboarding/join-workspace" };
    },
  },

  "onboarding/join-workspace": {
    async enter(flow) {
      // Somebody with a token is joined without being asked, and the remaining questions are left
      // out.
      const joining = joinByToken(flow.pendingRoute);
      if (joining) {
        // Errors other than a refusal are thrown here, before `finish` clears the pending route,
        // so another try still has the token.
        await joining.catch(passRefusal);
        // Gives undefined, the entry that says the flow has ended.
        return void (await finish(flow));
      }
      const fetched = flow.joinable;
      // Used once: a second try, or the way back, finds the list as it is then.
      flow.joinable = undefined;
      // After a reload the flow holds no list, so it is fetched here.
      const workspaces = await (fetched ?? fetchJoinableWorkspaces());
      return workspaces.length > 0 ? { props: { workspaces } } : { redirect: "onboarding/create-workspace" };
    },
    async submit(flow, choice) {
      // Set for either answer, so that going back and choosing a workspace undoes an earlier
      // refusal.
      flow.declined = !choice;
      if (!choice) return { next: "onboarding/create-workspace" };
      flow.joined = await joinWorkspace(choice);
      return { next: "onboarding/role", track: [joinEvent(choice)] };
    },
  },

  "onboarding/create-workspace": {
    // The brand is looked up only for a company's own domain, and not after its workspace was
    // turned down.
    enter: async ({ declined }) => ({
      props: {
        personal: declined,
        brand: declined || isPublicEmailDomain(ownDomain()) ? undefined : await fetchBrandDetails(ownDomain()),
      },
    }),
    async submit(flow, wanted) {
      flow.created = await createWorkspace(wanted);
      // `once` replaces this step in the history: going back to it could make a second workspace.
      return { next: "onboarding/invite-members", once: true, track: creationEvents(flow.created, wanted) };
    },
  },

  "onboarding/invite-members": {
    enter(flow) {
      // A workspace made in this flow wins; the search is only for a flow emptied by a reload.
      // Whoever joined one instead has normally none here and goes on to the role.
      flow.created ??= createdBeforeReload();
      if (!flow.created) return { redirect: "onboarding/role" };
      const failedEmails = getState().onboarding?.failedEmails ?? [];
      return { props: { domain: ownDomain(), publicDomain: isPublicEmailDomain(ownDomain()), failedEmails } };
    },
    async submit({ created }, values) {
      if ("skipped" in values || !created) return { next: "onboarding/role", track: [["invite-members-skipped", {}]] };
      // With a public domain the setting is left out, not sent as false, both from the request and
      // from the tracked event.
      const domainSetting = isPublicEmailDomain(ownDomain()) ? {} : { discoverable: values.discoverable };
      await inviteMembers({ editorId: created.editorId, emails: values.emails, ...domainSetting });
      return {
        next: "onboarding/role",
        track: [["members-invited", { count: values.emails.length, ...domainSetting }]],
      };
    },
  },

  "onboarding/role": {
    enter(flow) {
      // Asked only if configured and the workspace is for work. The redirect also passes over the
      // company size, which is reached from this step's `submit`.
      const isAsked = entry("prompt-self-segmentation") && workspaceOf(flow)?.primaryUse === "work";
      return isAsked ? show() : { redirect: "onboarding/marketing-opt-in" };
    },
    async submit(_, { role }) {
      await updateUserInfo({ role });
      return { next: "onboarding/company-size" };
    },
  },

  "onboarding/company-size": {
    // The size is saved on a created workspace, so somebody who only joined one isn't asked.
    enter: ({ created }) => (created ? show() : { redirect: "onboarding/marketing-opt-in" }),
    async submit({ created }, { companySize }) {
      if (created) await setCompanySize(created.editorId, companySize);
      return { next: "onboarding/marketing-opt-in" };
    },
  },

  "onboarding/marketing-opt-in": {
    enter: show,
    async submit(flow, { optIn }) {
      // Saved before finishing: if it fails, the flow isn't ended and the pending route is kept.
      await setMarketingOptIn(optIn);
      await finish(flow);
      return {};
    },
  },
};

export function workspaceOf({ joined, created }: Flow): Workspace | undefined {
  return joined ?? created;
}

/** Whoever owns a workspace and hasn't answered the last question yet has just made it. */
function createdBeforeReload(): Workspace | undefined {
  const { session, workspaces } = getState();
  if (session.account?.marketingOptIn !== undefined) return undefined;
  // With several owned workspaces the last one in the order of `byId` is taken.
  return Object.values(workspaces.byId).findLast(({ role }) => role === "owner");
}

/**
 * Undefined means that the route carries no token, and the join step goes on to its list.
 */
function joinByToken(route: Route | undefined): Promise<void> | undefined {
  if (route?.name === "workspace-join" || route?.name === "workspace-join-document") {
    return acceptInvitation(route.params.invitationToken);
  }
  return route?.name === "share-join" ? joinByShareToken(route.params.shareToken) : undefined;
}

/** The link's own page comes next, and tells why it was refused. */
function passRefusal(error: unknown): void {
  if (!["client-error", "forbidden"].includes(classifyError(error))) throw error;
}

function finish(flow: Flow): Promise<void> {
  // Read before it is cleared; once cleared, entering the join step again can't use the same token
  // twice.
  const { pendingRoute } = flow;
  flow.pendingRoute = undefined;
  return finishOnboarding(pendingRoute, workspaceOf(flow)?.workspaceId);
}
