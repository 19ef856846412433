/*
 * Shows the sticker catalogue as a sidebar of categories beside sections of tiles, kept in step by
 * `useSections` with the chosen group in the store. The same views serve two purposes: without
 * `blockIds` a pick inserts a new block and closes the popover, and with them it changes those
 * blocks and closes the modal. `blockIds` is passed down unchanged to the tiles, where that choice
 * is made.
 */
import { t } from "app/editor/pickers/texts";
import { dragSource } from "app/media/drag/dom";
import { stickerCatalogue, stickerCategoryUrl, stickerUrl } from "app/slides/block/sticker/core";
import { useSections } from "components/editor/insert-popovers/sections";
import { Hero } from "components/kit/display/hero/views";
import { SvgIcon } from "components/kit/icon/views";
import { Category, PickerColumns, PickerTiles } from "components/kit/layout/picker/views";
import { Modal, useModalProps } from "components/kit/overlays/modal/views";
import { entry } from "lib/config";
import type { BlockId } from "model/types";
import { memo } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

interface Props {
  /**
   * Its presence decides, not its length: an empty list still means replacing.
   */
  readonly blockIds?: readonly BlockId[];
}

const tracking = { via: "click", source: "sticker-picker" } as const;

const StickerTile: View<Props & { category: string; name: string }> = ({ blockIds, category, name }) => {
  function pick(): void {
    const sticker = { stickerCategory: category, stickerName: name };
    // Sets only the category and name on the given blocks, so their other attributes aren't part
    // of the event.
    if (blockIds) dispatch(["editor/set-attributes", blockIds, sticker, tracking]);
    else dispatch(["editor/insert-block", { type: "sticker", ...sticker }, tracking]);
    // The two uses stand in different overlays, so each closes its own.
    dispatch(blockIds ? ["modal/close", "sticker-picker"] : ["popover/close"]);
  }
  // Dragging is offered for inserting only; when replacing, `undefined` spreads to no props at
  // all.
  const drag = blockIds ? undefined : dragSource({ kind: "sticker", category, name });
  // Readable alternative text from the file name: everything from the first dot is cut, then
  // dashes and underscores become spaces. "happy-cat_2.svg" gives "happy cat 2".
  const words = name.replace(/\..*/, "").replace(/[-_]/g, " ");
  return (
    <button type="button" className="picker-tile" data-test-id={name} onClick={pick} {...drag}>
      <img src={stickerUrl(category, name, { preview: true })} alt={words} loading="lazy" />
    </button>
  );
};

// Scrolling changes the chosen group, and none of the tiles.
const StickerSections = memo(({ blockIds }: Props) =>
  [...stickerCatalogue].map(([category, { title, author, stickers }]) => (
    <section key={category} data-group={category} aria-label={title}>
      <div className="picker-heading">{author ? t("stickers/by", { title, author }) : title}</div>
      <div className="picker-grid sticker-grid">
        {stickers.map((name) => (
          <StickerTile key={name} blockIds={blockIds} category={category} name={name} />
        ))}
      </div>
    </section>
  )),
);

const StickerSets: View<Props> = ({ blockIds }) => {
  const selected = useSub("sticker-picker/group");
  // Called both by a click in the sidebar and by scrolling, so `selected` comes back through the
  // store either way.
  const { choose, content } = useSections(selected, (group) => dispatch(["sticker-picker/select-group", group]));
  return (
    <PickerColumns
      sidebar={[...stickerCatalogue].map(([category, { title }]) => (
        <Category
          key={category}
          label={title}
          title={title}
          icon={<img className="sticker-cover" src={stickerCategoryUrl(category)} alt="" />}
          selected={category === selected}
          onClick={() => choose(category)}
        />
      ))}
    >
      <PickerTiles {...content}>
        <StickerSections blockIds={blockIds} />
      </PickerTiles>
    </PickerColumns>
  );
};

/**
 * Takes the place of both columns, so no sticker images are requested while it shows.
 */
const Offline: View = () => (
  <div className="picker-columns" role="status">
    <Hero
      illustration={<SvgIcon name="offline" size="big" />}
      title={t("page/offline-title")}
      description={t("stickers/offline")}
    />
  </div>
);

/** Inserts, or changes the stickers of the given blocks. The desktop application has the drawings on the device. */
export const StickerPicker: View<Props> = (props) =>
  useSub("app/offline") && !entry("desktop-app") ? <Offline /> : <StickerSets {...props} />;

/**
 * Stands in while the modal has no props. An empty list is truthy, so a pick then addresses no
 * blocks instead of inserting one. As a constant it also stays the same object between renders,
 * which the memo of `StickerSections` compares.
 */
const NONE: readonly BlockId[] = [];

/**
 * The modal's id is also the name under which its props are read and which a tile closes, so the
 * three must agree.
 */
export const StickerPickerModal: View = () => (
  <Modal id="sticker-picker" title={t("stickers/replace")} width={680} height={560} className="picker-modal">
    <StickerPicker blockIds={useModalProps("sticker-picker")?.blockIds ?? NONE} />
  </Modal>
);
