import type { ClientId } from "api/ids";
import { FOLLOW_NOTICE, followNotice, type PresentUser } from "app/collaboration/presence/core";
import { presenceResources, putUpdates } from "app/collaboration/presence/manager";
import { type FollowState, isLedBy } from "app/presenting/core";
import { holdResources } from "lib/resource-proxy";
import type { DocumentId, SlideId } from "model/types";
import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { dispatch, dispatchSync } from "store/events";
import { getState } from "store/state";
import { readSub } from "store/subs";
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

/** The bar names a leader, but nobody else, and not while it is hidden. */
function sayFollowing(user: PresentUser, leader: ClientId | undefined): void {
  const barHidden = readSub("window/full-screen") || readSub("presenting/controls-hidden");
  const isNamed = user.clientId === leader && !barHidden;
  dispatch(isNamed ? ["alerts/close", FOLLOW_NOTICE] : followNotice("multipresenter/following", user));
}

/** Where nobody leads, whom the editor followed is followed here too, as soon as they present as well. */
function useFollowedInEditor(leader: ClientId | undefined): void {
  const { clientId = "" } = useSub("presence/followed-user") ?? {};
  const talkOf = useSub("presence/user", clientId)?.talkOf;
  const isPresenting = talkOf !== undefined && talkOf !== getState().sources.clientId;
  const joined = isPresenting && leader === undefined ? clientId : undefined;
  useLayoutEffect(() => {
    if (joined) dispatchSync(["multipresenter/follow", joined]);
  }, [joined]);
}

/** People who follow each other in a round would go after one another for ever: the latest wish ends the one before. */
function useLatestWish(documentId: DocumentId, user?: PresentUser): void {
  const lastFree = useRef<ClientId>(undefined);
  useEffect(() => {
    const { presence, sources } = getState();
    const isRound = isLedBy(sources.clientId, user, presence.documents[documentId]?.members ?? {});
    if (isRound && lastFree.current === user?.clientId) dispatch(["multipresenter/stop-following"]);
    lastFree.current = isRound ? undefined : user?.clientId;
  }, [documentId, user]);
}

/** Says whom this window begins to follow, and when that ends. */
function useFollowNotices(documentId: DocumentId, { leader, leading }: FollowState, user?: PresentUser): void {
  const last = useRef<PresentUser>(undefined);
  useEffect(() => {
    const presence = getState().presence.documents[documentId];
    // They are back with the connection, and then nothing has changed.
    if (!presence || presence.offline) return;
    const before = last.current;
    last.current = user;
    if (user?.clientId === before?.clientId) return;
    if (user) sayFollowing(user, leader);
    else if (leading) dispatch(["alerts/close", FOLLOW_NOTICE]);
    else if (before) {
      const left = !(before.clientId in presence.members);
      dispatch(followNotice(left ? "presence/followed-user-left" : "presence/stop-following", before));
    }
  }, [documentId, user, leader, leading]);
}

/** Tells the others each slide, and goes where the followed person is. Draws nothing. */
export const FollowLeader: View<FollowState & { documentId: DocumentId; slideId: SlideId }> = (props) => {
  const { documentId, slideId, leader, leading, followed } = props;
  const user = useSub("presence/user", followed ?? "");
  const theirs = user?.slideId;
  const held = useSub("multipresenter/slide-held");
  const reachable = useSub("viewer/slides").includes(theirs ?? "");

  useFollowedInEditor(leader);

  const present = usePresence(documentId);
  useEffect(() => {
    if (!present) return;
    const talkOf = followed ?? getState().sources.clientId;
    putUpdates({ scope: "document", id: documentId, updates: { slideId, timestamp: Date.now(), talkOf } });
  }, [present, documentId, slideId, followed]);

  useLatestWish(documentId, user);
  useFollowNotices(documentId, props, user);
  // Where this window has followed to. A key that leads away from there would else seem to do nothing.
  const reached = useRef<SlideId>(undefined);
  useLayoutEffect(() => {
    if (held || !user || !theirs || !reachable) return;
    if (theirs !== slideId) {
      dispatchSync(["viewer/go-to-slide", theirs]);
      if (reached.current === theirs) sayFollowing(user, leader);
    }
    reached.current = theirs;
  }, [held, user, leader, theirs, reachable, slideId]);

  // Else the lead would fall back to this window when the newer leader leaves.
  const overtaken = leader !== undefined && !leading;
  useEffect(() => {
    if (overtaken) dispatch(["multipresenter/stop-leading"]);
  }, [overtaken]);

  useEffect(() => () => dispatchSync(["multipresenter/leave", documentId]), [documentId]);
  return null;
};
