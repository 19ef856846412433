/*
 * Lists the kinds of text that can be inserted from the title bar, below a button for editing the
 * styles. Each entry is drawn in its own text style, and a click sends editor/insert-block with
 * that style and body.
 */
import { textEntries } from "app/editor/commands/insertions";
import { EditStyleButton } from "components/editor/edit-style-button/views";
import { fromTitleBar } from "components/frame/title-bar/buttons";
import { Item } from "components/kit/overlays/popover/views";
import { dispatch } from "store/events";
import type { View } from "views";

/**
 * Nothing here closes the popover; its entry among the insert buttons sets closeOnClick.
 */
export const TextPopover: View = () => (
  <>
    <EditStyleButton source="text-popover" className="popover-text-edit-styles" />
    {textEntries.map(({ key, textStyle, body, label, prefix }) => (
      <Item
        key={key}
        className="popover-text-item"
        onClick={() => dispatch(["editor/insert-block", { type: "text", textStyle, body }, fromTitleBar])}
      >
        <div className={textStyle} data-test-id="title-bar-popover-text-item">
          <span aria-hidden>{prefix}</span>
          {label}
        </div>
      </Item>
    ))}
  </>
);
