// @vitest-environment happy-dom
import { Player } from "components/presenting/player/views";
import { slide } from "playground/stories/slides/samples";
import { act } from "react";
import { show, startStore } from "tests/support/frame";
import { expect, test, vi } from "vitest";

const slides = [slide([]), slide([])];
const ids = slides.map(({ id }) => id);

test("reactions are counted for the slide, one's own stands out, and each button toggles its type", async () => {
  startStore({});
  const by = (...editorIds: string[]) => editorIds.map((editorId) => ({ editorId, name: editorId, createdAt: 1 }));
  const reactions = { [ids[0] ?? ""]: { clap: by("me", "you"), heart: by("you"), laugh: [], forged: by("you") } };
  const onReactionToggle = vi.fn();
  const { element } = await show(
    <Player documentId="deck" slides={slides} reactions={{ reactions, editorId: "me", onReactionToggle }} />,
  );
  const counters = () => [...element.querySelectorAll<HTMLElement>('[aria-label$="-emoji"]')];
  const click = (selector: string) => act(() => element.querySelector<HTMLElement>(selector)?.click());
  expect(counters().map((one) => [one.textContent, one.getAttribute("aria-pressed")])).toEqual([
    ["❤️1", "false"],
    ["👏2", "true"],
  ]);

  await click('[aria-label="heart-emoji"]');
  await click('[data-test-id="player-action-open-reactions"]');
  await click(".reaction-menu-item");
  expect(onReactionToggle.mock.calls).toEqual([["heart"], ["thumbs-up"]]);
  await click('[aria-label="next"]');
  expect(counters()).toEqual([]);
});
