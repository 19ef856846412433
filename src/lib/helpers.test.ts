/*
 * Checks small helpers for geometry, color, CSS, memoizing, addresses and time, each against
 * results written out by hand or built from a pattern. The tests share no state; the one that sets
 * the clock puts it back itself.
 */
import { colord } from "colord";
import { memoLimit } from "lib/collections/memo";
import { lightnessRange, toCss, toRgb } from "lib/color";
import { entry } from "lib/config";
import { css } from "lib/css";
import { overlaps, rectsBounds, rotatedBounds, rotatePoints, roundTo } from "lib/geometry";
import { typedUuid } from "lib/id";
import { provider, urlToAssetId } from "lib/media/asset";
import { deleteQueryParams, setQueryParams } from "lib/net/url";
import { isValidEmail } from "lib/text/email";
import { ensureUriEncoded } from "lib/text/string";
import { DAY, formatDuration, relativeTime } from "lib/time";
import { expect, it, onTestFinished, vi } from "vitest";

it("turns a frame as it is seen, though a fraction of the height is shorter than one of the width", () => {
  const frame = { xStart: 0.4, xEnd: 0.6, yStart: 0.4, yEnd: 0.6 };
  // The corner lies (-0.1, -0.1) from the centre, or (-0.1, -0.05625) once the height is measured
  // in widths. A quarter turn makes that (0.05625, -0.1), and dividing by 9/16 again gives y = 0.5
  // - 0.17778.
  expect(roundTo(rotatePoints(frame, 90)[0], 5)).toEqual([0.55625, 0.32222]);
  // The sides change places on the screen: the width is 0.2 × 9/16 = 0.1125, the height 0.2 × 16/9
  // = 0.3556.
  expect(roundTo(rotatedBounds({ frame, rotation: 90 }), 4)).toEqual({
    xStart: 0.4438,
    xEnd: 0.5563,
    yStart: 0.3222,
    yEnd: 0.6778,
  });
});

it("bounds and overlaps mirrored frames; touching is no overlap", () => {
  const mirrored = { xStart: 0.8, xEnd: 0.2, yStart: 0, yEnd: 1 };
  expect(rectsBounds([mirrored])).toEqual({ xStart: 0.2, xEnd: 0.8, yStart: 0, yEnd: 1 });
  // The mirrored frame covers 0.2 to 0.8, so a start at 0.7 is inside it and one at 0.8 only
  // touches.
  expect([0.7, 0.8].map((xStart) => overlaps(mirrored, { ...mirrored, xStart, xEnd: 1 }))).toEqual([true, false]);
});

it.each([
  ["white", [100, 88, 76, 64, 52, 40, 28, 16]],
  ["hsl(200, 100%, 50%)", [50, 56, 62, 68, 74, 80, 86, 92]],
])("makes tints of %s towards the far end of lightness", (color, lightnesses) => {
  // Eight tints in even steps, the color itself first: 12 down from 100 to 16, or 6 up from 50 to
  // 92.
  expect(lightnessRange(toRgb(color) ?? expect.fail()).map((tint) => colord(tint).toHsl().l)).toEqual(lightnesses);
});

it("writes nested style rules", () => {
  // Each inner selector is joined with each outer one, in place of `&` or else as a descendant.
  // Undefined values and a selector with no declarations leave nothing behind.
  expect(
    css([
      ".a",
      ".b",
      { fontSize: "1em", color: undefined },
      ["&:hover", ".c", { color: toCss("currentColor") }],
      undefined,
      ".unused",
    ]),
  ).toBe(".a, .b {font-size:1em;}\n.a:hover, .a .c, .b:hover, .b .c {color:currentColor;}");
  // Declarations need a selector before them.
  expect(() => css([{ color: "red" }])).toThrow("Unsupported syntax");
});

it("remembers results, nothing too, and forgets all of them when it is full", () => {
  const computed: string[] = [];
  // `void` makes each result undefined, yet the second "a" isn't computed again. By "c" both
  // places are taken, so the last "a" has been forgotten.
  ["a", "a", "b", "c", "a"].forEach(memoLimit((arg: string) => void computed.push(arg), 2));
  expect(computed).toEqual(["a", "b", "c", "a"]);
});

it.each([
  [`${entry("app_asset_endpoint")}a.png`, "imgix-app-asset"],
  [`${entry("gif_service_endpoint")}a.gif`, "giphy"],
  ["https://images.unsplash.com/a", "unsplash"],
  ["https://a.b.unsplash.com/a", "other"],
  ["https://evil.example/images.unsplash.com", "other"],
])("knows whose picture %s is", (url, expected) => {
  // Where no configured base fits, one label is cut from the host: "a.b.unsplash.com" leaves
  // "b.unsplash.com", which is unknown. A host's name in the path doesn't count.
  expect(provider(url)).toBe(expected);
});

// The results are computed while the table is built, before its tests run. Code 10 is "0a" in the
// id's first digits; 187,000 ms are 3 minutes 7 seconds; "100%" is no valid encoding, so its sign
// is encoded.
it.each<[string, unknown, unknown]>([
  ["typed ids", typedUuid(10), expect.stringMatching(/^ff0a[0-9a-f]{4}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab]/)],
  ["set parameters", setQueryParams("https://a.example/?x=1", { x: 2, y: "b c" }), "https://a.example/?x=2&y=b+c"],
  ["the last parameter removed", deleteQueryParams("https://a.example/?x=1", ["x"]), "https://a.example/"],
  ["asset ids", urlToAssetId("https://a.example/assets/", "https://a.example/assets/id?size=1"), "id"],
  ["encoding once", ["a b", "a%20b", "100%"].map(ensureUriEncoded), ["a%20b", "a%20b", "100%25"]],
  ["addresses", ["Ann <ann@example.org>", "ann@example", "a b@example.org"].map(isValidEmail), [true, false, false]],
  ["durations", [187_000, 3_787_000, Number.NaN].map(formatDuration), ["3:07", "1:03:07", "0:00"]],
  [
    "recent times",
    [relativeTime(Date.now() - 30_000), relativeTime(Date.now() - 8 * DAY, { formatDate: () => "date" })],
    ["moments ago", "date"],
  ],
])("gets %s right", (_, actual, expected) => {
  expect(actual).toEqual(expected);
});

// 23:00 yesterday is 10 hours ago and counted in hours. 23:00 on 4 May is 34 hours ago, yet two
// days, because days go by the calendar.
it.each([
  ["2026-05-05T23:00", -10, "hour"],
  ["2026-05-05T08:00", -1, "day"],
  ["2026-05-04T23:00", -2, "day"],
] as const)("on the morning of 6 May, counts %s as %i of the unit %s", (then, count, unit) => {
  // Neither this time nor those in the table name a zone, so all are local and the counts hold
  // wherever the test runs.
  vi.setSystemTime("2026-05-06T09:00");
  // Runs after a failed expectation too, so the set time can't leak into other tests.
  onTestFinished(() => void vi.useRealTimers());
  // Takes the machine's locale, so the expected words needn't be English.
  const phrase = new Intl.RelativeTimeFormat(undefined, { numeric: "auto" });
  expect(relativeTime(Date.parse(then))).toBe(phrase.format(count, unit));
});
