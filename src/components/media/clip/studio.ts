import type { DeviceKind } from "app/collaboration/live-collab/core";
import type { Confirmation } from "app/frame/dialogs/types";
import type { Take } from "app/media/clip/core";
import { heldTakes } from "app/media/clip/takes";
import type { Highlight } from "components/slides/block/types";
import type { Ticker } from "lib/async/ticker";
import { type Cell, createCell } from "lib/async/watchable";
import type { ClipEntity, ClipId, ClipSegment, DocumentId, EditorId, ResolvedSlide, SlideId } from "model/types";
import { createContext, useContext, useSyncExternalStore } from "react";
import { readSub } from "store/subs";

/** setup: no stream. init: ready. starting: counts down. */
export type RecorderStatus = "setup" | "init" | "starting" | "started" | "paused" | "stopping";
export type Resolution = "2160p" | "1440p" | "1080p" | "720p" | "480p";
export type Screen = "recorder" | "review" | "show";
export type Via = "button" | "keyboard";
export type Clip = ClipEntity | Take;

export interface MediaState {
  /** Absent: nothing can be recorded. */
  readonly stream?: MediaStream;
  readonly devices: Readonly<Record<DeviceKind, readonly MediaDeviceInfo[]>>;
  readonly selected: { readonly [Kind in DeviceKind]?: string };
  /** blocked: the person or the system refuses. */
  readonly warnings: { readonly [Kind in DeviceKind]?: "missing" | "blocked" };
  /** Has been asked for. */
  readonly loaded: boolean;
  readonly resolution: Resolution;
}

/** From the end of the countdown on. */
export interface Recording {
  readonly mediaRecorder: MediaRecorder;
  readonly video: Promise<Blob>;
  /** Stands still while paused, as the video does. */
  readonly ticker: Ticker;
  readonly segments: readonly ClipSegment[];
  readonly pausedAt?: number;
}

export interface StudioState {
  readonly slideId?: SlideId;
  /** Records, or plays what the slide has. */
  readonly mode: "new" | "show";
  readonly media: MediaState;
  readonly status: RecorderStatus;
  /** Of the take from its countdown on; it becomes the clip's. */
  readonly recordingId?: ClipId;
  readonly startSlideId?: SlideId;
  readonly recording?: Recording;
  readonly elapsedSeconds: number;
  readonly underReview?: ClipId;
  readonly playing: boolean;
  /** ms of the video. */
  readonly time: number;
  readonly highlight?: Highlight;
  readonly notice?: "silence" | "device-lost" | "slide-deleted" | "too-short";
  readonly question?: Confirmation & { readonly confirm: () => void; readonly cancel?: () => void };
  /** What was still under way finds that it is too late. */
  readonly closed?: boolean;
}

/** What recorder and views share, while the studio is open. */
export interface Studio extends Omit<Cell<StudioState>, "set"> {
  readonly documentId: DocumentId;
  readonly editorId: EditorId;
  change(changes: Partial<StudioState>): void;
}

export function createStudio(documentId: DocumentId, editorId: EditorId, slideId: SlideId | undefined): Studio {
  const { get, set, watch } = createCell<StudioState>({
    slideId,
    mode: currentClip(slideId) ? "show" : "new",
    media: { devices: { audio: [], video: [] }, selected: {}, warnings: {}, loaded: false, resolution: "720p" },
    status: "setup",
    elapsedSeconds: 0,
    playing: false,
    time: 0,
  });
  return { documentId, editorId, get, watch, change: (changes) => set({ ...get(), ...changes }) };
}

export const StudioProvider = createContext<Studio | undefined>(undefined);

export function useStudio(): Studio {
  const studio = useContext(StudioProvider);
  if (!studio) throw new Error("The studio's views must stand inside a StudioProvider.");
  return studio;
}

/** `pick` gives a part of the state as it is, or a plain value. */
export function useStudioState<Part>(pick: (state: StudioState) => Part): Part {
  const { watch, get } = useStudio();
  return useSyncExternalStore(watch, () => pick(get()));
}

export const screenOf = ({ underReview, mode }: StudioState): Screen =>
  underReview ? "review" : mode === "new" ? "recorder" : "show";

/** Nothing is being recorded, or about to be. */
export const isIdle = ({ status }: Pick<StudioState, "status">): boolean => status === "setup" || status === "init";

/** Closing would throw a take away. */
export const holdsUnkept = ({ recording, underReview }: StudioState): boolean =>
  recording !== undefined || underReview !== undefined;

/** Without skipped ones: nobody would hear what is said on them. */
export const studioSlides = (): readonly ResolvedSlide[] => readSub("presenting/slides");

export const heldTake = (id: ClipId | undefined): Take | undefined =>
  heldTakes.get().find(({ take }) => take.id === id)?.take;

/** A kept take that is still on its way to the slide, else the slide's own. */
export function currentClip(slideId: SlideId | undefined): Clip | undefined {
  const coming = heldTakes.get().find(({ slideIds }) => slideIds?.has(slideId ?? ""));
  return coming?.take ?? studioSlides().find(({ id }) => id === slideId)?.clip;
}
