/*
 * Shows the notes of the current slide, lets them be edited where `onSave` is given, and offers
 * their font size and width. NotesModule switches between preview and editor; the editor passes
 * its changes to a debounced save and holds the player on its slide from the first change until
 * the focus leaves. Size and width belong to the settings and are reported through
 * onSettingsChange; only the offset of a running drag is kept here, in place of the stored one.
 */
import { moduleShare, notesFontSize, type PresenterSettings } from "app/presenting/speaker-view/core";
import { t } from "app/presenting/texts";
import { lazyView } from "components/frame/page/pieces";
import { Button, IconButton } from "components/kit/controls/button/views";
import { Spinner } from "components/kit/display/spinner/views";
import { useDebouncedCallback } from "components/kit/hooks";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { useSlideIds } from "components/presenting/kept-slide";
import { useStayOnSlide } from "components/presenting/stay-on-slide";
import { usePresenter } from "components/presenting/studio/navigation";
import { RichText } from "components/slides/block/rich-text";
import { classes } from "headless/attributes";
import { clamp } from "lib/number";
import { isBlankHtml } from "model/rich-html";
import type { RichTextHtml, SlideId } from "model/types";
import { type KeyboardEvent, type PointerEvent, useRef, useState } from "react";
import { loadAreas } from "store/areas";
import type { Children, View } from "views";
import "components/text/notes/colours.css";

const SAVE_DELAY_MS = 500;
/** px that the notes, and what stands beside them, keep. */
const MIN_WIDTH = 160;
/**
 * px for each press. Other keys have no entry, by which the resizer knows that they are not its
 * own.
 */
const KEY_STEPS: Readonly<Record<string, number>> = { ArrowLeft: -24, ArrowRight: 24 };

type NotesSettings = Pick<PresenterSettings, "fontSize" | "notesWidthOffset">;
type Save = (slideId: SlideId, notes: RichTextHtml) => void;

const SpeakerNotesEditor = lazyView(
  async () => {
    // Both are fetched side by side, and the editor is handed out only when the store's area has
    // come too; if either fails, the whole promise does.
    const [{ SpeakerNotesEditor }] = await Promise.all([import("components/text/notes/views"), loadAreas(["text"])]);
    return SpeakerNotesEditor;
  },
  ({ failed }) => (failed ? <p role="alert">{t("speaker/editor-failed")}</p> : <Spinner />),
);

const NotesEditor: View<{ onSave: Save; onLeave: () => void }> = ({ onSave, onLeave }) => {
  const { id, notes } = usePresenter().slide;
  const save = useDebouncedCallback(onSave, SAVE_DELAY_MS);
  // Turns true with the first change, not when the editor opens: somebody who only looks doesn't
  // hold the slide.
  const [writing, setWriting] = useState(false);
  useStayOnSlide(writing);
  function leave(): boolean {
    onLeave();
    return true;
  }
  return (
    <div
      className={classes("studio-notes--editor-wrapper", isBlankHtml(notes) && "studio-notes--editor-wrapper__empty")}
    >
      <SpeakerNotesEditor
        autoFocus
        takesStrayKeys
        className="studio-notes--editor"
        slideId={id}
        content={notes}
        placeholder={t("speaker/notes-placeholder")}
        onChange={(html) => {
          // Repeating it while true changes nothing, so the hold is dispatched once for a whole
          // stretch of writing.
          setWriting(true);
          // The id travels with the text instead of being looked up when the save runs, up to 500
          // ms later, when another slide may be current.
          save(id, html);
        }}
        onBlur={() => {
          // The main window may leave the presentation, and the notes of no other can be saved then.
          save.flush();
          // Ends the hold on the slide, after the last text has been flushed.
          setWriting(false);
        }}
        keys={{ Escape: leave }}
      />
    </div>
  );
};

const NotesPreview: View<{ onEdit?: () => void }> = ({ onEdit }) => {
  const { slides, slide, goToSlide } = usePresenter();
  const slideIds = useSlideIds(slides);
  // Missing notes and notes whose HTML is blank are treated alike: a button that opens the editor,
  // or a disabled one when the notes are only read.
  if (!slide.notes || isBlankHtml(slide.notes)) {
    return (
      <button
        type="button"
        className="studio-notes--preview studio-notes--preview__empty"
        disabled={!onEdit}
        onClick={onEdit}
      >
        {t(onEdit ? "speaker/notes-placeholder" : "speaker/no-notes")}
      </button>
    );
  }
  // A slide link within the notes calls goToSlide, so it moves the presenter instead of leaving
  // the view.
  return (
    <RichText
      id="speaker-notes-container"
      className="studio-notes--preview"
      testId="studio-v2--module--notes-preview"
      html={slide.notes}
      context={{ slideIds, onSlideLinkClick: goToSlide }}
    />
  );
};

const FontSizeButton: View<{ larger?: boolean; size: number; onChange: (size: number) => void }> = (props) => {
  const { min, max, step } = notesFontSize;
  const word = props.larger ? "larger" : "smaller";
  // Held within the limits. If the largest size were 40 and the step 4, 38 would grow to 40, not
  // 42; at 40 the next size equals the present one, which disables the button.
  const next = clamp(props.size + (props.larger ? step : -step), min, max);
  const disabled = next === props.size;
  return (
    <Tooltip label={t(`speaker/${word}`)} theme="studio" disabled={disabled}>
      <IconButton
        name={`text-${word}-outline-medium`}
        aria-label={t(`speaker/${word}`)}
        disabled={disabled}
        onClick={() => props.onChange(next)}
      />
    </Tooltip>
  );
};

interface ResizerProps {
  /**
   * The part of the parent's width, from 0 to 1, that the module has at offset 0.
   */
  readonly share: number;
  /**
   * Undefined ends the drag, and the stored offset counts again.
   */
  readonly onMove: (offset: number | undefined) => void;
  /**
   * The offset to store: on release and for each arrow key, but not after a cancelled drag.
   */
  readonly onEnd: (offset: number) => void;
}

const Resizer: View<ResizerProps> = ({ share, onMove, onEnd }) => {
  // Set only from pointer down to release or cancel, so moves without a pressed pointer are
  // ignored.
  const start = useRef<{ x: number; offsetBy: (distance: number) => number }>(undefined);

  /** From the width that the module has now: a stored offset may not fit this window. */
  function measure(handle: HTMLElement) {
    // Relies on the nesting: the handle is a direct child of the module, and the module of the row
    // it shares.
    const module = handle.parentElement;
    // Read once for a whole drag. The module grows with the pointer, so measuring at each move
    // would count the distance twice.
    const [width, room] = [module?.offsetWidth ?? 0, module?.parentElement?.clientWidth ?? 0];
    // For a module of 400 px in 1000 px of room with share 0.5, 50 px to the right give 450 - 500
    // = -50. A distance of 700 is held at 1000 - 160 = 840, which gives 340.
    return (distance: number) => Math.round(clamp(width + distance, MIN_WIDTH, room - MIN_WIDTH) - room * share);
  }

  function finish(event: PointerEvent): void {
    // A cancelled pointer comes here too, but stores nothing: the width falls back to the stored
    // one.
    if (start.current && event.type === "pointerup") onEnd(start.current.offsetBy(event.clientX - start.current.x));
    start.current = undefined;
    onMove(undefined);
  }

  function keyDown(event: KeyboardEvent<HTMLElement>): void {
    const step = KEY_STEPS[event.key];
    if (!step) return;
    // Keeps the arrow from going on to the document, where it would turn the slide as well.
    event.stopPropagation();
    // Measured anew for each press, so that it starts from the width the last one left.
    onEnd(measure(event.currentTarget)(step));
  }

  return (
    <button
      type="button"
      className="studio-notes--resizer--wrapper"
      aria-label={t("speaker/resize-notes")}
      onPointerDown={(event) => {
        // With the focus it would keep the arrows, which the presenter needs for the slides.
        event.preventDefault();
        // Moves and the release now reach the handle even when the pointer has left it; without
        // this, a release elsewhere would leave the drag running.
        event.currentTarget.setPointerCapture(event.pointerId);
        start.current = { x: event.clientX, offsetBy: measure(event.currentTarget) };
      }}
      onPointerMove={({ clientX }) => start.current && onMove(start.current.offsetBy(clientX - start.current.x))}
      onPointerUp={finish}
      onPointerCancel={finish}
      onKeyDown={keyDown}
    >
      <span className="studio-notes--resizer" />
    </button>
  );
};

interface NotesProps {
  readonly settings: NotesSettings;
  readonly onSettingsChange: (changes: Partial<NotesSettings>) => void;
  /** For the slide they were typed for; 500 ms after the last key, at once when the view goes away. Absent: they are only read. */
  readonly onSave?: Save;
  readonly onEditingChange?: (editing: boolean) => void;
  readonly notice?: Children;
}

/** The current slide's notes; to be mounted anew for each slide. */
export const NotesModule: View<NotesProps> = ({ settings, onSettingsChange, onSave, onEditingChange, notice }) => {
  const share = moduleShare(usePresenter(), "speaker-notes");
  const [editing, setEditing] = useState(false);
  // Undefined except during a drag. 0 is a valid offset, which is why `??` and not `||` chooses
  // between this and the stored one.
  const [dragged, setDragged] = useState<number>();
  const { fontSize, notesWidthOffset } = settings;
  const sizing = { size: fontSize, onChange: (size: number) => onSettingsChange({ fontSize: size }) };
  // With nothing beside it the module takes the full width, ignores the stored offset and gets no
  // resizer.
  const alone = share === 1;

  // The button, the empty preview and the editor's Escape all come through here, so
  // `onEditingChange` hears of each change.
  function toggleEditing(): void {
    setEditing(!editing);
    onEditingChange?.(!editing);
  }

  // Uses the offset just as the resizer computes it: share 0.5 and -50 in a row of 1000 px give
  // 500 - 50 = 450 px.
  return (
    <section
      className={classes("module notes-module", alone && "alone")}
      data-test-id="studio-v2--module--notes"
      aria-label={t("speaker/module/speaker-notes")}
      style={{ flexBasis: alone ? "100%" : `calc(${share * 100}% + ${dragged ?? notesWidthOffset}px)` }}
    >
      <div className="studio-notes" style={{ fontSize }}>
        <div className="studio-notes--header">
          <div className="studio-notes--header--left">
            <FontSizeButton {...sizing} />
            <FontSizeButton {...sizing} larger />
          </div>
          {onSave && (
            <Button className={editing ? "action" : "transparent has-icon"} onClick={toggleEditing}>
              {!editing && <SvgIcon name="edit-outline-medium" />}
              {t(editing ? "speaker/done" : "player/edit")}
            </Button>
          )}
        </div>
        {notice}
        {editing && onSave ? (
          <NotesEditor onSave={onSave} onLeave={toggleEditing} />
        ) : (
          <NotesPreview onEdit={onSave && toggleEditing} />
        )}
      </div>
      {!alone && (
        <Resizer share={share} onMove={setDragged} onEnd={(offset) => onSettingsChange({ notesWidthOffset: offset })} />
      )}
    </section>
  );
};
