import type { ExportContext } from "app/import-export/pptx-exporter/context";
import {
  clickAction,
  effects,
  emu,
  identity,
  pixelSize,
  presetGeometry,
  shadowEffect,
  transform,
  WHOLE,
} from "app/import-export/pptx-exporter/drawing";
import { exportCard, exportUnsupported } from "app/import-export/pptx-exporter/stand-ins";
import { el, wrap } from "app/import-export/pptx-exporter/xml";
import { isKnownSticker, stickerUrl } from "app/slides/block/sticker/core";
import { isVectorImage, mediaAddress } from "lib/media";
import { clamp } from "lib/number";
import { imageCropRect } from "model/block/image";
import { readLink } from "model/links";
import type { EmbedBlock, ImageBlock, StickerBlock, VideoBlock } from "model/types";

/**
 * Without the type, blocks of other kinds can pass as images once they have a url.
 */
type Picture = Omit<ImageBlock, "type">;

/** The shares of the whole picture that are cut away on each side. */
function cropOf(block: Picture, imageRatio: number) {
  const { width, height } = pixelSize(block.frame);
  const frame = { xStart: 0, xEnd: width, yStart: 0, yEnd: height };
  // The whole picture's place relative to the frame, so left and top are negative where it juts
  // out. In a frame 100 wide, a left of -50 and a width of 200 cut a quarter off either side.
  const [left, top, across, down] = imageCropRect({ ...block, imageRatio, frame });
  // A picture of no size gives 0 / 0, which counts as no crop.
  const share = (length: number, whole: number) => (length / whole) * WHOLE || 0;
  return {
    l: share(-left, across),
    t: share(-top, down),
    r: share(across + left - width, across),
    b: share(down + top - height, down),
  };
}

/** An image without a picture is a place to drop one, and is left out. */
export async function exportPicture(block: Picture, context: ExportContext): Promise<string | undefined> {
  const url = mediaAddress(block.url);
  if (!url) return undefined;
  const { filter, overlayColor, overlayOpacity, imageRatio, removeBackground, blur = 0, opacity = 1 } = block;
  const { width, height } = pixelSize(block.frame);
  // Drawn at twice the shown size to stay sharp, within limits: a frame of 400 by 300 at scale 1
  // gives 800, one of 50 by 50 is raised to 256.
  const vector = isVectorImage(url) && {
    fillColor: block.fillColor,
    vectorSize: Math.round(clamp(2 * Math.max(width, height) * (block.scale ?? 1), 256, 2400)),
  };
  // Holds only what changes the file's pixels. Equal requests share one stored file, so adding
  // opacity or blur here would store copies for nothing.
  const request = { url, filter, overlayColor, overlayOpacity, imageRatio, removeBackground, ...vector };
  const { path, ratio } = await context.picture(request);
  // A borderRadius of exactly 1 gives an ellipse; other values give a plain rectangle.
  return wrap(
    "p:pic",
    wrap(
      "p:nvPicPr",
      identity("Picture", context, !vector && clickAction(block.link, context)),
      wrap("p:cNvPicPr", el("a:picLocks", { noChangeAspect: true })),
      el("p:nvPr"),
    ),
    wrap(
      "p:blipFill",
      el(
        "a:blip",
        { "r:embed": context.part.refer("image", path) },
        opacity < 1 && el("a:alphaModFix", { amt: Math.max(opacity, 0) * WHOLE }),
      ),
      el("a:srcRect", cropOf(block, imageRatio || ratio)),
      wrap("a:stretch", el("a:fillRect")),
    ),
    wrap(
      "p:spPr",
      transform(block),
      presetGeometry(block.borderRadius === 1 ? "ellipse" : "rect"),
      effects(blur > 0 && el("a:blur", { rad: emu(blur), grow: true }), shadowEffect(block.shadow)),
    ),
  );
}

export async function exportSticker(block: StickerBlock, context: ExportContext): Promise<string | undefined> {
  const { stickerCategory, stickerName } = block;
  if (!isKnownSticker(stickerCategory, stickerName)) return exportUnsupported(block, context);
  return exportPicture({ ...block, url: stickerUrl(stickerCategory, stickerName, { preview: true }) }, context);
}

/** As its still picture. */
export async function exportVideo(block: VideoBlock, context: ExportContext): Promise<string | undefined> {
  const url = await context.posterUrl(block.sources);
  return url ? exportPicture({ ...block, url }, context) : exportUnsupported(block, context);
}

/** As a link to its page: its picture, or else its title. Many sites don't let a page read their pictures. */
export async function exportEmbed(block: EmbedBlock, context: ExportContext): Promise<string | undefined> {
  const page = readLink(block.url);
  if (page?.kind !== "url") return exportUnsupported(block, context);
  // The page replaces the block's link, so a click on the picture opens it.
  const linked = { ...block, url: block.thumbnails?.[0]?.href ?? "", link: { url: page.href } };
  // A picture that can't be read isn't counted as an error: the card takes over, as it does when
  // there is no picture.
  const picture = await exportPicture(linked, context).catch(() => undefined);
  return picture ?? exportCard(block, page.href, context);
}
