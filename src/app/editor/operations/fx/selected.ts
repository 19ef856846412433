import { editorState } from "app/editor/db";
import { type SlideChild, selectedIn, storedSlide } from "app/editor/operations/edit";
import type { AppState } from "app/state";
import type { ResolvedSlide } from "model/types";
import type { EffectMap } from "store/effects";
import { type EventArgs, type EventId, regEventFx } from "store/events";

export interface Selected {
  readonly db: AppState;
  readonly slide: ResolvedSlide;
  /** As they lie on the slide, without previews. */
  readonly selected: readonly SlideChild[];
}

/** A handler for what is selected on the current slide. In the middle of a drag it would pull the ground away, so it rests. */
export function regSelectionEvent<Id extends EventId>(
  id: Id,
  handler: (context: Selected, ...args: EventArgs<Id>) => EffectMap | undefined,
): void {
  regEventFx(id, ({ db }, ...args) => {
    const slide = editorState(db)?.gesture ? undefined : storedSlide(db);
    return slide && handler({ db, slide, selected: selectedIn(db, slide) }, ...args);
  });
}
