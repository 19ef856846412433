/*
 * Makes the breakfast deck, set throughout in a font that is known only when the library has been
 * filled; that is why the style and the deck are functions and not constants. `breakfast` calls
 * `menuStyle` once and gives the result to all five slides, some of which replace its ground with
 * yolk or jam. Pictures come from the drawings and the film from the demo videos.
 */
import { seedObjectId } from "backend/seed/acting";
import {
  across,
  circle,
  deck,
  group,
  header,
  heading,
  image,
  italic,
  paragraph,
  pill,
  slide,
  style,
  subheading,
  table,
  title,
  video,
} from "backend/seed/compose";
import { breakfastTray, dishes } from "backend/seed/drawings/breakfast";
import { demoFolder } from "backend/seed/folders";
import { daysAgo } from "backend/seed/time";
import { demoVideos } from "backend/seed/videos";
import { fontCssName } from "model/text-style";
import type { FontFamily } from "model/types";

const [linen, coffee, jam, yolk] = ["#fbefd9", "#43241a", "#c8372d", "#f7b32b"] as const;

/** Set in the workspace's own font. */
export function menuStyle(font: FontFamily) {
  // One CSS name serves headlines and all other text, and the font itself goes along in `fonts`,
  // since it is an uploaded family.
  const fontFamily = fontCssName(font);
  const face = { fontFamily, fontWeight: 700, letterSpacing: -0.02 };
  // The style is built anew on every call, for the deck here and for publishing with the other
  // workspace styles. Both its ids come from fixed names, so the results belong together although
  // they are separate objects.
  return {
    ...style("Menu card", { ground: linen, ink: coffee, accent: jam, face, fontFamily, fonts: [font] }),
    workspaceStyleId: seedObjectId("style", "menu-card"),
  };
}

/**
 * `as const` makes each row a tuple of three, which lets the columns below take it apart by
 * position.
 */
const onTheTray = [
  [dishes.croissant, "A croissant", "still warm, from Inch"],
  [dishes.egg, "An egg", "laid in Fennick"],
  [dishes.coffee, "Coffee", "as much as you like"],
] as const;

export function breakfast(font: FontFamily) {
  const menu = menuStyle(font);
  // On the tray slide three columns with gaps of 130 are (1700 + 130) / 3 - 130 = 480 wide. Each
  // dish is a square from 320 down to 800, with its words centred 240 px from the column's left.
  // In the table, row 4 is "Together", and its 3.10 is the sum of 1.45, 0.55 and 1.10, which the
  // heading repeats. The door card is centred on 1520, and its rotation is added by spreading
  // because `group` takes only members.
  return deck(
    "breakfast",
    { name: "Breakfast on board", place: demoFolder("breakfast"), made: { by: "mira", at: daysAgo(5.8) } },
    [
      slide(
        menu,
        [
          image(breakfastTray, [960, 0, 960, 1080]),
          title([104, 480], "Breakfast\non board", { size: 180, width: 840 }),
          paragraph([112, 780], italic("Three things, done properly"), { size: 56, width: 800 }),
        ],
        { ground: yolk },
      ),
      slide(menu, [
        header("On every tray"),
        across(onTheTray, 130, ([dish, name, whence], left, width) =>
          group(
            image(dish, [left, 320, width, width]),
            subheading([left + width / 2, 900], name, { size: 68, textAlign: "center", width }),
            paragraph([left + width / 2, 966], italic(whence), { textAlign: "center", width }),
          ),
        ),
      ]),
      slide(
        menu,
        [
          video(demoVideos.breakfast, [950, 110, 860, 860], 48),
          heading([104, 460], "Served with\nthe sunrise", { size: 140, width: 820 }),
          paragraph([112, 700], italic("Between Saltby and the sea"), { size: 52, width: 800 }),
        ],
        { ground: yolk },
      ),
      slide(menu, [
        header("A tray costs us 3.10"),
        table(
          [110, 330],
          {
            columns: [620, 740, 332],
            rowHeight: 124,
            figuresFrom: 2,
            fontSize: 1.2,
            marked: { row: 4, fill: yolk, color: coffee },
          },
          [
            ["What", "From", "Cost"],
            ["Croissant and jam", "The bakery at Inch", "1.45"],
            ["Egg", "Fennick orchard", "0.55"],
            ["Coffee and milk", "The roastery on the quay", "1.10"],
            ["Together", "", "3.10"],
          ],
        ),
      ]),
      slide(
        menu,
        [
          heading([104, 400], "Hang the card\non your door\nby midnight.", { size: 150, color: linen, width: 1100 }),
          {
            ...group(
              pill([1320, 130, 400, 820], linen),
              circle([1520, 320], 90, jam),
              subheading([1520, 550], "Wake me", { textAlign: "center", width: 340 }),
              paragraph([1410, 650], "[x] at 6:40\n[ ] at 7:00\n[ ] never", { size: 48, width: 280 }),
            ),
            rotation: 7,
          },
        ],
        { ground: jam },
      ),
    ],
  );
}
