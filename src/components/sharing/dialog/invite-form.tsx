/*
 * Collects addresses and a privilege and turns them into share links for one document. The draft
 * sits in a context rather than in the form, and each render derives the rest from it and the
 * store: what stands in the way of the typed text, which addresses would go out, and who among
 * them is a stranger. `InviteRow` reports typing, picking and removing back into the draft.
 * Sending runs `invite` at once, or after an inline question when membership would go to
 * strangers. The outcome returns through the dialog's state in the store and through a success
 * callback, which takes the sent addresses out of the draft.
 */
import type { ShareLink } from "api/endpoints";
import type { SharePrivilege, WorkspaceEditor } from "api/objects";
import { cleanAddress, errorText, obstacleTo, strangersAmong } from "app/sharing/links/core";
import { filterItems } from "components/kit/controls/list/views";
import { InviteRow } from "components/sharing/dialog/invite-row";
import { type PrivilegeOption, PrivilegePicker } from "components/sharing/dialog/people";
import { InlineQuestion } from "components/sharing/dialog/pieces";
import { t } from "components/sharing/texts";
import { isValidEmail } from "lib/text/email";
import type { DocumentId } from "model/types";
import { createContext, type Dispatch, type SetStateAction, use, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Generic, so that a caller's narrower set of values survives into the type its `onChange`
 * receives. The options keep the order of the values.
 */
export const privilegeOptions = <Privilege extends SharePrivilege>(values: readonly Privilege[]) =>
  values.map(
    (value): PrivilegeOption<Privilege> => ({ value, description: t(`description/${value as SharePrivilege}`) }),
  );

/**
 * What can be given for this one document. "member" is missing on purpose: the form puts it in
 * front only for people who may add members, and the list of invitees never offers it.
 */
export const GUEST_PRIVILEGES = ["edit", "comment", "view"] as const;

interface Draft {
  readonly chips: readonly string[];
  readonly text: string;
  /**
   * Absent until somebody chooses. The form then works out the default at each render, so it can
   * still move from "edit" to "member" once the workspace has loaded.
   */
  readonly privilege?: SharePrivilege;
}

export const emptyDraft: Draft = { chips: [], text: "" };

/** The dialog's own, so that nobody is lost by a look at another tab. */
export const InviteDraft = createContext<readonly [Draft, Dispatch<SetStateAction<Draft>>]>([emptyDraft, () => {}]);

interface Props {
  readonly documentId: DocumentId;
  readonly links: readonly ShareLink[];
  /** Every member can edit it as it is. */
  readonly isOpen: boolean;
}

interface HintProps {
  readonly text: string;
  readonly obstacle: ReturnType<typeof obstacleTo>;
  /** Who can edit it already. */
  readonly member?: WorkspaceEditor;
}

/**
 * Shows one message at most, in this order: an obstacle in the typed text, the news that the
 * person is a member already, the last error of the dialog.
 */
const Hint: View<HintProps> = ({ text, obstacle, member }) => {
  const { error } = useSub("share-dialog/state");
  // "unfinished" still keeps the button from sending, but nobody should be told off in red halfway
  // through an address.
  if (obstacle && obstacle !== "unfinished") {
    return (
      <p className="invite-note is-error" role="alert">
        {t(`invite/${obstacle}`, { sharee: text.trim() })}
      </p>
    );
  }
  if (member) {
    return (
      <p className="invite-note" role="status">
        {t("invite/is-member", { sharee: member.name ?? member.email })}
        <br />
        {t("invite/is-member-more")}
      </p>
    );
  }
  return (
    error && (
      <p className="invite-note is-error" role="alert">
        {errorText(error)}
      </p>
    )
  );
};

export const InviteForm: View<Props> = ({ documentId, links, isOpen }) => {
  const workspace = useSub("workspace/current");
  // Compared with `false`, so that a workspace which has not loaded counts as one where members
  // can't be added.
  const mayAddMembers = workspace?.guest === false;
  const [draft, setDraft] = use(InviteDraft);
  const { chips, text, privilege = mayAddMembers ? "member" : "edit" } = draft;
  // Not enough on its own: the question also needs strangers, so it goes away when the last of
  // them is removed or another privilege than "member" is chosen.
  const [isAsking, setAsking] = useState(false);
  const { sending, error } = useSub("share-dialog/state");
  const members = useSub("workspace/members");
  const domains = useSub("share/workspace")?.discoverableDomains ?? [];

  const known = { own: useSub("user/current")?.email, added: chips, links };
  const obstacle = obstacleTo(text, known);
  // A complete address counts as invited without being turned into a chip first. With one chip and
  // a complete address in the field, `emails` has two entries and the button works; with half an
  // address it has one.
  const typed = !obstacle && isValidEmail(cleanAddress(text)) ? cleanAddress(text) : undefined;
  const emails = typed ? [...chips, typed] : chips;
  // Only "member" lets somebody into the workspace, so for the other privileges nobody is asked
  // about strangers.
  const strangers = privilege === "member" ? strangersAmong(emails, { members, domains }) : [];
  const others = members.filter(({ email }) => !obstacleTo(email, known));
  // The address the member hint is about: the typed one, else the last chip. After an error the
  // chip steps back, or its hint would take the place of the error message.
  const latest = typed ?? (error ? undefined : chips.at(-1));

  // Merges into the newest draft and not into the one of this render, so that two changes in a row
  // don't undo each other.
  const change = (changes: Partial<Draft>) => setDraft((now) => ({ ...now, ...changes }));
  // The set drops repeated addresses and keeps the first of each, so chips hold their order. The
  // field is emptied in the same step, or the address would stand there twice.
  const add = (added: readonly string[]) =>
    change({ chips: [...new Set([...chips, ...added.map(cleanAddress)])], text: "" });

  function invite(): void {
    setAsking(false);
    // What is added while the call runs stays, so the field is free for it.
    if (typed) add([typed]);
    // Removes just the addresses of this call from whatever the draft is by then: if two were sent
    // and a third was added meanwhile, the third remains. Until this runs the sent chips stay in
    // the field.
    const onSuccess = () =>
      setDraft((now) => ({ ...now, chips: now.chips.filter((email) => !emails.includes(email)) }));
    dispatch(["share-link/create", { documentId, emails, privilege, onSuccess }]);
  }

  return (
    <>
      <InviteRow
        testId="invite-tab-invite-input-field"
        placeholder={t("invite/placeholder")}
        emails={chips}
        text={text}
        onTextChange={(typing) => change({ text: typing })}
        onAdd={add}
        onRemove={(email) => change({ chips: chips.filter((chip) => chip !== email) })}
        validator={(email) => !obstacleTo(email, known)}
        suggestions={filterItems(others, ["name", "email"], text.trim())}
        onPick={({ email }) => add([email])}
        listWidth={282}
        picker={
          <PrivilegePicker
            name="share/privilege"
            label={t("privilege/of-invitees")}
            options={privilegeOptions(mayAddMembers ? ["member", ...GUEST_PRIVILEGES] : GUEST_PRIVILEGES)}
            value={privilege}
            onChange={(chosen) => change({ privilege: chosen })}
          />
        }
        canSend={emails.length > 0 && !obstacle}
        sending={sending}
        onSend={() => (strangers.length > 0 ? setAsking(true) : invite())}
        onFocus={() => error && dispatch(["share-dialog/set-error"])}
      />
      <Hint
        text={text}
        obstacle={obstacle}
        member={isOpen ? members.find(({ email }) => email === latest) : undefined}
      />
      {isAsking && strangers.length > 0 ? (
        <InlineQuestion
          text={t("invite/strangers", { emails: strangers })}
          confirmLabel={t("invite/confirm")}
          onConfirm={invite}
          onCancel={() => setAsking(false)}
        />
      ) : (
        mayAddMembers &&
        (text.trim() !== "" || chips.length > 0) && (
          <p className="invite-note" role="status">
            <b>{t(`term/${privilege}`)}</b> {t(`note/${privilege}`)}
          </p>
        )
      )}
    </>
  );
};
