/*
 * Lays an embed's title and icon over it while it is the only thing selected and no block is being
 * edited. When editing starts the hint goes, and an event asks for the link's metadata if the
 * embed still lacks either of them.
 */
import { isSmall } from "components/editor/canvas/overlays/small";
import { outlineStyle, sizeOnScreen } from "components/editor/canvas/selection/geometry";
import { classes } from "headless/attributes";
import { mediaAddress } from "lib/media";
import type { EmbedBlock } from "model/types";
import { useEffect } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/** Px; the hint of a narrower one reaches to where a rotater at its side is. */
const NARROW = 188;

const EmbedInteractionHint: View<{ block: EmbedBlock }> = ({ block }) => {
  const { width } = useSub("canvas/size");
  const rotater = useSub("editor/rotater-placement", block.id);
  const icon = block.iconUrl && mediaAddress(block.iconUrl);
  if (!block.title || !icon) return null;
  const size = sizeOnScreen(block, width);
  const small = isSmall(size);
  // An embed 189 by 50 px is small by its height, so a rotater at its top hides the hint; at 188
  // px wide, one at a side does too.
  const hidden = (small && rotater?.y === "yStart") || (size[0] <= NARROW && rotater?.x !== undefined);
  return (
    <div className="embed-interaction-hint-wrapper" style={outlineStyle(block, width)}>
      <div className={classes("embed-interaction-hint", small && "embed-interaction-hint-small", hidden && "hidden")}>
        <img src={icon} alt="" referrerPolicy="no-referrer" />
        <span>{block.title}</span>
      </div>
    </div>
  );
};

/** Icon and title over an embed that takes no input yet. */
export const EmbedHintLayer: View = () => {
  const embed = useSub("editor/selected-alone", "embed");
  const interactive = useSub("editor/editing-block") !== undefined;
  // Two plain strings, so that the effect runs again only when one of them changes, not at each
  // new block object. With title and icon both there, they are undefined and nothing is fetched.
  const { id, url } =
    embed && interactive && !(embed.title && embed.iconUrl) ? embed : { id: undefined, url: undefined };
  useEffect(() => {
    if (id && url) dispatch(["embed/fetch-link-metadata", [id], url]);
  }, [id, url]);
  if (!embed || interactive) return null;
  return (
    <div className="canvas-overlay">
      <EmbedInteractionHint block={embed} />
    </div>
  );
};
