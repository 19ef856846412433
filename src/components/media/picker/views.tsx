/*
 * Puts the media picker together: sources and upload in the sidebar, search field and results
 * beside it. The search lives in the store; this component reads it, selects sources and asks for
 * the next page when the list nears its end. Whether the target names blocks, a background or
 * neither decides which sources are offered, whether tiles can be dragged and whether several
 * files may be chosen. Focus passes from the field down to the tiles, and Escape brings it back.
 */
import type { MediaTarget } from "app/editor/operations/media";
import { t } from "app/media/picker/texts";
import { type MediaSourceEntry, mediaSources } from "app/media/search/core";
import { FileInputButton } from "components/kit/controls/file-input/views";
import { Avatar } from "components/kit/display/avatar/views";
import { SvgIcon } from "components/kit/icon/views";
import { Category, PickerColumns, PickerTiles } from "components/kit/layout/picker/views";
import { Modal, useModalProps } from "components/kit/overlays/modal/views";
import { Header } from "components/kit/overlays/popover/views";
import { ask, CategoryResults } from "components/media/picker/results";
import { MediaSearchField } from "components/media/picker/search-field";
import { entry } from "lib/config";
import { acceptedMimeTypes } from "lib/media";
import { type KeyboardEvent, useEffect, useRef } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/** px before the end of the list at which the next page is asked for. */
const NEAR_END = 300;

/**
 * An empty list of blocks counts as none, so such a target inserts something new instead of
 * replacing.
 */
const isInserting = ({ blockIds, background }: MediaTarget) => !blockIds?.length && !background;

/** Chooses files of this device. The desktop keeps them until it is online. */
export const UploadButton: View<MediaTarget> = (target) => {
  // Only inserting has room for more than one file, and only then are videos accepted as well.
  const several = isInserting(target);
  if (useSub("app/offline") && !entry("desktop-app")) return null;
  return (
    <FileInputButton
      className="full action has-icon"
      testId="upload-file-button"
      inputTestId="select-local-image-input"
      accept={[...acceptedMimeTypes.image, ...(several ? acceptedMimeTypes.video : [])].join()}
      multiple={several}
      onFiles={(files) => dispatch(["media/upload-files", files, target])}
    >
      <SvgIcon name="upload" />
      {t("media/upload")}
    </FileInputButton>
  );
};

/** A guest can't see the workspace's library. */
function sourcesFor(target: MediaTarget, isGuest: boolean | undefined): readonly MediaSourceEntry[] {
  const known = mediaSources.filter(({ group }) => !isGuest || group !== "library");
  if (isInserting(target)) return known;
  // For a background the source's own flag decides; for replacing, everything but the library's
  // videos remains.
  return known.filter(({ id, background }) => (target.background ? background : id !== "library-videos"));
}

/** In a popover to insert, else in the modal "media-picker"; offers videos only to insert. */
export const MediaPicker: View<MediaTarget> = (target) => {
  const search = useSub("media-search/state");
  const workspace = useSub("workspace/current");
  const input = useRef<HTMLInputElement>(null);
  const list = useRef<HTMLDivElement>(null);
  const sources = sourcesFor(target, workspace?.guest);
  const kept = sources.filter(({ group }) => group === "library");
  const { source, query, category, next, loading, failed } = search;

  // Runs on scrolling and also after every render, so each condition below has to hold back
  // repeated requests by itself.
  function askForMore(): void {
    const { scrollTop = 0, clientHeight = 0, scrollHeight = 0 } = list.current ?? {};
    // While someone types, the query in the store is ahead of the last search; the next page would
    // then still belong to the old words.
    const isCurrent = next?.query === query.trim();
    // With a scroll height of 2000, 600 visible and 1150 scrolled, 250 px remain and the page is
    // requested. A failure stops this, or each render would ask again; repeating is left to the
    // retry button.
    if (next && isCurrent && !loading && !failed && scrollHeight - scrollTop - clientHeight < NEAR_END) ask(next);
  }
  // A page that leaves room can't be scrolled to its end.
  useEffect(askForMore);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another list starts at its top
  useEffect(() => void list.current?.scrollTo({ top: 0 }), [source, query, category]);

  function backToSearch(event: KeyboardEvent): void {
    // A disabled field, as when offline, can't take the focus, so Escape then keeps its usual
    // effect.
    if (event.key !== "Escape" || input.current?.disabled) return;
    event.preventDefault();
    input.current?.focus();
  }

  function categoryOf({ id, label, icon, group }: MediaSourceEntry) {
    // The workspace may not be there yet, hence the empty name for the avatar.
    const { name = "", picture, color } = workspace ?? {};
    const logo = <Avatar className="tiny squared" aria-hidden name={name} picture={picture} color={color} />;
    function select(): void {
      input.current?.focus();
      // Choosing the source already shown only moves the focus and doesn't select it anew.
      if (id !== source) dispatch(["media-search/select-source", id]);
    }
    return (
      <Category
        key={id}
        label={label}
        icon={group === "library" ? logo : <SvgIcon name={icon} />}
        selected={id === source}
        testId={`media-popover-category-${label}`}
        onClick={select}
      />
    );
  }

  // The first block stands for the whole target when the last search is restored. The arrow key
  // looks for a button with a title, which is what tiles carry.
  return (
    <PickerColumns
      className="media-picker"
      sidebar={
        <>
          {kept.length > 0 && <Header title={workspace?.name} />}
          {kept.map(categoryOf)}
          <Header title={t("media/online")} />
          {sources.filter(({ group }) => group === "online").map(categoryOf)}
          <UploadButton {...target} />
        </>
      }
    >
      <MediaSearchField
        search={search}
        input={input}
        blockId={target.blockIds?.[0]}
        offered={sources.map(({ id }) => id)}
        onLeaveDown={() => list.current?.querySelector<HTMLElement>("button[title]")?.focus()}
      />
      <PickerTiles ref={list} className="media-popover-content" onScroll={askForMore} onKeyDownCapture={backToSearch}>
        <CategoryResults
          search={search}
          draggable={isInserting(target)}
          onPick={(item) => dispatch(["media/pick", item, target])}
        />
      </PickerTiles>
    </PickerColumns>
  );
};

export const MediaPickerModal: View = () => {
  const target = useModalProps("media-picker");
  // While the dialog fades out it has no props any more.
  const last = useRef(target);
  // Written during render on purpose: title and picker below read it in the same pass. A missing
  // target leaves the previous one in place.
  if (target) last.current = target;
  // Taken from the kept target too, so a background's title doesn't switch to the one for
  // replacing during the fade.
  const title = t(last.current?.background ? "media/background" : "media/replace");
  return (
    <Modal id="media-picker" title={title} width={680} height={600} className="picker-modal">
      <MediaPicker {...last.current} />
    </Modal>
  );
};
