import type { ModalId } from "app/frame/modal/core";
import { useEffect } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";

/** For a modal about the open presentation: it doesn't outlast that, or the right to see it. */
export function useClosingWithDocument(id: ModalId, isAllowed: boolean): void {
  const subject = useSub("document/current-id");
  useEffect(() => {
    if (subject && isAllowed) return () => dispatch(["modal/close", id]);
  }, [id, subject, isAllowed]);
}
