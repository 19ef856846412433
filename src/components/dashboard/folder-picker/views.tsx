/*
 * Draws the folder trees of the spaces as rows to choose from, and a button that opens them in a
 * popover. PlaceList makes a Section for each space, a Section draws its heading or root row and
 * then a FolderList, and FolderList calls itself for the children. The row options travel
 * unchanged through all of them and are read only in Row, where a click hands the whole choice to
 * `onSelect`. FolderPicker keeps no selection of its own: it reads the one in the store and
 * dispatches an event for a new one.
 */
import type { FolderNode, SpaceKind, SpaceRoot } from "app/dashboard/core";
import { FOLDER_KINDS, isSpaceRoot, ROOT_KINDS, spaceName } from "app/dashboard/places";
import { t } from "components/dashboard/folder-picker/texts";
import { PlaceIcon } from "components/dashboard/place-icon";
import { Button } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { Item, ItemInner, NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import type { FolderId } from "model/types";
import { Fragment } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/**
 * A folder comes as its whole node, a root as a bare string, so a test for a string is enough to
 * tell them apart.
 */
type Choice = FolderNode | SpaceRoot;
/**
 * A folder is compared and selected by its id, so a selection still matches when the tree brings
 * new node objects.
 */
type Where = FolderId | SpaceRoot;

interface RowOptions {
  readonly selected?: Where;
  /** Where the thing to be moved lies. */
  readonly current?: Where;
  /** Why it can't go there, if it can't. */
  readonly refusal?: (where: Where) => string | undefined;
  readonly onSelect: (choice: Choice) => void;
}

export const whereOf = (choice: Choice): Where => (typeof choice === "string" ? choice : choice.id);

/**
 * A root is called after its space: "home" takes the name of "workspace", and every other root
 * string takes that of "private".
 */
export function choiceLabel(choice: Choice): string {
  return typeof choice === "string" ? spaceName(choice === "home" ? "workspace" : "private") : choice.displayName;
}

/** Nothing for a folder that is gone. */
export function useChoice(where: Where | undefined): Choice | undefined {
  // A hook has to run on every render, so the folder is asked for even when `where` is a root, and
  // the next line then drops the result.
  const folder = useSub("dashboard/folder", where ?? "");
  return isSpaceRoot(where) ? where : folder;
}

/**
 * Each level indents by 16 pixels after the first 8, so level 0 starts at 8 and level 2 at 40. A
 * click on a refused row is stopped here, so that it chooses nothing and reaches no handler
 * further up.
 */
const Row: View<RowOptions & { choice: Choice; level: number }> = ({ choice, level, ...options }) => {
  const where = whereOf(choice);
  const label = choiceLabel(choice);
  const viewOnly = typeof choice !== "string" && choice.access === "view";
  // View-only access comes first, and the caller's own refusal isn't asked for then. Undefined
  // means that the row can be chosen.
  const refusal = viewOnly ? t("picker/view-only") : options.refusal?.(where);
  const selected = options.selected === where;
  return (
    <Tooltip label={refusal} placement="top" onTop>
      <Item
        className={[refusal && "disabled", level === 0 && "folder-picker-root"]}
        style={{ paddingLeft: 8 + level * 16 }}
        testId={`folder-item-${label}`}
        icon={<PlaceIcon place={choice} active={selected} />}
        title={options.current === where ? t("picker/current", { label }) : label}
        highlight={selected}
        disabled={refusal !== undefined}
        onClick={(event) => (refusal ? event.stopPropagation() : options.onSelect(choice))}
      />
    </Tooltip>
  );
};

/**
 * Depth first: a folder's whole subtree comes before its next sibling. The rows lie flat beside
 * each other in the page, and `level` alone makes them look nested. It ends at folders without
 * children, where there is nothing to map.
 */
const FolderList: View<RowOptions & { folders: readonly FolderNode[]; level: number }> = ({
  folders,
  level,
  ...options
}) =>
  folders.map((folder) => (
    <Fragment key={folder.id}>
      <Row choice={folder} level={level} {...options} />
      <FolderList folders={folder.children} level={level + 1} {...options} />
    </Fragment>
  ));

/**
 * The shared space has no root that could be chosen, so its heading is a plain ItemInner without a
 * click handler. The folders start at level 1 in either case, under the heading or the root row.
 */
const Section: View<RowOptions & { space: SpaceKind }> = ({ space, ...options }) => {
  const folders = useSub("dashboard/folder-tree", space);
  // An empty shared space would be a heading with nothing to choose. The other spaces stay when
  // empty, as their root row is itself a choice.
  if (!folders || (space === "shared" && folders.length === 0)) return null;
  return (
    <div className="folder-picker-list" data-test-id={`folder-picker-${space}-folders`}>
      {space === "shared" ? (
        <ItemInner className="folder-picker-root" icon={<PlaceIcon place="shared-space" />} title={spaceName(space)} />
      ) : (
        <Row choice={ROOT_KINDS[space]} level={0} {...options} />
      )}
      <FolderList folders={folders} level={1} {...options} />
    </div>
  );
};

/**
 * Also the order on the screen, unless the caller passes its own spaces.
 */
const SPACES = ["workspace", "shared", "private"] as const;

/** Every place of the workspace, to choose one. */
export const PlaceList: View<RowOptions & { spaces?: readonly SpaceKind[] }> = ({ spaces = SPACES, ...options }) =>
  spaces.map((space) => <Section key={space} space={space} {...options} />);

interface FolderPickerProps {
  /**
   * Given both to the popover and to the event that closes it after a choice, so the two have to
   * agree.
   */
  readonly name: `folder-picker/${string}`;
  /**
   * Goes into the analytics event only.
   */
  readonly source: string;
  readonly label: string;
  readonly small?: boolean;
  readonly inline?: boolean;
}

/** Chooses where the next new presentation goes. */
export const FolderPicker: View<FolderPickerProps> = ({ name, source, label, small, inline }) => {
  const selected = useSub("folder-picker/selection");
  const chosen = useChoice(selected);

  function select(choice: Choice): void {
    // Analytics learns the kind of place, not which folder: a root is reported as its own string,
    // a folder by the kind that belongs to its space.
    const selectedLocation = typeof choice === "string" ? choice : FOLDER_KINDS[choice.space];
    dispatch(["folder-picker/select", whereOf(choice)]);
    dispatch(["popover/close", name]);
    dispatch(["analytics/track-event", "folder-picker/folder-selected", { selectedLocation, source }]);
  }

  // With nothing selected, or with a folder that is gone, `chosen` is undefined and the button
  // asks to choose, without an icon.
  const trigger = ({ active }: { active: boolean }) => (
    <Button className={["transparent has-icon", small && "small"]} testId="folder-picker-button">
      {chosen && <PlaceIcon place={chosen} />}
      <span className="folder-picker-button-label truncate" data-test-id="folder-picker-folder-name">
        {chosen ? choiceLabel(chosen) : t("picker/choose")}
      </span>
      <SvgIcon name={active ? "arrow-up-small" : "arrow-down-small"} />
    </Button>
  );
  return (
    <div className={classes("folder-picker", inline && "inline")} data-test-id="folder-picker-icon-btn-toggle-wrapper">
      <span className="secondary">{label}</span>
      <NamedPopover
        name={name}
        align="center"
        width={240}
        maxHeight={240}
        offsetY={12}
        trigger={trigger}
        content={<PlaceList selected={selected} onSelect={select} />}
      />
    </div>
  );
};
