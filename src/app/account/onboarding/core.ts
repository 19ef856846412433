import type { JoinableWorkspace } from "api/endpoints";
import type { Brand } from "api/media";
import type { AccountInfo, CompanySize, PrimaryUse, UserInfo, Workspace } from "api/objects";
import type { View } from "views";

export type Role = NonNullable<UserInfo["role"]>;

export interface NewWorkspace {
  readonly workspaceName: string;
  readonly primaryUse?: PrimaryUse;
  readonly logoType: "brand" | "initials" | "file";
  readonly logoFile?: File;
  readonly brandLogo?: string;
}

/** workspacesCount: how many there were to choose from. */
export interface WorkspaceChoice extends Pick<JoinableWorkspace, "workspaceId" | "invitation"> {
  readonly workspaceName: string;
  readonly workspacesCount: number;
}

/** The steps, each a route: what its view gets and what it submits. */
export interface OnboardingSteps {
  "onboarding/start": { props: {}; values: {} };
  "onboarding/name": { props: {}; values: { readonly name: string } };
  /** Nothing chosen: make one instead. */
  "onboarding/join-workspace": {
    props: { readonly workspaces: readonly JoinableWorkspace[] };
    values: WorkspaceChoice | undefined;
  };
  "onboarding/create-workspace": {
    props: { readonly brand?: Brand; readonly personal?: boolean };
    values: NewWorkspace;
  };
  "onboarding/invite-members": {
    props: { readonly domain: string; readonly publicDomain: boolean; readonly failedEmails: readonly string[] };
    values: { readonly emails: readonly string[]; readonly discoverable: boolean } | { readonly skipped: true };
  };
  "onboarding/role": { props: {}; values: { readonly role: Role } };
  "onboarding/company-size": { props: {}; values: { readonly companySize: CompanySize } };
  "onboarding/marketing-opt-in": { props: {}; values: { readonly optIn: boolean } };
}

/** The question about mail ends the way in. Who came by a colleague's invitation is never asked it, and is in all the same. */
export function isSettled(
  account: AccountInfo | undefined,
  workspaces: readonly Partial<Pick<Workspace, "role">>[],
): boolean {
  return account?.marketingOptIn !== undefined || workspaces.every(({ role }) => role !== "owner");
}

export type StepName = keyof OnboardingSteps;

/** In the order in which people meet them. */
export const stepNames: readonly StepName[] = [
  "onboarding/start",
  "onboarding/name",
  "onboarding/join-workspace",
  "onboarding/create-workspace",
  "onboarding/invite-members",
  "onboarding/role",
  "onboarding/company-size",
  "onboarding/marketing-opt-in",
];

export type StepAction<Step extends StepName> = (values: OnboardingSteps[Step]["values"]) => Promise<void>;

/** `action` settles when the next step shows. Until then nothing can be sent twice; if it fails, the step says so and can be sent again. */
export type StepView<Step extends StepName> = View<OnboardingSteps[Step]["props"] & { action: StepAction<Step> }>;

export interface Questions {
  "self-segmentation-primary-use": PrimaryUse;
  "self-segmentation-role": Role;
  "self-segmentation-size": CompanySize;
}

export const answers: { readonly [Question in keyof Questions]: readonly Questions[Question][] } = {
  "self-segmentation-primary-use": ["work", "personal", "education", "other"],
  "self-segmentation-role": ["leadership", "product management", "marketing", "design", "sales", "other"],
  "self-segmentation-size": ["1", "2-10", "11-50", "51-200", "201-1000", "1000+"],
};

/** The name is the address until the person gives one. */
export function lacksName({ name, email }: Pick<UserInfo, "name" | "email">): boolean {
  return name.trim() === "" || name === email;
}

export function choiceOf(
  { workspaceId, name, invitation }: JoinableWorkspace,
  workspacesCount: number,
): WorkspaceChoice {
  return { workspaceId, workspaceName: name, invitation, workspacesCount };
}
