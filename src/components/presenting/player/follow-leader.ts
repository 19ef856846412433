import { presenceResources, putUpdates } from "app/collaboration/presence/manager";
import type { FollowState } from "app/presenting/core";
import { holdResources } from "lib/resource-proxy";
import type { DocumentId, SlideId } from "model/types";
import { useEffect, useLayoutEffect, useState } from "react";
import { dispatch, dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const OWNER = "multipresenter";

/** A page that has just loaded opens the document before it knows of the flag, and so without presence. */
function usePresence(documentId: DocumentId): boolean {
  const [open, setOpen] = useState(false);
  useEffect(() => {
    // Where it fails, everybody presents alone.
    holdResources(OWNER, presenceResources({ documentId })).then(
      () => setOpen(true),
      () => undefined,
    );
    return () => void holdResources(OWNER, []);
  }, [documentId]);
  return open;
}

/** Tells the others each slide, and goes where the followed person is. Draws nothing. */
export const FollowLeader: View<FollowState & { documentId: DocumentId; slideId: SlideId }> = (props) => {
  const { documentId, slideId, leader, leading, followed } = props;
  const theirs = useSub("presence/user", followed ?? "")?.slideId;
  const reachable = useSub("viewer/slides").includes(theirs ?? "");

  const present = usePresence(documentId);
  useEffect(() => {
    if (present) putUpdates({ scope: "document", id: documentId, updates: { slideId, timestamp: Date.now() } });
  }, [present, documentId, slideId]);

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
