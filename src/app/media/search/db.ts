import type { Found, MediaSearch, Question } from "app/media/search/core";
import type { BlockId, MediaSource } from "model/types";

export interface SearchState {
  readonly source: MediaSource;
  readonly query: string;
  readonly category?: string;
  /** The one question whose answer counts. */
  readonly asked?: Question;
  readonly failed?: Question;
  readonly found?: Found & { readonly query: string };
  /** What each source has given for the empty query. */
  readonly browsed: { readonly [Source in MediaSource]?: Found };
  readonly remembered: Readonly<Record<BlockId, Pick<MediaSearch, "source" | "query">>>;
}

export const noSearch: SearchState = { source: "unsplash", query: "", browsed: {}, remembered: {} };

declare module "app/state" {
  interface AppState {
    /** Absent: `noSearch`. */
    readonly mediaSearch?: SearchState;
  }
}
