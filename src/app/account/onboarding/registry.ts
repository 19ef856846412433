import type { CompanySize, PrimaryUse } from "api/objects";
import type { NewWorkspace, WorkspaceChoice } from "app/account/onboarding/core";
import type { OnboardingState } from "app/account/onboarding/db";
import type { WorkspaceId } from "model/types";

declare module "store/registry" {
  /** The requests of the older onboarding pages. Each leads on, or ends with "onboarding/failed". */
  interface Effects {
    "onboarding/store-person": Events["onboarding/submit-self-segmentation"][0];
    "onboarding/create-workspace": NewWorkspace & {
      readonly companySize?: CompanySize;
      readonly primaryUse?: PrimaryUse;
    };
    "onboarding/join": WorkspaceChoice;
    "onboarding/store-opt-in": boolean;
    "onboarding/fetch-joinable": true;
    /** To where the person was heading, else into this workspace. */
    "onboarding/finish": { readonly workspaceId?: WorkspaceId };
  }

  interface Events {
    /** One of the older pages shows: how the request of the one before ended is not its business. */
    "onboarding/page-opened": [];
    "onboarding/failed": [];
    "onboarding/fetch-joinable": [];
    "onboarding/joinable-fetched": [joinable: NonNullable<OnboardingState["joinable"]>];
    /** The workspace is settled: on to the marketing question, unless it has been answered. */
    "onboarding/invites-done": [];
  }

  interface Subs {
    "onboarding/state": [[], OnboardingState];
    /** How many the inbox holds. */
    "onboarding/invitations-count": [[], number];
    "workspace/brand-details": [[], { readonly name: string; readonly logo?: string } | undefined];
    "user/new": [[], boolean];
  }

  interface Popovers {
    "self-segmentation-primary-use": {};
    "self-segmentation-role": {};
    "self-segmentation-size": {};
  }
}
