import { t } from "app/text/texts";
import { contentId } from "components/slides/block/common";
import { ReadOnlyText, textLook } from "components/slides/block/text/read-only/views";
import type { BlockViewProps } from "components/slides/block/types";
import { type Press, useMousePosition } from "components/text/editor/mouse-position";
import { isBlankHtml } from "model/rich-html";
import { useEffect, useRef, useState } from "react";
import { waitForArea } from "store/areas";
import { useSub } from "store/views";
import type { View } from "views";

export type TextProps = BlockViewProps<"text" | "shape">;

let loaded: typeof import("components/slides/block/text/editable/writing") | undefined;

/** The editing engine is fetched once a slide is shown, so that it is there by the first click. */
function useWriting(): typeof loaded {
  const [, setLoaded] = useState(false);
  useEffect(() => {
    if (loaded) return setLoaded(true);
    async function load(): Promise<void> {
      loaded = await import("components/slides/block/text/editable/writing");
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

/** Where the text was pressed to write in it: it may be left before that can begin. */
function useOpeningPress(isEditing: boolean): { readonly current?: Press } {
  const latest = useMousePosition();
  const opening = useRef<Press>(undefined);
  useEffect(() => {
    if (isEditing) opening.current = latest.current;
  }, [isEditing, latest]);
  return opening;
}

/** The text of a block on the canvas: read-only until it is written in. */
export const EditableText: View<TextProps> = (props) => {
  const { id, type, body } = props.block;
  const isEditing = useSub("editor/block-state", id) === "editing";
  const hasEarlyWords = useSub("editor/has-early-words", id);
  const opening = useOpeningPress(isEditing);
  const writing = useWriting();
  if (isEditing && writing) return <writing.WritingText key={id} {...props} />;
  if (hasEarlyWords && writing) return <writing.LeftText {...props} opening={opening} />;
  return type === "text" && isBlankHtml(body) ? <Placeholder {...props} /> : <ReadOnlyText {...props} />;
};
