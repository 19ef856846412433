// The bar below each of the three screens.
import { t } from "app/media/clip/texts";
import { t as presentingText } from "app/presenting/texts";
import { useAlertsHeight } from "components/frame/alerts/views";
import { Button } from "components/kit/controls/button/views";
import { StudioButton } from "components/media/clip/button";
import { DeviceBar, RecordingMicrophone } from "components/media/clip/device-bar";
import { useCurrentClip } from "components/media/clip/hooks";
import {
  goToNextSlide,
  goToPreviousSlide,
  isBlocked,
  neighbour,
  newTake,
  showClip,
} from "components/media/clip/navigation";
import {
  beginCountdown,
  discardTake,
  pauseRecording,
  restartRecording,
  resumeRecording,
  saveTake,
  stopRecording,
} from "components/media/clip/recorder";
import { isIdle, type Screen, useStudio, useStudioState } from "components/media/clip/studio";
import { track } from "components/presenting/page";
import { usePresenter } from "components/presenting/studio/navigation";
import { NavControls, SettingsPopover, SettingsRow } from "components/presenting/studio/views";
import { classes } from "headless/attributes";
import { dispatch } from "store/events";
import type { View } from "views";

/**
 * Handed to the navigation and discard functions as the trigger; goToSlide passes it to tracking,
 * where it tells clicks from the keyboard's calls.
 */
const via = "button";
/**
 * Each pair holds a module key and its icon. The key also builds the row's id and its text key,
 * and is looked up in the presenter's modules, so it must be spelled the same in all of them.
 */
const optionalModules = [
  ["speaker-notes", "view-edit-speaker-notes-default"],
  ["next-slide", "view-edit-next-default"],
] as const;

/**
 * The switches keep no state of their own: checked is read from the presenter's modules, and a
 * change comes back through the store. Closing tracks the modules as an array copied from the set.
 */
const Settings: View = () => {
  const { modules } = usePresenter();
  return (
    <SettingsPopover
      onOpened={() => track("studio/settings-opened")}
      onClosed={() => track("studio/settings-closed", { modules: [...modules] })}
    >
      <div className="studio-v2--settings">
        {optionalModules.map(([module, icon]) => (
          <SettingsRow
            key={module}
            id={`studio-${module}`}
            title={presentingText(`speaker/module/${module}`)}
            icon={icon}
            checked={modules.has(module)}
            onChange={(on) => {
              // The module is taken out first and put back only when switched on, so modules
              // without a row here survive. With notes and next slide on, switching next slide off
              // leaves just the notes.
              const others = [...modules].filter((one) => one !== module);
              // A new set is sent instead of changing the current one, which the presenter's state
              // still holds.
              dispatch([
                "speaker-view/change-settings",
                "studio",
                { modules: new Set(on ? [...others, module] : others) },
              ]);
            }}
          />
        ))}
      </div>
    </SettingsPopover>
  );
};

/**
 * Both arrows depend on neighbour, which gives undefined at either end, while navigation is
 * blocked, and for a step back during a recording. So atStart can be true in the middle of the
 * deck. The total counts all slides, even in a review where the arrows move only among the take's
 * own.
 */
const Navigation: View<{ screen: Screen }> = ({ screen }) => {
  const studio = useStudio();
  const { index, slides } = usePresenter();
  // A slide that gets or loses its clip changes what is allowed.
  useCurrentClip();
  const idle = useStudioState(isIdle);
  const blocked = useStudioState(isBlocked);
  return (
    <NavControls
      hideTooltipsWhenDisabled
      current={index + 1}
      total={slides.length}
      editable={idle && !blocked && screen !== "review"}
      onlyAhead={!idle}
      atStart={useStudioState((state) => !neighbour(state, -1))}
      atEnd={useStudioState((state) => !neighbour(state, 1))}
      onPrevious={() => goToPreviousSlide(studio, via)}
      onNext={() => goToNextSlide(studio, via)}
    />
  );
};

/**
 * On a slide that already has a clip, recording is a detour: a button leads back to the clip, and
 * the record label speaks of another take. Recording can begin only in the init status, so the
 * button stays disabled in other idle statuses.
 */
const ReadyButtons: View = () => {
  const studio = useStudio();
  const hasClip = useCurrentClip() !== undefined;
  return (
    <>
      {hasClip && (
        <StudioButton
          icon="undo-arrow"
          label={t("studio/back-to-clip")}
          shortcut="Esc"
          onClick={() => showClip(studio)}
        />
      )}
      <StudioButton
        icon="record"
        className="action record-button"
        label={t(hasClip ? "studio/start-another" : "studio/start")}
        shortcut="Enter"
        disabled={useStudioState((state) => state.status !== "init")}
        onClick={() => beginCountdown(studio)}
      />
    </>
  );
};

/**
 * Shown on the recorder screen once a take is no longer idle. Restart and pause are locked while
 * it starts or stops, but stop stays usable during the start. While stopping, a busy button
 * without a click handler takes the place of stop, so a second click can't ask for it again.
 */
const RunningButtons: View = () => {
  const studio = useStudio();
  const status = useStudioState((state) => state.status);
  // One button serves both ways: this flag picks its label, its selected look and whether a click
  // resumes or pauses.
  const paused = status === "paused";
  const disabled = status === "starting" || status === "stopping";
  return (
    <>
      <StudioButton
        iconOnly
        icon="restart-record"
        className="dark restart-button"
        label={t("studio/restart")}
        shortcut="R"
        disabled={disabled}
        onClick={() => restartRecording(studio)}
      />
      <StudioButton
        iconOnly
        icon="pause-record"
        className={classes("dark pause-button", paused && "selected")}
        label={t(paused ? "studio/resume" : "studio/pause")}
        shortcut="Space"
        disabled={disabled}
        onClick={({ detail }) => {
          // The second half of a double click would record on.
          if (detail < 2) (paused ? resumeRecording : pauseRecording)(studio);
        }}
      />
      {status === "stopping" ? (
        <Button className="action medium record-button" aria-busy aria-label={t("studio/stopping")} />
      ) : (
        <StudioButton
          icon="stop-record"
          className="action record-button"
          label={t("studio/stop")}
          shortcut="Enter"
          onClick={() => stopRecording(studio)}
        />
      )}
    </>
  );
};

const Actions: View<{ screen: Screen }> = ({ screen }) => {
  const studio = useStudio();
  // Read before the returns below, because hooks must run in the same order on each render,
  // whichever screen is given.
  const idle = useStudioState(isIdle);
  // The recorder screen has two sets of buttons, and the idle check swaps them as soon as a
  // countdown begins or a take ends.
  if (screen === "recorder") return idle ? <ReadyButtons /> : <RunningButtons />;
  if (screen === "show")
    return <StudioButton icon="plus" label={t("studio/new-take")} shortcut="N" onClick={() => newTake(studio)} />;
  // Only the review screen gets this far, where the take is either discarded or saved.
  return (
    <>
      <StudioButton icon="trash" label={t("studio/discard")} shortcut="⌫" onClick={() => discardTake(studio, via)} />
      <StudioButton className="action" label={t("studio/save")} shortcut="Enter" onClick={() => saveTake(studio)} />
    </>
  );
};

/**
 * The device pickers disappear while a take runs, because choosing there can reopen the stream,
 * and openStream stops the old tracks first. RecordingMicrophone takes their place once the take
 * has started, also while paused, as it only listens to the stream. A review shows neither
 * settings nor pickers.
 */
export const StudioControls: View<{ screen: Screen }> = ({ screen }) => {
  const status = useStudioState((state) => state.status);
  return (
    <footer ref={useAlertsHeight()} className="speaker-view-footer">
      <div className="recorder-controls">
        {screen !== "review" && <Settings />}
        {screen !== "review" && isIdle({ status }) && <DeviceBar />}
        {(status === "started" || status === "paused") && <RecordingMicrophone />}
      </div>
      <Navigation screen={screen} />
      <div className="recorder-controls at-end">
        <Actions screen={screen} />
      </div>
    </footer>
  );
};
