/*
 * Checks how the player sorts a slide's children and how it builds automatic groups. The table
 * runs each sample through both predicates of `prepare`. The two tests after it give
 * `withAutoGroups` a slide and lists of ids, one where a group is made and one where the slide
 * must stay as it was.
 */
import { withAutoGroups } from "components/presenting/player/auto-groups";
import { isHighlightable, isInteractive } from "components/presenting/player/prepare";
import type { ResolvedBlock, ResolvedGroup } from "model/types";
import { block, group, html, image, type Place, shape, slide, text } from "playground/stories/slides/samples";
import { expect, test } from "vitest";

const place: Place = [0, 0, 100, 100];
/**
 * The link is only in the HTML, not in a `link` field.
 */
const linked = text("paragraph", place, '<p><a target="_blank" href="https://example.org">More</a></p>');

test.each<[string, ResolvedBlock | ResolvedGroup, "interactive" | "highlightable" | "neither"]>([
  ["a picture", image(place), "highlightable"],
  ["a picture that is left out", image(place, { focus: { type: "none" } }), "neither"],
  ["a picture that fills the slide", image([0, 0, 1920, 1080]), "neither"],
  ["a picture with a link", image(place, { link: { url: "https://example.org" } }), "interactive"],
  ["a text", text("paragraph", place, "Words"), "neither"],
  ["a text with a link", linked, "interactive"],
  ["a shape without words", shape("star", place, { body: html("<p></p>") }), "neither"],
  ["a shape with words", shape("star", place, { body: html("Star") }), "highlightable"],
  ["a video", block("video", place, { sources: [] }), "interactive"],
  ["a group", group(place, [shape("star", place)]), "highlightable"],
  ["a group with a link in it", group(place, [linked]), "interactive"],
])("%s", (_, child, kind) => {
  // Compares both answers at once, so a child that counted as interactive and highlightable would
  // fail too.
  expect([isInteractive(child), isHighlightable(child)]).toEqual([kind === "interactive", kind === "highlightable"]);
});

test("an automatic group takes its members' place, and they keep theirs on the slide", () => {
  // Flipped from left to right: its `xEnd` is smaller than its `xStart`.
  const mirrored = { ...image(place), frame: { xStart: 0.5, xEnd: 0.25, yStart: 0.5, yEnd: 0.75 } };
  const other = { ...image(place), frame: { xStart: 0.5, xEnd: 1, yStart: 0.25, yEnd: 0.5 } };
  const apart = image(place);
  // The ids are listed in the reverse of the slide's order, yet the group takes its id and the
  // order of its children from the slide.
  const { children } = withAutoGroups(slide([mirrored, apart, other]), [[other.id, mirrored.id]]);
  // The group stands where its last member stood, after `apart`. Its frame spans both members, and
  // theirs are measured from its corner: the flipped picture's x values of 0.5 and 0.25 less 0.25
  // become 0.25 and 0, so it stays flipped.
  expect(children).toMatchObject([
    { id: apart.id },
    {
      id: `xx${mirrored.id.slice(2)}`,
      frame: { xStart: 0.25, xEnd: 1, yStart: 0.25, yEnd: 0.75 },
      children: [
        { frame: { xStart: 0.25, xEnd: 0, yStart: 0.25, yEnd: 0.5 } },
        { frame: { xStart: 0.25, xEnd: 0.75, yStart: 0, yEnd: 0.25 } },
      ],
    },
  ]);
});

test("what lies on a card isn't covered by the card's automatic group", () => {
  const [card, star, words] = [
    shape("rectangle", [0, 0, 400, 400]),
    shape("star", place),
    text("paragraph", place, "1"),
  ];
  // The star lies between the two members in the slide's order. A group in the place of the last
  // one would lift the card over it.
  const stored = slide([card, star, words]);
  expect(withAutoGroups(stored, [[card.id, words.id]])).toEqual(stored);
});
