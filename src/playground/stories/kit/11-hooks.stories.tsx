/*
 * Shows the shared hooks at work, mostly one small component to a hook, so that the state a hook
 * changes redraws just its own sample. Hooks that watch an element are joined to it by a ref,
 * either made here and passed in or returned by the hook, and that ref must sit on the element
 * being watched. The media page differs: it builds its own sound, gives it to an audio element
 * through an object URL, and drives that element through `state`, `update` and `seek`.
 */
import { Button, IconButton } from "components/kit/controls/button/views";
import { ActiveInput } from "components/kit/controls/input/views";
import {
  useDebouncedCallback,
  useFittedSize,
  useLocalStorageState,
  useMediaElement,
  useMouseIdle,
  useScrollState,
  useSwipe,
  useTextOverflow,
  useVisibleInContainer,
} from "components/kit/hooks";
import { useEscape, useFocusTrap } from "headless/focus";
import { ClickOutside } from "headless/views";
import { Row, States, StoryPage, StorySection } from "playground/playbook/layout";
import { addStory, registerStory } from "playground/playbook/story";
import { useReports } from "playground/stories/kit/samples";
import { useEffect, useRef, useState } from "react";
import type { View } from "views";

const Fitted: View = () => {
  // The zeros stand in until there is a measured size, so a render without one draws an empty tile
  // reading "0 × 0" instead of "NaN × NaN".
  const { ref, width = 0, height = 0 } = useFittedSize({ ratio: [16, 9] });
  return (
    <div ref={ref} className="story-box resizable">
      <div className="story-tile" style={{ width, height }}>
        {Math.round(width)} × {Math.round(height)}
      </div>
    </div>
  );
};

const Overflowing: View = () => {
  const text = useRef<HTMLParagraphElement>(null);
  // The ref must be on the paragraph with the "truncate" class, as that is the element whose text
  // gets cut. The answer is written in a separate element, so it stays readable when the text
  // isn't.
  const cut = useTextOverflow(text);
  return (
    <div className="story-box resizable">
      <div style={{ maxWidth: "100%" }}>
        <p ref={text} className="truncate">
          Night school for conductors, stewards and station masters
        </p>
        <strong>{cut ? "Cut off" : "Whole"}</strong>
      </div>
    </div>
  );
};

const Watched: View<{ number: number }> = ({ number }) => {
  // The selector has to match the class of the scrolling element in `Scrolling`; renaming it there
  // alone would leave this sample without its container.
  const [visible, ref] = useVisibleInContainer({ selector: ".story-scroller", padding: [0, 0] });
  return (
    <div ref={ref} className="story-box">
      Slide {number} is {visible ? "in view" : "out of sight"}
    </div>
  );
};

const Scrolling: View = () => {
  // `ref` and `onScroll` go on the same element, the one that scrolls. `scrolled` also keeps the
  // button disabled while there is nothing to go back from.
  const { scrolled, onScroll, ref, scrollToTop } = useScrollState();
  return (
    <div className="story-stack">
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls, also for the keyboard */}
      <div ref={ref} className="story-scroller story-stack" tabIndex={0} onScroll={onScroll}>
        {[1, 2, 3, 4, 5, 6].map((number) => (
          <Watched key={number} number={number} />
        ))}
      </div>
      <Button disabled={!scrolled} onClick={scrollToTop}>
        Back to the top
      </Button>
    </div>
  );
};

const Idle: View = () => {
  const area = useRef<HTMLDivElement>(null);
  return (
    <div ref={area} className="story-box">
      {useMouseIdle(area) ? "The pointer rests" : "The pointer moves"}
    </div>
  );
};

const Swiped: View = () => {
  const [last, setLast] = useState("Swipe or tap with a finger");
  // The touch action "none" on the element below stops the browser from taking a finger's movement
  // for its own panning or zooming, which would cut the swipe short.
  const ref = useSwipe({ onSwiped: (direction) => setLast(`Swiped ${direction}`), onTap: () => setLast("Tapped") });
  return (
    <div ref={ref} className="story-box" style={{ touchAction: "none" }}>
      {last}
    </div>
  );
};

const Stored: View = () => {
  // The default covers a browser with nothing stored yet. It isn't written by reading it: the
  // first press stores 1.
  const [count = 0, setCount] = useLocalStorageState<number>("playbook/story-count");
  return <Button onClick={() => setCount(count + 1)}>Pressed {count} times</Button>;
};

/**
 * The button that starts the trap lies outside `area` but inside `ClickOutside`, so pressing it
 * doesn't count as a click outside and release the trap at once. The two buttons in `area` can
 * take the focus only while the trap is on.
 */
const Trapped: View = () => {
  const area = useRef<HTMLDivElement>(null);
  const [enabled, setEnabled] = useState(false);
  const release = () => setEnabled(false);
  useFocusTrap(area, { enabled });
  // Both hooks run on each render, as React demands, and are switched by `enabled` rather than by
  // a condition around the call.
  useEscape(area, release, { enabled });
  return (
    <ClickOutside onClickOutside={release}>
      <Row>
        <Button onClick={() => setEnabled(true)}>Trap the focus</Button>
        <div ref={area} className="story-row">
          <Button disabled={!enabled}>Tab goes round</Button>
          <Button disabled={!enabled}>until Escape</Button>
        </div>
      </Row>
    </ClickOutside>
  );
};

addStory({ id: "hooks", section: "Headless" }, function HooksStory() {
  const { report, reports } = useReports();
  // The input passes its text, not the event, so a delayed call reports the value as it was typed.
  // Of a quick burst of changes, the last one is reported.
  const search = useDebouncedCallback(report("search"), 400);
  return (
    <StoryPage
      title="Hooks"
      description="They watch an element in the window that shows it, and let go when the view does."
    >
      <StorySection title="Size">
        <States
          width={280}
          of={{ "fitted to 16 : 9; drag the corner": <Fitted />, "text overflow": <Overflowing /> }}
        />
      </StorySection>
      <StorySection title="Scrolling">
        <States width={280} of={{ "visible in a container": <Scrolling /> }} />
      </StorySection>
      <StorySection title="Pointer">
        <States width={280} of={{ idle: <Idle />, swipe: <Swiped /> }} />
      </StorySection>
      <StorySection title="Focus">
        <Trapped />
      </StorySection>
      <StorySection title="State">
        <States
          width={280}
          of={{
            "kept in the browser, for all its windows": <Stored />,
            debounced: (
              <input
                className="input"
                aria-label="Search"
                placeholder="Type, then pause"
                onChange={(event) => search(event.target.value)}
              />
            ),
          }}
        />
        {reports}
      </StorySection>
    </StoryPage>
  );
});

/** Eight seconds of a soft tone, as a WAV file of 8-bit samples. */
function tone(): Blob {
  // Samples per second: 8 × 8000 gives 64,000 samples, and as many bytes.
  const rate = 8000;
  // 8-bit WAV samples are unsigned with silence at 128, so the wave swings between 116 and 140.
  // Storing them in a `Uint8Array` drops the fractions.
  const samples = Uint8Array.from(
    { length: 8 * rate },
    (_, at) => 128 + 12 * Math.sin((2 * Math.PI * 220 * at) / rate),
  );
  const numbers = (...values: number[]) => Uint32Array.from(values);
  // PCM and one channel, then the sample rate and the byte rate, then bytes per frame and bits per
  // sample. The two rates are equal because a frame is one byte. Together they fill the 16 bytes
  // announced before them.
  const format = [Uint16Array.of(1, 1), numbers(rate, rate), Uint16Array.of(1, 8)];
  // The first size counts what follows it: 4 bytes of "WAVE", 24 of the format chunk and 8 of the
  // data header make 36, plus the samples, so 64,036. The space after "fmt" belongs to the
  // four-letter chunk name.
  return new Blob(
    [
      "RIFF",
      numbers(36 + samples.length),
      "WAVEfmt ",
      numbers(16),
      ...format,
      "data",
      numbers(samples.length),
      samples,
    ],
    { type: "audio/wav" },
  );
}

registerStory("media-controls", function MediaStory() {
  const audio = useRef<HTMLAudioElement>(null);
  const { state, update, seek } = useMediaElement(audio);
  const [source, setSource] = useState<string>();
  useEffect(() => {
    // Made in an effect so that its cleanup can revoke the same URL; otherwise the blob would stay
    // in memory after the page is left. Until the state is set, the audio element has no source.
    const url = URL.createObjectURL(tone());
    setSource(url);
    return () => URL.revokeObjectURL(url);
  }, []);
  // Serves both preview and change, so the volume follows while it is being adjusted. The time
  // field seeks on change alone.
  const setVolume = (volume: number) => update({ volume });
  return (
    <StoryPage title="Media controls" description="An audio or video element as state.">
      <StorySection title="A soft tone">
        {/* biome-ignore lint/a11y/useMediaCaption: a tone has no words */}
        <audio ref={audio} src={source} />
        <States
          of={{
            play: (
              <IconButton
                name={state.paused ? "play-medium-outline" : "pause-medium-outline"}
                aria-label={state.paused ? "Play" : "Pause"}
                onClick={() => update({ paused: !state.paused })}
              />
            ),
            time: (
              <ActiveInput
                aria-label="Time"
                value={state.currentTime}
                max={state.duration}
                step={0.1}
                onChange={seek}
              />
            ),
            volume: (
              <ActiveInput
                aria-label="Volume"
                value={state.volume}
                max={1}
                step={0.05}
                onPreview={setVolume}
                onChange={setVolume}
              />
            ),
            speed: (
              <Button onClick={() => update({ playbackRate: 3 - state.playbackRate })}>{state.playbackRate} ×</Button>
            ),
          }}
        />
      </StorySection>
    </StoryPage>
  );
});
