/*
 * Holds the parts that library cards and the details modal share: helpers for the line of facts,
 * the creation card, the menu, the name and the link to the details. Menu and name work together
 * through the store: the menu's rename item dispatches an id and a context, and the AssetName that
 * matches both turns into a field. The context is needed because one item can have its name on a
 * card and in the modal at the same time.
 */
import type { ObjectId } from "api/ids";
import { libraryRoute } from "app/dashboard/library/core";
import { t } from "components/dashboard/library/texts";
import { DESTROYS, menuItem, OptionsMenu } from "components/dashboard/menus";
import { EditableLabel } from "components/kit/controls/editable-label/views";
import { Link } from "components/kit/controls/link/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { formatDate } from "lib/time";
import { dispatch, dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";

type Context = "card" | "modal";

/**
 * Leaves out whatever is falsy, empty strings included, so callers can pass `condition && text`:
 * "MP4", false and "0:12" give "MP4 · 0:12".
 */
export const dotted = (...parts: readonly (string | false | undefined)[]): string => parts.filter(Boolean).join(" · ");

/**
 * Tests for undefined alone, so that a time of 0 still counts as a date.
 */
export const dateLine = (time: number | undefined): string | undefined =>
  time === undefined ? undefined : t("library/uploaded", { date: formatDate(time) });

/**
 * Subtypes that upper case alone wouldn't turn into a familiar name.
 */
const TYPE_LABELS: Readonly<Record<string, string>> = { jpeg: "JPG", "svg+xml": "SVG", quicktime: "MOV" };

export function typeLabel(contentType: string): string | undefined {
  // "image/svg+xml" gives "SVG" through the table and "image/png" gives "PNG" by upper case.
  // Without a slash there is no subtype, and the result is undefined.
  const [, subtype] = contentType.split("/");
  // The table is a plain object, so a bare lookup of a subtype such as "constructor" would find an
  // inherited function instead of a label.
  return subtype && (Object.hasOwn(TYPE_LABELS, subtype) ? TYPE_LABELS[subtype] : subtype.toUpperCase());
}

/** First cell of a grid. */
export const CreationCard: View<{ label: string; icon?: IconName; onClick: () => void }> = (props) => (
  <button type="button" className="creation-card" onClick={props.onClick}>
    <div className="creation-card-content">
      <SvgIcon name={props.icon ?? "upload-small"} />
      <span>{props.label}</span>
    </div>
  </button>
);

/**
 * Without `renames` only deleting is offered, as for fonts. The context is part of the menu's
 * name, which keeps the card's menu and the modal's apart for the same item.
 */
export const LibraryOptionsMenu: View<{ id: ObjectId; context: Context; renames?: boolean }> = (props) => {
  const { id, context, renames } = props;
  const rename = menuItem(t("library/rename"), "rename", ["library/start-rename", { id, context }], {
    testId: "menu-rename-presentation",
  });
  const remove = menuItem(t("library/delete"), "trash", ["library/delete-asset", id], DESTROYS);
  return (
    <OptionsMenu
      name={`dashboard/library/${context}/${id}`}
      className="library-options-menu"
      testId="library-options-menu"
      items={() => (renames ? [rename, remove] : [remove])}
    />
  );
};

export const AssetName: View<{ id: ObjectId; name: string; context: Context; className: string }> = (props) => {
  const { id, context } = props;
  // One rename is held for the whole library. Accepting therefore sends only the new name, and
  // "library/start-rename" must have come before to say which item is meant.
  const renaming = useSub("library/renaming");
  return (
    <EditableLabel
      className={props.className}
      text={props.name}
      placeholder={t("library/name")}
      editing={renaming?.id === id && renaming.context === context}
      onEdit={() => dispatch(["library/start-rename", { id, context }])}
      onAccept={(name) => dispatchSync(["library/rename", name])}
      onAbort={() => dispatch(["library/cancel-rename"])}
    />
  );
};

/** A card's preview, which opens the item's details. */
export const DetailsLink: View<{ folder: string; id: string; name: string; children: Children }> = (props) => (
  <Link
    className="card-preview-content center"
    route={libraryRoute(useSub("workspace/current-id") ?? "", props.folder, props.id)}
    aria-label={t("library/open", props)}
    draggable={false}
  >
    {props.children}
  </Link>
);
