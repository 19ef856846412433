/*
 * Draws the speaker view: the modules that the settings turn on, the navigation and the keyboard
 * control. SpeakerView keeps the position with useNavigation and hands it, together with
 * goToSlide, to PresenterProvider, from which Layout and the modules read. Keys, buttons and
 * thumbnails send their moves back through goToSlide, which drops unknown or unchanged targets
 * before it moves, tells the parent and tracks. Settings take the way through the store: the panel
 * dispatches a change, and SpeakerView reads the result.
 */
import { type PresenterModule, type PresenterSettings, presenterModules } from "app/presenting/speaker-view/core";
import { slideViewProperties } from "app/presenting/speaker-view/report";
import { t } from "app/presenting/texts";
import { endMeasures } from "app/services/performance";
import type { IconName } from "components/kit/icon/types";
import { NothingToShow, track } from "components/presenting/page";
import { navigationKeys, useKeyboardShortcuts } from "components/presenting/player/hooks";
import { StatusPill } from "components/presenting/player/status-pill";
import { SlideGrid, SlideRow } from "components/presenting/speaker-view/slides";
import { PresenterProvider, useNavigation, usePresenter } from "components/presenting/studio/navigation";
import {
  Clock,
  CurrentSlideModule,
  NavControls,
  NextSlideModule,
  PresenterNotes,
  SettingsPopover,
  SettingsRow,
  StopwatchModule,
} from "components/presenting/studio/views";
import { useSlideFonts } from "components/slides/font-picker/use-slide-fonts";
import { listen } from "headless/listen";
import { useEventCallback } from "headless/refs";
import { useWindow } from "headless/window";
import { entry } from "lib/config";
import type { SlideId } from "model/types";
import { useEffect, useRef } from "react";
import { dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/**
 * A copy with Space added to the keys for the next slide; the shared navigationKeys stay
 * unchanged.
 */
const shortcuts = { ...navigationKeys, next: [...navigationKeys.next, " "] };

/**
 * The Record type demands an icon for each module, so a new module without one doesn't compile.
 */
const icons: Readonly<Record<PresenterModule, IconName>> = {
  "speaker-notes": "view-edit-speaker-notes-default",
  "current-slide": "view-edit-current-default",
  "next-slide": "view-edit-next-default",
  "slide-row": "view-edit-slide-row-default",
  "progress-line": "view-edit-progress-line-default",
  clock: "clock",
  stopwatch: "stopwatch-clock-outline",
};

/**
 * The second "speaker-view" is the key under which SpeakerView reads its settings.
 */
const changeSettings = (changes: Partial<PresenterSettings>) =>
  dispatchSync(["speaker-view/change-settings", "speaker-view", changes]);

const SettingsPanel: View = () => {
  const { modules } = usePresenter();
  // Makes a new set instead of changing the one in use. Filtering the full list keeps the order of
  // presenterModules, whatever the order of the clicks.
  const toggle = (module: PresenterModule, on: boolean) =>
    changeSettings({ modules: new Set(presenterModules.filter((one) => (one === module ? on : modules.has(one)))) });
  return (
    <div className="studio-v2--settings">
      {presenterModules.map((module) => (
        <SettingsRow
          key={module}
          id={`speaker-view-${module}`}
          testId={`speaker-view-v2--settings--${module}`}
          title={t(`speaker/module/${module}`)}
          icon={icons[module]}
          checked={modules.has(module)}
          onChange={(on) => toggle(module, on)}
        />
      ))}
    </div>
  );
};

/** ms */
const WRITING_PAUSE = 2000;

/** The notes go with their slide, also while somebody writes them: the blanks in the rest of the sentence turn no slide. */
function useSentenceEnd(document: Document): (event: Event) => boolean {
  // Time stamp of the last key that counted as text; -Infinity when no sentence is going on.
  const written = useRef(-Infinity);
  useEffect(() => {
    function keydown({ key, target, timeStamp }: KeyboardEvent): void {
      // A key belongs to the text when its target is editable, or when it comes less than 2000 ms
      // after the last such key. After one at 1000, a key at 2500 still counts wherever the focus
      // is; the next at 4600 doesn't, as 2100 ms have passed.
      const goesOn = (target as HTMLElement).isContentEditable || timeStamp - written.current < WRITING_PAUSE;
      // Named keys, such as ArrowRight, are longer than one character and don't prolong the
      // sentence.
      if (key.length === 1 && goesOn) written.current = timeStamp;
      if (key === "Escape") pointerdown();
    }
    // Also called for Escape: the sentence is over at once, and a blank outside an editable field
    // is no longer taken for text.
    function pointerdown(): void {
      written.current = -Infinity;
    }
    // In the capture phase the document comes before the elements inside it, so the stamp is set
    // even when one of them stops the key.
    return listen(document, { keydown, pointerdown }, { capture: true });
  }, [document]);
  // True just for the event that the listener above has counted as text; the shortcuts get this
  // test as `rests`.
  return ({ timeStamp }) => timeStamp === written.current;
}

const Layout: View<{ settings: PresenterSettings }> = ({ settings }) => {
  const { slides, index, modules, goToSlide } = usePresenter();
  const title = useSub("document/title");
  const follow = useSub("multipresenter/state");
  const goTo = (place: number, source: string) => goToSlide(slides[place]?.id ?? "", source);
  // `next` and `previous` may lie one outside the deck, such as 10 in a deck of 10 slides; goTo
  // allows for a place without a slide.
  const places = { next: index + 1, previous: index - 1, first: 0, last: slides.length - 1 };
  // The document that shows the view. Keys pressed in the popup don't reach the document of the
  // page that runs this code.
  const { document } = useWindow();
  const rests = useSentenceEnd(document);
  // An input needs Space for itself, to type or to toggle, so `next` does nothing there. The other
  // actions still turn the slide.
  const turn = (action: keyof typeof places, { target }: Event) => {
    if (action !== "next" || (target as Element).tagName !== "INPUT") goTo(places[action], "keyboard");
  };
  // Space stays with a button that the keyboard has reached.
  useKeyboardShortcuts(document, shortcuts, turn, { rests });

  // The progress line counts the current slide as done: index 4 of 10 gives 5 × 100 / 10 = 50%,
  // the last slide 100%.
  return (
    <div className="studio-v2 speaker-view" data-theme="pro">
      {entry("desktop-app") && (
        <header className="speaker-view-header">{`${title} — ${t("player/speaker-view")}`}</header>
      )}
      <div className="speaker-view-top">
        {modules.has("clock") && <Clock />}
        {/* Else the keys would seem to do nothing. */}
        {follow?.followed && <StatusPill {...follow} />}
        {modules.has("stopwatch") && <StopwatchModule />}
      </div>
      <div className="speaker-view-middle">
        {modules.has("speaker-notes") && <PresenterNotes settings={settings} />}
        {modules.has("current-slide") && <CurrentSlideModule />}
        {modules.has("next-slide") && <NextSlideModule onClick={() => goTo(places.next, "next-slide")} />}
      </div>
      {modules.has("slide-row") && <SlideRow />}
      <footer className="speaker-view-footer">
        {modules.has("progress-line") && (
          <div className="studio-v2--progress-line" style={{ width: `${((index + 1) * 100) / slides.length}%` }} />
        )}
        <SettingsPopover
          onOpened={() => track("speaker-view/settings-opened")}
          onClosed={() => track("speaker-view/settings-closed")}
        >
          <SettingsPanel />
        </SettingsPopover>
        <div data-test-id="speaker-view-v2--module--nav-controls">
          <NavControls
            editable
            hideTooltipsWhenDisabled
            current={index + 1}
            total={slides.length}
            onPrevious={() => goTo(places.previous, "nav-controls")}
            onNext={() => goTo(places.next, "nav-controls")}
          />
        </div>
        <SlideGrid />
      </footer>
    </div>
  );
};

export interface Place {
  /** Goes there when it changes, without reporting it. */
  readonly slideId?: SlideId;
  readonly onSlideChange?: (slideId: SlideId) => void;
}

/** Of the open document; in the second window, or as the page of the route "speaker-view". */
export const SpeakerView: View<Place> = ({ slideId, onSlideChange }) => {
  const documentId = useSub("document/current-id");
  const slides = useSub("presenting/slides");
  const settings = useSub("speaker-view/settings", "speaker-view");
  const [{ index, visited }, move] = useNavigation(slides, slideId);
  useSlideFonts(useSub("presenting/uploaded-fonts"));
  // Ends the measure that the popup's `open` started, once the view has been drawn for the first
  // time.
  useEffect(() => endMeasures("speaker-view-shown"), []);

  const goToSlide = useEventCallback((target: SlideId, source?: string) => {
    // A link may name a slide that the list leaves out, such as a skipped one; nothing moves then
    // and nothing is reported.
    const to = slides.findIndex(({ id }) => id === target);
    if (to < 0 || to === index) return;
    // The view moves by itself first. A parent that answers with the same id as `slideId` causes
    // no second move.
    move(target);
    onSlideChange?.(target);
    // `visited` is that of the last render and may lack the target, so a copy adds it. After A and
    // B, going on to C reports 3; going back to A reports 2.
    const seen = { documentId, slides, from: index, to, visited: new Set(visited).add(target).size, source };
    track("speaker-view/slide-viewed", slideViewProperties(seen, window));
  });

  // An empty deck has no slide at any index, while the modules rely on the provider's `slide`
  // being there.
  const slide = slides[index];
  if (!slide) return <NothingToShow />;
  return (
    <PresenterProvider
      value={{ view: "speaker-view", documentId, slides, slide, index, modules: settings.modules, goToSlide }}
    >
      <Layout settings={settings} />
    </PresenterProvider>
  );
};
