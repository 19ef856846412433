/**
 * Holds the invented companies with their colours and signs, and draws a sign as a square picture.
 * A mark is a function that takes the colours and returns bare SVG paths, so symbolSvg and the
 * wordmark of the brand search can each set it on a ground of their own. The seeded workspace
 * takes its logo from here too.
 */
export interface Company {
  readonly name: string;
  /**
   * The brand search also accepts the part before the first dot and takes the first company that
   * matches, so that part should be unique in the list.
   */
  readonly domain: string;
  /**
   * `dark` is the ground and the colour of the name; the marks use only the other two, so they
   * stay visible on it.
   */
  readonly colors: { readonly accent: string; readonly dark: string; readonly light: string };
  /** Drawn in a square of 64. */
  readonly mark: (colors: Company["colors"]) => string;
}

export const vesperLine: Company = {
  name: "Vesper Line",
  domain: "vesper.example",
  colors: { accent: "#F2B544", dark: "#1B2350", light: "#F7F1E3" },
  mark: ({ accent, light }) =>
    `<path d="M34 12a15 15 0 1 0 13 22 13 13 0 0 1-13-22z" fill="${accent}"/><path d="M14 50h36" stroke="${light}" stroke-width="4" stroke-linecap="round"/>`,
};

/** The companies that the brand search knows. All are invented. */
export const companies: readonly Company[] = [
  vesperLine,
  {
    name: "Harbour",
    domain: "harbour.example",
    colors: { accent: "#FF6B4A", dark: "#06414F", light: "#E8F6F5" },
    mark: ({ accent, light }) =>
      `<path d="M34 11v28H16z" fill="${light}"/><path d="M38 20v19h11z" fill="${accent}"/><path d="M13 48q6.300 6 12.700 0t12.600 0T51 48" fill="none" stroke="${light}" stroke-width="4" stroke-linecap="round"/>`,
  },
  {
    name: "Night School",
    domain: "nightschool.example",
    colors: { accent: "#B9F27C", dark: "#2B1B4A", light: "#F3EEFC" },
    mark: ({ accent, light }) =>
      `<path d="M12 34q10-3 18 3v15q-8-6-18-3zm40 0q-10-3-18 3v15q8-6 18-3z" fill="${light}"/><path d="M32 10q1.500 8.500 10 10-8.500 1.500-10 10-1.500-8.500-10-10 8.500-1.500 10-10z" fill="${accent}"/>`,
  },
  {
    name: "Kiln",
    domain: "kiln.example",
    colors: { accent: "#FFB067", dark: "#7A2E1B", light: "#FBF0E6" },
    // Later paths cover earlier ones: the accent shape lies inside the light one and has to come
    // second.
    mark: ({ accent, light }) =>
      `<path d="M15 51V30a17 17 0 0 1 34 0v21z" fill="${light}"/><path d="M32 26c6 6 9 10 9 15a9 9 0 0 1-18 0c0-5 3-9 9-15z" fill="${accent}"/>`,
  },
  {
    name: "Fernway",
    domain: "fernway.example",
    colors: { accent: "#7FD6A0", dark: "#14432A", light: "#EFF7EC" },
    mark: ({ accent, light }) =>
      `<path d="M30 52Q13 50 13 32q17 2 17 20z" fill="${accent}"/><path d="M34 52q0-36 17-40 5 30-17 40z" fill="${light}"/>`,
  },
];

export function symbolSvg({ colors, mark }: Company): string {
  // The view box keeps the 64 units in which marks are drawn, shown at 256. The ground is painted
  // first, or it would hide the mark.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="256" height="256" viewBox="0 0 64 64"><path d="M0 0h64v64H0z" fill="${colors.dark}"/>${mark(colors)}</svg>`;
}
