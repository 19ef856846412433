/*
 * Lets somebody see their camera and choose devices before joining a call. `openPreview` owns the
 * tracks and pushes each new state through `setState`; the dropdowns and the start button only
 * call back into it. The preview opens on mounting and closes on unmounting, and `start` hands its
 * tracks to `onStart`.
 */
import type { DeviceKind, LocalTracks } from "app/collaboration/live-collab/core";
import { t } from "app/collaboration/live-collab/texts";
import { CopyLiveLinkButton } from "components/collaboration/live-collab/copy-link";
import { NOT_LOADED, openPreview, type PreviewState } from "components/collaboration/live-collab/preview";
import { TrackVideo } from "components/collaboration/live-collab/video";
import { Button } from "components/kit/controls/button/views";
import { Select } from "components/kit/controls/list/select";
import { LoadingView } from "components/kit/display/spinner/views";
import { SvgIcon } from "components/kit/icon/views";
import { classes } from "headless/attributes";
import { isSafari } from "lib/navigator";
import type { DocumentId } from "model/types";
import { useEffect, useRef, useState } from "react";
import { dispatch } from "store/events";
import type { View } from "views";

interface Choice {
  /** Absent: off. */
  readonly deviceId?: string;
  readonly label: string;
}

interface DropdownProps {
  readonly kind: DeviceKind;
  readonly state: PreviewState;
  readonly onChange: (kind: DeviceKind, deviceId?: string) => void;
}

const DeviceDropdown: View<DropdownProps> = ({ kind, state, onChange }) => {
  const track = state[kind];
  // The choice without a `deviceId`. Picking it passes undefined to `onChange`, which stands for
  // switching this kind off.
  const off: Choice = { label: t(`call/no-${kind}`) };
  // Browsers leave labels empty until access is granted, so `||` puts in the general name.
  const devices = state[`${kind}Inputs`].map(({ deviceId, label }) => ({
    deviceId,
    label: label || t(`call/${kind}`),
  }));
  // Looks for the device the track really runs on. If it isn't listed, the first device stands in;
  // without a track, or with no devices listed, the result is undefined and "off" shows as
  // selected.
  const selected = track && (devices.find(({ deviceId }) => deviceId === track.getSettings().deviceId) ?? devices[0]);
  return (
    <fieldset className="device-select" aria-label={t(`call/${kind}`)}>
      <SvgIcon name={track ? kind : `no-${kind}`} />
      <Select<Choice>
        name={`${kind}-input-picker`}
        nested
        width={212}
        options={[off, ...devices]}
        selected={selected ?? off}
        id={({ deviceId }) => deviceId ?? "off"}
        label={({ label }) => label}
        onChange={({ deviceId }) => onChange(kind, deviceId)}
      />
    </fieldset>
  );
};

interface PickerProps {
  readonly documentId: DocumentId;
  readonly title: string;
  readonly startLabel: string;
  readonly onStart: (tracks: LocalTracks) => void;
}

/** Preview and choice of devices before a call. What is switched off is not handed over. */
export const DevicePicker: View<PickerProps> = ({ documentId, title, startLabel, onStart }) => {
  // Only `openPreview` sets this, so a choice shows once the preview has reported it, not at the
  // press.
  const [state, setState] = useState(NOT_LOADED);
  // The handle sits in a ref because only handlers use it; changing it needs no new render.
  const preview = useRef<ReturnType<typeof openPreview>>(undefined);
  const silence = useRef<HTMLAudioElement>(null);
  useEffect(() => {
    dispatch(["live-collab/prejoin-opened", documentId]);
    // Held in a local constant as well, so the cleanup closes the preview this run opened, even
    // after the ref has moved on to another document's.
    const opened = openPreview(setState);
    preview.current = opened;
    return () => {
      // The closing is announced only when `close()` returns true; otherwise the preview ends
      // without the event.
      if (opened.close()) dispatch(["live-collab/prejoin-closed"]);
    };
  }, [documentId]);

  // Playing comes first, while the click still counts. The audio element exists only in Safari and
  // once loaded, so elsewhere the ref is empty and only the handing over happens.
  function start(): void {
    // Safari lets a page make sound once a click has played something. There is nothing to hear, so failing is fine.
    silence.current?.play().catch(() => {});
    preview.current?.handOver(onStart);
  }

  const choose = (kind: DeviceKind, deviceId?: string) => preview.current?.choose(kind, deviceId);
  return (
    <>
      <h2 className="live-session-header">{title}</h2>
      <div className={classes("device-preview", state.audio && "audio-on")}>
        {!state.loaded && <LoadingView />}
        {state.loaded && (state.video ? <TrackVideo track={state.video} mirrored /> : <SvgIcon name="no-video" />)}
      </div>
      {state.problem && (
        <p className="device-problem secondary" role="alert">
          {state.problem}
        </p>
      )}
      <DeviceDropdown kind="video" state={state} onChange={choose} />
      <DeviceDropdown kind="audio" state={state} onChange={choose} />
      <div className="live-session-footer">
        <CopyLiveLinkButton documentId={documentId} />
        <Button className="action" testId="start-call" disabled={!state.loaded} onClick={start}>
          {startLabel}
        </Button>
      </div>
      {/* biome-ignore lint/a11y/useMediaCaption: it stays silent */}
      {state.loaded && isSafari() && <audio ref={silence} />}
    </>
  );
};
