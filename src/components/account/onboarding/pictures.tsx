// All pictures show one room, before and during a talk; the round light with a slide in it is the logo.
import type { Role } from "app/account/onboarding/core";
import type { Children, View } from "views";

/**
 * `part` is the share of ink in percent: `shade(68)` mixes 68% ink with 32% of the action colour,
 * so a higher number lies nearer to ink.
 */
const shade = (part: number) => `color-mix(in srgb, var(--action), var(--ink) ${part}%)`;
const NIGHT = shade(68);
const LIGHT = "var(--action)";
const LAMP = "var(--warning)";
const PAPER = "var(--paper)";
const INK = "var(--ink)";
/**
 * Fixed colours, unlike the CSS variables above, so hair does not change with the theme.
 */
const HAIR = { black: "#15120f", dark: "#3b2a24", brown: "#5b4034", red: "#a4572b" };
/**
 * The seats' middles are 75.5 apart, which leaves a gap of 10.5 between two seats. The outer ones
 * end 16.5 from either edge of the 400 wide picture.
 */
const SEAT_WIDTH = 65;
/** The middles of the five seats of the front row. */
const SEATS = [49, 124.5, 200, 275.5, 351] as const;

/** The slide is 160 by 90 inside. */
const Slide: View<{ x: number; y: number; width: number; children?: Children }> = ({ x, y, width, children }) => (
  <g transform={`translate(${x} ${y}) scale(${width / 160}) translate(-80 -45)`}>
    <rect width="160" height="90" rx="11" fill={PAPER} />
    {children}
  </g>
);

/**
 * SVG paints in document order, so children lie on top of the wall and the light. Their
 * coordinates are those of the 400 by 200 view box.
 */
const Stage: View<{ children?: Children }> = ({ children }) => (
  <svg className="onboarding-picture" viewBox="0 0 400 200" aria-hidden="true">
    <rect width="400" height="200" fill={NIGHT} />
    <circle cx="200" cy="74" r="113" fill={shade(56)} />
    <circle cx="200" cy="74" r="88" fill={LIGHT} />
    {children}
  </svg>
);

/**
 * The slide shares its middle, 200 and 74, with the round light. A width of 106 scales it by 106 /
 * 160 = 0.6625, so it is about 60 high. What is passed as `slide` uses the slide's own 160 by 90
 * coordinates, while children use those of the stage.
 */
const Room: View<{ slide?: Children; children?: Children }> = ({ slide, children }) => (
  <Stage>
    <Slide x={200} y={74} width={106}>
      {slide}
    </Slide>
    {children}
  </Stage>
);

/**
 * In slide coordinates: it runs from 27 to 63, evenly around the slide's middle at 45.
 */
const caret = <path d="M24 27v36" stroke={LIGHT} strokeWidth="5" strokeLinecap="round" />;

/**
 * `x` is the middle and `y` the top edge. With the default top of 160 and a height of 120 the seat
 * ends at 280, well below the picture's edge at 200, so only the upper corners appear rounded.
 */
const Seat: View<{ x: number; y?: number; width?: number; fill?: string }> = ({
  x,
  y = 160,
  width = SEAT_WIDTH,
  fill = shade(26),
}) => <rect x={x - width / 2} y={y} width={width} height="120" rx={width * 0.3} fill={fill} />;

/**
 * One set of elements serves several pictures, which works because React elements are immutable
 * descriptions.
 */
const frontRow = SEATS.map((x) => <Seat key={x} x={x} />);

/** Seen from behind: hair and shoulders above the back of the seat. */
const Person: View<{ x: number; y: number; coat: string; hair: string; cut?: "long" | "bun" }> = ({
  x,
  y,
  coat,
  hair,
  cut,
}) => (
  <g transform={`translate(${x} ${y})`} fill={hair}>
    <rect x="-30" y="22" width="60" height="60" rx="22" fill={coat} />
    {cut === "long" && <path d="M-18 0h36v30a8 8 0 0 1-8 8h-20a8 8 0 0 1-8-8z" />}
    {cut === "bun" && <circle cy="-22" r="9" />}
    <circle r="18" />
  </g>
);

/**
 * Drawn around its own middle, so `x` and `y` give the centre at any scale.
 */
const Letter: View<{ x: number; y: number; scale?: number }> = ({ x, y, scale = 1 }) => (
  <g transform={`translate(${x} ${y}) scale(${scale})`}>
    <rect x="-17" y="-11.5" width="34" height="23" rx="3" fill={LAMP} />
    <path d="M-16-8.500l16 11 16-11" fill="none" stroke={NIGHT} strokeWidth="2" strokeLinejoin="round" />
  </g>
);

/**
 * The back row has nine seats, 49 apart, with middles from 4 to 396, so the outermost are cut off
 * by the picture's edges. The nearer row comes second and covers their lower parts; its middle
 * seat alone has the lamp colour.
 */
export const StartPicture: View = () => (
  <Room slide={caret}>
    {[-4, -3, -2, -1, 0, 1, 2, 3, 4].map((place) => (
      <Seat key={place} x={200 + place * 49} y={140} width={42} />
    ))}
    {SEATS.map((x) => (
      <Seat key={x} x={x} y={168} fill={x === 200 ? LAMP : shade(44)} />
    ))}
  </Room>
);

/** The name that is typed stands on the lectern. */
export const NamePicture: View<{ name: string }> = ({ name }) => (
  <Room slide={caret}>
    <path d="M252 146v-30a10 10 0 0 1 10-10" fill="none" stroke={INK} strokeWidth="3" />
    <path d="M263 101v10" stroke={INK} strokeWidth="9" strokeLinecap="round" />
    <path d="M128 138h144l-14 62H142z" fill={INK} />
    <rect x="112" y="132" width="176" height="11" rx="5.5" fill={LAMP} />
    <text x="200" y="177" fontWeight="700" fontSize="18" fill={PAPER} textAnchor="middle">
      {[...(name.trim().split(" ")[0] ?? "")].slice(0, 11).join("")}
    </text>
  </Room>
);

/**
 * People come before the front row, so that the seats hide their lower bodies. Nobody sits at
 * `SEATS[2]`: the highlighted seat is drawn there last, its top 10 higher than the ordinary seat
 * it covers.
 */
export const JoinPicture: View = () => (
  <Room>
    <Person x={SEATS[0]} y={116} coat="var(--person-1)" hair={HAIR.dark} cut="bun" />
    <Person x={SEATS[1]} y={111} coat="var(--person-2)" hair={HAIR.black} />
    <Person x={SEATS[3]} y={114} coat="var(--person-3)" hair={HAIR.red} cut="long" />
    <Person x={SEATS[4]} y={109} coat="var(--person-5)" hair={HAIR.brown} />
    {frontRow}
    <Seat x={200} y={150} fill={LAMP} />
  </Room>
);

/** The light is left free for the new workspace's logo. */
export const LogoPicture: View = () => (
  <Stage>
    {frontRow}
    <Seat x={200} fill={LAMP} />
  </Stage>
);

/**
 * The map yields `false` for the middle seat, which React skips, so the other four seats carry a
 * letter and the person sits in the fifth.
 */
export const InvitePicture: View = () => (
  <Room>
    <Person x={200} y={118} coat="color-mix(in srgb, var(--action), var(--paper) 72%)" hair={HAIR.dark} cut="long" />
    {frontRow}
    {SEATS.map((x) => x !== 200 && <Letter key={x} x={x} y={182.5} />)}
  </Room>
);

/**
 * The letter is placed in slide coordinates, where 80 and 45 are the middle. Its scale multiplies
 * with the slide's: 34 × 2.2 × 0.6625 makes it about 50 wide in the picture.
 */
export const LetterPicture: View = () => <Room slide={<Letter x={80} y={45} scale={2.2} />}>{frontRow}</Room>;

/**
 * Spread before an element's own attributes, so a `strokeWidth` written after it replaces the 9.
 */
const stroked = { fill: "none", strokeWidth: 9, strokeLinecap: "round", strokeLinejoin: "round" } as const;

/** The slide that somebody in this role would show. */
const roleSlides: Readonly<Record<Role, Children>> = {
  leadership: (
    <>
      <path d="M30 76l32-34 14 14 16-20 38 40z" fill={LIGHT} />
      <path d="M90 38V12h26l-7 8 7 8H94v10z" fill={LAMP} />
    </>
  ),
  "product management": (
    <g {...stroked} strokeWidth="12">
      <path d="M30 25h44M96 65h34" stroke={LIGHT} />
      <path d="M58 45h52" stroke={LAMP} />
    </g>
  ),
  marketing: (
    <>
      <path d="M36 34h20l38-16v54L56 56v16H44V56h-8z" fill={LIGHT} />
      <path d="M110 45h16M108 29l12-8M108 61l12 8" {...stroked} strokeWidth="6" stroke={LAMP} />
    </>
  ),
  design: (
    <>
      <circle cx="42" cy="45" r="18" fill={LIGHT} />
      <path d="M80 27l19 36H61z" fill={LAMP} />
      <rect x="104" y="29" width="33" height="33" rx="4" fill={NIGHT} />
    </>
  ),
  sales: (
    <>
      <path d="M32 56h18v18H32zM58 46h18v28H58zM84 36h18v38H84z" fill={LIGHT} />
      <path d="M110 16h18v58h-18z" fill={LAMP} />
    </>
  ),
  other: (
    <g fill={LIGHT}>
      <circle cx="50" cy="45" r="9" />
      <circle cx="80" cy="45" r="9" fill={LAMP} />
      <circle cx="110" cy="45" r="9" />
    </g>
  ),
};

/**
 * Has its own, smaller view box instead of the stage. The slide is scaled by 88 / 160 = 0.55, so
 * it is 49.5 high within the 84. The record type demands a slide for each role, so a new role does
 * not compile until it has one.
 */
export const RolePicture: View<{ value: Role }> = ({ value }) => (
  <svg viewBox="0 0 192 84" aria-hidden="true">
    <rect width="192" height="84" fill={NIGHT} />
    <circle cx="96" cy="42" r="66" fill={shade(48)} />
    <Slide x={96} y={42} width={88}>
      {roleSlides[value]}
    </Slide>
  </svg>
);
