/*
 * Holds the parts that rows of different kinds share: a person's avatar with name and email, and a
 * warning sign whose text is both shown on hover and read out.
 */
import type { WorkspaceGuest } from "api/objects";
import { nameOf } from "app/dashboard/members/core";
import { t } from "components/dashboard/members/texts";
import { Avatar } from "components/kit/display/avatar/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import type { View } from "views";

/**
 * Leaving out the documents lets members be passed as well as guests.
 */
type Person = Omit<WorkspaceGuest, "documentIds">;

export const PersonCells: View<{ person: Person; own?: boolean }> = ({ person, own }) => {
  // Without a name the line for it is dropped and the email stands alone. The avatar still gets a
  // name from the helper, and is hidden from screen readers because the text beside it says the
  // same.
  const { name, email, picture, color } = person;
  return (
    <>
      <Avatar className={[own && "own"]} name={nameOf(person)} picture={picture} color={color} aria-hidden />
      <div className="member-details">
        {name && <div className="member-name">{own ? t("members/you", { name }) : name}</div>}
        <div className="secondary">{email}</div>
      </div>
    </>
  );
};

export const FailureSign: View<{ text: string }> = ({ text }) => (
  <Tooltip label={text}>
    <span className="member-failure" role="img" aria-label={text}>
      <SvgIcon name="warning" className="error" />
    </span>
  </Tooltip>
);
