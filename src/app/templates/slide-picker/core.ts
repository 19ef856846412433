import type { DocumentId, ResolvedSlide } from "model/types";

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
