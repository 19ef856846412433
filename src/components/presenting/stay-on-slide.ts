import { useEffect } from "react";
import { dispatch } from "store/events";

/** Keeps the player on its slide: a leader who goes on would cut the text in two, or take the field away. */
export function useStayOnSlide(isWriting: boolean): void {
  useEffect(() => {
    if (!isWriting) return;
    dispatch(["multipresenter/hold-slide", true]);
    return () => dispatch(["multipresenter/hold-slide", false]);
  }, [isWriting]);
}
