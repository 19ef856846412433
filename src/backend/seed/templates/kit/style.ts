import { seedId } from "backend/seed/cast";
import { type Hex, rgb } from "backend/seed/compose/draft";
import type { Face } from "backend/seed/compose/style";
import { colord } from "colord";
import { lightnessRange } from "lib/color";
import { BASE_FONT_SIZE } from "model/slide-size";
import type { ChartPaletteId, Color, FontFamilyName, StyleEntity, TextStyle } from "model/types";

interface Typography {
  readonly headlines: Face;
  /** Not given: the text's family, bold. */
  readonly subheads?: Face;
  readonly text: FontFamilyName;
  /**
   * px of the big and the medium headline; 160 and 88. The medium one heads most slides, and those of the layouts: where
   * a template has another size, titles jump once somebody mixes them.
   */
  readonly sizes?: readonly [big: number, medium?: number];
  /** Some faces draw a list's dots so small that they can hardly be seen. */
  readonly bullets?: Face;
}

interface Palette {
  readonly ground: Hex;
  /** Headlines. */
  readonly ink: Hex;
  /** Running text. */
  readonly soft: Hex;
  /** Shapes, charts, bullets and links. */
  readonly accent: Hex;
  /** Text in shapes; the ground */
  readonly onAccent?: Hex;
}

const SERIES_CONTRAST = 1.5;

/** The accent's tints where a chart's series can be told apart by them; those of a yellow or a bright red can't. */
function chartPalette(accent: Color): ChartPaletteId {
  const [, second = accent] = lightnessRange(accent);
  return colord(accent).contrast(second) >= SERIES_CONTRAST ? "tints" : "varied";
}

/** The styles of one template share their type and differ in their colours. */
export function stylesIn({ headlines, subheads, text, bullets, sizes: [big, medium = 88] = [160] }: Typography) {
  return (name: string, palette: Palette): StyleEntity => {
    const { ground, ink, soft, accent, onAccent = ground } = palette;
    const set = (size: number, lineHeight: number, color: Hex, face?: Face): TextStyle => ({
      ...face,
      fontSize: size / BASE_FONT_SIZE,
      lineHeight,
      color: rgb(color),
    });
    const wash = (a: number): Color => ({ ...rgb(ink), a });
    return {
      id: seedId("template-style", name),
      kind: "style",
      name,
      backgroundColor: rgb(ground),
      textColor: rgb(ink),
      primaryColor: rgb(accent),
      fontFamily: text,
      bullet: bullets,
      styles: {
        "headline-big": set(big, 1, ink, headlines),
        "headline-medium": set(medium, 1.08, ink, headlines),
        "headline-small": set(46, 1.2, ink, subheads ?? { fontWeight: 700, letterSpacing: -0.015 }),
        paragraph: { ...set(40, 1.35, soft), paragraphSpacing: 0.6 },
        "small-text": set(30, 1.35, soft),
        shape: { textColor: rgb(onAccent) },
        table: {
          fontSize: 34 / BASE_FONT_SIZE,
          headerBackgroundColor: rgb(ink),
          alternateRowBackgroundColor: wash(0.06),
          borderColor: wash(0.2),
        },
        chart: { fontSize: 30 / BASE_FONT_SIZE, axisColor: rgb(soft), palette: chartPalette(rgb(accent)) },
      },
    };
  };
}
