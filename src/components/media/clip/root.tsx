/*
 * Opens the recording studio in a modal and ties it to devices, keyboard and document.
 * `StudioRoot` creates one studio object and passes it down by context; the views below read its
 * state and change it through functions that take the studio. `Content` derives screen and slide
 * from that state, and `Question` lies over it while something is asked. When the studio unmounts,
 * it is marked as closed before anything is stopped, because work that is still waiting checks
 * that mark.
 */
import { dropTake } from "app/media/clip/takes";
import { t } from "app/media/clip/texts";
import type { PresenterModule } from "app/presenting/speaker-view/core";
import { ConfirmationMask } from "components/frame/dialogs/views";
import { Modal } from "components/kit/overlays/modal/views";
import { type Action, actions, onEscape, studioKeys } from "components/media/clip/keys";
import { fetchMedia, refreshMedia, releaseStream } from "components/media/clip/media";
import { goToSlide } from "components/media/clip/navigation";
import { initRecorder, leaveDeletedSlide } from "components/media/clip/recorder";
import { StudioScreen } from "components/media/clip/screens";
import {
  createStudio,
  holdsUnkept,
  isIdle,
  type Screen,
  type Studio,
  StudioProvider,
  screenOf,
  useStudio,
  useStudioState,
} from "components/media/clip/studio";
import { useKeptIndex, useSlideIds } from "components/presenting/kept-slide";
import { NothingToShow } from "components/presenting/page";
import { useKeyboardShortcuts } from "components/presenting/player/hooks";
import { PresenterProvider } from "components/presenting/studio/navigation";
import { useSlideFonts } from "components/slides/font-picker/use-slide-fonts";
import { useAskBeforeLeaving } from "headless/leaving";
import { delay } from "lib/async/promise";
import { entry } from "lib/config";
import type { DocumentId, EditorId } from "model/types";
import { useEffect, useMemo, useState, useSyncExternalStore } from "react";
import { dispatch } from "store/events";
import { readSub } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";
import "components/presenting/speaker-view/styles.css";
import "./styles.css";

const PICKER_DELAY_MS = 100;

/** Somebody who hasn't chosen a device, or whose device is gone, is shown what there is. */
async function openDevices(studio: Studio): Promise<void> {
  const [unchosen] = await fetchMedia(studio);
  await delay(PICKER_DELAY_MS);
  // Two waits lie behind this line. The studio may have closed or a countdown may have begun, and
  // a picker would then be in the way. Even with several devices unchosen, one picker opens.
  if (unchosen && !studio.get().closed && isIdle(studio.get())) {
    dispatch(["popover/open", `studio/${unchosen}`, {}, { unasked: true }]);
  }
}

/** However the studio goes, camera and microphone are let go, and what wasn't kept is thrown away. */
function useDevices(studio: Studio): void {
  useEffect(() => {
    // The cleanup below sets `closed`, and React's strict mode runs an effect again with the same
    // studio, which has to open anew then.
    studio.change({ closed: false });
    void openDevices(studio);
    const refresh = () => void refreshMedia(studio);
    const listening = new AbortController();
    // The controller serves as the listener options because it has a `signal`; one `abort` removes
    // both listeners.
    navigator.mediaDevices.addEventListener("devicechange", refresh, listening);
    window.addEventListener("focus", refresh, listening);
    return () => {
      const { media, underReview } = studio.get();
      // Comes first, so that a `finish` still waiting for its video returns without adding a take
      // after the studio has gone.
      studio.change({ closed: true });
      listening.abort();
      // Halts the recorder before its stream is released, and takes the recording out of the state
      // so that its stop event leads to nothing.
      initRecorder(studio);
      releaseStream(media.stream);
      // `saveTake` clears `underReview`, so a kept take isn't dropped here.
      if (underReview) dropTake(underReview);
    };
  }, [studio]);
}

/** Also the browser and the page ask before they go with a take that nobody has kept. */
function useUnkeptGuard(studio: Studio): void {
  // The snapshot is a boolean, so this draws again when the answer flips and not with each change
  // of the playing time.
  const unkept = useSyncExternalStore(studio.watch, () => holdsUnkept(studio.get()));
  useEffect(() => dispatch(["clip/set-unkept", unkept]), [unkept]);
  useAskBeforeLeaving(unkept);
}

/**
 * True for a key that something else has handled already, or that is pressed within a popover, an
 * alert or a link.
 */
const isTaken = ({ target, defaultPrevented }: KeyboardEvent) =>
  defaultPrevented || (target as Element).closest(".popover, .alerts, a[href]") !== null;

function useStudioKeys(screen: Screen): void {
  const studio = useStudio();
  const asking = useStudioState((state) => state.question !== undefined);
  // A key that is held down repeats for going to the next or previous slide; other actions run
  // once, or playback would toggle on and off. While a question is open the shortcuts rest.
  useKeyboardShortcuts<Action>(
    document,
    studioKeys[screen],
    (action, { repeat }) => (!repeat || action === "next" || action === "previous") && actions[action](studio),
    { enabled: !asking, rests: isTaken },
  );
}

const Question: View = () => {
  const studio = useStudio();
  const question = useStudioState((state) => state.question);
  // The question is cleared before the callback runs. The other way round, a question that the
  // callback asks would be wiped out at once.
  const answer = (then?: () => void) => () => {
    studio.change({ question: undefined });
    then?.();
  };
  return (
    question && (
      <ConfirmationMask {...question} onConfirm={answer(question.confirm)} onCancel={answer(question.cancel)} />
    )
  );
};

const Content: View = () => {
  const studio = useStudio();
  const screen = useStudioState(screenOf);
  const slides = useSub("presenting/slides");
  const settings = useSub("speaker-view/settings", "studio");
  const index = useKeptIndex(
    useSlideIds(slides),
    useStudioState((state) => state.slideId),
  );
  const slide = slides[index];
  // A review shows the slide alone; on other screens the chosen modules join it. The set stays the
  // same object until screen or modules change.
  const modules = useMemo(
    () => new Set<PresenterModule>(["current-slide", ...(screen === "review" ? [] : settings.modules)]),
    [screen, settings.modules],
  );
  useStudioKeys(screen);
  useSlideFonts(useSub("presenting/uploaded-fonts"));
  // A slide that somebody deletes gives way to its neighbour.
  useEffect(() => slide && leaveDeletedSlide(studio, slide.id), [studio, slide]);

  // Stands after the hooks, since React needs the same hooks in every render, also when the last
  // slide is deleted.
  if (!slide) return <NothingToShow />;
  const presenter = { documentId: studio.documentId, slides, slide, index, modules, view: "studio" } as const;
  // Binds the studio to `goToSlide`, so that views which know just the presenter move the studio's
  // slide.
  return (
    <PresenterProvider value={{ ...presenter, goToSlide: (slideId, source) => goToSlide(studio, slideId, source) }}>
      <StudioScreen screen={screen} settings={settings} />
    </PresenterProvider>
  );
};

export const StudioRoot: View<{ documentId: DocumentId; editorId: EditorId }> = ({ documentId, editorId }) => {
  // The initializer runs once. The slide that is shown at opening is where the studio begins;
  // later changes of it, or of the two ids, make no new studio.
  const [studio] = useState(() => createStudio(documentId, editorId, readSub("presenting/shown-slide-id")));
  const title = useSub("document/title");
  useDevices(studio);
  useUnkeptGuard(studio);
  return (
    <StudioProvider value={studio}>
      <Modal
        open
        autoFocus
        noDismiss
        styled={false}
        containerClassName="recording-overlay-backdrop"
        className="recording-overlay-content"
        aria-label={t("studio/title")}
        onClose={() => onEscape(studio)}
      >
        <div className="studio-v2 speaker-view recording-overlay" data-theme="pro" data-override-shortcuts="*">
          {entry("desktop-app") && <header className="speaker-view-header">{title}</header>}
          <Content />
          <Question />
        </div>
      </Modal>
    </StudioProvider>
  );
};
