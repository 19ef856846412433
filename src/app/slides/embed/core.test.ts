/*
 * Pins which metadata wins when an embed's fields are filled.
 */
import { metadataToEmbed } from "app/slides/embed/core";
import { expect, it } from "vitest";

it("takes the first known ratio, the page's own before its thumbnail's, and makes up a missing title", () => {
  const thumbnail = [{ href: "still", media: { aspectRatio: 1 } }];
  const links = {
    thumbnail,
    icon: [{ href: "first" }, { href: "second" }],
    player: [{ href: "a" }, { href: "b", media: { aspectRatio: 2 } }],
  };

  // "app" has no links and player "a" no ratio, so the 2 of "b" comes first. The undefined
  // forbidsFraming doesn't count for toEqual.
  expect(metadataToEmbed({ rel: ["app", "player"], links, meta: { site: "Maps" } })).toEqual({
    thumbnails: thumbnail,
    iconUrl: "first",
    aspectRatio: 2,
    title: "Embedded content from Maps",
  });
  expect(metadataToEmbed({ rel: [], links, meta: { title: "Own" } })).toMatchObject({ aspectRatio: 1, title: "Own" });
});
