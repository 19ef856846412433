import type { AppState } from "app/state";
import { play } from "lib/media/dom";
import { resolveSlide } from "model/presentation/core";
import type { BlockId, SlideId } from "model/types";
import { type EffectMap, regFx } from "store/effects";

/** Each gets one step: a video that the browser refuses to play must not hold the reader back. */
const stepped = new WeakSet<HTMLVideoElement>();

/** Only where slides are viewed; on the canvas nothing plays by a step. */
function waitingVideo(blockId: BlockId): HTMLVideoElement | undefined {
  const video = document.querySelector<HTMLVideoElement>(
    `.slide-layer.current #${CSS.escape(`block-${blockId}`)} video`,
  );
  return video?.paused && video.played.length === 0 && !stepped.has(video) ? video : undefined;
}

regFx("viewer/play-video", (blockId) => {
  const video = waitingVideo(blockId);
  if (!video) return;
  stepped.add(video);
  play(video);
});

/** Plays the slide's next video that waits for it, in place of leaving the slide; nothing: there is none. */
export function runMediaStep({ document }: AppState, slideId: SlideId): EffectMap | undefined {
  const slide = document && resolveSlide(document.entities, slideId);
  const blockId = slide?.children
    .flatMap((child) => (child.kind === "group" ? child.children : child))
    .find((block) => block.type === "video" && !block.autoplay && waitingVideo(block.id))?.id;
  return blockId ? { "viewer/play-video": blockId, "analytics/track": ["media/stepped", { blockId }] } : undefined;
}
