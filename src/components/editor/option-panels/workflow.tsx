/*
 * Gives the bar its two workflow menus, one for the status and one for the assignee of the
 * selected slides. Both read the same store entry, which holds the shared values, flags for mixed
 * ones and the current values that the lists mark. The parent reads the name of the open popover
 * once and tells each button whether its menu is the open one.
 */
import { t } from "app/editor/option-panels/texts";
import { slideStatusIcon, slideStatusLabel } from "app/editor/subs";
import { BESIDE_BAR, Face } from "components/editor/option-panels/pieces";
import { LabelledToggle, RoundToggle } from "components/editor/option-panels/toggle";
import { lazyView } from "components/frame/page/pieces";
import { Select } from "components/kit/controls/list/views";
import { LabelledIcon, SvgIcon } from "components/kit/icon/views";
import type { SlideStatus } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";

/**
 * The order here is the order in the menu. "none" is among them, so a status can be removed again.
 */
const STATUSES: readonly SlideStatus[] = ["none", "todo", "in-progress", "done"];
const StatusToggle: View<{ open: boolean }> = ({ open }) => {
  const { status, mixedStatus, current } = useSub("option-panels/workflow");
  // Slides that differ and slides without a status both leave this undefined and get the neutral
  // icon. Only the title tells them apart: "mixed" for the first, an invitation to set one for the
  // second.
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

/** Its button is there at once, and opens the list when that has come. */
const SearchableAssigneePicker = lazyView<{ trigger: Children }>(
  async () => (await import("components/editor/option-panels/assignee-picker")).SearchableAssigneePicker,
  ({ trigger }) => trigger,
);

/**
 * A shared assignee wins and shows a face. Otherwise mixed assignees come before the count: 3
 * slides given to different people read as mixed, 3 slides given to nobody as "assign slides", and
 * a single one as "assign slide".
 */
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

/**
 * The names compared here must equal those the two menus give their popovers, or the buttons and
 * the word would not light up.
 */
export const WorkflowToggles: View = () => {
  const open = useSub("popover/open-name");
  return (
    <LabelledToggle label={t("bar/workflow")} selected={open === "slide-status" || open === "assignee"}>
      <StatusToggle open={open === "slide-status"} />
      <AssigneeToggle open={open === "assignee"} />
    </LabelledToggle>
  );
};
