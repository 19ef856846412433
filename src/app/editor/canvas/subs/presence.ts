// Other people on the slide.
import type { PresentUser } from "app/collaboration/presence/core";
import { boundsOfAll } from "app/editor/canvas/scene";
import { holderOf, placedIn } from "app/editor/canvas/shown";
import { drawnSlide } from "app/editor/canvas/subs/drawing";
import { blocksIn } from "app/editor/operations/edit";
import { groupBy } from "lib/collections";
import { scalePoint } from "lib/geometry";
import { regSub } from "store/subs";

/** Without what changes with every move of their pointer. */
const lookOf = ({ cursor: _cursor, transient: _transient, viewport: _viewport, ...user }: PresentUser): PresentUser =>
  user;

regSub("presence/slide-joined", ({ select }, slideId) =>
  select(({ presence, document }) => slideId in presence.slides && (document?.id ?? "") in presence.documents),
);

// Works on the drawn slide, so the boxes go along with what others are dragging.
regSub("presence/slide-selections", ({ read, select }, documentId, slideId) => {
  const background = select((db) => drawnSlide(db)?.backgroundImage);
  const find = (id: string) =>
    placedIn(
      select((db) => holderOf(drawnSlide(db), id)),
      id,
    );
  const chosen = Object.values(read("presence/slide-members", documentId, slideId)).flatMap((member) => {
    const ids = new Set([...(member.blockSelection ?? []), ...(member.groupSelection ?? [])]);
    // The background image gets no box, and an id that isn't found is skipped. A member left with
    // nothing falls out below.
    const children = [...ids].flatMap((id) => (id === background ? [] : (find(id) ?? [])));
    return children.length > 0 ? { user: lookOf(member), blocks: blocksIn(children), box: boundsOfAll(children) } : [];
  });
  // Equal boxes are merged: if two people chose the same block, selections has two entries, but
  // boxes has one with both users.
  const sharers = [...groupBy(chosen, ({ box }) => JSON.stringify(box)).values()];
  return {
    selections: chosen.map(({ user, blocks }) => ({ user, blocks })),
    boxes: sharers.flatMap((all) => (all[0] ? { box: all[0].box, users: all.map(({ user }) => user) } : [])),
  };
});

regSub("presence/collaborator-viewports", ({ read }) => {
  const [documentId = "", slideId = ""] = [read("document/current-id"), read("editor/current-slide-id")];
  const canvasWidth = read("canvas/size").width;
  return Object.values(read("presence/slide-members", documentId, slideId)).flatMap(({ clientId, color, viewport }) => {
    // Without a viewport the member counts as seeing the whole slide, from 0, 0 with size 1 by 1,
    // and is left out by the test below.
    const [x, y, width, height] = viewport?.viewport ?? [0, 0, 1, 1];
    // Whoever sees all of the slide would only tint all of it.
    if (width > 0.99 && height > 0.99) return [];
    // Both pairs go from fractions of the slide to canvas px, so rect is x, y, width and height,
    // not two corners.
    return {
      clientId,
      color,
      rect: [...scalePoint([x, y], canvasWidth), ...scalePoint([width, height], canvasWidth)] as const,
    };
  });
});
