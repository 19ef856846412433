/*
 * Feeds the notes editor from the presenter's state and sends its changes to the store. The
 * current slide supplies the key, so moving to another slide mounts a fresh editor. Editing that
 * starts or stops is reported to a small hook, which remembers whether notes were being written
 * when the slide changed. If that slide is no longer in the deck, a focused warning goes to the
 * editor as its notice until it is closed, editing changes or another slide shows.
 */
import type { PresenterSettings } from "app/presenting/speaker-view/core";
import { t } from "app/presenting/texts";
import { Callout } from "components/kit/display/callout/views";
import { track } from "components/presenting/page";
import { usePresenter } from "components/presenting/studio/navigation";
import { NotesModule } from "components/presenting/studio/notes";
import { type KeyboardEvent, useState } from "react";
import { dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/** Tells whether the slide before went away while its notes were written. */
function useTakenSlide() {
  const { slides, slide } = usePresenter();
  const [{ shown, isWriting, isTaken }, setState] = useState({ shown: slide.id, isWriting: false, isTaken: false });
  // Setting state while rendering makes React run the component again at once, before its
  // children, so no outdated notice is painted.
  if (shown !== slide.id) {
    // A plain move does not count. Writing on b in a, b, c and landing on c gives true only if b
    // has left the list.
    const isGone = isWriting && slides.every(({ id }) => id !== shown);
    setState({ shown: slide.id, isWriting: false, isTaken: isGone });
  }
  // Either call clears the notice, so it serves both a change of editing and the closing of the
  // warning.
  return { isTaken, follow: (writes: boolean) => setState({ shown, isWriting: writes, isTaken: false }) };
}

/**
 * Kept outside the component so that its identity is stable; React calls a new ref function after
 * each render, which would take the focus again.
 */
const takeFocus = (element: HTMLElement | null) => element?.focus();

/** In the place of the field it gets the rest of the sentence, whose blanks would turn the slides before the audience. */
const TakenSlide: View<{ onClose: () => void }> = ({ onClose }) => {
  function keyDown(event: KeyboardEvent): void {
    // These keys return before the propagation stops, so they still reach handlers further up and
    // can turn slides.
    if (/^(Arrow|Page)/.test(event.key)) return;
    event.stopPropagation();
    if (event.key === "Escape") onClose();
    // Stopping propagation does not cancel the browser's own action, which for a blank is to
    // scroll.
    if (event.key === " ") event.preventDefault();
  }
  return (
    <div ref={takeFocus} role="alert" tabIndex={-1} className="studio-notes--taken" onKeyDown={keyDown}>
      <Callout variant="warning">{t("speaker/slide-taken")}</Callout>
    </div>
  );
};

/** The notes of the slide that shows, stored in the open document. */
export const PresenterNotes: View<{ settings: PresenterSettings }> = ({ settings }) => {
  const { view, slide } = usePresenter();
  // While this holds, the editor gets no save callback at all.
  const readOnly = useSub("document/read-only");
  const { isTaken, follow } = useTakenSlide();
  return (
    <NotesModule
      key={slide.id}
      settings={settings}
      onSettingsChange={(changes) => {
        dispatchSync(["speaker-view/change-settings", view, changes]);
        // Other settings are stored without being tracked.
        if (changes.fontSize) track(`${view}/notes-font-size-changed`, { fontSize: changes.fontSize });
      }}
      onSave={readOnly ? undefined : (slideId, notes) => dispatchSync(["speaker-notes/save", slideId, notes])}
      onEditingChange={(editing) => {
        follow(editing);
        track(`${view}/notes-editing-${editing ? "started" : "stopped"}`);
      }}
      notice={isTaken && <TakenSlide onClose={() => follow(false)} />}
    />
  );
};
