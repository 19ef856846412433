/*
 * Derives what the page shows of a call from the call's own state, the presence of others and the
 * route. The subscriptions build on each other: in-call answers whether this window is in a call,
 * and live status, live users, abandonment and cursor reporting all read it. Presence lists only
 * other windows, so wherever this one belongs in a result it is added from its own data, under the
 * id that own-id gives.
 */
import "app/collaboration/live-collab/db";
import type { ClientId } from "api/ids";
import type { CallMedia } from "app/collaboration/live-collab/core";
import type { PresentUser } from "app/collaboration/presence/core";
import { pageContext } from "app/frame/page/core";
import { entry } from "lib/config";
import { routeParam } from "lib/router";
import type { SlideId } from "model/types";
import { regSub } from "store/subs";

declare module "store/registry" {
  interface Subs {
    "live-collab/own-id": [[], ClientId];
    "live-collab/participant": [[clientId: ClientId], CallMedia | undefined];
    /** This window's own before anybody else's. */
    "live-collab/screen-share": [
      [],
      { readonly clientId: ClientId; readonly track: MediaStreamTrack; readonly mine: boolean } | undefined,
    ];
    /** In a call whose editor is no longer shown. */
    "live-collab/abandoned": [[], boolean];
    /** Who has pointed at the slide, or is on it with a camera; this window too. */
    "live-collab/cursor-clients": [[slideId: SlideId], readonly ClientId[]];
    "live-collab/cursor-position": [[slideId: SlideId, clientId: ClientId], PresentUser["cursor"]];
  }
}

/**
 * One shared object, so that the selection gives the same reference each time while there is no
 * call.
 */
const NOBODY = {};

regSub("live-collab/own-id", ({ select }) => select((db) => db.sources.clientId));

regSub("live-collab/call-state", ({ select }) => {
  // Only an explicit false for the platform rules calls out; a platform that the entry doesn't
  // list counts as available.
  if (entry("live-collab-available")[entry("platform")] === false) return "unavailable";
  // A call in another document reads as "left-call" here, just as no call does.
  return select(({ call, document }) => (call && call.documentId === document?.id ? call.state : "left-call"));
});

// Without a documentId the call's own id stands in for it, so a call in whichever document counts.
// Joining counts as being in.
regSub("live-collab/in-call", ({ select }, documentId) =>
  select(
    ({ call }) =>
      (call?.state === "joining" || call?.state === "joined") && (documentId ?? call.documentId) === call.documentId,
  ),
);

regSub("live-collab/live-status", ({ read }) =>
  read("live-collab/in-call", read("document/current-id")) ? "live" : "not-live",
);

regSub("live-collab/participants", ({ select }) => select((db) => db.call?.participants ?? NOBODY));
regSub("live-collab/participant", ({ select }, clientId) => select((db) => db.call?.participants[clientId]));

regSub("live-collab/live-users", ({ read }, documentId) => {
  const others = Object.values(read("presence/connected-users", documentId)).filter(({ live }) => live);
  const user = read("user/current");
  // False or undefined when nobody is signed in or this window isn't in the call, and then only
  // the others are listed.
  const self = user &&
    read("live-collab/in-call", documentId) && {
      clientId: read("live-collab/own-id"),
      userId: user.userId,
      editorId: read("workspace/current-editor-id") ?? "",
      displayName: user.name ?? "",
      picture: user.picture,
      color: "",
    };
  return Object.fromEntries([...others, ...(self ? [self] : [])].map((one) => [one.clientId, one]));
});

regSub("live-collab/screen-share", ({ read }) => {
  const self = read("live-collab/own-id");
  // An empty array drops out of flatMap, so participants without a screen track leave no entry.
  const shares = Object.entries(read("live-collab/participants")).flatMap(([clientId, { screen: track }]) =>
    track ? { clientId, track, mine: clientId === self } : [],
  );
  return shares.find(({ mine }) => mine) ?? shares[0];
});

// With a call in document A, an editor that shows B gives true, and so does a page that is no
// editor. A read-only document or a phone-sized window counts as no editor, even on A itself.
regSub("live-collab/abandoned", ({ read }) => {
  const route = read("page/shown-route");
  const showsEditor =
    pageContext(route) === "editor" && !read("document/read-only") && read("window/size-class") !== "phone";
  // A link joins while its page is still on the way.
  const isSettled = route !== undefined && route === read("router/current-route");
  return (
    isSettled &&
    read("live-collab/in-call") &&
    !(showsEditor && read("live-collab/in-call", routeParam(route, "documentId")))
  );
});

// Cursors matter once somebody could see them: in a call, or with another window on the document.
regSub("live-collab/cursors-reported", ({ read }) => {
  const others = read("presence/connected-users", read("document/current-id") ?? "");
  return read("live-collab/in-call") || Object.keys(others).length > 0;
});

regSub("live-collab/cursor-clients", ({ read, select }, slideId) => {
  const participants = read("live-collab/participants");
  const self = read("live-collab/own-id");
  // The slide may have no presence yet, hence the empty fallback. A camera counts even before its
  // owner has pointed.
  const others = Object.values(select((db) => db.presence.slides[slideId]?.members) ?? {})
    .filter(({ clientId, cursor }) => cursor || participants[clientId]?.video)
    .map(({ clientId }) => clientId);
  return participants[self]?.video ? [...others, self] : others;
});

regSub("live-collab/cursor-position", ({ select }, slideId, clientId) =>
  select(({ presence, sources }) => {
    // This window's cursor is in localData, as members holds only other windows.
    const slide = presence.slides[slideId];
    return (clientId === sources.clientId ? slide?.localData : slide?.members[clientId])?.cursor;
  }),
);
