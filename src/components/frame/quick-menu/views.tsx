/*
 * Draws the command palette: a modal with one level of a searchable list in it. The store holds
 * the path, the query and the entries; the views read them and answer with events. A new path
 * mounts a new level, which focuses its own search field. Escape and the palette's own key
 * combinations are caught on their way down to the list, and the other keys reach it untouched.
 */
import { t } from "app/editor/commands/texts";
import type { QuickMenuEntry } from "app/frame/quick-menu/core";
import { isMac } from "app/frame/shortcuts/keyboard";
import { Emoji } from "components/dashboard/place-icon";
import { LearnMore } from "components/frame/quick-menu/button";
import { ShortcutKeys } from "components/frame/shortcuts/views";
import { IconButton } from "components/kit/controls/button/views";
import { List } from "components/kit/controls/list/views";
import { Avatar } from "components/kit/display/avatar/views";
import { LabelBadge } from "components/kit/display/badge/views";
import { SvgIcon } from "components/kit/icon/views";
import { Modal } from "components/kit/overlays/modal/views";
import { StylePreview } from "components/text/styles/preview";
import { classes } from "headless/attributes";
import { type KeyboardEvent, useEffect, useRef } from "react";
import { dispatch, dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";
import "./styles.css";

const WIDTH = 480;
/**
 * Taken off on both sides for the width of the rows: 480 - 2 * 6 = 468.
 */
const PADDING = 6;
/**
 * The virtual list places its rows by this number, and its greatest height follows from it: 42 *
 * 7.6 rounds up to 320, and 42 * 6.6 on first use to 278. The fraction leaves the last visible row
 * cut, which shows that there is more below.
 */
const ROW_HEIGHT = 42;
const OWN_KEYS = ["k", "e"];

/**
 * The first field that is set wins, so the order matters: an entry with both an avatar and an
 * emoji shows the avatar. One with none of the pictures falls through to its icon text.
 */
function iconOf({ style, avatar, type, iconName, emoji, iconText }: QuickMenuEntry): Children {
  if (style) return <StylePreview style={style} />;
  if (avatar) return <Avatar {...avatar} className={classes("tiny", type === "workspace" && "squared")} />;
  if (iconName) return <SvgIcon name={iconName} />;
  return emoji ? <Emoji emoji={emoji} /> : <span className="pictogram">{iconText}</span>;
}

/**
 * Makes words of a status: "in-review" becomes "In review". Only the first letter is raised, and
 * an empty status stays empty.
 */
const spelled = (status: string) => status.charAt(0).toUpperCase() + status.slice(1).replaceAll("-", " ");

const Row: View<{ entry: QuickMenuEntry }> = ({ entry }) => {
  const { action, label, type, status, shortcut } = entry;
  return (
    <div className="quick-insert-item" data-test-id="quick-insert-menu-item">
      <span className={classes("quick-insert-item-logo", entry.style && "wide")} aria-hidden>
        {iconOf(entry)}
      </span>
      {action && <span className="quick-insert-item-action">{action} </span>}
      <span className={action ? "quick-insert-item-action-label" : "quick-insert-item-label"}>{label}</span>
      {entry.beta && <LabelBadge />}
      <span className="quick-insert-item-context">{type && t(`palette/type-${type}`)}</span>
      {status && <span className={classes("quick-insert-item-flag", status)}>{spelled(status)}</span>}
      {shortcut && (
        <span className="quick-insert-item-shortcut">
          <ShortcutKeys keys={shortcut} />
        </span>
      )}
    </div>
  );
};

const HintPanel: View<{ text: string; firstUse: boolean }> = ({ text, firstUse }) => (
  <div
    className={classes("quick-insert-modal-hint", firstUse && "quick-insert-menu-first-use")}
    data-test-id={firstUse ? "quick-insert-menu-hint-panel" : undefined}
  >
    <SvgIcon name="bulb-outline-medium" />
    <span className="quick-insert-modal-hint-message">{text}</span>
    <LearnMore label={t("palette/more")} source={firstUse ? "quick-menu-first-use" : "quick-menu-hint"} />
    {firstUse && (
      <IconButton
        name="close-small"
        className="small"
        testId="qim-close-hint-panel-button"
        aria-label={t("palette/close-hint")}
        onClick={(event) => {
          // Focus moves first, while the button is still in the document. The button is drawn on
          // first use only, and if it went while focused, typing would no longer reach the search
          // field.
          event.currentTarget.closest(".list")?.querySelector("input")?.focus();
          dispatch(["quick-menu/close-first-use-hint"]);
        }}
      />
    )}
  </div>
);

/** Before the list, which would spend an Escape on emptying its field. */
function onKeyDown(event: KeyboardEvent): void {
  const { key } = event;
  const isOwn = (isMac() ? event.metaKey : event.ctrlKey) && OWN_KEYS.includes(key);
  // While an input method is composing, Escape and the letters belong to it. Arrows, Enter and
  // plain typing aren't handled here and go on to the list.
  if (event.nativeEvent.isComposing || (key !== "Escape" && !isOwn)) return;
  // Some browsers have a use of their own for Ctrl+K, which this prevents. Stopping the event in
  // the capture phase keeps it from the list below.
  event.preventDefault();
  event.stopPropagation();
  // An own key closes the whole palette and says which it was, such as "mod+k"; Escape only asks
  // to go back.
  dispatch(isOwn ? ["quick-menu/close", { via: "keyboard", key: `mod+${key}` }] : ["quick-menu/back"]);
}

const keyOf = ({ id }: QuickMenuEntry) => String(id);

const Level: View = () => {
  const { commands, searchItems, placeholder, hint } = useSub("quick-menu/list");
  // Without a hint there is no panel and so no button to end the first use. The list then keeps
  // its usual height and class.
  const firstUse = useSub("quick-menu/first-use") && hint !== undefined;
  const query = useSub("quick-menu/query");
  const list = useRef<HTMLDivElement>(null);
  // Each level has a field of its own.
  useEffect(() => list.current?.querySelector("input")?.focus(), []);
  return (
    <div ref={list} data-test-id="quick-insert-menu" onKeyDownCapture={onKeyDown}>
      <List
        testId="quick-insert-menu-list"
        className={classes("quick-insert-modal-list searchable", firstUse && "first-use")}
        aria-label={t("palette/name")}
        items={commands}
        id={keyOf}
        startsAtFirst
        rowClassName="no-hover"
        itemView={(entry) => <Row entry={entry} />}
        onClick={(entry) => dispatchSync(["quick-menu/run", entry])}
        search={{
          keys: ["label", "searchAlias", "phrase"],
          value: query,
          // The field shows the query from the store. The store has to be up to date before React
          // finishes the input event, or React would put the old text back and the caret could
          // jump.
          onChange: (text) => dispatchSync(["quick-menu/set-query", text]),
          placeholder: placeholder ?? t("palette/placeholder"),
          items: searchItems,
          className: "quick-insert-search",
        }}
        virtual={{
          itemSize: ROW_HEIGHT,
          width: WIDTH - 2 * PADDING,
          maxHeight: Math.ceil(ROW_HEIGHT * (firstUse ? 6.6 : 7.6)),
          overscan: 10,
        }}
        empty={query ? undefined : <div className="list-empty">{t("palette/empty")}</div>}
        footer={hint && <HintPanel text={hint} firstUse={firstUse} />}
      />
    </div>
  );
};

/** The command palette. */
export const QuickMenu: View = () => {
  const path = useSub("quick-menu/path");
  // The joined path is the level's key below, so a change of path replaces the level instead of
  // updating it. Its focus effect has no dependencies and relies on this to run again. Of the
  // reasons to close, only Escape goes back; the others close the palette as a click.
  return (
    <Modal
      id="commands"
      top
      width={WIDTH}
      styled={false}
      aria-label={t("palette/name")}
      onClose={(reason) => dispatch(reason === "escape" ? ["quick-menu/back"] : ["quick-menu/close", { via: "click" }])}
    >
      <Level key={path.join()} />
    </Modal>
  );
};
