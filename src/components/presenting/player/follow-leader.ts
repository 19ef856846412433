import { putUpdates } from "app/collaboration/presence/manager";
import type { FollowState } from "app/presenting/core";
import type { DocumentId, SlideId } from "model/types";
import { useEffect, useLayoutEffect } from "react";
import { dispatch, dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/** Tells the others each slide, and goes where the followed person is. Draws nothing. */
export const FollowLeader: View<FollowState & { documentId: DocumentId; slideId: SlideId }> = (props) => {
  const { documentId, slideId, leader, leading, followed } = props;
  const theirs = useSub("presence/user", followed ?? "")?.slideId;
  const reachable = useSub("viewer/slides").includes(theirs ?? "");

  useEffect(() => {
    putUpdates({ scope: "document", id: documentId, updates: { slideId, timestamp: Date.now() } });
  }, [documentId, slideId]);

  useLayoutEffect(() => {
    if (theirs && reachable && theirs !== slideId) dispatchSync(["viewer/go-to-slide", theirs]);
  }, [theirs, reachable, slideId]);

  // Else the lead would fall back to this window when the newer leader leaves.
  const overtaken = leader !== undefined && !leading;
  useEffect(() => {
    if (overtaken) dispatch(["multipresenter/stop-leading"]);
  }, [overtaken]);

  useEffect(() => () => dispatchSync(["multipresenter/leave", documentId]), [documentId]);
  return null;
};
