// @vitest-environment happy-dom
// A line below a text. Numbers are px.
import type { SlideChild } from "app/editor/operations/edit";
import { beginWith, endWith, firstLike } from "app/editor/operations/known-rooms";
import { hasMadeWay, inOwnRoom, rememberOwn } from "app/editor/operations/own-room";
import { moved } from "app/editor/operations/placing";
import { makeBlock } from "model/block/make";
import { html, id } from "model/entities/fixtures";
import { pixelFrame } from "model/slide-size";
import { defaultTheme } from "model/theme/core";
import type { ResolvedSlide, ResolvedTheme } from "model/types";
import { expect, it } from "vitest";

const [REST, LOWER] = [700, 760];
const larger: ResolvedTheme = { ...defaultTheme, baseSize: 2 * defaultTheme.baseSize };

const line = (top: number) => makeBlock(id(2), { type: "shape", frame: pixelFrame(200, top, 800, 2) });
/**
 * What is known of slides is kept by slide id and outlives a test, so each test takes an id of its
 * own.
 */
const slideWith = (theme: ResolvedTheme, top: number, slide = 1000): ResolvedSlide => ({
  id: id(slide),
  kind: "slide",
  index: 0,
  theme,
  children: [
    makeBlock(id(1), { type: "text", body: html("<p>Name</p>"), frame: pixelFrame(200, 500, 800, 50) }),
    line(top),
  ],
});

it("lets a line rest where it did in its first style, though it has made way to that place in another", () => {
  const [first, restyled] = [slideWith(defaultTheme, REST), slideWith(larger, LOWER)];
  // Stores the own places as they are at this moment, so it has to run before `rememberOwn` below.
  beginWith(first, []);
  endWith(restyled, []);
  // Words that are written in the other style move it up to where it was in the first one.
  rememberOwn(line(LOWER), line(REST).frame);
  expect(hasMadeWay(line(REST))).toBe(true);

  // The series is found by how the slide lies, whatever its theme, and the state in it by theme.
  expect(firstLike({ ...restyled, theme: defaultTheme })?.slide).toBe(first);
  // `firstLike` has also put back the own places stored with that state.
  expect(hasMadeWay(line(REST))).toBe(false);
});

it("brings back what had made way in the first style", () => {
  // Before `beginWith` this time, so that the first state holds 700 as the own place of the line
  // at 760.
  rememberOwn(line(REST), line(LOWER).frame);
  const [first, restyled] = [slideWith(defaultTheme, LOWER, 2000), slideWith(larger, LOWER + 60, 2000)];
  beginWith(first, []);
  endWith(restyled, []);
  // Gives the line at 760 another own place, 850, which has to yield to 700 again.
  rememberOwn(line(LOWER + 90), line(LOWER).frame);

  expect(firstLike({ ...restyled, theme: defaultTheme })?.slide).toBe(first);
  expect(inOwnRoom(line(LOWER)).frame).toEqual(line(REST).frame);
});

it("lets all lie as in its first style but for what was added or put elsewhere in the other one", () => {
  // With these, two changed things of nine stay within a quarter (2.25). Two of three would not,
  // and nothing of the first style would carry over.
  const dots = [3, 4, 5, 6, 7, 8].map((number) =>
    makeBlock(id(number), { type: "shape", frame: pixelFrame(100 * number, 900, 20, 20) }),
  );
  const withDots = (slide: ResolvedSlide) => ({ ...slide, children: [...slide.children, ...dots] });
  const [first, restyled] = [withDots(slideWith(defaultTheme, REST, 3000)), withDots(slideWith(larger, LOWER, 3000))];
  beginWith(first, []);
  endWith(restyled, []);
  const [name, ...others] = restyled.children;
  const put = moved(name as SlideChild, [0.1, 0]);
  const added = makeBlock(id(9), { type: "shape", frame: pixelFrame(1000, 100, 20, 20) });
  const now = { ...restyled, children: [put, ...others, added] };
  // This lies like no stored state, so a new series begins, led by the first style with the moved
  // text and the added shape where they are now.
  beginWith(now, []);

  const [, ...asFirst] = first.children;
  expect(firstLike({ ...now, theme: defaultTheme })?.slide.children).toEqual([put, ...asFirst, added]);
});
