// What the studio asks before something is lost.
import { chooseTake, dropTake } from "app/media/clip/takes";
import { t } from "app/media/clip/texts";
import { discardTake, pauseRecording, resumeRecording } from "components/media/clip/recorder";
import {
  type Clip,
  heldTake,
  holdsUnkept,
  type Studio,
  type StudioState,
  type Via,
} from "components/media/clip/studio";
import { entitiesOfKind } from "model/entities/read";
import type { SlideId } from "model/types";
import { dispatch } from "store/events";
import { getState } from "store/state";

/**
 * Stops playback and puts the question into the studio state; its `confirm` and `cancel` run from
 * there once it is answered.
 */
function ask(studio: Studio, question: NonNullable<StudioState["question"]>): void {
  studio.change({ question: { ...question, confirmClassName: "error" }, playing: false });
}

/** Kept takes aren't lost by closing, and aren't asked about. */
export function requestClose(studio: Studio, via: Via): void {
  // Read before the recording is paused below, so that `cancel` resumes one that was running and
  // leaves one that was already paused as it is.
  const { status, recording } = studio.get();
  const close = () => dispatch(["clip/close-studio", { via: via === "keyboard" ? via : "click" }]);
  if (!holdsUnkept(studio.get())) {
    close();
    return;
  }
  pauseRecording(studio);
  ask(studio, {
    message: t("studio/close-question"),
    comment: t(recording ? "studio/close-recording" : "studio/close-review"),
    confirmLabel: t("studio/close-confirm"),
    confirm() {
      // Clears the take under review before the studio goes, so the cleanup on unmounting finds
      // nothing more to drop. Without such a take it does nothing.
      discardTake(studio, via, "close");
      close();
    },
    cancel: () => status === "started" && resumeRecording(studio),
  });
}

/** Nothing: the slide shows none. */
export function selectClip(studio: Studio, slideId: SlideId, clip?: Clip): void {
  const take = heldTake(clip?.id);
  // For a clip that isn't a held take this passes undefined, and the event below carries the
  // choice instead.
  chooseTake(take?.id, [slideId]);
  if (!take) dispatch(["clip/select-clip", slideId, clip?.id]);
  studio.change({ mode: clip ? "show" : "new", playing: false });
}

export function deleteClip(studio: Studio, { id }: Clip): void {
  // Settles the wording when the question opens; `confirm` looks the take up again, because the
  // answer can come much later.
  const isHeld = heldTake(id) !== undefined;
  const slides = entitiesOfKind(getState().document?.entities ?? {}, "slide");
  // Counts the slides that list this clip, for the comment on a clip that isn't held.
  const count = slides.filter(({ clips }) => clips?.includes(id)).length;
  ask(studio, {
    message: t(isHeld ? "studio/delete-take-question" : "studio/delete-clip-question"),
    comment: isHeld ? t("studio/delete-take-comment") : t("studio/delete-clip-comment", { count }),
    confirmLabel: t("studio/delete-confirm"),
    // Its upload may end while the question is open.
    confirm: () => (heldTake(id) ? dropTake(id) : dispatch(["clip/delete-clip", id])),
  });
}

export function removeClip(studio: Studio, slideId: SlideId): void {
  ask(studio, {
    message: t("studio/remove-question"),
    comment: t("studio/remove-comment"),
    confirmLabel: t("studio/remove-confirm"),
    confirm() {
      // The slide may show a held take or a clip of the document, so both choices are cleared.
      chooseTake(undefined, [slideId]);
      dispatch(["clip/remove-slide-clip", slideId]);
    },
  });
}
