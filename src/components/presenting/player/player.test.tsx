// @vitest-environment happy-dom
import { Player } from "components/presenting/player/views";
import { image, slide } from "playground/stories/slides/samples";
import { act } from "react";
import { click, show, startStore } from "tests/support/frame";
import { expect, test, vi } from "vitest";

/**
 * The second slide has no reactions, so moving there must clear the counters.
 */
const slides = [slide([]), slide([])];
const ids = slides.map(({ id }) => id);

test("reactions are counted for the slide, one's own stands out, and each button toggles its type", async () => {
  startStore({});
  // Makes one record per editor, with the id doubling as the name.
  const by = (...editorIds: string[]) => editorIds.map((editorId) => ({ editorId, name: editorId, createdAt: 1 }));
  // `laugh` has an empty list and `forged` is no type the player offers; neither may get a
  // counter.
  const reactions = { [ids[0] ?? ""]: { clap: by("me", "you"), heart: by("you"), laugh: [], forged: by("you") } };
  const onReactionToggle = vi.fn();
  const { element } = await show(
    <Player documentId="deck" slides={slides} reactions={{ reactions, editorId: "me", onReactionToggle }} />,
  );
  const counters = () => [...element.querySelectorAll<HTMLElement>('[aria-label$="-emoji"]')];
  const click = (selector: string) => act(() => element.querySelector<HTMLElement>(selector)?.click());
  // Heart comes first although clap is stored first. Only clap has a record by "me", so only that
  // one is pressed.
  expect(counters().map((one) => [one.textContent, one.getAttribute("aria-pressed")])).toEqual([
    ["❤️1", "false"],
    ["👏2", "true"],
  ]);

  await click('[aria-label="heart-emoji"]');
  await click('[data-test-id="player-action-open-reactions"]');
  await click(".reaction-menu-item");
  // The menu's first item is a type nobody has used on this slide, and it is reported all the
  // same.
  expect(onReactionToggle.mock.calls).toEqual([["heart"], ["thumbs-up"]]);
  await click('[aria-label="next"]');
  expect(counters()).toEqual([]);
});

test("the slide is bright again when somebody deletes the picture that was brought forward", async () => {
  startStore({});
  const [picture, other] = [image([0, 0, 400, 400]), image([500, 0, 400, 400])];
  const stored = slide([picture, other]);
  const player = (children = stored.children) => (
    <Player documentId="deck" slides={[{ ...stored, children }]} featureFlags={{ focusEffect: true }} />
  );
  const { render } = await show(player());
  // Counts the backdrop and the highlighted block together, so 0 means that both are gone.
  const forward = () => document.querySelectorAll(".highlight-backdrop.zoom-center, .block-highlighted").length;
  await click(`[data-test-id="${picture.id}"]`);
  expect(forward()).toBe(2);
  // Deleting the other picture must leave the highlight alone; the next step deletes the
  // highlighted one.
  await render(player([picture]));
  expect(forward()).toBe(2);
  await render(player([other]));
  expect(forward()).toBe(0);
});
