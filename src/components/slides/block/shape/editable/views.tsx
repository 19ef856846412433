/*
 * Draws a shape on the editing canvas, with an editor, a hint or nothing as its text. The choice
 * follows the block's state in the store and whether its body is blank. Lines get no text area at
 * all.
 */
import { t } from "app/text/texts";
import { LinkPopover } from "components/slides/block/editable/link-popover";
import { Shape, TextInShape } from "components/slides/block/shape/common/views";
import { EditableText } from "components/slides/block/text/editable/views";
import { textLook } from "components/slides/block/text/read-only/views";
import type { BlockViewProps } from "components/slides/block/types";
import { canHoldText } from "model/block/core";
import { isBlankHtml } from "model/rich-html";
import { bareShapeTextColor } from "model/theme/core";
import { useSub } from "store/views";
import type { View } from "views";

type Props = BlockViewProps<"shape">;

/**
 * Takes the look of the real text at a lower opacity, so the hint stands where the words will.
 */
const Placeholder: View<Props> = (props) => {
  if (!useSub("editor/shows-text-hint")) return null;
  const { className, style } = textLook(props);
  return (
    <div className={className} style={{ ...style, opacity: 0.45 }} data-test-id="shape-placeholder">
      {t("text/placeholder")}
    </div>
  );
};

const ShapeText: View<Props> = (props) => {
  const { id, body } = props.block;
  const state = useSub("editor/block-state", id);
  const hasEarlyWords = useSub("editor/has-early-words", id);
  // One reason is enough for an editor: the block is being edited, early words are there, or it
  // has text to show. An empty shape that nobody edits is spared one.
  if (state === "editing" || hasEarlyWords || !isBlankHtml(body)) {
    return (
      <LinkPopover blockId={id}>
        <EditableText {...props} />
      </LinkPopover>
    );
  }
  // The hint needs some block state other than "editing". Without a state, an empty shape shows no
  // text.
  return state && <Placeholder {...props} />;
};

export const EditableShape: View<Props> = (props) => {
  const { block, theme } = props;
  const { id, shapeType } = block;
  return (
    <Shape {...props} id={`editable-shape-${id}`} clickable>
      {canHoldText(shapeType) && (
        <TextInShape block={block} color={bareShapeTextColor(theme, block)}>
          <ShapeText {...props} />
        </TextInShape>
      )}
    </Shape>
  );
};
