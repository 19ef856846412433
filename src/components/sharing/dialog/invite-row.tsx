/*
 * Draws the address field with its suggestions, the privilege picker and the send button, and
 * holds no draft of its own: text and addresses come in as props, and changes go out through
 * callbacks. Whether the list is open lives in the store under one popover name, which an effect
 * and the handlers open and close. Enter and the button both end in `send`, a chosen suggestion in
 * `pick`, and either closes the list.
 */
import { Button } from "components/kit/controls/button/views";
import { SelectableDropdown } from "components/kit/controls/dropdown/views";
import { EmailMultiInput } from "components/sharing/dialog/email-multi-input";
import { PersonLines, type ShareePerson } from "components/sharing/dialog/people";
import { t } from "components/sharing/texts";
import { useFirstFocus } from "headless/focus/first";
import { isValidEmail } from "lib/text/email";
import { type FocusEvent, useEffect } from "react";
import { dispatch } from "store/events";
import type { Children } from "views";

/**
 * The dropdown and both events below must use the same name, or the list would no longer follow
 * them.
 */
const SUGGESTIONS = "share/suggestions";

interface Props<Person> {
  readonly emails: readonly string[];
  readonly text: string;
  readonly onTextChange: (text: string) => void;
  readonly onAdd: (emails: readonly string[]) => void;
  readonly onRemove: (email: string) => void;
  readonly validator: (email: string) => boolean;
  readonly suggestions: readonly Person[];
  readonly onPick: (person: Person) => void;
  /** In place of suggestions; without it there is no list then. */
  readonly noSuggestions?: Children;
  readonly listWidth: number;
  /** Of the privilege; shown once there is somebody to give it to. */
  readonly picker: Children;
  readonly canSend: boolean;
  readonly sending?: boolean;
  readonly onSend: () => void;
  readonly onFocus?: () => void;
  readonly placeholder: string;
  readonly testId: string;
}

const closeList = () => dispatch(["popover/close", SUGGESTIONS]);
const openList = () => dispatch(["popover/open", SUGGESTIONS, {}, { nested: true }]);

/** By the person, and not by the dialog that opens: there the suggestions would cover who is in already. */
function isReached({ currentTarget, relatedTarget }: FocusEvent): boolean {
  // `relatedTarget` is what had the focus before. Coming from another control of the dialog counts
  // as reached; coming from the dialog element itself or from outside it, where the target may be
  // null, does not. Without a dialog around the field, each focus counts.
  const dialog = currentTarget.closest("[role=dialog]");
  return !dialog || (relatedTarget !== dialog && dialog.contains(relatedTarget));
}

/** Whom to invite, with what right, and the button that does it. */
export function InviteRow<Person extends ShareePerson>(props: Props<Person>) {
  const { emails, text, suggestions, noSuggestions, canSend, sending } = props;
  // A notice in place of suggestions is a list too, so it opens even when nobody matches.
  const hasList = suggestions.length > 0 || Boolean(noSuggestions);
  // An empty list would take the next Escape.
  useEffect(() => {
    // Opens by itself only while there is text. For an empty field that is left to focus and
    // click, so clearing the text doesn't bring the list up again.
    if (!hasList) closeList();
    else if (text !== "") openList();
  }, [hasList, text]);

  // Checks `canSend` and `sending` itself, since Enter gets here without the button, and the
  // button is not disabled while a call runs.
  function send(): void {
    closeList();
    if (canSend && !sending) props.onSend();
  }

  function pick(person: Person): void {
    props.onPick(person);
    closeList();
  }

  /** Enter without a highlight: a whole address is the field's own matter. */
  function acceptor(): (() => void) | undefined {
    // With nothing typed, Enter sends the chips that are there.
    if (text === "") return send;
    // One suggestion alone is clear enough to be picked: part of a name with a single match takes
    // that person, while with two matches there is no acceptor and somebody has to choose.
    const [match, ...others] = suggestions;
    return match && others.length === 0 && !isValidEmail(text.trim()) ? () => pick(match) : undefined;
  }

  const offer = () => hasList && openList();
  return (
    <div ref={useFirstFocus()} className="invite-row" data-test-id="invite-tab-invite-input">
      <div className="popover-share-multi-input">
        <SelectableDropdown
          name={SUGGESTIONS}
          nested
          matchTriggerWidth={false}
          width={props.listWidth}
          maxHeight={200}
          items={suggestions}
          id={({ email }) => email}
          itemView={(person) => <PersonLines person={person} small />}
          empty={noSuggestions}
          onSelect={pick}
          onAccept={acceptor()}
          onTriggerClick={offer}
          trigger={({ onKeyDown, ...aria }) => (
            <EmailMultiInput
              {...{ text, validator: props.validator, placeholder: emails.length > 0 ? "" : props.placeholder }}
              aria={{ ...aria, "aria-label": props.placeholder }}
              testId={props.testId}
              values={emails}
              addOnTab
              removeTitle={t("privilege/remove")}
              onTextChange={props.onTextChange}
              onAdd={(added) => {
                props.onAdd(added);
                // The parent empties the text on adding, and the effect above leaves an open list
                // alone when the text is empty, so it has to be closed here.
                closeList();
              }}
              onRemove={props.onRemove}
              onFocus={(event) => {
                // Runs on each focus, whether or not the list is offered, since the form clears
                // its error with it.
                props.onFocus?.();
                // Suggestions come unasked only into a field that is still untouched; with chips
                // or text in it, they wait for typing or a click.
                if (text === "" && emails.length === 0 && isReached(event)) offer();
              }}
              onKeyDown={(event) => (event.key === "Tab" ? closeList() : onKeyDown(event))}
            />
          )}
        />
        {(text.trim() !== "" || emails.length > 0) && props.picker}
      </div>
      <Button
        className="action big popover-invite-btn"
        testId="share-dialog-invite-btn"
        disabled={!canSend && !sending}
        aria-busy={sending}
        onClick={send}
      >
        {t("invite/send")}
      </Button>
    </div>
  );
}
