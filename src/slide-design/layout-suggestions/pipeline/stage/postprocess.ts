// What needs measuring: pictures are framed and texts are fitted.
import { isEqual } from "lib/equal";
import { aspect, rectToUnits } from "lib/geometry";
import type { ImageBlock } from "model/types";
import { bodyOf, isText } from "slide-design/blocks";
import { fitText } from "slide-design/layout-suggestions/pipeline/fit-text";
import { recolor } from "slide-design/layout-suggestions/pipeline/stage/colors";
import type {
  Candidate,
  Fill,
  ImageResult,
  PictureFn,
  PipelineItem,
  PipelineOptions,
} from "slide-design/layout-suggestions/types";

/** One that doesn't load keeps its place and is centred. */
async function frameImage({ id, url, frame, imageRatio }: ImageBlock, pictureFn: PictureFn): Promise<ImageResult> {
  // The frame is converted to units before its aspect is taken, and the picture function gets that
  // shape along with the address.
  const picture = await pictureFn(url, aspect(rectToUnits(frame)));
  // The spread comes last, so whatever the picture function returns overrides the old ratio and
  // the centre at 50/50. Spreading undefined adds nothing, which leaves these defaults standing.
  return { blockId: id, imageRatio, focalPoint: { x: 50, y: 50 }, ...picture };
}

function frameImages({ slide, transfer, imageFills }: Fill, pictureFn: PictureFn): Promise<readonly ImageResult[]> {
  // Ids are taken from the target side of each pair, because the filled slide is looked up by the
  // ids of the target's blocks.
  const moved = new Set(transfer.pairs.filter(({ panImage }) => panImage).map(({ target }) => target.id));
  const images = slide.children
    .filter((block) => block.type === "image")
    .filter(({ id }) => moved.has(id) || imageFills.has(id));
  // Results keep the order of the images, and one rejected call rejects the whole batch.
  return Promise.all(images.map((image) => frameImage(image, pictureFn)));
}

async function candidateOf(
  item: PipelineItem,
  fill: Fill,
  images: readonly ImageResult[],
  options: PipelineOptions,
): Promise<Candidate> {
  const { source, target } = item;
  // The same words in another style may need other room.
  const isOtherStyle = !isEqual(source.slide.theme, target.slide.theme);
  // A pair counts when its placed block is a text and either the themes differ or its body is not
  // the one the place had. Pairs without a placed block drop out.
  const texts = fill.transfer.pairs.flatMap(({ placed, target: place }) =>
    placed && isText(placed) && (isOtherStyle || bodyOf(placed) !== bodyOf(place)) ? placed : [],
  );
  // Flattens groupings into their items: one grouping of three and one of two give five columns.
  const columns = [...target.semantics.groups].flatMap((grouping) => [...grouping]);
  // The options are spread first so that the slide, reference and columns set here win over fields
  // of the same name.
  const textFitting = await fitText({ ...options, slide: fill.slide, referenceSlide: target.slide, columns }, texts);
  // Starts from the fitted slide, not from the fill's, or the changes made by the text fitting
  // would be lost.
  const children = textFitting.slide.children.map((block) => {
    const result = images.find(({ blockId }) => blockId === block.id);
    if (!result || block.type !== "image") return block;
    // At 1 a picture just covers its frame.
    return { ...block, imageRatio: result.imageRatio, focalPoint: result.focalPoint, scale: 1 };
  });
  return { fill, images, texts, textFitting, slide: recolor({ ...textFitting.slide, children }, item, fill.transfer) };
}

/** All pictures are waited for together. Texts are measured in the page, so one candidate after the other. */
export async function postprocess(
  items: readonly PipelineItem[],
  options: PipelineOptions,
): Promise<readonly PipelineItem[]> {
  const fills = items.flatMap((item) => item.fills ?? []);
  // Keyed by the fill object itself, so the loop below must look up the same objects and not
  // copies.
  const images = new Map(
    await Promise.all(fills.map(async (fill) => [fill, await frameImages(fill, options.pictureFn)] as const)),
  );
  const finished: PipelineItem[] = [];
  for (const item of items) {
    const candidates: Candidate[] = [];
    for (const fill of item.fills ?? [])
      candidates.push(await candidateOf(item, fill, images.get(fill) ?? [], options));
    // An item without fills passes through untouched, while one with an empty list of fills gets
    // an empty list of candidates.
    finished.push(item.fills ? { ...item, candidates } : item);
  }
  return finished;
}
