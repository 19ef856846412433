/*
 * Builds a four-slide proposal for reopening a platform near the ferry, together with the traces
 * of a discussion: a share that allows comments, a question and its reply. Their times run in
 * order, from the deck at eleven days ago to the reply at 8.8, about five hours after the
 * question. The thread hangs on slide 3, the table of duties, by its position, so putting a slide
 * before it means changing that number.
 */
import {
  across,
  circle,
  deck,
  edged,
  group,
  header,
  heading,
  labelled,
  line,
  paragraph,
  rect,
  slide,
  slideIds,
  style,
  subheading,
  table,
  title,
} from "backend/seed/compose";
import { demoFolder } from "backend/seed/folders";
import { daysAgo } from "backend/seed/time";

const [sea, foam, buoy, shallows] = ["#0a4a5c", "#eaf5f3", "#ff6b35", "#9fd6d2"] as const;
/**
 * Shared by both styles, which differ only in that ground and ink trade places.
 */
const face = { fontFamily: "Manrope", fontWeight: 800, letterSpacing: -0.035 };
const quay = style("Quay", { ground: foam, ink: sea, accent: buoy, face, fontFamily: "Manrope" });
const water = style("Open water", { ground: sea, ink: foam, accent: buoy, face, fontFamily: "Manrope" });

/**
 * Both arrows are drawn at 1.4 units per metre, so their lengths can be compared: 900 metres give
 * 1260 and end at 1370, 120 give 168 and end at 278. The distance is written 40 past the tip. A
 * walk of much more than 900 metres would push its label off the slide.
 */
const walks = [
  { from: "Platform two, today", metres: 900, color: sea, y: 520 },
  { from: "Platform nine", metres: 120, color: buoy, y: 830 },
] as const;

/**
 * The timeline on the last slide is fitted to four entries. Columns of 395 with gaps of 40 put the
 * circles' centres at 180, 615, 1050 and 1485, and the bar behind them runs from the first to the
 * last. The accent goes to index 3, so another entry means changing both the bar and that index.
 */
const dates = [
  ["June", "Sign the lease"],
  ["September", "Mend the roof"],
  ["January", "Test the points"],
  ["March", "The first train"],
] as const;

/** In Tomas's private space; Petra from the harbour is its guest. */
export const platformNine = deck(
  "platform-nine",
  {
    name: "Platform nine: our offer to the harbour",
    place: demoFolder("platformNine"),
    made: { by: "tomas", at: daysAgo(11) },
    shares: [{ by: "tomas", at: daysAgo(10), with: "petra", privilege: "comment" }],
    threads: [
      {
        by: "petra",
        at: daysAgo(9),
        slideId: slideIds("platform-nine")(3),
        message: "<p>Who clears the snow? Our people start at six.</p>",
        replies: [{ by: "tomas", at: daysAgo(8.8), message: "<p>We do. I will put it into the lease.</p>" }],
      },
    ],
  },
  [
    slide(water, [
      group(
        edged(circle([1440, 540], 400, buoy), foam, 44),
        title([1440, 760], "9", { size: 600, textAlign: "center", width: 500 }),
      ),
      title([104, 490], "Platform\nnine", { width: 900 }),
      paragraph([112, 800], "From the bed to the ferry\nin two minutes", { size: 50, color: shallows }),
    ]),
    slide(quay, [
      header("A shorter walk to the ferry", "With luggage, at seven in the morning"),
      walks.map(({ from, metres, color, y }) =>
        group(
          paragraph([110, y - 60], from, { fontWeight: 700 }),
          line([110, y + 20], [110 + metres * 1.4, y + 20], color, 14, { markerStart: "dot", markerEnd: "arrow" }),
          heading([150 + metres * 1.4, y + 60], `${metres} m`, { size: 110, color }),
        ),
      ),
    ]),
    slide(quay, [
      header("Who brings what"),
      table([110, 330], { columns: [400, 646, 646], rowHeight: 156, fontSize: 1.1, headerPosition: "both" }, [
        ["", "The harbour", "Vesper Line"],
        ["Once", "Opens the old gate", "Mends the roof"],
        ["Every day", "Holds the ferry until 07:30", "Brings 97 passengers"],
        ["Every year", "Inspects the track", "Pays 32,000 in rent"],
      ]),
    ]),
    slide(water, [
      header("Ready by March"),
      rect([180, 594, 1305, 12], shallows),
      across(dates, 40, ([month, step], left, width, index) =>
        group(
          labelled(circle([left + 70, 600], 70, index === 3 ? buoy : foam), String(index + 1), 64, sea, {
            fontWeight: 800,
          }),
          subheading([left, 780], month, { width }),
          paragraph([left, 846], step, { color: shallows, width }),
        ),
      ),
    ]),
  ],
);
