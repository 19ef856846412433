// What sharing a presentation and sharing a folder have in common.
import type { SharePrivilege } from "api/objects";
import { Avatar } from "components/kit/display/avatar/views";
import { SvgIcon } from "components/kit/icon/views";
import { Item, NamedPopover } from "components/kit/overlays/popover/views";
import { t } from "components/sharing/texts";
import { classes } from "headless/attributes";
import { Fragment } from "react";
import type { Children, View } from "views";
import "./people.css";

export interface ShareePerson {
  /**
   * Serves as the key in `InviteeList`, so it must not occur twice in one list.
   */
  readonly email: string;
  /**
   * Without it the address takes its place.
   */
  readonly name?: string;
  readonly picture?: string;
  readonly color?: string;
  /**
   * Shown as a small label after the name. "pending" also replaces the address on the second line,
   * and "you" marks the picture as one's own.
   */
  readonly mark?: "pending" | "you" | "editor";
}

export interface PrivilegeOption<Choice> {
  readonly value: Choice;
  readonly description?: string;
}

interface PickerProps<Choice> {
  /**
   * Identifies the popover. The form uses a fixed name, each invitee one with the id of the link,
   * so that the pickers in one dialog can be told apart.
   */
  readonly name: `share/${string}`;
  /** Whose access it is, for screen readers. */
  readonly label: string;
  readonly options: readonly PrivilegeOption<Choice>[];
  /**
   * Wider than `Choice`, since the current privilege may be one that isn't offered, such as
   * "member" for an invitee. The button then still names it, and no row is highlighted.
   */
  readonly value: SharePrivilege;
  /**
   * Not called when the current value is chosen again, so callers can take each call for a real
   * change.
   */
  readonly onChange: (choice: Choice) => void;
}

export function PrivilegePicker<Choice extends SharePrivilege | "remove">(props: PickerProps<Choice>) {
  const { name, label, options, value, onChange } = props;
  // "remove" gets its separator above it, which only looks right if callers put it last.
  const rows = options.map((option) => (
    <Fragment key={option.value}>
      {option.value === "remove" && <div className="popover-separator" />}
      <Item
        className={option.value === "remove" ? "action-delete remove" : undefined}
        highlight={option.value === value}
        onClick={() => option.value !== value && onChange(option.value)}
      >
        {t(`privilege/${option.value as SharePrivilege | "remove"}`)}
        {option.description && <small>{option.description}</small>}
      </Item>
    </Fragment>
  ));
  const trigger = (
    <button type="button" className="inline-dropdown" aria-description={label}>
      {t(`privilege/${value}`)}
      <SvgIcon name="arrow-down-small" size="small" />
    </button>
  );
  return (
    <NamedPopover
      name={name}
      nested
      closeOnClick
      align="right"
      width={224}
      className="share-privilege-picker"
      testId="share-dialog-inline-dropdown"
      trigger={trigger}
      content={rows}
    />
  );
}

/** Picture, name and address. */
export const PersonLines: View<{ person: ShareePerson; small?: boolean }> = ({ person, small }) => {
  // The default covers a missing name only. Somebody pending has none in the invite tab, so the
  // address moves to the first line and the second says there is no account, instead of the
  // address standing there twice.
  const { email, name = email, picture, color, mark } = person;
  return (
    <>
      <Avatar
        className={classes("sharing-dialog-avatar", small && "small", mark === "you" && "own")}
        {...{ name, picture, color }}
        id={email}
        aria-hidden
      />
      <span className="invitee-lines">
        <span className="invitee-first-line">
          <span className="invitee-name truncate" title={name}>
            {name}
          </span>
          {mark && <span className="invitee-mark">{t(`invite/${mark}`)}</span>}
        </span>
        <span className="secondary truncate">{mark === "pending" ? t("invite/no-account") : email}</span>
      </span>
    </>
  );
};

interface ListProps<Person> {
  readonly people: readonly Person[];
  /**
   * Gets the person just as it was passed in, with any further fields the caller has added, such
   * as the link in the invite tab.
   */
  readonly action: (person: Person) => Children;
  readonly first?: Children;
  readonly last?: Children;
}

/** Who has access, each with what can be done about it. */
export function InviteeList<Person extends ShareePerson>({ people, action, first, last }: ListProps<Person>) {
  // The class depends on the people alone; `first` and `last` are drawn even when there are none,
  // so a spinner or a failure has its place in an empty list.
  return (
    <div className={classes("invitee-list", people.length === 0 && "no-invitees")}>
      {first}
      {people.map((person) => (
        <div key={person.email} className="invitee-list-element" data-test-id="invitee-list-element">
          <PersonLines person={person} />
          {action(person)}
        </div>
      ))}
      {last}
    </div>
  );
}
