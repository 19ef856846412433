/*
 * Mirrors a media element into React state and steers it. `update` and `seek` write to the state
 * first and then to the element, whose own events are merged back, so changes made elsewhere, such
 * as by the browser's controls, show too. When an element arrives it is set to the resting values
 * and listened to, and a given `startTime` is sought.
 */
import { listen } from "headless/listen";
import { useElementEffect } from "headless/refs";
import { logger } from "lib/logging";
import { useCallback, useState } from "react";
import type { RefObject } from "views";

export interface MediaState {
  readonly paused: boolean;
  readonly playbackRate: number;
  /** Seconds, as is duration. */
  readonly currentTime: number;
  readonly duration: number;
  /** 0..1 */
  readonly volume: number;
}

type Controls = Partial<Pick<MediaState, "paused" | "playbackRate" | "volume">>;

const log = logger("components/kit/hooks");
const AT_REST = { paused: true, playbackRate: 1, volume: 1 };

/** An audio or video element as state; update plays, pauses and sets rate and volume. */
export function useMediaElement(
  ref: RefObject<HTMLMediaElement>,
  { startTime }: { readonly startTime?: number } = {},
): {
  readonly state: MediaState;
  readonly update: (change: Controls) => void;
  readonly seek: (seconds: number) => void;
} {
  const [state, setState] = useState<MediaState>({ ...AT_REST, currentTime: 0, duration: 0 });
  const merge = useCallback((change: Partial<MediaState>) => setState((old) => ({ ...old, ...change })), []);

  const update = useCallback(
    (change: Controls) => {
      merge(change);
      // Without an element the state alone has changed.
      const media = ref.current;
      if (!media) return;
      if (change.playbackRate !== undefined) media.playbackRate = change.playbackRate;
      if (change.volume !== undefined) media.volume = change.volume;
      // An absent `paused` must neither play nor pause, hence the comparison with false below
      // rather than a plain negation.
      if (change.paused) media.pause();
      if (change.paused !== false) return;
      // The browser may refuse to play, for instance before the user has touched the page. The
      // state already says it plays, so it is corrected from the element.
      media.play().catch((error: unknown) => {
        log.info("The media didn't start", error);
        merge({ paused: media.paused || media.error !== null });
      });
    },
    [ref, merge],
  );

  const seek = useCallback(
    (currentTime: number) => {
      merge({ currentTime });
      if (ref.current) ref.current.currentTime = currentTime;
    },
    [ref, merge],
  );

  useElementEffect(
    ref,
    useCallback(
      (media: HTMLMediaElement) => {
        // The duration is NaN until the metadata has loaded, and counts as 0 so long.
        const copyDuration = () => merge({ duration: media.duration || 0 });
        copyDuration();
        update(AT_REST);
        return listen(media, {
          play: () => merge({ paused: false }),
          pause: () => merge({ paused: true }),
          volumechange: () => merge({ volume: media.volume }),
          timeupdate: () => merge({ currentTime: media.currentTime }),
          durationchange: copyDuration,
        });
      },
      [merge, update],
    ),
  );
  useElementEffect(
    ref,
    useCallback(() => {
      // Runs again for another `startTime`, so a changed value seeks in the same element.
      if (startTime !== undefined) seek(startTime);
      return undefined;
    }, [startTime, seek]),
  );

  return { state, update, seek };
}
