// Boxes in the place of what a PowerPoint file can't hold.
import type { ExportContext } from "app/import-export/pptx-exporter/context";
import { pixelSize } from "app/import-export/pptx-exporter/drawing";
import { exportShape } from "app/import-export/pptx-exporter/shapes";
import { t } from "app/import-export/pptx-exporter/texts";
import { entry } from "lib/config";
import { escapeHtml } from "lib/text/format";
import type { Block, EdgeRect, EmbedBlock, RichTextHtml, ShapeBlock } from "model/types";

/**
 * For a block without a frame: the middle fifth of the slide in both directions.
 */
const SOMEWHERE: EdgeRect = { xStart: 0.4, xEnd: 0.6, yStart: 0.4, yEnd: 0.6 };
/** px that the whole note needs. */
const ROOM = { width: 320, height: 160 };
/** The boxes are light on every slide. */
const INK = { r: 0, g: 0, b: 0, a: 1 };

/**
 * Both values are escaped because the result is read as HTML again when the shape's text is
 * written.
 */
const greyLink = (href: string, text: string) =>
  `<p><a href="${escapeHtml(href)}" style="color: rgb(118, 118, 132); text-decoration: underline">${escapeHtml(text)}</a></p>`;

/**
 * `own` is spread last, so a caller can replace the defaults, as `exportCard` does with `border`.
 * Id, frame and rotation stay those of the block that is replaced.
 */
function box(block: Block, body: string, own: Partial<ShapeBlock>, context: ExportContext): string {
  const { id, frame = SOMEWHERE, rotation } = block;
  const look = { shapeType: "rectangle", border: true, fontSize: 0.7, textColor: INK, ...own } as const;
  return exportShape(
    { id, kind: "block", type: "shape", frame, rotation, body: body as RichTextHtml, ...look },
    context,
  );
}

export function exportUnsupported(block: Block, context: ExportContext): string {
  context.unsupported.add(block.id);
  const { width, height } = pixelSize(block.frame ?? SOMEWHERE);
  const help = new URL("exporting", entry("help_center_uri")).href;
  // The full note needs more than `ROOM` both ways: 400 by 200 px gets it, 400 by 100 px gets the
  // short link.
  const body =
    width > ROOM.width && height > ROOM.height
      ? `<p>${escapeHtml(t("unsupported/note"))}</p>${greyLink(help, t("unsupported/learn-more"))}`
      : greyLink(help, t("unsupported/short"));
  const look = {
    cornerRadius: "borderRadius" in block ? block.borderRadius : 0,
    fillColor: { r: 255, g: 243, b: 226, a: 1 },
    borderColor: { r: 255, g: 194, b: 109, a: 1 },
  };
  return box(block, body, look, context);
}

export function exportCard(block: EmbedBlock, href: string, context: ExportContext): string {
  const title = block.title ? `<p>${escapeHtml(block.title)}</p>` : "";
  // The link on the shape makes the whole box clickable, not just its words.
  const look = { fillColor: { r: 244, g: 244, b: 246, a: 1 }, border: false, link: { url: href } };
  // The visible text is the host alone, without path or query. `new URL` throws if `href` isn't an
  // absolute URL.
  return box(block, title + greyLink(href, new URL(href).hostname), look, context);
}
