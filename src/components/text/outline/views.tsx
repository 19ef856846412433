/*
 * Fills the outline popover with one of two views: the list of outlines, or the editor of the
 * current one. The store decides which, so opening, going back and starting a new outline are
 * events, and the popover redraws when the current outline changes. While editing, header and body
 * share a ref to the text's view, which lets the title field pass the focus on.
 */
import { type Outline, outlineLines, outlineName } from "app/text/outline/core";
import { sectionsOf } from "app/text/outline/slides";
import { t } from "app/text/outline/texts";
import { Button, IconButton } from "components/kit/controls/button/views";
import { NamedPopover } from "components/kit/overlays/popover/views";
import { OutlineEditor } from "components/text/outline/editor";
import { EventItem } from "components/text/styles/menus";
import type { EditorView } from "prosemirror-view";
import { useRef } from "react";
import { dispatch, dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/**
 * The menu's trigger stands beside the opening button and not inside it: buttons can't be nested,
 * and a click on the menu would open the outline as well. Duplicating sends the whole outline,
 * deleting just its id.
 */
const OutlineCard: View<{ outline: Outline }> = ({ outline }) => {
  // The fallback applies when no name can be given, and the menu's label uses the result too, so
  // each card's options have a name to go by.
  const name = outlineName(outline) ?? t("outline/untitled");
  const menu = (
    <>
      <EventItem icon="duplicate" title={t("outline/duplicate")} event={["outline/duplicate", outline]} />
      <EventItem icon="trash" title={t("outline/delete")} event={["outline/delete", outline.id]} />
    </>
  );
  return (
    <div className="outline-card">
      <button type="button" className="outline-card-open" onClick={() => dispatch(["outline/open", outline])}>
        <b className="truncate">{name}</b>
        <span>{t("outline/slides", { count: sectionsOf(outlineLines(outline)).length })}</span>
      </button>
      <NamedPopover
        name={`outline-card/${outline.id}`}
        nested
        closeOnClick
        align="right"
        content={menu}
        trigger={<IconButton name="dots-vertical" title={t("outline/options", { name })} />}
      />
    </div>
  );
};

/**
 * The empty message shares the body with the cards, while the button for a new outline stays below
 * in both cases.
 */
const OutlineCards: View = () => {
  const outlines = useSub("outline/list");
  return (
    <>
      <div className="outline-popover-body">
        {outlines.map((outline) => (
          <OutlineCard key={outline.id} outline={outline} />
        ))}
        {outlines.length === 0 && (
          <div className="outline-empty">
            <b>{t("outline/empty")}</b>
            <p>{t("outline/empty-text")}</p>
          </div>
        )}
      </div>
      <div className="outline-popover-footer">
        <Button className="action" onClick={() => dispatch(["outline/new"])}>
          {t("outline/new")}
        </Button>
      </div>
    </>
  );
};

/**
 * The field is controlled by the store: what is typed goes out as an event and comes back as the
 * title.
 */
const EditingHeader: View<{ title: string; onEnter: () => void }> = ({ title, onEnter }) => (
  <>
    <IconButton
      name="arrow-left"
      className="outline-popover-back"
      title={t("outline/back")}
      onClick={() => dispatch(["outline/back"])}
    />
    <input
      type="text"
      className="input blend-in clean-input"
      aria-label={t("outline/title")}
      placeholder={t("outline/untitled")}
      value={title}
      // At once, or the caret would jump to the end.
      onChange={(event) => dispatchSync(["outline/set-title", event.target.value])}
      onKeyDown={(event) => {
        // While an input method is composing, Enter confirms the word being put together and must
        // not leave the field.
        if (event.key !== "Enter" || event.nativeEvent.isComposing) return;
        // Stops the key's own effect before the focus moves. Otherwise the same Enter could still
        // arrive in the outline's text and break a line there.
        event.preventDefault();
        onEnter();
      }}
    />
  </>
);

/**
 * The outline's id is the editor's key. Switching from one outline to another therefore mounts a
 * new editor, which matters because the editor keeps the outline it was first given.
 */
export const OutlinePopover: View = () => {
  const outline = useSub("outline/current");
  // Created here because header and body both need it: the outline editor fills it once mounted,
  // and Enter in the title reads it. Until it is filled, Enter does nothing further.
  const editor = useRef<EditorView>(undefined);
  return (
    <div className="outline-popover">
      <div className="outline-popover-header">
        {outline ? (
          <EditingHeader title={outline.title} onEnter={() => editor.current?.focus()} />
        ) : (
          <h2>{t("outline/list")}</h2>
        )}
        <IconButton
          name="revoke"
          className="outline-popover-cancel"
          title={t("common/close")}
          onClick={() => dispatch(["popover/close"])}
        />
      </div>
      {outline ? <OutlineEditor key={outline.id} {...{ outline, editor }} /> : <OutlineCards />}
    </div>
  );
};
