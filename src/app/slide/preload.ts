/*
 * Describes what can be loaded ahead: an image by its url, a video by its sources, each with a
 * priority.
 */
import type { VideoSource } from "app/entities/types";

export type PreloadPriority = "high" | "medium" | "low";

export type PreloadItem =
  | { readonly type: "image"; readonly url: string; readonly priority: PreloadPriority }
  | {
      readonly type: "video";
      readonly sources: readonly VideoSource[];
      readonly kind?: "poster";
      readonly priority: PreloadPriority;
    };
