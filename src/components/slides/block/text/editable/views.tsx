import { t } from "app/text/texts";
import { contentId } from "components/slides/block/common";
import { ReadOnlyText, textLook } from "components/slides/block/text/read-only/views";
import type { BlockViewProps } from "components/slides/block/types";
import { isBlankHtml } from "model/rich-html";
import { useEffect, useState } from "react";
import { waitForArea } from "store/areas";
import { useSub } from "store/views";
import type { View } from "views";

export type TextProps = BlockViewProps<"text" | "shape">;

let loaded: View<TextProps> | undefined;

/** The editing engine is fetched once a slide is shown, so that it is there by the first click. */
function useWritingView(): View<TextProps> | undefined {
  const [, setLoaded] = useState(false);
  useEffect(() => {
    if (loaded) return setLoaded(true);
    async function load(): Promise<void> {
      loaded = (await import("components/slides/block/text/editable/writing")).WritingText;
      setLoaded(true);
    }
    if (!waitForArea("text-editor/state-changed", load)) void load();
  }, []);
  return loaded;
}

/** An empty text would be nowhere to be found. */
const Placeholder: View<TextProps> = (props) => {
  const { className, style } = textLook(props);
  return (
    <div id={contentId(props)} className={className} style={{ ...style, opacity: 0.45 }} data-uuid={props.block.id}>
      {t("text/placeholder")}
    </div>
  );
};

/** The text of a block on the canvas: read-only until it is written in. */
export const EditableText: View<TextProps> = (props) => {
  const { id, type, body } = props.block;
  const isEditing = useSub("editor/block-state", id) === "editing";
  const WritingText = useWritingView();
  if (isEditing && WritingText) return <WritingText key={id} {...props} />;
  return type === "text" && isBlankHtml(body) ? <Placeholder {...props} /> : <ReadOnlyText {...props} />;
};
