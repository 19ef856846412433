/*
 * Mounts a ProseMirror view for one outline and keeps the store up to date with it. Each
 * transaction is applied to the view and starts a short delay, after which the document is stored
 * as JSON; the sharing set up beside the view can ask for the same save. The view lives in a ref
 * owned by the parent, through which the level buttons and the parent's title field reach it.
 */
import type { Outline } from "app/text/outline/core";
import { indent, outlineState, unindent } from "app/text/outline/editor";
import { type SharedOutline, shareOutline } from "app/text/outline/shared";
import { t } from "app/text/outline/texts";
import { ShortcutKeys } from "components/frame/shortcuts/views";
import { Button, IconButton } from "components/kit/controls/button/views";
import { useDebouncedCallback } from "components/kit/hooks";
import { Tooltip } from "components/kit/overlays/popover/views";
import { Tcomp } from "components/services/l10n/views";
import { classes } from "headless/attributes";
import { EditorView } from "prosemirror-view";
import { type RefObject, useEffect, useRef, useState } from "react";
import { dispatch, dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { Style, View } from "views";

const SAVE_DELAY_MS = 100;

/**
 * The keys are only shown in the tooltips here; a click runs the command itself.
 */
const LEVELS = [
  { name: "unindent", command: unindent, keys: "Shift Tab" },
  { name: "indent", command: indent, keys: "Tab" },
] as const;

/**
 * The hint stays in the page and merely gains or loses a class.
 */
const Hint: View = () => (
  <div className={classes("outline-hint", useSub("outline/show-hint") && "show")}>
    <p>
      <Tcomp
        text={t("outline/hint")}
        components={{ tab: <ShortcutKeys keys="tab" />, "shift-tab": <ShortcutKeys keys="shift '&' tab" /> }}
      />
    </p>
    <p>{t("outline/hint-slides")}</p>
  </div>
);

interface Props {
  readonly outline: Outline;
  /** Holds the text while it shows. */
  readonly editor: RefObject<EditorView | undefined>;
}

/** Body and footer of an open outline. Another outline needs another key. */
export const OutlineEditor: View<Props> = ({ outline, editor }) => {
  // Keeps the outline of the first render. A save may bring a new object in through the props, and
  // following it would rebuild the view, with its caret and undo steps, while someone types.
  const [{ id, editorState }] = useState(outline);
  const host = useRef<HTMLDivElement>(null);
  const shared = useRef<SharedOutline>(undefined);
  const ownWorkspace = useSub("workspace/own");
  const save = useDebouncedCallback(() => {
    const state = editor.current?.state;
    if (!state) return;
    // The sharing hears of the document before the event goes out, so it already knows this
    // version when the store receives it.
    shared.current?.storing(state.doc);
    dispatchSync(["outline/save-editor-state", id, state.toJSON()]);
  }, SAVE_DELAY_MS);

  useEffect(() => {
    const view = new EditorView(host.current, {
      state: outlineState(editorState),
      attributes: { id: "outline-editor", role: "textbox", "aria-multiline": "true", "aria-label": t("outline/name") },
      // Tab indents, so this is how the keyboard gets out: from the panel Tab leads to its buttons, and Escape closes it.
      handleKeyDown({ dom }, { key }) {
        if (key === "Escape") dom.closest<HTMLElement>("[role=dialog]")?.focus();
        // False for other keys, which lets ProseMirror go on handling them.
        return key === "Escape";
      },
      // Giving this function replaces the view's own update, so without the next step nothing
      // typed would show. Changes of the selection alone pass through here as well, and also start
      // a save.
      dispatchTransaction(transaction) {
        view.updateState(view.state.apply(transaction));
        save();
      },
    });
    editor.current = view;
    view.focus();
    // Needs the finished view, and so comes after it. Cleaning up goes the other way round: the
    // sharing stops before the view it holds is destroyed.
    const sharing = shareOutline(id, view, save);
    shared.current = sharing;
    return () => {
      sharing.stop();
      view.destroy();
    };
  }, [id, editorState, editor, save]);

  function changeLevel({ name, command }: (typeof LEVELS)[number]): void {
    const view = editor.current;
    // The click may have taken the focus from the text, so it is given back before the command
    // works on the selection. The command's change goes through dispatchTransaction and is saved
    // like typing.
    view?.focus();
    if (view) command(view.state, view.dispatch);
    dispatch(["analytics/track-event", "outline/level-changed", { direction: name }]);
  }

  function goOn(): void {
    // Typing may still be waiting in the 100 ms delay. It has to be stored before the modal opens,
    // or the preview would be made from older text.
    save.flush();
    dispatch(["popover/close"]);
    dispatch(["modal/open", ownWorkspace ? "outline/presentation-modal" : "dashboard/guest-create-workspace-modal"]);
    dispatch(["analytics/track-event", "outline/presentation-modal"]);
  }

  // JSON.stringify adds the quotes that make the value a CSS string rather than bare words.
  const style: Style = { "--empty-headline": JSON.stringify(t("outline/empty-headline")) };
  return (
    <>
      <div className="outline-popover-body">
        <div ref={host} className="outline-editor" style={style} />
        <Hint />
      </div>
      <div className="outline-popover-footer">
        {LEVELS.map((level) => (
          <Tooltip key={level.name} label={t(`outline/${level.name}`)} shortcut={level.keys} onTop>
            <IconButton
              name={level.name}
              className="large action"
              testId="mini-editor-make-slide"
              aria-label={t(`outline/${level.name}`)}
              onClick={() => changeLevel(level)}
            />
          </Tooltip>
        ))}
        <Button className="action" onClick={goOn}>
          {t("outline/continue")}
        </Button>
      </div>
    </>
  );
};
