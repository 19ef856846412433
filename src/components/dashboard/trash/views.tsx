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

const ROW_HEIGHT = 68;
const THUMBNAIL_WIDTH = 80;
const days = { days: TRASH_DAYS };

const TrashRow: View<{ entry: TrashEntry }> = ({ entry }) => {
  const { id, trashedAt, trashedBy = "" } = entry;
  const person = useSub("workspace/people")[trashedBy];
  const name = useSub("workspace/current-editor-id") === trashedBy ? t("trash/you") : (person?.name ?? person?.email);
  const deletion = { place: entry.folderName ?? spaceName(entry.space), when: useRelativeTime(trashedAt) };
  const title = entry.entryType === "folder" ? entry.displayName : entry.name || t("frame/untitled");
  const details = name ? t("trash/from-by", { ...deletion, name }) : t("trash/from", deletion);
  const items = () => [
    menuItem(trashText("trash/restore"), "undo-arrow", ["trash/restore", [id]]),
    menuItem(trashText("delete/for-good"), "trash", ["trash/delete-for-good", [id]], DESTROYS),
  ];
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
        <div className="card-subtitle" title={details}>
          {details}
        </div>
      </div>
      <span className="trash-days secondary">{t("trash/days-left", { count: daysLeft(trashedAt, Date.now()) })}</span>
      <OptionsMenu name={`dashboard/trash/${id}`} items={items} testId="trash-row-menu" />
    </li>
  );
};

/** On a phone a row is as high as its words. */
const WholeList: View<{ entries: readonly TrashEntry[] }> = ({ entries }) => (
  <ul>
    {entries.map((entry) => (
      <TrashRow key={entry.id} entry={entry} />
    ))}
  </ul>
);

const LongList: View<{ entries: readonly TrashEntry[] }> = ({ entries }) => {
  const { attributes, made } = useLongList(entries, ROW_HEIGHT);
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
  const List = useSub("window/size-class") === "phone" ? WholeList : LongList;
  useEffect(() => endMeasures("dashboard-shown"));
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
        <List entries={entries} />
      </div>
    </>
  );
};

export const TrashPage: View = () => (useSub("feature-flags/enabled", "trash") ? <Trash /> : <LocationContent />);
