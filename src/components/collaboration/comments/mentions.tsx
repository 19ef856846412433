/*
 * Finds out whether a mention is being typed, offers the people who match, and puts the chosen one
 * into the text. `useMentions` works the query out anew from the editor's state at each render and
 * keeps only two things itself: where the list was dismissed and which entry is marked. The editor
 * passes each key to its `keyDown` first and handles the key itself only when that returns false.
 * `MentionList` draws the result and has no state of its own.
 */
import { insertMention, matchPeople, mentionQuery } from "app/collaboration/comments/editor/commands";
import { t } from "app/collaboration/comments/texts";
import { nameOf, type Person } from "app/collaboration/users/core";
import { useWithinReach } from "app/collaboration/users/within-reach";
import { compareNames } from "app/dashboard/catalogue";
import { Avatar } from "components/kit/display/avatar/views";
import { SvgIcon } from "components/kit/icon/views";
import { Item } from "components/kit/overlays/popover/views";
import type { Command, EditorState } from "prosemirror-state";
import { useEffect, useId, useMemo, useRef, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const MAX_SHOWN = 6;

/** The others who may read the presentation; asked once `wanted`. Without an answer: all whom this window knows. */
function useMentionable(wanted: boolean): readonly Person[] | undefined {
  const self = useSub("workspace/current-editor-id");
  const known = useSub("users/known");
  // Stays the same array until `known` changes, so a render alone doesn't give `useWithinReach`
  // new candidates.
  const candidates = useMemo(() => Object.keys(known), [known]);
  // No answer yet passes through as undefined, which is not the same as an empty list. Ids that
  // `known` lacks are dropped, and the sort works on the new array made by `filter`, so it
  // reorders nothing shared.
  return useWithinReach(candidates, wanted)
    ?.flatMap((editorId) => known[editorId] ?? [])
    .filter(({ editorId, retired }) => editorId !== self && !retired)
    .sort((a, b) => compareNames(nameOf(a) ?? "", nameOf(b) ?? ""));
}

export interface Mentions {
  readonly listId: string;
  /** Absent: the list is closed. */
  readonly people?: readonly Person[];
  /**
   * Place in `people` of the entry that Enter or Tab takes.
   */
  readonly index: number;
  readonly choose: (person: Person) => void;
  /** True when the list has used the key. */
  readonly keyDown: (event: KeyboardEvent) => boolean;
}

export function useMentions(state: EditorState, focused: boolean, run: (command: Command) => void): Mentions {
  const listId = useId();
  const mentionable = useMentionable(focused);
  // Where the query started when Escape closed its list. Typing on in that query leaves the list
  // closed.
  const [dismissedAt, setDismissedAt] = useState<number>();
  const [marked, setMarked] = useState({ search: "", index: 0 });
  const query = mentionQuery(state);
  // Once the query is gone, the dismissal is forgotten, so that a new one starting at the same
  // position opens the list again.
  if (!query && dismissedAt !== undefined) setDismissedAt(undefined);

  const search = query?.text ?? "";
  const found = query && mentionable && matchPeople(mentionable, search).slice(0, MAX_SHOWN);
  // After a word that is nobody's name, the sentence just goes on.
  const isOpen = focused && query?.from !== dismissedAt && (found?.length || !search.includes(" "));
  // Undefined closes the list, also while the answer about who may read is awaited. An empty array
  // leaves it open to say that nobody matches: "xy" without a match shows that, "xy z" closes it.
  const people = isOpen ? found : undefined;
  // The mark holds only for the search it was set in. With the third of "an" marked, typing on to
  // "ann" starts again at the first.
  const index = marked.search === search ? marked.index : 0;
  const choose = (person: Person) => run(insertMention(person));

  function keyDown(event: KeyboardEvent): boolean {
    const { key, ctrlKey, metaKey } = event;
    // Leaves combinations to the editor, so Ctrl or ⌘ with Enter posts even while the list is
    // open.
    if (!people || ctrlKey || metaKey) return false;
    // Undefined when nobody matches; Enter, Tab and the arrows then go on to the text, and no
    // remainder by zero is taken.
    const person = people[index];
    // Going up is a step forward by one less than the length, which keeps the remainder from
    // turning negative. Among 4 people, up from 0 gives (0 + 3) % 4 = 3, the last, and up from 2
    // gives 5 % 4 = 1.
    const step = { ArrowDown: 1, ArrowUp: people.length - 1 }[key];
    if (key === "Escape") {
      // Closes the list alone, not also the panel that the field stands in.
      event.stopPropagation();
      setDismissedAt(query?.from);
    } else if (person && (key === "Enter" || key === "Tab")) choose(person);
    else if (person && step !== undefined) setMarked({ search, index: (index + step) % people.length });
    else return false;
    // Tells the editor to do nothing more with the key; otherwise the Escape that closes the list
    // would also cancel the comment.
    return true;
  }
  return { listId, people, index, choose, keyDown };
}

const InviteFooter: View = () => {
  // Only those who may create links are offered the invitation.
  const mayInvite = useSub("document/permissions").has("link:create");
  if (!mayInvite) return null;
  return (
    <div className="mention-footer">
      <Item
        tabIndex={-1}
        icon={<SvgIcon name="add-members" />}
        title={t("comments/invite")}
        onClick={() => dispatch(["share-dialog/open", { via: "click", source: "mention-list" }])}
      />
    </div>
  );
};

/** The focus stays in the text, whose keys drive it. */
export const MentionList: View<Mentions & { inPlayer?: boolean }> = ({
  listId,
  people = [],
  index,
  choose,
  inPlayer,
}) => {
  const ref = useRef<HTMLDivElement>(null);
  // Runs once, when the list opens, and scrolls no further than needed to show it.
  useEffect(() => void ref.current?.scrollIntoView({ block: "nearest" }), []);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only keeps the focus where it is
    <div ref={ref} className="mention-list popover" onMouseDown={(event) => event.preventDefault()}>
      <div id={listId} role="listbox" aria-label={t("comments/people")}>
        {people.map((person, place) => (
          <Item
            key={person.editorId}
            id={`${listId}-${place}`}
            role="option"
            aria-selected={place === index}
            tabIndex={-1}
            data-id={person.editorId}
            className={["mention-list-item", place === index && "selected"]}
            icon={
              <Avatar
                className="tiny"
                aria-hidden
                name={nameOf(person) ?? ""}
                picture={person.picture}
                color={person.color}
              />
            }
            title={nameOf(person)}
            onClick={() => choose(person)}
          />
        ))}
      </div>
      {people.length === 0 && <p className="mention-list-empty secondary">{t("comments/nobody")}</p>}
      {!inPlayer && <InviteFooter />}
    </div>
  );
};
