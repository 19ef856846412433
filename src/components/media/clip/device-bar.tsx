/*
 * Shows the microphone, camera and resolution pickers, and a level indicator for a running take.
 * All of them read the studio's media state. A choice goes to selectDevice or selectResolution,
 * which reopen the stream where needed and write the outcome to that same state, so the pickers
 * follow what was really opened. Until media has loaded, or while there is a warning for the
 * device, a picker is disabled.
 */
import type { DeviceKind } from "app/collaboration/live-collab/core";
import { t } from "app/media/clip/texts";
import { Button } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { Item, NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { deviceKinds, resolutions, selectDevice, selectResolution } from "components/media/clip/media";
import { MicrophoneLevel } from "components/media/clip/microphone";
import { type Resolution, useStudio, useStudioState } from "components/media/clip/studio";
import { track } from "components/presenting/page";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Closed pickers point up and open ones down, in line with their popovers' top placement.
 */
const Arrow: View<{ down: boolean }> = ({ down }) => <SvgIcon name={down ? "arrow-down-small" : "arrow-up-small"} />;

const DevicePicker: View<{ kind: DeviceKind }> = ({ kind }) => {
  const studio = useStudio();
  const { stream, devices, selected, warnings, loaded } = useStudioState((state) => state.media);
  const warning = warnings[kind];
  const disabled = !loaded || warning !== undefined;
  // A device counts as ready only when the open stream's device was found in the list; otherwise
  // the button shows the crossed variant of the icon name, such as no-audio.
  const ready = !disabled && selected[kind] !== undefined;

  // Choosing the device that already delivers doesn't reopen the stream; selectDevice then just
  // remembers it.
  function choose(deviceId: string): void {
    track(`studio/${kind === "audio" ? "microphone" : "camera"}-changed`);
    void selectDevice(studio, kind, deviceId);
  }

  // Having seen the list is a choice too: it doesn't open by itself again.
  function confirm(): void {
    // Read afresh, because a choice made just before closing has already changed the state since
    // this render.
    const { media, closed } = studio.get();
    const deviceId = media.selected[kind];
    // After a choice of another device, openStream has already cleared the stream, so this check
    // keeps closing from sending a second request. With the stream still open, the call only
    // stores the device in use as the remembered one.
    if (deviceId && media.stream && !closed) void selectDevice(studio, kind, deviceId);
  }

  return (
    <div className="device-picker--wrapper">
      <NamedPopover
        name={`studio/${kind}`}
        vertical="top"
        maxWidth={360}
        closeOnClick
        disabled={disabled}
        onClose={confirm}
        trigger={({ active }) => (
          <Button
            className={["has-icon medium dark", active && "selected"]}
            disabled={disabled}
            aria-label={t(`studio/${kind}`)}
          >
            {ready && kind === "audio" ? (
              <MicrophoneLevel stream={stream} />
            ) : (
              <SvgIcon name={ready ? kind : `no-${kind}`} />
            )}
            <Arrow down={active || warning !== undefined} />
          </Button>
        )}
        content={devices[kind].map(({ deviceId, label }) => (
          <Item
            key={deviceId}
            title={label || t(`studio/${kind}`)}
            highlight={deviceId === selected[kind]}
            onClick={() => choose(deviceId)}
          />
        ))}
      />
      {warning && (
        <Tooltip
          title={t(`studio/${kind}`)}
          label={t(`studio/${warning}/${kind}`)}
          theme="studio-big-dark"
          placement="top"
        >
          <SvgIcon name="warning" size="small" className="warning" aria-label={t(`studio/${warning}/${kind}`)} />
        </Tooltip>
      )}
    </div>
  );
};

const ResolutionPicker: View = () => {
  const studio = useStudio();
  const { resolution, warnings, loaded } = useStudioState((state) => state.media);
  // Only the camera's warning counts here: a blocked microphone doesn't stop the resolution from
  // being changed.
  const disabled = !loaded || warnings.video !== undefined;
  return (
    <NamedPopover
      name="studio/resolution"
      vertical="top"
      closeOnClick
      disabled={disabled}
      trigger={({ active }) => (
        <Button
          className={["dark medium has-icon-right device-picker-button", active && "active"]}
          disabled={disabled}
          title={t("studio/resolution")}
        >
          {resolution}
          <Arrow down={active} />
        </Button>
      )}
      content={(Object.keys(resolutions) as Resolution[]).map((one) => (
        <Item
          key={one}
          title={one}
          highlight={one === resolution}
          onClick={() => one !== resolution && selectResolution(studio, one)}
        />
      ))}
    />
  );
};

/**
 * The resolution picker depends on a feature flag; the microphone comes before the camera because
 * deviceKinds lists audio first.
 */
export const DeviceBar: View = () => (
  <>
    {useSub("feature-flags/enabled", "recorder-video-quality") && <ResolutionPicker />}
    {deviceKinds.map((kind) => (
      <DevicePicker key={kind} kind={kind} />
    ))}
  </>
);

/**
 * Looks like a button but is an image without a click. The status is read when the silence is
 * reported, not when the timer began, so a take paused by then gets no notice.
 */
export const RecordingMicrophone: View = () => {
  const studio = useStudio();
  return (
    <span className="button dark medium icon-only recording-microphone" role="img" aria-label={t("studio/level")}>
      <MicrophoneLevel
        stream={useStudioState((state) => state.media.stream)}
        onSilence={() => studio.get().status === "started" && studio.change({ notice: "silence" })}
      />
    </span>
  );
};
