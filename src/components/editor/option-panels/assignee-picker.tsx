/*
 * Renders a searchable list of people and dispatches the id of the one clicked as the new
 * assignee. The options come from the store, where an empty entry stands for nobody; it is turned
 * into a named entry without an id, and that absent id then means "unassigned" when the selected
 * row is found and when a row is clicked. The list also counts its scrolls and hands the count to
 * its rows.
 */
import { t } from "app/editor/option-panels/texts";
import { type Assignee, BESIDE_BAR, Face } from "components/editor/option-panels/pieces";
import { SearchableSelect } from "components/kit/controls/list/views";
import { useTextOverflow } from "components/kit/hooks";
import { SvgIcon } from "components/kit/icon/views";
import { Item, Tooltip } from "components/kit/overlays/popover/views";
import { useEffect, useRef, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";

const AssigneeItem: View<{ person: Assignee; scrolls: number }> = ({ person, scrolls }) => {
  const name = useRef<HTMLSpanElement>(null);
  // Only a name that is cut off gets a hint. Names that fit keep the key 0 below, so scrolling
  // does not rebuild their tooltip.
  const cut = useTextOverflow(name);
  return (
    <span className="assignee-item" data-test-id="assignee-item">
      {person.editorId ? <Face person={person} /> : <SvgIcon name="owner" />}
      {/* Made anew with each scroll, so that no hint floats away from its row. */}
      <Tooltip key={cut ? scrolls : 0} label={person.name} placement="left" distance={50} disabled={!cut} onTop>
        <span ref={name} className="truncate">
          {person.name}
        </span>
      </Tooltip>
    </span>
  );
};

/** Sets whom the selected slides are assigned to. */
export const SearchableAssigneePicker: View<{ trigger: Children }> = ({ trigger }) => {
  const { current, isPrivate } = useSub("option-panels/workflow");
  // An entry without a person gets a name but no editorId, so that the rows, the search by name
  // and the selection can treat it like the others.
  const people = useSub("slide/assignee-options", current.assignee).map(
    (person): Assignee => person ?? { name: t("bar/nobody") },
  );
  const open = useSub("popover/open-name") === "assignee";
  // Runs on each opening and not on closing, since the dispatch depends on the popover being this
  // one.
  useEffect(() => {
    if (open) dispatch(["slides/check-assignees"]);
  }, [open]);
  const [scrolls, setScrolls] = useState(0);
  // The popover is closed before the dialog is asked for, so the two are not left open over each
  // other.
  function invite(): void {
    dispatch(["popover/close"]);
    dispatch(["share-dialog/open", { tab: "invite", inviteOnly: true, source: "assignee", via: "click" }]);
  }
  return (
    <SearchableSelect
      name="assignee"
      className="searchable-assignee-picker"
      {...BESIDE_BAR}
      width={246}
      trigger={trigger}
      list={{
        items: people,
        // Rows need an id even where the person has none, so nobody's row gets a fixed word. The
        // click handler still passes the undefined editorId, not this word.
        id: ({ editorId }) => editorId ?? "nobody",
        selected: people.find(({ editorId }) => editorId === current.assignee),
        itemView: (person) => <AssigneeItem person={person} scrolls={scrolls} />,
        onClick: ({ editorId }) => dispatch(["slides/set-assignee", editorId]),
        // Several scroll events before the next render may add up to one step. That is enough,
        // because the rows only need a key that differs from the last.
        onScroll: () => setScrolls(scrolls + 1),
        "aria-label": t("bar/assignee"),
        className: "assignee-list",
        itemsClassName: "assignee-list-items",
        search: {
          keys: ["name"],
          placeholder: t("bar/search-people"),
          className: "assignee-picker-search",
          inputClassName: "assignee-picker-search-input",
        },
        footer: !isPrivate && <Item icon={<SvgIcon name="add-members" />} title={t("bar/invite")} onClick={invite} />,
      }}
    />
  );
};
