import { groupBy } from "lib/collections";
import { defaultTheme } from "model/theme/core";
import type { DocumentId, ResolvedSlide, SlideId } from "model/types";

export interface PickedSlide {
  /** Layouts: in the presentation's style already. */
  readonly slide: ResolvedSlide;
  /** In its list. */
  readonly index: number;
  /** Absent: a layout. */
  readonly templateId?: DocumentId;
}

export interface SlidePickerState {
  readonly tab: "templates" | "layouts";
  /** Whose templates are listed without the flag "key-layouts". */
  readonly collection: "workspace" | "gallery";
  /** The one whose slides are shown. */
  readonly templateId?: DocumentId;
  readonly focusedIndex: number;
  readonly keyboardNavigation: boolean;
  /** Under the pressed pointer: what a drag out of the picker carries. */
  readonly pressedSlide?: PickedSlide;
}

/** In the style that most of the slides have; of two as frequent, the one that comes later. */
export function emptySlideFor(slides: readonly ResolvedSlide[], id: SlideId): ResolvedSlide {
  const byStyle = [...groupBy(slides, ({ theme }) => theme.id).values()];
  const theme = byStyle.toSorted((a, b) => a.length - b.length).at(-1)?.[0]?.theme ?? defaultTheme;
  return { id, kind: "slide", children: [], theme, index: -1 };
}

/** Each once, by name. */
export function layoutCategories(layouts: readonly ResolvedSlide[]): readonly string[] {
  return [...new Set(layouts.flatMap(({ layout }) => layout?.group ?? []))].sort();
}
