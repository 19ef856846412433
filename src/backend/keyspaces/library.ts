import { type Rule, writeFreely } from "backend/keyspaces/write";
import { mayPassOn } from "backend/videos/access";

/** A library opens its videos to the whole workspace. */
export const writeLibraryAsset: Rule<"library-asset"> = (backend, write) => {
  const { data, by } = write;
  if (data?.mediaKind === "video" && !mayPassOn(backend, data.playbackId, by.person.userId)) return;
  writeFreely(backend, write);
};
