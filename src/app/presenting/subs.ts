/*
 * Derives what the viewer and the player show. "viewer/slides" is the base: the disabled flag, the
 * resolved slides, the shown slide and the fonts all follow from it. Other subscriptions give
 * defaults for flags of the presenting state, or pass on values of features that register their
 * own subscriptions, after asking isRegistered.
 */
import { slideToShow } from "app/presenting/core";
import "app/presenting/db";
import { slideFontNames } from "app/slides/fonts/core";
import { resolveSlide } from "model/presentation/core";
import type { FontFamily } from "model/types";
import { isRegistered, regSub } from "store/subs";

regSub("viewer/slides", ({ read, select }) => {
  const entities = select((db) => db.document?.entities);
  const onScreen = select((db) => db.presenting?.slideOnScreen);
  return read("document/slide-ids").filter((id) => {
    const slide = entities?.[id];
    // With b hidden, a, b, c become a, c; while b is on the screen it stays in the list, so
    // stepping on from it still finds c. Ids without a slide entity drop out.
    return slide?.kind === "slide" && (slide.visibility !== "hidden" || id === onScreen);
  });
});

regSub("presenting/disabled", ({ read }) => read("viewer/slides").length === 0);

regSub("presenting/slides", ({ read, select }) => {
  const entities = select((db) => db.document?.entities) ?? {};
  const order = read("viewer/slides");
  // The empty array makes flatMap leave out a slide that cannot be resolved. The filtered order is
  // passed along so that numbering skips hidden slides.
  return order.flatMap((id) => resolveSlide(entities, id, order) ?? []);
});

regSub("presenting/shown-slide-id", ({ read }) =>
  slideToShow(read("editor/current-slide-id"), read("document/slide-ids"), read("viewer/slides")),
);

// The Set comes before the lookup, so a font used on ten slides is looked up once. Families that
// are unknown or not of type "custom" are left out.
regSub("presenting/uploaded-fonts", ({ read }) =>
  [...new Set(read("presenting/slides").flatMap(slideFontNames))]
    .map((name) => read("fonts/family", name))
    .filter((family): family is FontFamily => family?.type === "custom"),
);

regSub("presenting/speaker-view-wanted", ({ select }) => select((db) => db.presenting?.speakerViewWanted ?? false));
regSub("presenting/clip-wanted", ({ select }) => select((db) => db.presenting?.clipWanted ?? false));

regSub("presenting/reactions", ({ read }) =>
  isRegistered("comments/reactions") && !read("document/read-only") ? read("comments/reactions") : undefined,
);

// The person's own name stands in only while "share/sharer" is not registered; once it is, its
// undefined is passed on as it is.
regSub("presenting/sharer", ({ read }) =>
  isRegistered("share/sharer") ? read("share/sharer") : read("user/current")?.name,
);

regSub("presenting/location-name", ({ read }) => {
  const documentId = read("document/current-id");
  // A visitor's page knows no folders.
  const isFiled = documentId && read("workspace/current") && isRegistered("dashboard/document-location");
  return isFiled ? read("dashboard/document-location", documentId)?.name : undefined;
});

// Undefined means that nobody has chosen yet: the sidebar then starts open, the comments closed.
regSub("viewer/sidebar-open", ({ select }) => select((db) => db.presenting?.sidebarOpen ?? true));
regSub("viewer/comments-open", ({ select }) => select((db) => db.presenting?.commentsOpen ?? false));
regSub("viewer/playing", ({ select }) => select((db) => db.presenting?.viewerPlaying ?? false));
regSub("viewer/compact-layout", ({ read }) => read("window/size-class") === "phone");

// The permission alone is not enough: public mode turns commenting off even for somebody who has
// it.
regSub(
  "viewer/may-comment",
  ({ read, select }) => read("document/permissions").has("document:comment") && !select((db) => db.page.publicMode),
);

regSub("viewer/comment-count", ({ read }) =>
  read("viewer/may-comment") && isRegistered("comments/count") ? read("comments/count") : undefined,
);

regSub("viewer/subscribed", ({ read }) => {
  const documentId = read("document/current-id");
  return (
    documentId !== undefined && isRegistered("subscriptions/subscribed") && read("subscriptions/subscribed", documentId)
  );
});

regSub("viewer/template", ({ read }) => {
  if (!isRegistered("document/template") || !read("document/template")) return undefined;
  // Also false while "templates/published" is not registered, so a template reads as "unlisted"
  // until then.
  const isListed =
    isRegistered("templates/published") && read("templates/published", read("document/current-id") ?? "");
  return isListed ? "usable" : "unlisted";
});
