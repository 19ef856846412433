/*
 * Tells a board meeting in five slides of one yellow and one black. Each slide begins with
 * `agenda`, the strip that shows how far the meeting has come, and sets one large statement, chart
 * or table beneath it. The two styles are the same pair of colours with ground and ink swapped, so
 * the strip must be given the ink that fits its slide.
 */
import {
  across,
  chart,
  deck,
  group,
  type Hex,
  heading,
  labelSizes,
  paragraph,
  rect,
  reword,
  slide,
  style,
  table,
  title,
  withoutScale,
} from "backend/seed/compose";
import { demoFolder } from "backend/seed/folders";
import { daysAgo, hoursAgo } from "backend/seed/time";

const [yellow, black] = ["#ffd91f", "#14130f"] as const;
/**
 * The accent equals the ink, so words on shapes in the accent colour come out in the ground
 * colour.
 */
const bill = style("Bill", { ground: yellow, ink: black, accent: black });
const reversed = style("Bill, reversed", { ground: black, ink: yellow, accent: yellow });

/** On every slide; the item at hand stands out. */
function agenda(ink: Hex, current?: number) {
  // Four items with gaps of 44 are (1700 + 44) / 4 - 44 = 392 wide and start at 110, 546, 982 and
  // 1418, so the last one ends at the right margin, 1810.
  return across(["Where we stand", "A second train", "Money until spring", "Votes"], 44, (item, left, width, index) => {
    // `current` counts from 1, and without it, as on the cover, no item is dimmed. The opacity
    // goes on each member because a group draft has only members and a rotation.
    const opacity = current === undefined || current === index + 1 ? undefined : 0.4;
    return group(
      { ...rect([left, 110, width, 10], ink), opacity },
      paragraph([left, 186], String(index + 1), { size: 46, lineHeight: 1.15, fontWeight: 900, opacity }),
      paragraph([left, 240], item, { size: 46, lineHeight: 1.15, width, opacity }),
    );
  });
}

/**
 * The phrase "We had hoped for 70" stands both in the history and on the second slide, so the two
 * have to be edited together. The cover's "May" would need 2.49 × 850, about 2116 px, and is held
 * to the 1848 px between its start at 72 and the slide's right edge.
 */
export const boardMeeting = deck(
  "board-meeting",
  {
    name: "Board meeting, May",
    place: demoFolder("springPlans"),
    made: { by: "tomas", at: daysAgo(8) },
    history: [{ by: "mara", at: hoursAgo(25), change: reword("We had hoped for 70", "We had planned for 65") }],
  },
  [
    slide(bill, [agenda(black), title([72, 940], "May", { size: 850, lineHeight: 0.9 })]),
    slide(bill, [
      agenda(black, 1),
      title([100, 820], "77%", { size: 620, lineHeight: 0.9, letterSpacing: 0.02 }),
      paragraph([110, 960], "of all beds were sold in the first season. We had hoped for 70.", {
        size: 52,
        fontWeight: 700,
      }),
    ]),
    slide(reversed, [
      agenda(yellow, 2),
      title([90, 790], "2,300", { size: 560, lineHeight: 0.9 }),
      paragraph([110, 960], "people asked for a bed in July when there was none left.", { size: 52, fontWeight: 700 }),
    ]),
    slide(bill, [
      agenda(black, 3),
      heading([104, 520], "February\nis thin", { size: 150, width: 720 }),
      paragraph([110, 910], "In the bank at the end of\nthe month, in thousands"),
      chart(
        "bar",
        [860, 340, 970, 650],
        {
          categories: ["Oct", "Nov", "Dec", "Jan", "Feb", "Mar"],
          series: { Thousands: [610, 470, 390, 210, 60, 280] },
          colors: [black],
        },
        { ...withoutScale, ...labelSizes(46, 38), "value-labels/font-weight": 900, barWidth: 120 },
      ),
    ]),
    slide(bill, [
      agenda(black, 4),
      heading([104, 450], "Three votes", { size: 150 }),
      table([110, 530], { columns: [1010, 340, 342], rowHeight: 108, figuresFrom: 2, fontSize: 1.1 }, [
        ["The board is asked to", "Moved by", "Cost"],
        ["Buy four carriages from the old coast line", "Mara", "380,000"],
        ["Rent platform nine for three years", "Tomas", "96,000"],
        ["Open the sale for March in November", "Mira", "nothing"],
      ]),
    ]),
  ],
);
