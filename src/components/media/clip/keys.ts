/*
 * Ties each screen's keys to named actions, and those to the studio functions that the buttons
 * also use. Action is derived from the actions object, so the key table can't name one that
 * doesn't exist. Actions read the studio's status when they run, which lets one key serve two
 * purposes.
 */
import { goToNextSlide, goToPreviousSlide, newTake, showClip } from "components/media/clip/navigation";
import { togglePlayback } from "components/media/clip/playback";
import { requestClose } from "components/media/clip/questions";
import {
  beginCountdown,
  discardTake,
  pauseRecording,
  restartRecording,
  resumeRecording,
  saveTake,
  startRecording,
  stopRecording,
} from "components/media/clip/recorder";
import { currentClip, isIdle, type Screen, type Studio } from "components/media/clip/studio";
import { navigationKeys } from "components/presenting/player/hooks";

const via = "keyboard";
const { next, previous } = navigationKeys;

export type Action = keyof typeof actions;

/** Each screen's actions with their keys. Escape comes through the dialog. */
export const studioKeys: Readonly<Record<Screen, Partial<Record<Action, string | readonly string[]>>>> = {
  recorder: { next, previous, restart: ["r", "R"], "pause/resume": " ", "start/stop": "Enter" },
  review: { next, previous, save: "Enter", discard: ["Backspace", "Delete"], "pause/play": " " },
  show: { next, previous, "new-take": ["n", "N"], "pause/play": " " },
};

export const actions = {
  next: (studio) => goToNextSlide(studio, via),
  previous: (studio) => goToPreviousSlide(studio, via),
  // In the init status there is no take to restart, so the key begins the countdown just as Enter
  // does.
  restart: (studio) => (studio.get().status === "init" ? beginCountdown : restartRecording)(studio),
  "pause/resume": (studio) => (studio.get().status === "paused" ? resumeRecording : pauseRecording)(studio),
  "start/stop": (studio) => (studio.get().status === "init" ? beginCountdown : stopRecording)(studio),
  save: saveTake,
  discard: (studio) => discardTake(studio, via),
  "pause/play": (studio) => togglePlayback(studio, via),
  "new-take": newTake,
} satisfies Record<string, (studio: Studio) => void>;

export function onEscape(studio: Studio): void {
  const state = studio.get();
  // True only for an idle recorder opened on a slide that already has a clip, outside a review:
  // there Escape means going back to that clip.
  const replacesClip = isIdle(state) && state.mode === "new" && !state.underReview && currentClip(state.slideId);
  // The order matters: while a take is starting, Escape goes straight to startRecording, and only
  // when neither case applies does it ask to close the studio.
  if (state.status === "starting") startRecording(studio);
  else if (replacesClip) showClip(studio);
  else requestClose(studio, via);
}
