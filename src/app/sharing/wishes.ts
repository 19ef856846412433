/*
 * Keeps changes to links apart from the loaded links until their call has ended. A wish joins the
 * state together with the call, and the two subscriptions replay the wishes over the loaded data.
 * Once settled it leaves the list, and only a granted one is written into the data.
 */
import type { ManagedLink, ShareLink } from "api/endpoints";
import { outcome, type SharingCall } from "app/sharing/calls";
import { type LinkList, type ListName, sharingOf, type Wish, withList, withSharing } from "app/sharing/db";
import type { AppState } from "app/state";
import type { DocumentId } from "model/types";
import type { EffectMap } from "store/effects";
import { regEventDb } from "store/events";
import { regSub } from "store/subs";

function granting<Link extends ShareLink | ManagedLink>(links: readonly Link[], { id, change }: Wish): readonly Link[] {
  return links.flatMap((link) => {
    // The two kinds of link carry their id under different names.
    if (("linkId" in link ? link.linkId : link.shareLinkId) !== id) return link;
    // A wish without a change is a removal: flatMap drops the empty array.
    return change ? { ...link, ...change } : [];
  });
}

/** Shows the change at once, and takes it back if the call fails. */
export function wishing(
  db: AppState,
  list: ListName,
  documentId: DocumentId,
  wish: Wish,
  call: SharingCall,
): EffectMap {
  const settled = (granted: boolean) => ["sharing/wish-settled", { list, documentId, wish, granted }] as const;
  return {
    db: withSharing(db, { wishes: [...sharingOf(db).wishes, wish] }),
    "sharing/call": {
      name: call.name,
      send: async () => outcome(settled(true), ...(await call.send())),
      failed: outcome(settled(false), ...call.failed),
    },
  };
}

regEventDb("sharing/wish-settled", (db, { list, documentId, wish, granted }) => {
  const { wishes, [list]: lists } = sharingOf(db);
  const links = lists[documentId]?.data;
  // Compared by identity: the event must carry the very object that was added, as an equal copy
  // would leave the wish in place.
  const settled = withSharing(db, { wishes: wishes.filter((other) => other !== wish) });
  if (!granted || !links) return settled;
  const data = granting<ShareLink | ManagedLink>(links, wish) as LinkList<ListName>["data"];
  return withList(settled, list, documentId, { data });
});

function asWished<Name extends ListName>(list: LinkList<Name> | undefined, wishes: readonly Wish[]) {
  // Wishes of either list and any document are replayed in the order they were made; one whose id
  // matches no link changes nothing.
  return list?.data ? { ...list, data: wishes.reduce(granting, list.data) } : list;
}

const wishesOf = (db: AppState) => sharingOf(db).wishes;

regSub("share-link/links", ({ select }, documentId) =>
  asWished<"shareLinks">(
    select((db) => sharingOf(db).shareLinks[documentId]),
    select(wishesOf),
  ),
);

regSub("managed-link/links", ({ select }, documentId) =>
  asWished<"managedLinks">(
    select((db) => sharingOf(db).managedLinks[documentId]),
    select(wishesOf),
  ),
);
