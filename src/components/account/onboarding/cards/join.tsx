/*
 * Lists the workspaces somebody can join, by invitation or otherwise, and offers to create a new
 * one instead. The page serves two situations: a person who needs a first workspace, told by the
 * route name, and one who wants another. It asks for the list by dispatching an event and reads
 * the result, the running join and its failure from the page state. In the required case it leaves
 * by itself as soon as a workspace is there.
 */
import type { JoinableWorkspace } from "api/endpoints";
import { choiceOf } from "app/account/onboarding/core";
import { t } from "app/account/onboarding/texts";
import { usePageState } from "components/account/onboarding/cards/page-state";
import { ErrorText } from "components/account/onboarding/controls";
import { ExplainerButton } from "components/account/onboarding/explainer";
import { OnboardingCard } from "components/account/onboarding/frames";
import { JoinPicture, StartPicture } from "components/account/onboarding/pictures";
import { Button } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { Avatar } from "components/kit/display/avatar/views";
import { units } from "components/kit/theme/core";
import { classes } from "headless/attributes";
import type { WorkspaceId } from "model/types";
import { useEffect } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Defined outside the component, so that the effect and the link for trying again share one
 * function that doesn't change between renders.
 */
const fetchJoinable = () => dispatch(["onboarding/fetch-joinable"]);

/**
 * While a join runs, its own row is shown busy and the buttons of the others are disabled, so that
 * a second workspace can't be chosen meanwhile.
 */
const Row: View<{ workspace: JoinableWorkspace; joiningId?: WorkspaceId; onJoin: () => void }> = ({
  workspace,
  joiningId,
  onJoin,
}) => {
  const { workspaceId, name, picture, color, invitation, membersCount: members, ownerName } = workspace;
  return (
    <li className="join-workspace-item">
      <div className="join-workspace-thumb">
        <Avatar
          className="big squared medium-squared join-workspace-thumb-picture"
          name={name}
          picture={picture}
          color={color}
        />
      </div>
      <div className={classes("join-workspace-thumb-body", invitation && "invitation")}>
        <div className="join-workspace-thumb-name truncate" title={name}>
          {name}
        </div>
        <div className="join-workspace-thumb-members truncate">
          {t("onboarding/join-card-members", { members, ownerName })}
        </div>
      </div>
      <Button
        className={invitation ? "action full big" : "transparent full"}
        disabled={joiningId !== undefined && joiningId !== workspaceId}
        aria-busy={joiningId === workspaceId}
        onClick={onJoin}
      >
        {t(invitation ? "onboarding/join-card-accept" : "onboarding/join")}
      </Button>
    </li>
  );
};

/**
 * An empty list decides first, whatever hasWorkspace says. Otherwise the suffix picks the text:
 * with a workspace the header is "onboarding/join-card-header-another". Both keys need such a
 * variant in the texts.
 */
function wording(isEmpty: boolean, hasWorkspace: boolean) {
  if (isEmpty) return { header: t("onboarding/join-card-empty-header"), description: t("onboarding/join-card-empty") };
  const which = hasWorkspace ? "-another" : "";
  return {
    header: t(`onboarding/join-card-header${which}`),
    description: t(`onboarding/join-card-description${which}`),
  };
}

export const JoinWorkspacePage: View = () => {
  const { joinable, joiningId, status } = usePageState();
  // hasWorkspace in the wording is the opposite of this: it follows the route, not the number of
  // workspaces joined.
  const isRequired = useSub("router/current-route")?.name === "join-required-workspace";
  const invitationsCount = useSub("onboarding/invitations-count");
  const joinedCount = useSub("workspaces/list").length;
  // biome-ignore lint/correctness/useExhaustiveDependencies: an invitation that comes now is one more to join by, and one accepted elsewhere none
  useEffect(fetchJoinable, [invitationsCount, joinedCount]);
  // A colleague may share something meanwhile, and the way back leads here too.
  const isSettled = isRequired && joinedCount > 0 && joiningId === undefined;
  // Navigation is a side effect and can't happen during rendering. The entry is replaced, since
  // going back to this page would only redirect again.
  useEffect(() => {
    if (isSettled) dispatch(["router/navigate-replace", { name: "last-workspace" }]);
  }, [isSettled]);
  // joinable is undefined while loading, "failed" after an error, and a list otherwise; the first
  // two give no rows. The test for the empty wording looks at joinable itself: the text "failed"
  // has length 6, not 0, so a failed load isn't presented as having nothing to join.
  const workspaces = joinable === "failed" ? [] : (joinable ?? []);
  const workspacesCount = workspaces.length;

  // The required situation has its own route for creating, so that it is kept on the next page.
  // The event records how many workspaces were on offer when somebody chose to create one.
  function create(): void {
    dispatch(["router/navigate", { name: isRequired ? "create-required-workspace" : "new-workspace" }]);
    dispatch(["analytics/track-event", "join-workspace-create-clicked", { workspacesCount }]);
  }

  // Only an undefined list counts as loading. After a failure the card is shown with the link for
  // trying again, and creating a workspace remains possible.
  return (
    <OnboardingCard
      {...wording(joinable?.length === 0, !isRequired)}
      aboveHeader={workspacesCount > 0 ? <JoinPicture /> : <StartPicture />}
      extra={<ExplainerButton />}
      loading={joinable === undefined}
      maxWidth={`${units(35)}px`}
      testId="join-workspace"
    >
      <div className="join-workspace-panel">
        <ul className="join-workspace-panel-body">
          {workspaces.map((workspace) => (
            <Row
              key={workspace.workspaceId}
              workspace={workspace}
              joiningId={joiningId}
              onJoin={() => dispatch(["onboarding/join", choiceOf(workspace, workspacesCount)])}
            />
          ))}
        </ul>
        <div className="join-workspace-panel-footer">
          {joinable === "failed" && (
            <ErrorText>
              {t("onboarding/join-card-not-loaded")} <Link onClick={fetchJoinable}>{t("common/try-again")}</Link>
            </ErrorText>
          )}
          <Button className="action full big" testId="create-new-workspace-btn" onClick={create}>
            {t("onboarding/join-card-create")}
          </Button>
          {status === "error" && <ErrorText className="mt">{t("workspace/join-failed")}</ErrorText>}
        </div>
      </div>
      <p className="onboarding-card-footer">{t("onboarding/join-card-footer")}</p>
    </OnboardingCard>
  );
};
