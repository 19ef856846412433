import { t } from "app/services/l10n";
import { table } from "app/services/l10n/table";
import { blockLabel } from "app/slides/block/label";
import type { BlockType } from "model/types";
import type { Children, Style, View } from "views";

/** Stands in for a block that can't be drawn. */
export const BlockFallback: View<{ type?: BlockType | "group"; id?: string; style?: Style; children?: Children }> = ({
  type,
  id,
  style,
  children,
}) => {
  // A newer version may have written a type that this one has no word for.
  const label = blockLabel(type && `block-label/${type}` in table ? type : "block");
  return (
    <div id={id} className="block-fallback" data-test-id="block-fallback" style={style}>
      <span>{children ?? t("block/fallback", { blocktype: label.toLowerCase() })}</span>
    </div>
  );
};
