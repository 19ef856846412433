/*
 * Gives accentlessIn a list whose frame reaches far over a photo, once with a short line and once
 * with a long one, and expects the list's id only for the long one.
 */
import { accentlessIn } from "app/text/styles/accents";
import { pixelFrame } from "model/slide-size";
import { builtInThemes, expandTheme } from "model/theme/core";
import type { ResolvedSlide } from "model/types";
import { expect, it } from "vitest";

it.each([
  ["keeps its accent beside a photo, over which only its frame's empty end lies", "Night trains", []],
  ["loses it where its words reach the photo", "Night trains ".repeat(8), ["list"]],
])("a list %s", (_, line, accentless) => {
  const photo = { id: "photo", kind: "block", type: "image", url: "/a.jpg", frame: pixelFrame(1000, 0, 920, 1080) };
  const body = `<ul><li><p>${line}</p></li><li><p>Ferries</p></li></ul>`;
  // From 100 to 1820, so it overlaps the photo from 1000 on in both cases; the length of the line
  // decides.
  const frame = pixelFrame(100, 300, 1720, 200);
  const list = { id: "list", kind: "block", type: "text", textStyle: "paragraph", body, frame };
  const theme = expandTheme(builtInThemes.forest);
  expect(accentlessIn({ theme, children: [photo, list] } as object as ResolvedSlide)).toEqual(accentless);
});
