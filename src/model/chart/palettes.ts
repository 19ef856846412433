import { lightnessRange, shadeOn, toRgb, WHITE } from "lib/color/convert";
import type { ChartPalette, ChartPaletteId, Color } from "model/types";

function palette(id: ChartPaletteId, name: string, colors: string): ChartPalette {
  return { id, name, colors: colors.split(/\s+/).flatMap((color) => toRgb(color) ?? []) };
}

const FIXED_PALETTES = [
  palette(
    "diverging",
    "Diverging",
    `#227b6a #e67e22 #f9ca24 #9b59b6 #6bbdf3 #11494d #64ddbb #8f6f40 #a0b58d #fd5b03
    #63393e #ff7416 #f29b34 #d33257 #3d8eb9 #71ba51 #fec606 #e75926 #6c8784 #cf000f
    #bada55 #ff6766 #ee543a #8870ff #eee657 #00b5b5 #8870ff #1d2247`,
  ),
  palette("saturated", "Saturated", "#5b01ef #ff8a99 #2d74fe #ff1a38 #fee605 #142f65 #49d3ff #ed1fad"),
  palette(
    "colorblind-friendly",
    "Colorblind friendly",
    "#000000 #e69f00 #56b4e9 #007656 #f0e442 #0072b2 #d55e00 #ff99d0",
  ),
  palette("morning-dawn", "Morning dawn", "#003f5c #665191 #a05195 #d45087 #ff7c43 #ffa600 #ffd600 #fff177"),
  palette("blue-ocean", "Blue ocean", "#3b41f5 #5656f6 #6e6cf6 #8684f9 #9f9cf8 #b7b5f9 #cdcefb #e7e5fd"),
  palette("woody-greens", "Woody greens", "#4d8d2a #609b3d #75a954 #8bb76f #a1c68c #b8d3a8 #d0e1c5 #e7f1e1"),
  palette("sunburst", "Sunburst", "#ce2c27 #d2383c #d74e56 #db6971 #e0868d #e7a3a9 #eec1c6 #f6e0e0"),
];

/** Neighbours differ in hue and lightness, and each stands out on light and on dark slides. */
const COMPANIONS = palette(
  "varied",
  "Chart colors - Varied",
  "#f0a51e #1fa898 #e85d55 #9a6bdb #4a90e2 #7cb342 #e87fb4 #8793a3",
);

/** What the palest companion has on a light slide. */
const LEAST_CONTRAST = 1.9;

/** The colour, then the companions but for the one that is most like it. */
function variedRange(color: Color, ground: Color): readonly Color[] {
  const distance = ({ r, g, b }: Color) => Math.hypot(r - color.r, g - color.g, b - color.b);
  const [nearest, near] = COMPANIONS.colors.toSorted((a, b) => distance(a) - distance(b));
  const apart = COMPANIONS.colors.filter((one) => one !== nearest && one !== near);
  const others = [...apart, ...(near ? [near] : [])];
  return [color, ...others.map((one) => shadeOn(ground, one, LEAST_CONTRAST))];
}

/** Those that are made from the colour first, then the fixed palettes. `ground`: of the charts. */
export function getAllPalettes(color: Color, ground = WHITE): readonly ChartPalette[] {
  return [
    { ...COMPANIONS, colors: variedRange(color, ground) },
    { id: "tints", name: "Chart colors - Mono", colors: lightnessRange(color) },
    ...FIXED_PALETTES,
  ];
}

export function getColorPalette(color: Color, id: ChartPaletteId, ground?: Color): ChartPalette | undefined {
  return getAllPalettes(color, ground).find((candidate) => candidate.id === id);
}
