/*
 * Holds the catalogue against the drawings on disk: keyframes must be there exactly when the name
 * ends in ".apng".
 */
import { readFileSync } from "node:fs";
import { stickerCatalogue, stickerUrl } from "app/slides/block/sticker/core";
import { entry } from "lib/config";
import { expect, it } from "vitest";

it("has a drawing for every sticker, which moves when its name says so", () => {
  const stickers = [...stickerCatalogue].flatMap(([category, { stickers }]) =>
    stickers.map((name) => [category, name] as const),
  );
  const wrong = stickers.filter(([category, name]) => {
    // The configured base gives way to a folder relative to the working directory; a missing
    // drawing throws here.
    const drawing = readFileSync(
      stickerUrl(category, name).replace(entry("resources-url"), "resources/public/"),
      "utf8",
    );
    return drawing.includes("@keyframes") !== name.endsWith(".apng");
  });

  expect([stickerCatalogue.size, stickers.length, wrong]).toEqual([19, 221, []]);
});
