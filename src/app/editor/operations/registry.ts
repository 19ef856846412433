import type { FontFamily } from "model/types";

declare module "store/registry" {
  interface Effects {
    /** Sends the event once the family can be measured with, or has taken too long. */
    "editor/await-font": { readonly family: FontFamily; readonly event: AppEvent };
  }

  interface Alerts {
    /** It has left the library since it was offered. */
    "blocks/video-gone": {};
  }
}
