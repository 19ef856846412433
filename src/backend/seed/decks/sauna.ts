/*
 * Builds a two-slide demo deck that looks like a sketch on a napkin: a slightly tilted carriage
 * with handwritten notes and arrows, then a list for and against. The carriage drawing comes from
 * the shared house module and is recoloured here.
 */
import { deck, group, header, line, paragraph, slide, sticker, style, subheading, title } from "backend/seed/compose";
import { carriage } from "backend/seed/decks/house";
import { demoFolder } from "backend/seed/folders";
import { daysAgo } from "backend/seed/time";

const [napkin, biro, cedar] = ["#fdf8ec", "#23398c", "#c9793f"] as const;
const scribble = style("Napkin", {
  ground: napkin,
  ink: biro,
  accent: cedar,
  face: { fontFamily: "Caveat", fontWeight: 700 },
  fontFamily: "Nunito",
});

/**
 * The x is the middle of the words, not their left edge. The arrows rely on that: they start at
 * the same x and 30 below the note, as in 480 to 510 for the stove.
 */
const note = (x: number, y: number, words: string) => subheading([x, y], words, { size: 76, textAlign: "center" });
/**
 * Puts the arrowhead on the second point given to line, so the end at the carriage has to come
 * last.
 */
const pointer = { markerEnd: "arrow" } as const;

/** Mara's alone. */
export const sauna = deck(
  "sauna",
  { name: "A sauna carriage?", place: demoFolder("halfBaked"), made: { by: "mara", at: daysAgo(19) } },
  [
    slide(scribble, [
      title([110, 290], "A sauna carriage?", { size: 240 }),
      {
        ...group(carriage([380, 600], 1160, { body: cedar, stripe: "#8f4f24", windows: "#ffe2b0", wheels: biro })),
        rotation: 358,
      },
      note(330, 480, "stove here"),
      line([330, 510], [430, 600], biro, 6, pointer),
      note(1500, 460, "view of the moor!"),
      line([1500, 490], [1430, 620], biro, 6, pointer),
    ]),
    slide(scribble, [
      header("Sleep on it"),
      subheading([110, 400], "For", { size: 96, color: cedar }),
      paragraph([110, 500], "- Nobody else has one\n- Winter needs a reason to travel\n- The old mail van is dry", {
        size: 50,
        paragraphSpacing: 0.4,
        width: 860,
      }),
      subheading([1050, 400], "Against", { size: 96, color: cedar }),
      paragraph([1050, 500], "- Hot water, on bends\n- Four tonnes of stones\n- Tomas", {
        size: 50,
        paragraphSpacing: 0.4,
        width: 760,
      }),
      sticker("laws-of-reaction/hmm.png", [1520, 720, 280], 8),
    ]),
  ],
);
