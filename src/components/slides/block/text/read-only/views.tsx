/*
 * Draws the text of text blocks and shapes for reading, and works out the class names and style of
 * the element around it. The editing views take the same look from textLook, so a change there
 * shows in both states.
 */
import { textLayout } from "app/slides/block/text";
import { contentId } from "components/slides/block/common";
import { RichText } from "components/slides/block/rich-text";
import { blockStyleToCss, shadowStyle } from "components/slides/block/style";
import type { BlockViewProps } from "components/slides/block/types";
import { classes } from "headless/attributes";
import type { MouseEvent } from "react";
import type { Style, View } from "views";
import "./styles.css";

/** Of the element around a text, the same for reading and for writing. */
export function textLook({ block, theme, scale, accentless }: BlockViewProps<"text" | "shape">) {
  // The layout comes from block and theme together and is spread after the block below, so its
  // values win over the block's own.
  const layout = textLayout(block, theme);
  // A shape's opacity and shadow are those of the whole drawing.
  const { opacity, shadow } = block.type === "text" ? block : { opacity: undefined, shadow: undefined };
  const style: Style = {
    ...blockStyleToCss({ ...block, ...layout, opacity }),
    ...shadowStyle(shadow, "text", scale),
    "--paragraph-spacing": layout.paragraphGap,
  };
  // Undefined when the slide hands down no list, which adds no class.
  const isAccentless = accentless?.includes(block.id);
  return {
    className: classes(layout.classes, shadow?.enabled && "with-shadow", isAccentless && "without-accent"),
    style,
  };
}

/** Also the text inside shapes. */
export const ReadOnlyText: View<BlockViewProps<"text" | "shape"> & { onClick?: (event: MouseEvent) => void }> = (
  props,
) => {
  const { block, onClick } = props;
  // A body that was never set draws nothing at all, while an empty string still gets its element.
  if (typeof block.body !== "string") return null;
  const { className, style } = textLook(props);
  // Only a text block carries the content id; text inside a shape goes without, and is still
  // marked with the block's id in data-uuid.
  return (
    <div
      id={block.type === "text" ? contentId(props) : undefined}
      className={classes(className, "read-only-text")}
      data-test-id="read-only-text"
      data-uuid={block.id}
      style={style}
    >
      <RichText html={block.body} context={props} onClick={onClick} />
    </div>
  );
};
