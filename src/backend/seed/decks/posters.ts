/*
 * Builds three posters that share one layout: a large slogan at the top left, a signature line at
 * the bottom and a picture on the right. Two small helpers fix the place and size of the words,
 * while each slide brings its own drawing and, after the first, its own ground.
 */
import {
  circle,
  deck,
  group,
  type Hex,
  outline,
  paragraph,
  rect,
  slide,
  style,
  tinted,
  title,
} from "backend/seed/compose";
import { carriage, crescent } from "backend/seed/decks/house";
import { demoFolder } from "backend/seed/folders";
import { daysAgo } from "backend/seed/time";

const [ink, chalk, red, blue, pink] = ["#16161d", "#fdf6e9", "#f03e2f", "#1746c8", "#ffc2d1"] as const;
const face = { fontFamily: "Anton", fontWeight: 400, textTransform: "uppercase" } as const;
const poster = style("Poster", { ground: red, ink: chalk, accent: pink, face, fontFamily: "Work Sans" });

/**
 * The colour is optional because only the poster on pink needs dark words; the other two leave it
 * out.
 */
const slogan = (words: string, color?: Hex) =>
  title([104, 316], words, { size: 240, lineHeight: 1.02, width: 1100, color });
const signature = (words: string, color?: Hex) => paragraph([110, 980], words, { fontWeight: 600, color });

/**
 * Rows start at 690, 820 and 950, and later ones cover the lower part of earlier ones. Each crest
 * is a relative half ellipse 240 wide, so three in a row span 720 and reach the right edge at
 * 1920. The arcs bend downwards from the top line, which keeps the path inside its frame; the rest
 * closes it along the bottom of the slide.
 */
const waves = [0, 1, 2].map((row) => {
  const top = 690 + row * 130;
  const crests = "a120 90 0 0 0 240 0".repeat(3);
  return outline([1200, top, 720, 1080 - top], `M1200 ${top}${crests}V1080H1200z`, row === 1 ? chalk : blue);
});

export const posters = deck(
  "posters",
  { name: "Posters for the spring", place: demoFolder("press"), made: { by: "mira", at: daysAgo(8) }, public: true },
  [
    slide(poster, [
      crescent([1550, 380], 270, chalk),
      slogan(`Nobody\n${tinted(ink, "sleeps")} at\nthe airport`),
      signature("Vesper Line. Every night at 20:40."),
    ]),
    slide(
      poster,
      [
        rect([1200, 0, 720, 1080], chalk),
        circle([1560, 560], 280, red),
        group(waves),
        slogan(`Lie down.\nWake up\n${tinted(red, "by the sea")}`, ink),
        signature("Port Ansel, 07:10. Breakfast is included.", ink),
      ],
      { ground: pink },
    ),
    slide(
      poster,
      [
        circle([1600, 270], 130, pink),
        group(carriage([1090, 640], 720, { body: chalk, stripe: red, windows: ink, wheels: ink })),
        rect([0, 856, 1920, 16], ink),
        slogan(`Your hotel\nleaves at\n${tinted(pink, "20:40")}`),
        signature("A bed from 54. The view keeps changing."),
      ],
      { ground: blue },
    ),
  ],
);
