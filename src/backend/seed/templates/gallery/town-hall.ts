/*
 * Builds a ten-slide deck for a company meeting as one constant object when the module loads. Its
 * recurring shape is a round-topped arch, computed from a box and used as scenery, as the ground
 * for agenda entries and behind icons. Three themes made from five shades set the colours, and the
 * callbacks given to the layout helpers place each entry by offsets from the box they receive.
 */
import {
  type Box,
  body,
  centred,
  chart,
  columns,
  display,
  entry,
  everydayPages,
  flushRight,
  grid,
  type Hex,
  headline,
  icon,
  labelSizes,
  midway,
  ornament,
  outline,
  page,
  portrait,
  rows,
  rule,
  stage,
  standing,
  stylesIn,
  subhead,
  topic,
  withoutScale,
} from "backend/seed/templates/kit";
import type { GalleryTemplate } from "backend/seed/templates/template";

/**
 * Text colours are paired with these by hand where a slide sets its own fill: on the agenda,
 * `wine` stands on `pink` and `rose`, and `blush` on `berry` and `wine`. A changed shade needs
 * those pairs checked.
 */
const [pink, rose, berry, wine, blush] = ["#ffc4dd", "#ff5c93", "#b3124f", "#5e0a2e", "#fff3f7"] as const;
/**
 * Headlines and text share one family, so weight, spacing and size tell them apart.
 */
const style = stylesIn({
  headlines: { fontFamily: "Epilogue", fontWeight: 800, letterSpacing: -0.025 },
  text: "Epilogue",
  sizes: [170],
});
/**
 * The accent is dark, so `onAccent` is the palest shade.
 */
const bright = style("Hall pink", { ground: pink, ink: wine, soft: "#6f1a3e", accent: berry, onAccent: blush });
/**
 * The everyday pages are built on this theme too.
 */
const light = style("Hall blush", { ground: blush, ink: wine, soft: "#74384f", accent: berry });
/**
 * Swaps the ground and ink of the light theme. The accent moves from `berry` to the lighter
 * `rose`, which stands out better on `wine` and takes dark text.
 */
const dark = style("Hall wine", { ground: wine, ink: blush, soft: pink, accent: rose, onAccent: wine });

/**
 * The box is the arch's full extent, so `top` is the crown and `top + height` the foot. `height`
 * must be at least half of `width`: at exactly half, as in [600, 720, 720, 360], the sides have no
 * length and a half circle is left. With less, the curve would start below the foot.
 */
function arch([left, top, width, height]: Box, fill: Hex) {
  // Half the width makes the top a true half circle. For a box 240 wide and 180 high it is 120,
  // which leaves straight sides of 60.
  const radius = width / 2;
  // The path starts at the bottom left, climbs to where the curve begins, arcs over to the right
  // side, drops to the foot and closes along the base. It uses the same slide coordinates as the
  // box, not offsets from its corner. The arc's last flag, 1, bends it upwards; 0 would cut a
  // hollow into the shape.
  return outline(
    [left, top, width, height],
    `M${left} ${top + height}V${top + radius}a${radius} ${radius} 0 0 1 ${width} 0V${top + height}z`,
    fill,
  );
}

/**
 * Many arches are sized to stand on the slide's bottom edge at 1080, so moving `top` means
 * changing `height` by as much. The row under "50,000" fills the width exactly, 8 * 240 = 1920, so
 * a ninth colour would fall outside. On the divider the three arches share a centre line at 1540
 * and come largest first, or the big one would hide the others. Portraits become round through a
 * radius of half their side, such as 210 for 420.
 */
export const townHall: GalleryTemplate = {
  key: "town-hall",
  id: "8eb443af-5370-4817-b929-25119ae2dfaf",
  name: "Town hall",
  description: "The monthly hour for the whole company: figures, news, new faces, thanks, and time for questions.",
  categories: ["meetings", "people"],
  maker: "northlight",
  pages: [
    page(
      bright,
      [
        ornament(arch([0, 620, 720, 460], berry), arch([600, 720, 720, 360], rose), arch([1200, 560, 720, 520], wine)),
        display([120, 30, 1680, 450], "All of us, 4 pm", { ...standing, size: 150 }),
        subhead([120, 495, 1100, 70], "The October town hall"),
      ],
      { type: "title" },
    ),
    page(
      light,
      [
        topic("The next hour"),
        columns(
          [120, 340, 1680, 740],
          24,
          [
            ["4:00", "How we are doing", pink, wine],
            ["4:15", "News from the\u00a0teams", rose, wine],
            ["4:30", "New faces and\u00a0thanks", berry, blush],
            ["4:40", "Now ask us anything", wine, blush],
          ],
          ([time, name, fill, color], [x, y, w, h]) => [
            arch([x, y, w, h], fill),
            headline([x + 30, y + 170, w - 60, 110], time, { ...centred, color }),
            subhead([x + 30, y + 320, w - 60, 300], name, { ...centred, color, size: 41 }),
          ],
        ),
      ],
      { type: "agenda" },
    ),
    page(
      dark,
      [
        ornament(
          arch([1160, 160, 760, 920], berry),
          arch([1290, 400, 500, 680], rose),
          arch([1420, 640, 240, 440], pink),
        ),
        display([120, 60, 1020, 640], "How we are doing", { ...standing, size: 144 }),
        body([120, 740, 900, 200], "With Clara, who has counted twice"),
      ],
      { type: "divider" },
    ),
    page(
      bright,
      [
        display([120, 140, 1680, 440], "50,000", { ...centred, ...standing, size: 360 }),
        subhead([360, 600, 1200, 170], "bicycles mended since we opened. The last thousand took nine days.", {
          ...centred,
          size: 56,
        }),
        ornament(
          [berry, rose, wine, rose, berry, wine, rose, berry].map((fill, index) =>
            arch([index * 240, 900, 240, 180], fill),
          ),
        ),
      ],
      { type: "big-number" },
    ),
    page(light, [
      headline([120, 110, 690, 420], "People wait half as long"),
      body(
        [120, 600, 560, 350],
        "Days until a repair is done. A second bench in every shop made the difference.",
        standing,
      ),
      chart(
        "bar",
        [840, 130, 960, 840],
        { categories: ["May", "Jun", "Jul", "Aug", "Sep", "Oct"], series: { Days: [8, 8, 7, 6, 5, 4] } },
        { ...withoutScale, ...labelSizes(48, 32), barWidth: 140, cornerRadius: 70 },
      ),
    ]),
    page(
      light,
      [
        topic("News from the teams"),
        grid(
          stage,
          2,
          32,
          [
            ["wrench", "Workshops", "The harbour shop opens on the 14th of November."],
            ["smartphone", "App", "Customers now see a photo of every part we replace."],
            ["truck", "Deliveries", "Two cargo bikes now do the work of the van."],
            ["heart-handshake", "People", "Everybody gets five days a year for learning."],
          ],
          ([sign, name, words], [x, y, w, h]) => [
            arch([x, y + 20, 190, 220], pink),
            icon(sign, [x + 47, y + 96, 96], wine),
            entry([x + 230, y + 44, w - 260, h - 44], name, words),
          ],
        ),
      ],
      { type: "columns" },
    ),
    page(
      dark,
      [
        topic("Say hello to"),
        columns(
          stage,
          48,
          [
            ["Imani", "Mechanic\nOnce rode to Rome"],
            ["Theo", "Parts\nOwns eleven bells"],
            ["Mei", "App\nBakes on Mondays"],
            ["Rafael", "Deliveries\nNever gets lost"],
          ],
          ([name, words], [x, y, w], index) => [
            portrait(index, [x, y, w, w], index % 2 ? [rose, blush] : [pink, berry], w / 2),
            entry([x, y + w + 36, w, 200], name, words, { ...centred, paragraphSpacing: 0 }),
          ],
        ),
      ],
      { type: "team" },
    ),
    page(
      bright,
      [
        ornament(arch([120, 200, 560, 880], berry)),
        portrait(4, [190, 270, 420, 420], [blush, wine], 210),
        subhead([160, 750, 480, 200], "Thank you, Hanna", { ...centred, color: blush, size: 60 }),
        headline([800, 200, 1000, 600], "“She stayed until nine so that a nurse could ride to her night shift.”", {
          ...midway,
          size: 84,
        }),
        body([800, 830, 1000, 120], "Put forward by the station shop"),
      ],
      { type: "image-and-text" },
    ),
    page(light, [
      topic("For your calendar"),
      rows(
        stage,
        0,
        [
          ["14 Nov", "The harbour shop opens", "Come by, there is soup"],
          ["28 Nov", "Next town hall", "Same room, same time"],
          ["12 Dec", "Winter ride and dinner", "Lights are compulsory"],
        ],
        ([day, name, words], [x, y, w, h]) => [
          rule([x, y, w, h]),
          headline([x, y + 20, 516, h - 30], day, { ...midway, size: 68, color: berry }),
          subhead([x + 540, y + 20, 580, h - 30], name, midway),
          body([x + 1140, y + 20, 540, h - 30], words, { ...midway, ...flushRight }),
        ],
      ),
    ]),
    page(
      dark,
      [
        ornament(arch([0, 740, 640, 340], rose), arch([640, 740, 640, 340], pink), arch([1280, 740, 640, 340], berry)),
        display([120, 80, 1680, 360], "Ask us anything", { ...centred, ...standing, size: 140 }),
        body([360, 480, 1200, 180], "Put your hand up, or write to ask@spoke.example", centred),
      ],
      { type: "closing" },
    ),
  ],
  everyday: everydayPages(light, {
    photos: ["rows-of-coloured-cups", "pastel-hills", "red-marigold", "half-a-fig-in-a-red-bowl"],
    radius: 40,
  }),
};
