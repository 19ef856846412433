/*
 * Lists the workspaces a user can join, each with its own button, and offers a link for going on
 * without joining one. A row only reports the click; the step turns it into the value passed to
 * `action`. The rows learn from StepContext that an answer is being sent, so no status has to be
 * passed down to them.
 */
import type { JoinableWorkspace } from "api/endpoints";
import { choiceOf, type StepView } from "app/account/onboarding/core";
import { t } from "app/account/onboarding/texts";
import { OnboardingPage } from "components/account/onboarding/frames";
import { JoinPicture } from "components/account/onboarding/pictures";
import { StepContext } from "components/account/onboarding/step-context";
import { Button } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { Avatar } from "components/kit/display/avatar/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tcomp } from "components/services/l10n/views";
import { useContext } from "react";
import type { View } from "views";

/**
 * An invitation takes the place of the member count, so the two are never shown together, while
 * the owner is named in both cases. The name is repeated as a title so that it can still be read
 * in full if the layout cuts it short.
 */
const WorkspaceInfo: View<JoinableWorkspace> = ({ name, invited, membersCount, ownerName }) => (
  <div className="join-workspace--workspace-info">
    <div className="join-workspace--workspace-info--name" title={name}>
      {name}
    </div>
    <div className="join-workspace--workspace-info--details">
      {invited ? (
        <div className="join-workspace--workspace-info--invited">
          <div className="join-workspace--workspace-info--icon">
            <SvgIcon name="checkmark-circle" className="white large" />
          </div>
          <span className="join-workspace--workspace-info--invited-text">{t("onboarding/join-invited")}</span>
        </div>
      ) : (
        <span>{t("onboarding/join-members", { members: membersCount })}</span>
      )}
      <span className="join-workspace--workspace-info--divider">·</span>
      <span className="join-workspace--workspace-info--owner">{t("onboarding/join-owner", { ownerName })}</span>
    </div>
  </div>
);

/**
 * All rows read the same status, so joining one workspace disables the buttons of the others too
 * until the sending ends. The accessible label includes the workspace name because the visible
 * text is the same in each row.
 */
const Row: View<{ workspace: JoinableWorkspace; onJoin: () => void }> = ({ workspace, onJoin }) => {
  const { name, picture, color } = workspace;
  return (
    <li className="join-workspace--row">
      <Avatar className="big squared" name={name} picture={picture} color={color} />
      <WorkspaceInfo {...workspace} />
      <Button
        className="join-workspace--row--join-button action"
        aria-label={t("onboarding/join-named", { name })}
        disabled={useContext(StepContext).status === "submitting"}
        onClick={onJoin}
      >
        {t("onboarding/join")}
      </Button>
    </li>
  );
};

export const JoinWorkspaceStep: StepView<"onboarding/join-workspace"> = ({ workspaces, action }) => {
  // `undefined` is the answer for joining none of the workspaces. The link isn't disabled during
  // sending, but under Step a click at that moment is dropped by `send`.
  const link = (
    <Link className="join-workspace--create-workspace-link" onClick={() => action(undefined)}>
      {t("onboarding/join-create-link")}
    </Link>
  );
  // There is no submit button here: each row's click is a complete answer. `choiceOf` gets the
  // length of the list along with the workspace, so the answer depends on how many were offered.
  return (
    <OnboardingPage
      header={t("onboarding/join-header")}
      description={<Tcomp text={t("onboarding/join-description")} components={{ link }} />}
      aboveHeader={<JoinPicture />}
      containerClassName="join-workspace"
    >
      <ul className="join-workspace--workspaces-container">
        {workspaces.map((workspace) => (
          <Row
            key={workspace.workspaceId}
            workspace={workspace}
            onJoin={() => action(choiceOf(workspace, workspaces.length))}
          />
        ))}
      </ul>
    </OnboardingPage>
  );
};
