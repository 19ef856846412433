import type { DocumentId, ResolvedSlide } from "model/types";
import type { Suggestion } from "slide-design/layout-suggestions/types";

export interface ManagerInput {
  readonly sourceSlide: ResolvedSlide;
  /** All of the template's. */
  readonly targetSlides: readonly ResolvedSlide[];
  readonly templateId: DocumentId;
  /** The person is typing or dragging. */
  readonly skip?: boolean;
}

/** Ideas hold for `sourceSlide`: when the slide has changed since, a new run comes before one is applied. */
export interface SuggestionDelivery extends Pick<ManagerInput, "sourceSlide" | "templateId"> {
  readonly suggestions: readonly Suggestion[];
}
