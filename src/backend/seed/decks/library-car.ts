/*
 * Builds a three-slide demo deck about a bookshelf on a train. Two styles share fonts and accent
 * but swap ground and ink, so the light chart slide sits between two dark ones. The row of books
 * is computed once, when the module loads, and stands on the gilt plank of the first slide.
 */
import {
  chart,
  deck,
  group,
  type Hex,
  header,
  heading,
  labelSizes,
  paragraph,
  rect,
  slide,
  style,
  title,
  withoutScale,
} from "backend/seed/compose";
import { demoSpace } from "backend/seed/folders";
import { daysAgo, hoursAgo } from "backend/seed/time";

const [bottle, page, gilt] = ["#17352e", "#f5ecd7", "#dfa83e"] as const;
const fonts = { face: { fontFamily: "Lora", fontWeight: 700, letterSpacing: -0.02 }, fontFamily: "Lora" };
const cloth = style("Book cloth", { ground: bottle, ink: page, accent: gilt, ...fonts });
const leaf = style("Book page", { ground: page, ink: bottle, accent: gilt, ...fonts });

const bindings: readonly Hex[] = ["#c8553d", page, gilt, "#6f9e8f", "#e9b8a4"];

/**
 * Heights come from arithmetic, not chance, so the shelf looks uneven yet is the same on each run:
 * the first four are 270, 323, 376 and 279. Each book ends at 950, where the plank begins.
 */
const books = Array.from({ length: 17 }, (_, index) => {
  const [left, height] = [110 + index * 100.5, 270 + ((index * 53) % 150)];
  // Steps of 3 through five colours give 0, 3, 1, 4, 2, so neighbours differ. The remainder is in
  // range; the fallback only satisfies the type of an indexed read.
  const binding = bindings[(index * 3) % bindings.length] ?? page;
  return [
    rect([left, 950 - height, 92, height], binding, 8),
    rect([left + 18, 990 - height, 56, index % 2 ? 10 : 64], bottle, 4),
  ];
});

/** Leyla's own, which she has shared with Mara. */
export const libraryCar = deck(
  "library-car",
  {
    name: "A shelf in every carriage",
    place: demoSpace("vesper", "leyla"),
    made: { by: "leyla", at: daysAgo(4) },
    shares: [{ by: "leyla", at: hoursAgo(7), with: "mara", privilege: "edit" }],
  },
  [
    slide(cloth, [
      group(books, rect([0, 950, 1920, 24], gilt)),
      title([104, 240], "A shelf in\nevery carriage", { size: 160 }),
    ]),
    slide(leaf, [
      header("We already own 187 books", "Left on board and never asked for"),
      chart(
        "horizontal-bar",
        [110, 350, 1700, 630],
        {
          categories: ["Crime", "Novels", "Travel", "For children", "How to sleep"],
          series: { Books: [71, 54, 31, 24, 7] },
          colors: ["#c8553d"],
        },
        { ...withoutScale, ...labelSizes(44, 42), barWidth: 88, cornerRadius: 8 },
      ),
    ]),
    slide(cloth, [
      heading([104, 420], "Take one.\nLeave one.", { size: 200, lineHeight: 1.1 }),
      paragraph([112, 900], "Six shelves, one afternoon in the workshop, no rules.", { size: 52, color: gilt }),
    ]),
  ],
);
