/*
 * Builds the entries of the two style menus, one for the document's own styles and one for the
 * workspace's. Both consist of rows that dispatch a ready-made event tuple when clicked, so the
 * menus change nothing themselves. Which rows of the document menu appear follows from store
 * subscriptions, and its footer tells on how many slides the style is used.
 */
import { t } from "app/text/styles/texts";
import { Button } from "components/kit/controls/button/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { Item } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import type { StyleId } from "model/types";
import { dispatch } from "store/events";
import type { AppEvent } from "store/registry";
import { useSub } from "store/views";
import type { View } from "views";

interface EventItemProps {
  readonly icon: IconName;
  readonly title: string;
  readonly event: AppEvent;
  readonly note?: string;
}

/**
 * The icon also decides the look: "trash" adds the class "action-delete", so any row given that
 * icon gets it. An empty note is left out like a missing one.
 */
export const EventItem: View<EventItemProps> = ({ icon, title, event, note }) => (
  <Item
    icon={<SvgIcon name={icon} />}
    className={icon === "trash" ? "action-delete" : undefined}
    onClick={() => dispatch(event)}
  >
    {title}
    {note && <small>{note}</small>}
  </Item>
);

export const WorkspaceStyleMenu: View<{ id: StyleId }> = ({ id }) => (
  <div data-test-id="edit-styles-popover">
    <EventItem icon="trash" title={t("styles/delete")} event={["styles/delete-workspace-style", id]} />
    <EventItem icon="duplicate" title={t("styles/duplicate")} event={["styles/duplicate-workspace-style", id]} />
  </div>
);

export const StyleMenu: View<{ id: StyleId; deletable: boolean }> = ({ id, deletable }) => {
  const hasUpdates = useSub("styles/has-updates", id);
  // Serves twice: its length is the count in the footer, and the ids themselves go into the event
  // that selects the slides.
  const slideIds = useSub("styles/slides", id);
  const isCurrent = useSub("styles/current") === id;
  const isShared = useSub("styles/workspace").some((style) => style.id === id);
  // With no current workspace, guest reads as undefined and does not block sharing. The
  // subscription stands left of "&&" so that it runs on every render; behind isShared it would be
  // skipped at times and break the order of hooks.
  const mayShare = !useSub("workspace/current")?.guest && !isShared;
  // hasUpdates has three outcomes while mayShare holds: true shows both update and publish,
  // undefined shows only publish, false shows neither.
  return (
    <div data-test-id="edit-styles-popover">
      <EventItem icon="edit" title={t("styles/edit")} event={["styles/edit", id, "style-switcher"]} />
      <EventItem icon="duplicate" title={t("styles/duplicate")} event={["styles/duplicate", id]} />
      <EventItem icon="new-style" title={t("styles/new-from")} event={["styles/new-from", id]} />
      {mayShare && hasUpdates && (
        <EventItem
          icon="update"
          title={t("styles/update")}
          note={t("styles/update-note")}
          event={["styles/update-workspace-style", id]}
        />
      )}
      {mayShare && hasUpdates !== false && (
        <EventItem icon="publish" title={t("styles/publish")} event={["styles/publish", id]} />
      )}
      {deletable && <EventItem icon="trash" title={t("styles/delete")} event={["styles/delete", id]} />}
      <div className={classes("select-slides-footer", !isCurrent && "centered")}>
        {t("styles/used-on", { count: slideIds.length })}
        {isCurrent && (
          <Button className="transparent small" onClick={() => dispatch(["styles/select-slides", slideIds])}>
            {t("styles/select-slides")}
          </Button>
        )}
      </div>
    </div>
  );
};
