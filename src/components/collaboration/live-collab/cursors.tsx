/*
 * Draws the call's cursors over the slide: an arrow with a name or camera picture for others, and
 * one's own camera without an arrow. `CursorsOverlay` mounts one `Cursor` for each client on the
 * current slide, and each subscribes to its own pointer, so a movement needn't render the rest.
 * Positions arrive as shares of the canvas width and are turned into pixels here; a camera without
 * a pointer gets a fallback place after a short wait.
 */
import type { ClientId } from "api/ids";
import { t } from "app/collaboration/live-collab/texts";
import { isOnCanvas } from "app/collaboration/presence/core";
import { TrackVideo } from "components/collaboration/live-collab/video";
import { SvgIcon } from "components/kit/icon/views";
import { classes } from "headless/attributes";
import { cssValue } from "lib/css";
import { clamp } from "lib/number";
import { slideHeight } from "model/slide-size";
import type { SlideId } from "model/types";
import { memo, useEffect, useMemo, useState } from "react";
import { useSub } from "store/views";
import type { Style, View } from "views";

type Position = readonly [x: number, y: number];

/** With more pointers than this, gliding from one report to the next would cost more than the rest together. */
const MAX_GLIDING = 5;
const FALLBACK_AFTER_MS = 2000;
/**
 * Twenty places, each 5% of the width from the next.
 */
const FALLBACK_PLACES = 20;
/** As long as the style sheet's animation. */
const PULSE_MS = 1500;
/**
 * Least and greatest size of a camera picture. At a twelfth of the canvas width, the limits are
 * met at 576 and 1152 px.
 */
const BUBBLE_PX = [48, 96] as const;
/** px for each letter of a name. */
const LETTER_WIDTH = 10;
const MAX_LABEL_WIDTH = 160;
/** px from the arrow's tip to the name or picture. */
const LABEL_OFFSET = [15, 17] as const;

/** Where somebody's camera waits along the top until they point. */
function useFallback(clientId: ClientId): Position | undefined {
  // The timer passes true to `setDue`. It starts on mounting, and the slide id is part of the
  // cursor's key, so a change of slide starts the wait again.
  const [isDue, setDue] = useState(false);
  useEffect(() => {
    const timer = setTimeout(setDue, FALLBACK_AFTER_MS, true);
    return () => clearTimeout(timer);
  }, []);
  // Depends on the id alone, so somebody's place is the same on each render and screen. For "ab":
  // 97 % 20 is 17, then (17 * 31 + 98) % 20 is 5, a quarter of the way along. Two ids can share a
  // place.
  const place = [...clientId].reduce((hash, sign) => (hash * 31 + sign.charCodeAt(0)) % FALLBACK_PLACES, 0);
  return isDue ? [place / FALLBACK_PLACES, 0.05] : undefined;
}

const Arrow: View = () => (
  <svg width="19" height="21" viewBox="0 0 19 21" aria-hidden="true">
    <path d="M1.5 1.5 17 8.6l-6.6 2.2-3 6.7z" />
  </svg>
);

const Cursor = memo<{ slideId: SlideId; clientId: ClientId; width: number }>(({ slideId, clientId, width }) => {
  const pointer = useSub("live-collab/cursor-position", slideId, clientId);
  const user = useSub("presence/user", clientId);
  const participant = useSub("live-collab/participant", clientId);
  const isLocal = useSub("live-collab/own-id") === clientId;
  const showsOthers = useSub("presence/show-collaborators");
  const fallback = useFallback(clientId);
  // The delay below is negative, which starts the animation partway through. It is drawn anew when
  // `speaking` changes, not with each pointer movement, which would make the pulse jump.
  const speaking = participant?.speaking;
  // Two who speak don't pulse in step.
  const pulseDelay = useMemo(() => (speaking ? `-${Math.floor(Math.random() * PULSE_MS)}ms` : undefined), [speaking]);

  const video = participant?.video;
  const position = pointer ?? fallback;
  // One's own pointer never gets an arrow. A pointer off the canvas gets none either, but still
  // places a camera picture, held at the edge.
  const points = !isLocal && pointer !== undefined && isOnCanvas(pointer);
  // Oneself shows only with a camera; others need `showsOthers` and either a camera or a pointer
  // on the canvas. This must stay below the hooks.
  if (!position || !(isLocal || showsOthers) || !(video || points)) return null;

  const name = user?.displayName || t("call/somebody");
  // Somebody who points without being in the call isn't marked as muted.
  const muted = participant !== undefined && !participant.audio;
  const base = width / 48;
  const bubble = clamp(Math.round(width / 12), ...BUBBLE_PX);
  // Estimated, not measured: at a width of 960, a muted "Anna" takes 10 * (4 + 1) = 50 by 30 px,
  // the icon counting as a letter. A camera there is 80 px square.
  const label = video
    ? [bubble, bubble]
    : [Math.min(LETTER_WIDTH * (name.length + Number(muted)), MAX_LABEL_WIDTH), 1.5 * base];
  // The name or picture stays on the slide, also where the arrow can't take it along.
  const [x = 0, y = 0] = position.map((share) => clamp(share, 0, 1) * width);
  // Gives the label's shift from the arrow's tip, kept a small margin inside the slide. At width
  // 960 with a camera at x 950, the wished 965 is held to 960 - 80 - 5 = 875, so dx is -75 and the
  // picture sits left of the tip.
  const [dx, dy] = [width, slideHeight(width)].map((room, axis) => {
    const at = axis === 0 ? x : y;
    return Math.round(clamp(at + (LABEL_OFFSET[axis] ?? 0), base / 4, room - (label[axis] ?? 0) - base / 4) - at);
  });
  const style = {
    translate: `${x}px ${y}px`,
    "--avatar-color": cssValue("color", user?.color),
    "--bubble": `${bubble}px`,
    "--animation-delay": pulseDelay,
  };
  return (
    <div
      className={classes(
        "live-collab-cursor",
        isLocal && "local",
        speaking && "speaking",
        muted && "muted",
        video && "video",
      )}
      data-test-id="live-cursor"
      style={style as Style}
    >
      {points && <Arrow />}
      <span style={{ translate: `${dx}px ${dy}px`, maxWidth: MAX_LABEL_WIDTH }}>
        {video ? <TrackVideo track={video} mirrored={isLocal} /> : <span className="truncate">{name}</span>}
        {muted && <SvgIcon name="no-audio" />}
      </span>
    </div>
  );
});

/** The others' pointers and cameras over the canvas. */
export const CursorsOverlay: View = () => {
  const slideId = useSub("editor/current-slide-id") ?? "";
  const { width } = useSub("canvas/size");
  // Up to five clients glide; a sixth takes the class, and so the gliding, from them all.
  const clientIds = useSub("live-collab/cursor-clients", slideId);
  return (
    <div
      className={classes("canvas-overlay live-collab-cursors", clientIds.length <= MAX_GLIDING && "gliding")}
      aria-hidden="true"
    >
      {clientIds.map((clientId) => (
        <Cursor key={slideId + clientId} slideId={slideId} clientId={clientId} width={width} />
      ))}
    </div>
  );
};
