/*
 * Picks from the open document the clips in which `clipSegment` finds the slide, and passes over
 * those whose `segments` is no array; without a document the list is empty.
 */
import { clipSegment } from "app/media/clip/core";
import { entitiesOfKind } from "model/entities/read";
import { regSub } from "store/subs";

regSub("clip/slide-clips", ({ select }, slideId) =>
  entitiesOfKind(select((db) => db.document?.entities) ?? {}, "clip")
    .filter((clip) => Array.isArray(clip.segments) && clipSegment(clip, slideId))
    .toSorted((a, b) => b.createdAt - a.createdAt),
);
