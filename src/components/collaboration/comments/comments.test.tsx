// @vitest-environment happy-dom
import type { Html } from "api/ids";
import type { CommentThread } from "app/collaboration/comments/core";
import { checkActiveThread, PlayerCommentSection } from "components/collaboration/comments/views";
import { regEventFx } from "store/events";
import { regSub } from "store/subs";
import { click, settle, show, startStore } from "tests/support/frame";
import { expect, it, vi } from "vitest";

/**
 * The one event expected whenever the mark is to be taken off: with no id after its name, it marks
 * no thread at all.
 */
const unmark = ["comments/set-active-comment"];

interface Given {
  readonly documentId?: string;
  readonly marked?: string;
  readonly threads?: number;
}

/**
 * The subscriptions below read this at the time they are asked, so a test sets its situation
 * through `start` before it renders or checks anything.
 */
let given: Given = {};
// Through `select`, so that each test's fresh store makes them look again.
regSub("document/current-id", ({ select }) => select(() => given.documentId));
regSub("comments/active-comment-id", ({ select }) => select(() => given.marked));
regSub("presenting/current-slide-id", () => "shown");
// Only the slide "shown" has threads, so a count of 2 also proves that the section asks for the
// slide being presented. The entries are empty objects, which suffices because the list below
// reads nothing but their number.
regSub("comments/threads", ({ select }, slideId) => {
  const length = select(() => (slideId === "shown" && given.threads) || 0);
  return Array.from({ length }, () => ({}) as CommentThread);
});
regEventFx("comments/set-active-comment", () => ({}));

function start(situation: Given) {
  given = situation;
  return startStore();
}

/**
 * A click on the button reports one fixed message, as typing would; the list prints how many
 * threads it got and whether they may be answered.
 */
const section = (props: { readOnly?: boolean; onChange?: (message: Html) => void }) => (
  <PlayerCommentSection
    {...props}
    onCancel={vi.fn()}
    onPost={vi.fn()}
    editor={({ onChange }) => (
      <button type="button" onClick={() => onChange?.("<p>Hello</p>")}>
        field
      </button>
    )}
    list={({ threads, readOnly }) => <p>{`${threads.length} to ${readOnly ? "read" : "answer"}`}</p>}
  />
);

// Reading only takes the field away, and a slide without threads gets no list at all, not an empty
// one.
it.each([
  [2, false, ["field", "2 to answer"]],
  [2, true, ["2 to read"]],
  [0, false, ["field"]],
])("with %i threads on the slide and readOnly %s, the player shows %j", async (threads, readOnly, shown) => {
  start({ threads });
  const { element } = await show(section({ readOnly }));
  expect([...element.children].map((child) => child.textContent)).toEqual(shown);
});

it("typing a new thread unmarks the marked one, and still reaches the caller", async () => {
  const events = start({ marked: "old" });
  const onChange = vi.fn();
  await show(section({ onChange }));
  await click("button");
  expect(events).toEqual([unmark]);
  expect(onChange).toHaveBeenCalledExactlyOnceWith("<p>Hello</p>");
});

// In the last row the id matches, yet no document is open, so nothing may be dispatched.
it.each([
  ["is the marked one", { documentId: "deck", marked: "leaving" }, [unmark]],
  ["is not the marked one", { documentId: "deck", marked: "other" }, []],
  ["has outlived its presentation", { marked: "leaving" }, []],
])("a thread that goes away and %s", async (_, situation, expected) => {
  const events = start(situation);
  await settle(() => checkActiveThread("leaving"));
  expect(events).toEqual(expected);
});
