import { t } from "app/editor/option-panels/texts";
import { slideStatusIcon, slideStatusLabel } from "app/editor/subs";
import { LabelledToggle, RoundToggle } from "components/editor/option-panels/toggle";
import { SearchableSelect, Select } from "components/kit/controls/list/views";
import { Avatar } from "components/kit/display/avatar/views";
import { useTextOverflow } from "components/kit/hooks";
import { LabelledIcon, SvgIcon } from "components/kit/icon/views";
import { Item, Tooltip } from "components/kit/overlays/popover/views";
import type { EditorId, SlideStatus } from "model/types";
import { useEffect, useRef, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";

const STATUSES: readonly SlideStatus[] = ["none", "todo", "in-progress", "done"];
/** The menus open to the left of the bar, level with their button. */
const BESIDE_BAR = { align: "right", offsetX: -52, offsetY: -36 } as const;

const StatusToggle: View<{ open: boolean }> = ({ open }) => {
  const { status, mixedStatus, current } = useSub("option-panels/workflow");
  const shown = mixedStatus || status === "none" ? undefined : status;
  const title = shown
    ? t("bar/status", { status: slideStatusLabel(shown) })
    : t(mixedStatus ? "bar/mixed-status" : "bar/set-status");
  return (
    <Select
      name="slide-status"
      {...BESIDE_BAR}
      options={STATUSES}
      selected={current.status}
      label={(one) => <LabelledIcon name={slideStatusIcon(one)} label={slideStatusLabel(one)} />}
      onChange={(one) => dispatch(["slides/set-status", one])}
      trigger={
        <RoundToggle title={title} shortcut="!" selected={open} testId="status-panel-toggle">
          <SvgIcon name={shown ?? "status"} testId="svg-icon" />
        </RoundToggle>
      }
    />
  );
};

interface Assignee {
  /** Absent: nobody. */
  readonly editorId?: EditorId;
  readonly name: string;
  readonly picture?: string;
  readonly color?: string;
}

const Face: View<{ person: Assignee }> = ({ person: { name, picture, color } }) => (
  <Avatar className="tiny" aria-hidden {...{ name, picture, color }} />
);

const AssigneeItem: View<{ person: Assignee; scrolls: number }> = ({ person, scrolls }) => {
  const name = useRef<HTMLSpanElement>(null);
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
  const people = useSub("slide/assignee-options", current.assignee).map(
    (person): Assignee => person ?? { name: t("bar/nobody") },
  );
  const open = useSub("popover/open-name") === "assignee";
  useEffect(() => {
    if (open) dispatch(["slides/check-assignees"]);
  }, [open]);
  const [scrolls, setScrolls] = useState(0);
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
        id: ({ editorId }) => editorId ?? "nobody",
        selected: people.find(({ editorId }) => editorId === current.assignee),
        itemView: (person) => <AssigneeItem person={person} scrolls={scrolls} />,
        onClick: ({ editorId }) => dispatch(["slides/set-assignee", editorId]),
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

const AssigneeToggle: View<{ open: boolean }> = ({ open }) => {
  const { assignee: person, mixedAssignees, count } = useSub("option-panels/workflow");
  const unassigned = mixedAssignees ? "bar/mixed-assignees" : count > 1 ? "bar/assign-slides" : "bar/assign-slide";
  const title = person ? t("bar/assigned", { name: person.name }) : t(unassigned);
  return (
    <SearchableAssigneePicker
      trigger={
        <RoundToggle title={title} shortcut="A" selected={open} testId="assignee-panel-toggle">
          {person ? <Face person={person} /> : <SvgIcon name={open ? "owner-filled" : "owner"} />}
        </RoundToggle>
      }
    />
  );
};

export const WorkflowToggles: View = () => {
  const open = useSub("popover/open-name");
  return (
    <LabelledToggle label={t("bar/workflow")} selected={open === "slide-status" || open === "assignee"}>
      <StatusToggle open={open === "slide-status"} />
      <AssigneeToggle open={open === "assignee"} />
    </LabelledToggle>
  );
};
