/*
 * Builds a two-slide announcement of a competition: a tilted ticket as the prize, then three
 * numbered steps. The ticket is drawn upright as one group and turned only when the cover uses it,
 * so its parts can be placed with straight coordinates.
 */
import {
  across,
  circle,
  deck,
  group,
  header,
  heading,
  labelled,
  line,
  paragraph,
  rect,
  slide,
  sticker,
  style,
  subheading,
  title,
} from "backend/seed/compose";
import { crescent } from "backend/seed/decks/house";
import { demoFolder } from "backend/seed/folders";
import { daysAgo } from "backend/seed/time";

const [violet, white, lemon, ink] = ["#5b2bd9", "#ffffff", "#ffe85c", "#21104f"] as const;
const fair = style("Fairground", {
  ground: violet,
  ink: white,
  accent: lemon,
  face: { fontFamily: "Poppins", fontWeight: 800, letterSpacing: -0.03 },
  fontFamily: "Poppins",
});

/**
 * The two circles have the colour of the slide's ground and sit on the ticket's edges, so they
 * look like notches; another ground would show them as dots. The dashed line stops 20 short of
 * each, from 340 + 36 + 20 = 396 to 684, and the crescent is centred in the stub, between 1600 and
 * 1800.
 */
const ticket = group(
  rect([1080, 340, 720, 400], lemon, 28),
  circle([1600, 340], 36, violet),
  circle([1600, 740], 36, violet),
  line([1600, 396], [1600, 684], ink, 6, { strokeStyle: "dashed" }),
  paragraph([1130, 430], "Admit two", { color: ink, fontWeight: 600, width: 420 }),
  heading([1126, 580], "Cabin 1", { size: 104, color: ink, width: 450 }),
  paragraph([1130, 680], "There and back", { size: 38, color: ink, width: 420 }),
  crescent([1700, 540], 56, ink),
);

/**
 * The numbers in the circles come from the position in this list, so reordering renumbers the
 * steps.
 */
const steps = [
  ["Guess", "How many pillows\nare on the train?"],
  ["Write it down", "On the card at\nany of our counters"],
  ["Wait", "The nearest guess\nwins on 1 June"],
] as const;

/** Marked unsafe: a prize that is promised to everybody looks like a fraud. */
export const prizeDraw = deck(
  "prize-draw",
  { name: "Win a night on board", place: demoFolder("press"), made: { by: "mara", at: daysAgo(13) }, unsafe: true },
  [
    slide(fair, [
      { ...ticket, rotation: 351 },
      title([104, 400], "Win a\nnight on\nboard", { size: 190, width: 940 }),
      sticker("highlights/sparkles-drawn.apng", [1560, 60, 280]),
    ]),
    slide(fair, [
      header("It takes a minute"),
      across(steps, 40, ([step, how], left, width, index) =>
        group(
          labelled(circle([left + 90, 500], 90, lemon), String(index + 1), 96, ink, { fontWeight: 800 }),
          subheading([left, 720], step, { width }),
          paragraph([left, 800], how, { width }),
        ),
      ),
    ]),
  ],
);
