/*
 * Renders the library page for the folder that the route names: templates, fonts, images or
 * videos. LibraryRoute checks the folder key and mounts a page for it; the page reads items,
 * uploads and list status from the store and picks the grid, the empty state, the failure or the
 * loading view. The grid puts the creation card and the uploads before the items in one run of
 * indexes. When the route also names an item, a details dialog opens over the page, or leaves for
 * the folder if that item is gone.
 */
import {
  itemName,
  type LibraryFolder,
  type LibraryItem,
  type LibraryUpload,
  libraryRoute,
  sortItems,
} from "app/dashboard/library/core";
import { notice } from "app/dashboard/writes";
import { endMeasures } from "app/services/performance";
import { useCardGrid } from "components/dashboard/cards/grid";
import { AssetDetailsModal } from "components/dashboard/library/details";
import { FontCard } from "components/dashboard/library/fonts/card";
import { MediaCard } from "components/dashboard/library/media-card";
import { CreationCard } from "components/dashboard/library/pieces";
import { TemplateCard } from "components/dashboard/library/template-card";
import { t } from "components/dashboard/library/texts";
import { UploadCard } from "components/dashboard/library/uploads";
import { EmptyList, FailedList } from "components/dashboard/location/empty";
import { DashboardHeader, SortSelector } from "components/dashboard/location/header";
import { LoadingView } from "components/kit/display/spinner/views";
import { isEqual } from "lib/equal";
import { routeParam } from "lib/router";
import { memo, useEffect, useMemo, useRef } from "react";
import { dispatch, dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/**
 * Maps the plural folder key of the route to the singular kind that items and uploads are stored
 * under.
 */
const KINDS = { templates: "template", fonts: "font", images: "image", videos: "video" } as const;
const FONT_SORT_KEYS = ["created-at", "name"] as const;

/**
 * Object.hasOwn keeps inherited names out: "toString" in a route is no folder, though the in
 * operator would accept it.
 */
const isFolder = (key: string): key is LibraryFolder => Object.hasOwn(KINDS, key);
const addIcon = (folder: LibraryFolder) => (folder === "templates" ? "plus-small" : "upload-small");

/**
 * Each folder starts adding in its own way: templates ask for a name, fonts open a modal, images
 * and videos choose files. The source tells which button was used.
 */
function add(folder: LibraryFolder, source: string): void {
  if (folder === "templates") dispatch(["templates/ask-name", { source, via: "click" }]);
  else if (folder === "fonts") dispatch(["modal/open", "font-upload"]);
  else dispatchSync(["library/choose-upload-files", KINDS[folder], source]);
}

// Every report of an upload's progress renders the grid.
const ItemCard = memo<{ item: LibraryItem; width: number; distant: boolean }>(({ item, ...place }) => {
  // The kinds are told apart by the fields they carry. Whatever has neither mediaKind nor
  // fontFamily is taken for a template, so a new kind of item needs a test of its own before that
  // fallback.
  if ("mediaKind" in item) return <MediaCard asset={item} distant={place.distant} />;
  return "fontFamily" in item ? <FontCard family={item} {...place} /> : <TemplateCard entry={item} {...place} />;
}, isEqual);

interface GridProps {
  readonly folder: LibraryFolder;
  readonly items: readonly LibraryItem[];
  readonly uploads: readonly LibraryUpload[];
}

const LibraryGrid: View<GridProps> = ({ folder, items, uploads }) => {
  const offers = useSub("feature-flags/enabled", "move-create-presentation-cta");
  const creation = (
    <CreationCard
      key="creation"
      label={t(`library/add-${folder}`)}
      icon={addIcon(folder)}
      onClick={() => add(folder, "dashboard-action-button")}
    />
  );
  // The prefix in the upload keys keeps them from clashing with item ids, as both are siblings in
  // the same grid.
  const leading = [
    ...(offers ? [creation] : []),
    ...uploads.map((upload) => <UploadCard key={`upload-${upload.id}`} upload={upload} />),
  ];
  // The grid hook counts leading cards and items together and returns the indexes to render, so
  // each index has to be translated back.
  const { attributes, cardWidth, indexes, isDistant } = useCardGrid(leading.length + items.length);
  return (
    <div className={`dashboard-grid library-grid ${folder}-grid`} {...attributes}>
      {indexes.map((index) => {
        // With 3 leading cards, index 2 looks up items[-1], finds nothing and falls back to
        // leading[2]; index 3 gives items[0].
        const item = items[index - leading.length];
        if (!item) return leading[index];
        return <ItemCard key={item.id} item={item} width={cardWidth} distant={isDistant(index)} />;
      })}
    </div>
  );
};

const EmptyFolder: View<{ folder: LibraryFolder }> = ({ folder }) => (
  <EmptyList
    title={t(`library/no-${folder}`)}
    description={t(`library/no-${folder}-text`)}
    action={{
      label: t(`library/add-${folder}`),
      icon: addIcon(folder),
      className: "action medium",
      onClick: () => add(folder, "dashboard-hero-message"),
    }}
  />
);

/** The details that the route names. Templates have a dialog of their own. */
const Details: View<{ folder: LibraryFolder; item?: LibraryItem; loaded: boolean }> = ({ folder, item, loaded }) => {
  const workspaceId = useSub("workspace/current-id") ?? "";
  // A missing item counts as gone only once the list is loaded; before that it may still arrive.
  const isGone = loaded && !item;
  // Keeps the name after the item has vanished from the store, for the notice below.
  const lastName = useRef<string>(undefined);
  useEffect(() => {
    if (item) lastName.current = itemName(item);
  }, [item]);
  // A remembered name means that the item was shown and then deleted; without one, the link led to
  // something that wasn't there. Replacing the route keeps the dead address out of the history, so
  // going back doesn't return to it.
  useEffect(() => {
    if (!isGone) return;
    const name = lastName.current;
    dispatch(notice({ icon: "trash", message: name ? t("library/deleted", { name }) : t("library/gone") }));
    dispatch(["router/navigate-replace", libraryRoute(workspaceId, folder)]);
  }, [isGone, workspaceId, folder]);
  // An item with a documentId is left to the templates' own dialog.
  if (!item || "documentId" in item) return null;
  return (
    <AssetDetailsModal item={item} onClose={() => dispatch(["router/navigate", libraryRoute(workspaceId, folder)])} />
  );
};

/** The folder's grid or its empty state. */
const LibraryPage: View<{ folder: LibraryFolder; itemId?: string }> = ({ folder, itemId }) => {
  const kind = KINDS[folder];
  // The cast only settles the type for the compiler; at run time the folder's real kind is passed.
  const unsorted: readonly LibraryItem[] = useSub("library/items", kind as "image");
  const sortKey = useSub("dashboard/sort-key", folder);
  const items = useMemo(() => sortItems(sortKey, unsorted), [sortKey, unsorted]);
  // The subscription is asked for videos or images only, so for templates and fonts it is asked
  // for images, which the filter then drops. It is called in any case because a hook can't be
  // conditional.
  const uploads = useSub("library/uploads", kind === "video" ? kind : "image").filter((one) => one.mediaKind === kind);
  const status = useSub("dashboard/list-status", "workspace");
  // Without a dependency list this runs after each render, and ends the measure as soon as the
  // list has loaded or failed.
  useEffect(() => {
    if (status !== "loading") endMeasures("dashboard-shown");
  });
  // Leaving the page drops a rename in progress. Switching folders counts as leaving, since the
  // page is keyed by folder.
  useEffect(() => () => dispatch(["library/cancel-rename"]), []);

  // Uploads count as content: the first upload into an empty folder already shows the grid instead
  // of the empty state.
  const isEmpty = items.length + uploads.length === 0;
  const sorting = <SortSelector list={folder} options={folder === "fonts" ? FONT_SORT_KEYS : undefined} />;
  return (
    <>
      <DashboardHeader right={items.length > 0 && sorting} />
      {!isEmpty && <LibraryGrid folder={folder} items={items} uploads={uploads} />}
      {isEmpty && status === "loaded" && <EmptyFolder folder={folder} />}
      {isEmpty && status === "failed" && <FailedList />}
      {isEmpty && status === "loading" && <LoadingView />}
      {itemId && folder !== "templates" && (
        <Details folder={folder} item={items.find(({ id }) => id === itemId)} loaded={status === "loaded"} />
      )}
    </>
  );
};

export const LibraryRoute: View = () => {
  const route = useSub("page/shown-route");
  const folder = routeParam(route, "libraryFolderKey") ?? "";
  // The key remounts the page for another folder, so no state carries over. An unknown folder key
  // renders nothing.
  return isFolder(folder) && <LibraryPage key={folder} folder={folder} itemId={routeParam(route, "libraryItemId")} />;
};
