/*
 * Holds the player's state and hands it to the stage, the controls and the keyboard. Place, screen
 * and playback are each kept by a hook that weighs the caller's props against the player's own
 * values; Player merges them into one state object and spreads that over its parts. The parts
 * never change anything themselves: they call the functions in that object, which update the state
 * here and tell the caller. The clip hook needs the place and the playback values, so it runs
 * after them.
 */
import { slideSegment } from "app/media/clip/core";
import { endMeasures } from "app/services/performance";
import { checkProps } from "app/services/specs/check-props";
import { useKeptIndex, useSlideIds } from "components/presenting/kept-slide";
import { Chrome } from "components/presenting/player/chrome";
import { useClipAutoNavigation } from "components/presenting/player/clip";
import { useElementFullscreen } from "components/presenting/player/fullscreen";
import { navigationKeys, useKeyboardShortcuts } from "components/presenting/player/hooks";
import { MobileChrome } from "components/presenting/player/mobile-chrome";
import { Stage } from "components/presenting/player/stage";
import type { NavigationSource, PlayerProps, PlayerState } from "components/presenting/player/types";
import type { Highlight } from "components/slides/block/types";
import { classes } from "headless/attributes";
import { useEventCallback } from "headless/refs";
import { useWindow } from "headless/window";
import type { SlideId } from "model/types";
import { useEffect, useImperativeHandle, useRef, useState } from "react";
import { useSub } from "store/views";
import type { RefObject, View } from "views";
import "./styles.css";

export type { PlayerProps } from "components/presenting/player/types";

/**
 * The names here are the actions that useKeys must supply; its Record type makes a missing one a
 * type error.
 */
const shortcuts = { ...navigationKeys, "next-or-toggle": " ", escape: "Escape" };

/** The caller's value when there is one, else the player's own; the caller hears of every wish. */
function useKept<Value, Rest extends readonly unknown[]>(
  given: Value | undefined,
  first: Value,
  onChange?: (value: Value, ...rest: Rest) => void,
) {
  // `first` counts only on mounting; a later change of it has no effect.
  const [own, setOwn] = useState(first);
  const change = useEventCallback((value: Value, ...rest: Rest) => {
    onChange?.(value, ...rest);
    // With paused given as true, a click reports false, yet the player stays paused until the
    // caller passes false.
    if (given === undefined) setOwn(value);
  });
  return [given ?? own, change] as const;
}

function usePlace({ slides, slideId: pushed, ...props }: PlayerProps) {
  const slideIds = useSlideIds(slides);
  // `pushed` is the last slideId seen from the caller, `own` the slide the player is on. Both are
  // needed to tell a new wish of the caller from an old one.
  const [place, setPlace] = useState<{ pushed?: SlideId; own?: SlideId }>({ pushed, own: pushed });
  const isNew = pushed !== place.pushed;
  // If the caller gave A and the person has moved to B, the prop is still A, so B stays. When the
  // caller then gives C, it differs from A and wins. A prop that becomes undefined leaves the
  // player where it is.
  const own = (isNew && pushed) || place.own;
  const index = useKeptIndex(slideIds, own);
  const slideId = slideIds[index] ?? "";
  // Set while rendering, so React renders again before the children see the old place. It must
  // settle: the next pass finds the same pushed and own values and sets nothing. It also records
  // the slide that took over when the former one has left the deck.
  if (isNew || own !== slideId) setPlace({ pushed, own: slideId });

  const [focus, setFocus] = useState<{ slideId: SlideId; highlight?: Highlight }>();
  // A highlight belongs to one slide. This drops it when the place changes without onSlideChange,
  // as by a new prop or a deleted slide.
  if (focus && focus.slideId !== slideId) setFocus(undefined);

  const onSlideChange = useEventCallback((target: SlideId | undefined, source?: NavigationSource) => {
    // At the ends, next and previous look up an index outside the list and get undefined, which
    // stops here; the caller hears nothing. Unknown ids stop here too.
    if (!target || !slideIds.includes(target)) return;
    setFocus(undefined);
    setPlace((before) => ({ ...before, own: target }));
    props.onSlideChange?.(target, source);
  });
  const onHighlightChange: PlayerState["onHighlightChange"] = useEventCallback((highlight, entity) => {
    props.onHighlightChange?.(highlight, entity);
    setFocus({ slideId, highlight });
  });
  return {
    index,
    slideId,
    onSlideChange,
    highlight: focus?.highlight,
    onHighlightChange,
    next: (source: NavigationSource) => onSlideChange(slideIds[index + 1], source),
    previous: (source: NavigationSource) => onSlideChange(slideIds[index - 1], source),
  };
}

/** Controls, full screen, and Escape, which takes back both. */
function useScreen(props: PlayerProps, container: RefObject) {
  const [controlsVisible, onControlsVisibleChange] = useKept(
    props.controlsVisible,
    true,
    props.onControlsVisibleChange,
  );
  // Reports a wish only when the controls are hidden, so the caller isn't told again of what is
  // already so.
  const showControls = () => controlsVisible || onControlsVisibleChange(true);
  const [own, requestOwn] = useElementFullscreen(container, () => {
    showControls();
    props.onEscape?.();
  });
  // The two fall back separately. Without either prop, the player's own element goes full screen.
  const fullscreen = props.fullscreen ?? own;
  const onFullscreenChange = props.onFullscreenChange ?? requestOwn;

  function onEscape(): void {
    // Returning here keeps props.onEscape from being called twice, since the callback given to
    // useElementFullscreen calls it too.
    if (own) {
      // Its end does the rest.
      requestOwn(false);
      return;
    }
    showControls();
    if (fullscreen) onFullscreenChange(false);
    props.onEscape?.();
  }
  // `own` goes out under another name because only the player's own full screen sets the class on
  // the container.
  return { controlsVisible, onControlsVisibleChange, fullscreen, onFullscreenChange, onEscape, fillsWindow: own };
}

function useKeys(state: PlayerState): void {
  const { slides, paused, next, previous, onSlideChange } = state;
  // Takes -1 for the last slide. On an empty deck the id is empty, and onSlideChange ignores it.
  const goTo = (index: number, source: NavigationSource) => onSlideChange(slides.at(index)?.id ?? "", source);
  // Space plays or pauses only when the slide has a part of the clip and the video element exists;
  // otherwise it goes on. Escape first puts a highlighted block back, and only the next press
  // leaves.
  const actions: Record<keyof typeof shortcuts, (event: KeyboardEvent) => unknown> = {
    next: () => next("keyboard-next"),
    previous: () => previous("keyboard-previous"),
    first: () => goTo(0, "keyboard-previous"),
    last: () => goTo(-1, "keyboard-next"),
    "next-or-toggle": () =>
      state.segment && state.videoRef.current
        ? state.onPausedChange(!paused, "keyboard")
        : next("keyboard-next-or-toggle"),
    // Held a little too long, it would end the talk after leaving full screen.
    escape: ({ repeat }) => repeat || (state.highlight ? state.onHighlightChange(undefined) : state.onEscape()),
  };
  useKeyboardShortcuts(useWindow().document, shortcuts, (action, event) => actions[action](event), {
    allowSpaceOnButtons: true,
  });
}

/** Plays a deck wherever one is played. */
export const Player: View<PlayerProps> = ({ ref, ...props }) => {
  const { slides, width, height, chromeMode = "default", onTimeUpdate } = props;
  const container = useRef<HTMLDivElement>(null);
  const phone = useSub("window/size-class") === "phone";
  const place = usePlace(props);
  const { fillsWindow, ...screen } = useScreen(props, container);
  // Without startsPlaying the negation gives true, so the player starts paused.
  const [paused, onPausedChange] = useKept(props.paused, !props.startsPlaying, props.onPausedChange);
  const [playbackRate, onPlaybackRateChange] = useKept(props.playbackRate, 1, props.onPlaybackRateChange);
  const slide = slides[place.index];
  const playback = { segment: slide && slideSegment(slide), paused, onPausedChange, playbackRate, onTimeUpdate };
  // On the last slide, or when somebody else leads, the end of the recording turns no slide.
  const clip = useClipAutoNavigation({
    ...place,
    ...playback,
    staysAtEnd: props.led || place.index === slides.length - 1,
  });
  // Later spreads win, so the filled values must come after the props, whose own entries may be
  // undefined.
  const state = { ...props, ...place, ...screen, ...playback, ...clip, onPlaybackRateChange, chromeMode, phone };
  void checkProps("player", state);

  useKeys(state);
  // Has no dependency list, so the handle is renewed after each render and a function gets the
  // current time: at 2000 ms, adding 5000 seeks to 7000.
  useImperativeHandle(ref, () => ({ seek: (to) => clip.seek(typeof to === "function" ? to(clip.elapsed) : to) }));
  useEffect(() => endMeasures("slide-shown"), []);

  // Tested before chromeMode "none", so a phone in full screen gets its own controls even then.
  // These are mounted whether or not controlsVisible is true, unlike the others.
  const phoneChrome = phone && (screen.fullscreen || chromeMode === "mobile");
  return (
    <div
      ref={container}
      className={classes("player-v2", phone && "player-v2-mobile", fillsWindow && "fills-window")}
      data-test-id="player"
      data-theme="pro"
      style={{ width, height }}
    >
      <Stage {...state} touchLayer={phoneChrome} />
      {phoneChrome ? (
        <MobileChrome {...state} />
      ) : (
        chromeMode !== "none" && state.controlsVisible && <Chrome {...state} />
      )}
    </div>
  );
};
