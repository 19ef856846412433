// @vitest-environment happy-dom
import "app/editor/canvas/subs";
import "components/editor/operations/alerts";
import { restingEditor, updateEditor } from "app/editor/db";
import { Alerts } from "components/frame/alerts/views";
import { deck, documentId, id } from "model/entities/fixtures";
import { getState, setState } from "store/state";
import { send, settle, show, startStore } from "tests/support/frame";
import { expect, test } from "vitest";

// The notice offers to group blocks 1001 and 1002, which stand loose on slide 1000, so it shows at
// first.
test("the offer to group what is alike ends with the slide that it is for", async () => {
  startStore({
    route: { name: "slide", params: { workspaceId: id(2), documentId, slideId: id(1000) } },
    document: { id: documentId, entities: deck(2, 4) },
    editors: { [documentId]: { ...restingEditor, currentSlideId: id(1000) } },
  });
  await show(<Alerts />);
  // `groups` is a list of lists: one group of two blocks.
  await send(["alerts/show", { type: "group/created-notice", groups: [[id(1001), id(1002)]] }]);
  // A function, so that each expectation counts the toasts afresh.
  const offers = () => document.querySelectorAll(".toast-alert").length;
  expect(offers()).toBe(1);
  // Nothing closes the alert directly. Changing the current slide alone must make its own end
  // condition true.
  await settle(() => setState(updateEditor(getState(), { currentSlideId: id(2000) })));
  expect(offers()).toBe(0);
});
