/*
 * Draws the bar that formats the selected words: buttons for bold, italic and link, or an address
 * field in their place once the link button is pressed. Changes to the text go as ProseMirror
 * commands through `run`, whose answer tells whether the command applied. Whether the address
 * field is open is held in the bar itself, so that is forgotten when the editor takes the bar
 * away, as it does when nothing is selected.
 */
import { linkSelection } from "app/collaboration/comments/editor/commands";
import { schema } from "app/collaboration/comments/editor/schema";
import { t } from "app/collaboration/comments/texts";
import { ToolbarButton } from "components/kit/controls/toolbar/views";
import { SvgIcon } from "components/kit/icon/views";
import { toggleMark } from "prosemirror-commands";
import type { Command, EditorState } from "prosemirror-state";
import { type KeyboardEvent, useState } from "react";
import type { View } from "views";

interface FormatsProps {
  readonly state: EditorState;
  /** Gives the focus back to the text when the command applies. */
  readonly run: (command: Command) => boolean;
}

const LinkField: View<FormatsProps & { onDone: () => void }> = ({ state, run, onDone }) => {
  const [invalid, setInvalid] = useState(false);
  // Looks only at what follows the start of the selection. If that is linked, its address stands
  // in the field to be changed; if the selection starts before the link, the field is empty.
  const link = schema.marks.link.isInSet(state.selection.$from.nodeAfter?.marks ?? []);

  function keyDown(event: KeyboardEvent<HTMLInputElement>): void {
    if (event.key !== "Enter" && event.key !== "Escape") return;
    event.preventDefault();
    // Escape runs a command that changes nothing but counts as applied, so `run` still gives the
    // focus back and the field closes. When `linkSelection` refuses what was typed, the field
    // stays open and is marked invalid.
    if (run(event.key === "Enter" ? linkSelection(event.currentTarget.value) : () => true)) onDone();
    else setInvalid(true);
  }
  return (
    <input
      // biome-ignore lint/a11y/noAutofocus: it takes the place of the button that was pressed for it
      autoFocus
      className="input"
      aria-label={t("comments/link")}
      aria-invalid={invalid}
      placeholder={t("comments/link-address")}
      defaultValue={link?.attrs.href}
      onKeyDown={keyDown}
    />
  );
};

/** For the words that are selected. */
export const FormatBar: View<FormatsProps> = ({ state, run }) => {
  const [linking, setLinking] = useState(false);
  // One marked stretch in this range is enough to show a button as selected: with "one two"
  // selected and only "two" bold, bold is lit.
  const { from, to } = state.selection;
  return (
    <div className="comment-formats" role="toolbar" aria-label={t("comments/formats")}>
      {linking ? (
        <LinkField state={state} run={run} onDone={() => setLinking(false)} />
      ) : (
        (["bold", "italic", "link"] as const).map((format) => (
          <ToolbarButton
            key={format}
            aria-label={t(`comments/${format}`)}
            selected={state.doc.rangeHasMark(from, to, schema.marks[format])}
            onClick={() => (format === "link" ? setLinking(true) : run(toggleMark(schema.marks[format])))}
          >
            <SvgIcon name={format === "link" ? format : `text-${format}`} size="small" />
          </ToolbarButton>
        ))
      )}
    </div>
  );
};
