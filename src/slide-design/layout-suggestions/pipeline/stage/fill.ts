// A picture that lay behind everything gets a place that is still free.
import { normalizedArea } from "lib/geometry";
import { isPhoto } from "slide-design/layout-suggestions/pipeline/stage/placing";
import type { Fill, PipelineItem, Transfer } from "slide-design/layout-suggestions/types";
import { withBlocks } from "slide-design/slides";

/**
 * Takes the photos among the target's main blocks that no pair has used, largest first, and gives
 * them the source's images in order. With two images and three such photos, the smallest keeps its
 * own picture.
 */
function fillOf({ source, target }: PipelineItem, transfer: Transfer): Fill {
  const filled = transfer.slide.children
    .filter(({ id }) => target.semantics.main.has(id) && !transfer.pairs.some((pair) => pair.target.id === id))
    .filter(isPhoto)
    .sort((a, b) => normalizedArea(b.frame) - normalizedArea(a.frame))
    .slice(0, source.images.length)
    .map((place, index) => ({ ...place, url: source.images[index] ?? place.url, sourceMeta: undefined }));
  const imageFills = new Set(filled.map(({ id }) => id));
  if (filled.length === 0) return { transfer, imageFills, slide: transfer.slide };
  // Once an image has found a place, the background goes, both the block and the field that names
  // it. Otherwise the slide passes as it was.
  const { children, backgroundImage, ...slide } = withBlocks(transfer.slide, filled);
  return { transfer, imageFills, slide: { ...slide, children: children.filter(({ id }) => id !== backgroundImage) } };
}

export function fill(items: readonly PipelineItem[]): readonly PipelineItem[] {
  return items.map((item) =>
    item.transfers ? { ...item, fills: item.transfers.map((one) => fillOf(item, one)) } : item,
  );
}
