// Playing a slide's part of a recording.
import { clipSegment, type Segment } from "app/media/clip/core";
import { clipVideoUrl } from "app/media/clip/fx";
import { neighbour, showSlide } from "components/media/clip/navigation";
import {
  type Clip,
  currentClip,
  heldTake,
  type Studio,
  type StudioState,
  screenOf,
  useStudio,
  useStudioState,
  type Via,
} from "components/media/clip/studio";
import { track } from "components/presenting/page";
import type { ClipPlayback } from "components/slides/block/clip/types";
import { useEventCallback } from "headless/refs";
import { logger } from "lib/logging";
import { SECOND } from "lib/time";
import type { ClipId, SlideId } from "model/types";
import { useEffect, useMemo, useState } from "react";

const log = logger("components/media/clip/playback");
/** A video that is so near to a slide's start has flowed into it, and goes on without a jump. */
const FLOW_MS = 250;

const playedClip = (state: StudioState) => heldTake(state.underReview) ?? currentClip(state.slideId);

export function partOf(clip: Clip | undefined, slideId: SlideId | undefined): Segment {
  return (clip && clipSegment(clip, slideId ?? "")) ?? { start: 0, duration: clip?.camera.duration ?? 0 };
}

/** ms of the whole video. */
export function seek(studio: Studio, time: number): void {
  const video = document.querySelector<HTMLVideoElement>(".recording-stage .current video#narrative-video");
  if (video) video.currentTime = time / SECOND;
  studio.change({ time });
}

export function togglePlayback(studio: Studio, via: Via): void {
  const state = studio.get();
  const properties = { clipId: playedClip(state)?.id, trigger: via, screen: screenOf(state) };
  track(state.playing ? "studio/playback-paused" : "studio/playback-started", properties);
  studio.change({ playing: !state.playing });
}

/** On to the next slide where the recording goes on there; else it waits at the start of this one. */
function endPart(studio: Studio, ended: boolean): void {
  const state = studio.get();
  const clip = playedClip(state);
  const next = neighbour(state, 1);
  if (!ended && next && playedClip({ ...state, slideId: next })?.id === clip?.id) showSlide(studio, next);
  else {
    studio.change({ playing: false });
    seek(studio, partOf(clip, state.slideId).start);
  }
}

/** It stays with the bytes on this device when the take's upload ends, so that playing isn't interrupted. */
function useSource(clip: Clip | undefined): string | undefined {
  const [source, setSource] = useState<{ readonly id: ClipId; readonly url: string }>();
  const open = useEventCallback((id: ClipId | undefined) => {
    if (!clip || !id) return;
    const { camera } = clip;
    if (camera.mediaKind === "local") {
      const url = URL.createObjectURL(camera.blob);
      setSource({ id, url });
      return () => URL.revokeObjectURL(url);
    }
    let wanted = true;
    clipVideoUrl({ camera }).then(
      (url) => wanted && setSource({ id, url }),
      (error) => {
        log.warn("A recording could not be opened", error);
        // An address that leads nowhere has the block say that its video is missing.
        if (wanted) setSource({ id, url: "data:," });
      },
    );
    return () => {
      wanted = false;
    };
  });
  useEffect(() => open(clip?.id), [open, clip?.id]);
  return source?.id === clip?.id ? source?.url : undefined;
}

/** Where the video has to jump: always for another recording, and for another slide unless it is there already. */
function useSeekTarget(clip: Clip | undefined, slideId: SlideId): number | undefined {
  const studio = useStudio();
  const { start } = partOf(clip, slideId);
  const [known, setKnown] = useState({ clipId: clip?.id, slideId, target: start as number | undefined });
  if (known.clipId === clip?.id && known.slideId === slideId) return known.target;
  const flows = known.clipId === clip?.id && Math.abs(studio.get().time - start) <= FLOW_MS;
  const target = flows ? undefined : start;
  setKnown({ clipId: clip?.id, slideId, target });
  return target;
}

export function useTakePlayback(clip: Clip | undefined, slideId: SlideId): ClipPlayback | undefined {
  const studio = useStudio();
  const src = useSource(clip);
  const seekTo = useSeekTarget(clip, slideId);
  const playing = useStudioState((state) => state.playing);
  useEffect(() => {
    if (seekTo !== undefined) studio.change({ time: seekTo });
  }, [studio, seekTo]);

  return useMemo(() => {
    if (!clip) return undefined;
    const { start, duration } = partOf(clip, slideId);
    const follow = (now: boolean) => () => now !== studio.get().playing && togglePlayback(studio, "button");
    return {
      clip,
      src: src ?? "",
      seekTo,
      videoKey: "camera",
      status: playing ? "playing" : "paused",
      onPlay: follow(true),
      onPause: follow(false),
      onEnded: () => endPart(studio, true),
      onTimeUpdate(time) {
        studio.change({ time });
        if (studio.get().playing && time >= start + duration) endPart(studio, false);
      },
    };
  }, [studio, clip, slideId, src, seekTo, playing]);
}
