/*
 * Hands a slider's state, direction and track from the slider to the parts inside it. The context
 * starts out undefined, which is how useSliderParts notices a missing slider and throws.
 */
import { createContext, type RefObject, useContext } from "react";

export interface SliderState {
  readonly value: number;
  /** 0..100 */
  readonly percent: number;
  /**
   * Set only with trackHover, while the pointer hovers without dragging.
   */
  readonly hoverValue?: number;
  readonly increment: (by?: number) => void;
  readonly decrement: (by?: number) => void;
  readonly set: (value: number) => void;
}

interface SliderParts {
  readonly state: SliderState;
  readonly vertical: boolean;
  readonly track: RefObject<HTMLElement | null>;
}

export const SliderContext = createContext<SliderParts | undefined>(undefined);

export function useSliderParts(): SliderParts {
  const slider = useContext(SliderContext);
  if (!slider) throw new Error("The parts of a slider must stand inside a Slider.");
  return slider;
}

/** For the parts inside. */
export function useSlider(): SliderState {
  return useSliderParts().state;
}
