/*
 * Builds a slide's context menu as plain data at the moment it is opened. The selection and the
 * slides' infos are read once, without subscribing, so the items describe the state at the click.
 * Entries carry events in place of handlers, and the names of those events decide at the end which
 * entries remain.
 */
import { slideStatusKeys } from "app/editor/shortcuts";
import { t } from "app/editor/slides/texts";
import { slideStatusLabel } from "app/editor/subs";
import { isAvailable } from "app/frame/available";
import { filterMenu, type MenuItem, separator } from "app/frame/menu/core";
import { StatusIcon } from "components/editor/slide-list/marks";
import { showContextMenu } from "components/frame/context-menu/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { entry } from "lib/config";
import type { SlideId, SlideStatus } from "model/types";
import type { AppEvent } from "store/registry";
import { readSub } from "store/subs";

const via = { via: "context-menu", source: "slide-context-menu" } as const;

/**
 * The fields of more are spread last and win over those set here.
 */
function item(label: string, icon: IconName, dispatchEvent: AppEvent, more?: MenuItem): MenuItem {
  // An itemClass of whatever content turns the icon to error, which fits as long as only the
  // delete entry passes one.
  const className = more?.itemClass ? "error" : more?.checked ? "action" : undefined;
  return { label, iconView: <SvgIcon name={icon} className={className} />, dispatchEvent, ...more };
}

function slideMenu(slideId: SlideId): readonly MenuItem[] {
  const selected = readSub("editor/selected-slide-ids");
  // The events get the slides in the order in which the set yields them; nothing here sorts them
  // by position.
  const slides = selected.has(slideId) ? [...selected] : [slideId];
  const infos = slides.map((id) => readSub("slides/info", id));
  // True only when all are skipped. For a mixed choice the entry is unchecked, and choosing it
  // skips the remaining ones too.
  const skipped = infos.every((info) => info.skipped);
  // The entries follow the key order of slideStatusKeys. When the slides differ in status none is
  // checked, and choosing one gives it to all of them.
  const statusItems = (Object.keys(slideStatusKeys) as SlideStatus[]).map(
    (status): MenuItem => ({
      type: "checkbox",
      label: slideStatusLabel(status),
      checked: infos.every((info) => info.status === status),
      iconView: <StatusIcon status={status} />,
      dispatchEvent: ["slides/set-status", status, slides],
    }),
  );
  // The slides travel with the event, because a slide clicked outside the selection could not be
  // found from the selection later.
  const openList = (list: "assign" | "apply-style"): AppEvent => [
    "quick-menu/open",
    ["document", `sub-command/${list}`],
    { ...via, slides },
  ];
  // Browsers tie clipboard access to the user's gesture, so these events have to run within it.
  // Copying the link needs this as well, though it has no accelerator.
  const inGesture = (accelerator?: string): MenuItem => ({ accelerator, dispatchSync: true });
  // A condition that isn't met leaves false in the list, which is taken out before filterMenu sees
  // it.
  const items = [
    item(t("slides/new"), "slide-plus", ["slides/add-after", slides, via], { accelerator: "N" }),
    item(t("slides/skip"), "eye-off-outline", ["slides/set-skipped", !skipped, slides, via], {
      type: "checkbox",
      checked: skipped,
    }),
    separator,
    item(t("slides/cut"), "scissors-outline", ["slides/cut", slides, via], inGesture("CmdOrCtrl+X")),
    item(t("slides/copy"), "copy-outline", ["slides/copy", slides, via], inGesture("CmdOrCtrl+C")),
    item(t("slides/paste"), "paste-outline", ["slides/paste-after", slides], inGesture("CmdOrCtrl+V")),
    item(t("slides/duplicate"), "duplicate", ["slides/duplicate", slides, via], { accelerator: "CmdOrCtrl+D" }),
    item(t("slides/delete"), "trash", ["slides/delete", slides, { ...via, afterDelete: ["slides/offer-undo"] }], {
      accelerator: "Backspace",
      itemClass: ["action-delete"],
    }),
    separator,
    ...statusItems,
    separator,
    item(t("slides/assign"), "assign-outline", openList("assign")),
    item(t("slides/change-style"), "new-style", openList("apply-style")),
    selected.size <= 1 && item(t("slides/copy-link"), "link", ["slides/copy-link", slideId], inGesture()),
    separator,
    entry("context-menu-inspect-in-dev-panel") &&
      item(t("slides/inspect"), "target-outline", ["dev-panel/inspect-entity", slideId]),
  ];
  // Only the event's name is asked about, not its arguments. An entry without an event is kept.
  return filterMenu(
    items.filter((one) => one !== false),
    ({ dispatchEvent }) => !dispatchEvent || isAvailable(dispatchEvent[0]),
  );
}

/** Acts on the selection when the slide is in it, else on the slide alone. */
export function openSlideMenu(click: Parameters<typeof showContextMenu>[0], slideId: SlideId): void {
  showContextMenu(click, slideMenu(slideId), slideId);
}
