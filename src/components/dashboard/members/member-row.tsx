/*
 * Draws a member's row with a control for their role, and the modal that confirms a new owner. The
 * choices are worked out from the roles of the viewer and the member; a pick then becomes a store
 * event, except that making an owner goes through the modal first. The row watches the requests
 * these events are tracked by, and shows a spinner or a failure sign in answer.
 */
import type { EditorRole, WorkspaceEditor } from "api/objects";
import { assignableRoles } from "api/rules/workspace";
import { nameOf } from "app/dashboard/members/core";
import { FailureSign, PersonCells } from "components/dashboard/members/pieces";
import { t } from "components/dashboard/members/texts";
import { CancelButton } from "components/dashboard/modals/pieces";
import { Button } from "components/kit/controls/button/views";
import { Select } from "components/kit/controls/list/views";
import { Spinner } from "components/kit/display/spinner/views";
import { SvgIcon } from "components/kit/icon/views";
import { Modal, useModalProps } from "components/kit/overlays/modal/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { formatDate } from "lib/time";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Roles and the two ways out share one type, because a single select offers them together.
 */
type Choice = EditorRole | "remove" | "leave";

interface RowProps {
  readonly member: WorkspaceEditor;
  /** Of whoever looks at it. */
  readonly viewer: Pick<WorkspaceEditor, "editorId" | "role">;
}

function choicesFor({ member, viewer }: RowProps): readonly Choice[] {
  // This comes before the check for the viewer's own row, so an owner isn't offered to leave.
  if (member.role === "owner") return [];
  const roles = assignableRoles(viewer.role, member.role);
  // Leaving doesn't depend on assignable roles: with none, the viewer's own row still offers
  // "leave" alone.
  if (member.editorId === viewer.editorId) return [...roles, "leave"];
  // Removing someone else is tied to being able to assign them a role. If that list is empty, so
  // is the result, and the control becomes plain text.
  return roles.length > 0 ? [...roles, "remove"] : [];
}

/**
 * Removing and leaving send the same event, with the member telling whose access ends. Picking the
 * current role again does nothing, which spares a needless request.
 */
function choose(member: WorkspaceEditor, choice: Choice): void {
  const { editorId } = member;
  if (choice === "remove" || choice === "leave") dispatch(["members/remove", member]);
  else if (choice === "owner") dispatch(["modal/open", "members/make-owner", { editorId, name: nameOf(member) }]);
  else if (choice !== member.role) dispatch(["members/set-role", editorId, choice]);
}

/**
 * Without choices the role is plain text. The tooltip about owners is disabled for other roles, as
 * its explanation wouldn't fit them.
 */
const RoleControl: View<RowProps> = (props) => {
  const { member } = props;
  const choices = choicesFor(props);
  const role = t(`members/${member.role}`);
  if (choices.length === 0) {
    return (
      <Tooltip label={t("members/owner-hint")} maxWidth={220} disabled={member.role !== "owner"}>
        <span className="secondary member-role">{role}</span>
      </Tooltip>
    );
  }
  const trigger = (
    <Tooltip label={t("members/change-role")}>
      <Button
        className="select small editor-options"
        testId={props.viewer.role === "member" ? "select-editor-leave" : "select-editor-role"}
        aria-description={t("members/role-of", { name: nameOf(member) })}
      >
        {role}
        <SvgIcon name="arrow-down-small" />
      </Button>
    </Tooltip>
  );
  // Roles and actions take their labels from the same group of texts, so a new choice needs a text
  // under its own name.
  return (
    <Select<Choice>
      name={`workspace/role/${member.editorId}`}
      align="right"
      trigger={trigger}
      options={choices}
      selected={member.role}
      label={(choice) => t(`members/${choice}`)}
      optionProps={(choice) => ({ className: [(choice === "remove" || choice === "leave") && "action-delete"] })}
      onChange={(choice) => choose(member, choice)}
    />
  );
};

const Source: View<{ member: WorkspaceEditor }> = ({ member: { createdAt, source, inviter = "" } }) => {
  // An inviter who isn't found among the workspace's people is replaced by a general word.
  const name = useSub("workspace/people")[inviter]?.name ?? t("members/somebody");
  return (
    <div className="member-source">
      <span className="creation">{t("members/joined", { date: formatDate(createdAt) })}</span>
      <span className="source">{t(`members/source-${source}`, { name })}</span>
    </div>
  );
};

export const MemberRow: View<RowProps> = (props) => {
  const { member, viewer } = props;
  // The keys carry the member's id, so a request shows up only in the row it concerns. While
  // either is loading, the spinner replaces the control and no second change can be picked.
  const changing = useSub("workspace/request", `role/${member.editorId}`);
  const removing = useSub("workspace/request", `remove/${member.editorId}`);
  // The feature flag is read within the markup, yet as the left side of the condition it runs on
  // each render, which keeps the order of hooks stable.
  return (
    <>
      <PersonCells person={member} own={member.editorId === viewer.editorId} />
      {useSub("feature-flags/enabled", "editor-source-field") && <Source member={member} />}
      <div className="member-controls">
        {changing === "error" && <FailureSign text={t("workspace/role-failed")} />}
        {removing === "error" && <FailureSign text={t("workspace/member-remove-failed")} />}
        {changing === "loading" || removing === "loading" ? <Spinner /> : <RoleControl {...props} />}
      </div>
    </>
  );
};

export const MakeOwnerModal: View = () => {
  const id = "members/make-owner";
  const member = useModalProps(id);
  // The props are what the role control passed on opening, an id and a name. Without them there is
  // nobody to confirm, and nothing is drawn.
  if (!member) return null;
  // Confirming sends the role event directly. Going through the select's own handler again would
  // only reopen this modal.
  const footer = (
    <>
      <CancelButton id={id} className="full" />
      <Button className="big full action" onClick={() => dispatch(["members/set-role", member.editorId, "owner"])}>
        {t("members/make-owner")}
      </Button>
    </>
  );
  return (
    <Modal id={id} width={396} dim="light" title={t("members/make-owner")} footer={footer}>
      <p className="secondary">{t("members/make-owner-text", member)}</p>
    </Modal>
  );
};
