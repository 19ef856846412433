/*
 * Checks the rule by which a card chooses between this window's first slide and the backend's
 * excerpt.
 */
import { stateWith } from "app/documents/entities/fixtures";
import { rememberEntities } from "app/documents/entities/previews";
import { deck, documentId, id } from "model/entities/fixtures";
import { getState, setState } from "store/state";
import { readSub } from "store/subs";
import { expect, it } from "vitest";

it("shows this window's first slide until an excerpt newer than its change has come", () => {
  function shownWithExcerpt(seqId: number) {
    const excerpts = { [documentId]: { id: id(9), documentId, seqId } };
    setState({ ...getState(), liveQueries: { workspace: { [id(8)]: { excerpts } } } });
    return readSub("document/local-first-slide", documentId)?.id;
  }
  setState(stateWith({}));
  rememberEntities(documentId, deck(2, 1), 4);
  // The change was made on version 4: an excerpt of version 4 isn't newer, so the local slide
  // stays, while version 5 replaces it.
  expect([shownWithExcerpt(4), shownWithExcerpt(5)]).toEqual([id(1000), undefined]);
});
