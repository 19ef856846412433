/*
 * Draws eleven lost things, each on a coloured tile of the same size, from one shared palette. The
 * palette is exported along with the pictures, so a slide can use the same colours around them. A
 * tile's ground is painted first and the thing over it, and inside a thing the later shapes cover
 * the earlier ones.
 */
import { drawing, type Hex } from "backend/seed/compose";

/**
 * Changing a value recolours the tiles and the things together. White is not in the list; the
 * drawings write it out themselves.
 */
export const lostColors = {
  ink: "#2b2140",
  brick: "#d9482b",
  rose: "#f6b9bd",
  sand: "#f3e2c4",
  moss: "#2f6b4f",
  sun: "#f5b32e",
  sky: "#8fc3d9",
} as const;
/**
 * Short names for the templates below, with the exported object as the one place where the values
 * are set.
 */
const { ink, brick, rose, sand, moss, sun, sky } = lostColors;

/**
 * The markup uses the tile's own coordinates, 384 wide and 360 high. The thing should stand out
 * from its ground: the key is drawn in sun because its tile is ink.
 */
const tile = (ground: Hex, thing: string) =>
  drawing([0, 0, 384, 360], `<path d="M0 0h384v360H0z" fill="${ground}"/>${thing}`);

/**
 * Some shapes count on being covered. The mitten's thumb has the same rose as the hand, so the two
 * merge, and the cuff hides their lower edge. The suitcase and the book reuse their tile's colour,
 * but on top of other shapes, where it still shows: as half-clear straps on the case, and as lines
 * on the cover and the pages.
 */
export const lostThings = {
  umbrella: tile(
    sand,
    `<path d="M192 70a122 122 0 0 1 122 122c-20-22-61-22-81 0-20-22-61-22-82 0-20-22-61-22-81 0A122 122 0 0 1 192 70z" fill="${moss}"/>
    <path d="M192 186v92a28 28 0 0 1-56 0" fill="none" stroke="${ink}" stroke-width="14" stroke-linecap="round"/>`,
  ),
  suitcase: tile(
    sky,
    `<path d="M118 130h148a20 20 0 0 1 20 20v126a20 20 0 0 1-20 20H118a20 20 0 0 1-20-20V150a20 20 0 0 1 20-20z" fill="${ink}"/>
    <path d="M154 130V96a16 16 0 0 1 16-16h44a16 16 0 0 1 16 16v34" fill="none" stroke="${ink}" stroke-width="16"/>
    <path d="M98 186h188v18H98z" fill="${sun}"/>
    <path d="M148 130h18v166h-18zM218 130h18v166h-18z" fill="${sky}" opacity=".5"/>`,
  ),
  glasses: tile(
    sun,
    `<circle cx="130" cy="196" r="50" fill="none" stroke="${ink}" stroke-width="16"/>
    <circle cx="254" cy="196" r="50" fill="none" stroke="${ink}" stroke-width="16"/>
    <path d="M176 180q16-14 32 0M82 184l-26-28M302 184l26-28" fill="none" stroke="${ink}" stroke-width="14" stroke-linecap="round"/>`,
  ),
  mitten: tile(
    moss,
    `<path d="M126 246v-94a70 70 0 0 1 140 0v94z" fill="${rose}"/>
    <path d="M150 236L98 184a26 26 0 0 1 38-36l40 40z" fill="${rose}"/>
    <path d="M116 246h160a14 14 0 0 1 14 14v30a14 14 0 0 1-14 14H116a14 14 0 0 1-14-14v-30a14 14 0 0 1 14-14z" fill="${sand}"/>`,
  ),
  hat: tile(
    rose,
    `<path d="M70 252h244a20 20 0 0 1 0 28H70a20 20 0 0 1 0-28z" fill="${ink}"/>
    <path d="M116 252c-8-90 6-150 34-160 20-6 30 10 42 10s22-16 42-10c28 10 42 70 34 160z" fill="${ink}"/>
    <path d="M114 214h156l2 38H112z" fill="${brick}"/>`,
  ),
  key: tile(
    ink,
    `<circle cx="146" cy="146" r="56" fill="none" stroke="${sun}" stroke-width="22"/>
    <path d="M188 188l100 100M252 252l30-30M222 222l24-24" stroke="${sun}" stroke-width="22" stroke-linecap="round"/>`,
  ),
  book: tile(
    sand,
    `<path d="M96 92h148a44 44 0 0 1 44 44v140H140a44 44 0 0 1-44-44z" fill="${brick}"/>
    <path d="M96 232a44 44 0 0 1 44-44h148v88H140a44 44 0 0 1-44-44z" fill="#fff"/>
    <path d="M130 232h158" stroke="${sand}" stroke-width="10"/>
    <path d="M132 124h84" stroke="${sand}" stroke-width="14" stroke-linecap="round"/>`,
  ),
  bear: tile(
    moss,
    `<circle cx="126" cy="112" r="34" fill="${sand}"/>
    <circle cx="258" cy="112" r="34" fill="${sand}"/>
    <circle cx="192" cy="182" r="104" fill="${sand}"/>
    <circle cx="156" cy="168" r="12" fill="${ink}"/>
    <circle cx="228" cy="168" r="12" fill="${ink}"/>
    <ellipse cx="192" cy="216" rx="42" ry="34" fill="#fff"/>
    <path d="M174 204h36l-18 20z" fill="${ink}"/>`,
  ),
  sock: tile(
    sky,
    `<path d="M170 108h104v88c0 20-8 34-22 48l-44 42a58 58 0 0 1-82-82l44-42z" fill="${brick}"/>
    <path d="M170 70h104v46H170z" fill="#fff"/>
    <path d="M118 212l82 82a58 58 0 0 1-74-8 58 58 0 0 1-8-74z" fill="#fff"/>`,
  ),
  ball: tile(
    sun,
    `<circle cx="192" cy="180" r="104" fill="#fff"/>
    <path d="M88 180h208M192 76v208M118 108a104 104 0 0 1 0 144M266 108a104 104 0 0 0 0 144" fill="none" stroke="${ink}" stroke-width="12"/>`,
  ),
  bottle: tile(
    rose,
    `<path d="M158 64h68v36l22 34v148a24 24 0 0 1-24 24h-64a24 24 0 0 1-24-24V134l22-34z" fill="${moss}"/>
    <path d="M136 176h112v62H136z" fill="${sand}"/>
    <path d="M152 52h80v30h-80z" fill="${ink}"/>`,
  ),
};
