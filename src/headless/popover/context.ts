/*
 * Carries a popover's open state, its actions and the ids and refs of toggle and panel from the
 * root down to the parts.
 */
import { createContext, type RefObject, useContext } from "react";
import type { Ref } from "views";

export interface PopoverState {
  readonly isOpen: boolean;
  readonly open: () => void;
  /** focus: the element that gets the focus */
  readonly close: (focus?: Ref) => void;
}

interface Piece {
  readonly id: string;
  readonly ref: RefObject<HTMLElement | null>;
}

export interface PopoverParts extends PopoverState {
  readonly toggle: Piece;
  readonly panel: Piece;
}

/**
 * There is no default popover, so a part outside one throws in `usePopover` instead of silently
 * doing nothing.
 */
export const PopoverContext = createContext<PopoverParts | undefined>(undefined);

export function usePopover(): PopoverParts {
  const popover = useContext(PopoverContext);
  if (!popover) throw new Error("The parts of a popover must stand inside a Popover.");
  return popover;
}
