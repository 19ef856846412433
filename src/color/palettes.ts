/*
 * Offers the colour palettes for charts. The fixed ones are parsed once, when the module loads,
 * and shared by all callers; the tints are worked out anew from the given colour on each call.
 */
import type { ChartPalette, ChartPaletteId, Color } from "app/entities/types";
import { lightnessRange, toRgb } from "color/convert";

function palette(id: ChartPaletteId, name: string, colors: string): ChartPalette {
  // toRgb may give nothing for a text it can't read, and flatMap then drops that entry: eight
  // codes with one misspelt would give a palette of seven colours, without an error.
  return { id, name, colors: colors.split(" ").flatMap((color) => toRgb(color) ?? []) };
}

const FIXED_PALETTES = [
  palette("diverging", "Diverging", "#2b5fa8 #5b93cf #a3c6e8 #d9dde3 #f6c9a8 #ec9668 #d65f45 #a32c35"),
  palette("saturated", "Saturated", "#4a5ff0 #ff5c39 #00b388 #ffbe1a #b445e0 #00a6e8 #f2418f #7ac70c"),
  palette(
    "colorblind-friendly",
    "Colorblind friendly",
    "#0072b2 #e69f00 #009e73 #cc79a7 #56b4e9 #d55e00 #f0e442 #6f7387",
  ),
  palette("morning-dawn", "Morning dawn", "#3d3a75 #7a5aa6 #b86fb0 #e88aa3 #f7a98c #fbc98a #fde3a7 #9fb4e3"),
  palette("blue-ocean", "Blue ocean", "#0b2f57 #12568c #1a80b6 #2aa7c9 #5cc6d0 #96ddd6 #c6ece2 #6b8fb3"),
  palette("woody-greens", "Woody greens", "#1f4030 #356b45 #5a9152 #8fb569 #c5d38d #d9b97a #a9814f #6e5236"),
  palette("sunburst", "Sunburst", "#8c1c2b #c62f2f #ec5429 #f7812b #fbab30 #fdd04a #fee98c #b5653a"),
];

/** The tints of the colour first, then the fixed palettes. */
export function getAllPalettes(color: Color): readonly ChartPalette[] {
  return [{ id: "tints", name: "Chart colors - Mono", colors: lightnessRange(color) }, ...FIXED_PALETTES];
}

/**
 * Gives undefined for an unknown id. The tints are computed even when a fixed palette is asked
 * for, as the whole list is built first.
 */
export function getColorPalette(color: Color, id: ChartPaletteId): ChartPalette | undefined {
  return getAllPalettes(color).find((candidate) => candidate.id === id);
}
