/*
 * Shows the trash as a list whose entries can be restored or deleted for good, with a button to
 * empty it. Entries come from the store, and the loading status matters just when there are none.
 * useLongList gets the entries and a row height and returns the rows to draw with the list's
 * attributes. Actions leave as events, with an id for a single entry and without ids for the whole
 * trash. With the feature flag off, the ordinary location content is drawn instead.
 */
import type { TrashEntry } from "app/dashboard/core";
import { spaceName } from "app/dashboard/places";
import { t as trashText } from "app/dashboard/texts";
import { daysLeft, TRASH_DAYS } from "app/dashboard/trash/core";
import { endMeasures } from "app/services/performance";
import { Thumbnail } from "components/dashboard/cards/thumbnail";
import { EmptyList, FailedList } from "components/dashboard/location/empty";
import { DashboardHeader } from "components/dashboard/location/header";
import { LocationContent } from "components/dashboard/location/views";
import { DESTROYS, menuItem, OptionsMenu } from "components/dashboard/menus";
import { PlaceIcon } from "components/dashboard/place-icon";
import { useLongList } from "components/dashboard/rows-in-sight";
import { t } from "components/dashboard/texts";
import { showContextMenu } from "components/frame/context-menu/views";
import { Button } from "components/kit/controls/button/views";
import { LoadingView } from "components/kit/display/spinner/views";
import { useRelativeTime } from "components/kit/hooks/time";
import { useEffect } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/**
 * One height stands for each row in what useLongList is told, so a change to the row's layout has
 * to be matched here or in the phone's height.
 */
const ROW_HEIGHT = 68;
/** A phone has a line for each of its details. */
const PHONE_ROW_HEIGHT = 104;
const THUMBNAIL_WIDTH = 80;
const days = { days: TRASH_DAYS };

const TrashRow: View<{ entry: TrashEntry }> = ({ entry }) => {
  const { id, trashedAt, trashedBy = "" } = entry;
  const person = useSub("workspace/people")[trashedBy];
  // Your own deletions read as "you"; for others the name is tried, then the email. If neither is
  // known, `name` stays undefined and the text without a person is used below.
  const name = useSub("workspace/current-editor-id") === trashedBy ? t("trash/you") : (person?.name ?? person?.email);
  const when = useRelativeTime(trashedAt);
  // `||` and not `??`, so an empty name also turns into the untitled text.
  const title = entry.entryType === "folder" ? entry.displayName : entry.name || t("frame/untitled");
  const isTemplate = entry.entryType === "document" && entry.documentType === "template";
  // A template is said to come from the templates, whatever folder it names. Other entries name
  // their folder, or their space if they have no folder name.
  const from = isTemplate ? trashText("library/templates") : (entry.folderName ?? spaceName(entry.space));
  const place = t("trash/from", { place: from });
  const deletion = name ? t("trash/deleted-by", { when, name }) : t("trash/deleted", { when });
  // A function, so that the right-click and the options menu share one definition and build it
  // when asked. Both events take a list of ids, hence the array around a single one.
  const items = () => [
    menuItem(trashText("trash/restore"), "undo-arrow", ["trash/restore", [id]]),
    menuItem(trashText("delete/for-good"), "trash", ["trash/delete-for-good", [id]], DESTROYS),
  ];
  // The days left are counted from the clock at the time of drawing, so the number changes with a
  // later render and not by itself.
  return (
    <li className="trash-row" data-test-id="trash-row" onContextMenu={(event) => showContextMenu(event, items())}>
      <div className="card-preview-wrapper">
        {entry.entryType === "folder" ? (
          <PlaceIcon place={entry} />
        ) : (
          <Thumbnail entry={entry} width={THUMBNAIL_WIDTH} />
        )}
      </div>
      <div className="card-footer">
        <div className="card-title" title={title}>
          {title}
        </div>
        <div className="card-subtitle" title={`${place} · ${deletion}`}>
          <span>{place}</span>
          <span className="trash-details-dot"> · </span>
          <span>{deletion}</span>
        </div>
      </div>
      <span className="trash-days secondary">{t("trash/days-left", { count: daysLeft(trashedAt, Date.now()) })}</span>
      <OptionsMenu name={`dashboard/trash/${id}`} items={items} testId="trash-row-menu" />
    </li>
  );
};

const TrashList: View<{ entries: readonly TrashEntry[] }> = ({ entries }) => {
  const rowHeight = useSub("window/size-class") === "phone" ? PHONE_ROW_HEIGHT : ROW_HEIGHT;
  // `made` is what gets drawn, so code that needs the whole trash has to use `entries`. Keys are
  // entry ids and not positions, so a row keeps its identity when others leave the list.
  const { attributes, made } = useLongList(entries, rowHeight);
  return (
    <ul {...attributes}>
      {made.map((entry) => (
        <TrashRow key={entry.id} entry={entry} />
      ))}
    </ul>
  );
};

const Trash: View = () => {
  const entries = useSub("dashboard/trash-entries");
  const status = useSub("dashboard/list-status", "all");
  // Without a dependency list this runs after each commit, whichever branch below was drawn. It
  // has to stand above the early return, since hooks must be called in the same order on every
  // render.
  useEffect(() => endMeasures("dashboard-shown"));
  // Entries already there are shown even if the status is "loading" or "failed". With none, the
  // text for an empty trash waits for "loaded", so it isn't claimed too early.
  if (entries.length === 0) {
    return (
      <>
        <DashboardHeader />
        {status === "loaded" && <EmptyList title={t("trash/nothing")} description={t("trash/nothing-text", days)} />}
        {status === "failed" && <FailedList />}
        {status === "loading" && <LoadingView />}
      </>
    );
  }
  const emptyButton = (
    <Button className="error" testId="empty-trash" onClick={() => dispatch(["trash/delete-for-good"])}>
      {trashText("trash/empty")}
    </Button>
  );
  return (
    <>
      <DashboardHeader right={emptyButton} subtitle={t("trash/subtitle", days)} />
      <div className="trash-list">
        <TrashList entries={entries} />
      </div>
    </>
  );
};

export const TrashPage: View = () => (useSub("feature-flags/enabled", "trash") ? <Trash /> : <LocationContent />);
