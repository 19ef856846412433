import type { PageContext } from "app/frame/page/core";
import type { FollowChoice } from "app/presenting/core";
import type { PresenterChoices, PresenterView } from "app/presenting/speaker-view/core";
import type { AppState } from "app/state";
import type { SlideId } from "model/types";

export interface PresentingState {
  /** true */
  readonly sidebarOpen?: boolean;
  readonly commentsOpen?: boolean;
  /** The viewer has given way to the player, at the same address. */
  readonly viewerPlaying?: boolean;
  /** The presenting page opens it as soon as it shows. */
  readonly speakerViewWanted?: boolean;
  /** It stays to be seen, also when a colleague skips it meanwhile. */
  readonly slideOnScreen?: SlideId;
  /** The player begins with the slide's recording. */
  readonly clipWanted?: boolean;
  /** The kind of page that the talk was started from. */
  readonly returnTo?: PageContext;
  readonly choice?: FollowChoice;
  /** Somebody writes about the slide shown: it stays until that is done, whoever leads. */
  readonly slideHeld?: boolean;
  /** What was chosen since the window opened; older choices are in the device's storage. */
  readonly settings?: { readonly [View in PresenterView]?: PresenterChoices };
}

declare module "app/state" {
  interface AppState {
    readonly presenting?: PresentingState;
  }
}

export function withPresenting(db: AppState, changes: PresentingState): AppState {
  return { ...db, presenting: { ...db.presenting, ...changes } };
}
