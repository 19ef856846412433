/*
 * Shows six common layouts, one to a slide: a title beside a picture, a list, three columns, a
 * picture with words, a chart and a single sentence. All of them share one plain style, and two
 * take their pictures from the library, so the deck is made by a function that needs the library
 * filled.
 */
import {
  across,
  chart,
  deck,
  header,
  heading,
  image,
  paragraph,
  slide,
  style,
  subheading,
  title,
  withoutScale,
} from "backend/seed/compose";
import { demoFolder } from "backend/seed/folders";
import type { Library } from "backend/seed/library";
import { daysAgo } from "backend/seed/time";

const plain = style("Plain", {
  ground: "#ffffff",
  ink: "#22222b",
  accent: "#ee4b26",
  face: { fontFamily: "Inter", fontWeight: 700, letterSpacing: -0.035 },
  fontFamily: "Inter",
});

/**
 * The line breaks are set by hand, because a text's height is worked out from them. A longer
 * reason has to be broken to fit a column of (1700 + 60) / 3 - 60, about 527 px.
 */
const principles = [
  ["One idea", "If it needs an “and”,\nit needs a second slide."],
  ["Few words", "People can read or\nlisten, but not both."],
  ["Room", "What is left empty\nshows what matters."],
] as const;

/** For the developers' pages: the commonest layouts, without groups or ornament. */
export function layoutSamples({ viaduct, coffee }: Library) {
  // The list at 68 px shows how a frame is found: its height is 68 × (3 × 1.3 + 2 × 0.5) = 333.2,
  // and its top is 440 - 68 × (0.65 + 0.37), rounded to 371. The columns return pairs of texts
  // instead of groups. The last heading has no width of its own: its longer line of 17 characters
  // gives 9.91 × 150, cut to 1486, and half of that lies on either side of 960.
  return deck(
    "layout-samples",
    { name: "Six plain layouts", place: demoFolder("mim"), made: { by: "mara", at: daysAgo(18) } },
    [
      slide(plain, [
        image(viaduct, [1100, 0, 820, 1080], { focalPoint: { x: 85, y: 50 } }),
        title([104, 480], "Six plain\nlayouts", { size: 180, width: 920 }),
        paragraph([112, 770], "Most slides are one of these"),
      ]),
      slide(plain, [
        header("A list"),
        paragraph([110, 440], "- Say what you found\n- Say why it matters\n- Say what should happen next", {
          size: 68,
          paragraphSpacing: 0.5,
        }),
      ]),
      slide(plain, [
        header("Three columns"),
        across(principles, 60, ([principle, why], left, width) => [
          subheading([left, 560], principle, { color: "#ee4b26", width }),
          paragraph([left, 650], why, { size: 42, width }),
        ]),
      ]),
      slide(plain, [
        image(coffee, [110, 110, 812, 860], { radius: 24 }),
        heading([1030, 440], "A picture\nand a line", { width: 780 }),
        paragraph([1036, 680], "The picture sets the mood.\nThe line says what to see in it.", { width: 774 }),
      ]),
      slide(plain, [
        header("A chart", "Seconds until a slide is understood"),
        chart(
          "bar",
          [110, 340, 1700, 640],
          {
            categories: ["5 words", "15 words", "40 words", "80 words"],
            series: { Seconds: [2, 5, 14, 31] },
            colors: ["#ee4b26"],
          },
          { ...withoutScale, barWidth: 260, cornerRadius: 16 },
        ),
      ]),
      slide(plain, heading([960, 520], "One sentence,\nand nothing else.", { size: 150, textAlign: "center" })),
    ],
  );
}
