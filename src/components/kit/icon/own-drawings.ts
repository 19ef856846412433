/**
 * Holds icon shapes as inner SVG markup with no svg element around them, so drawings.ts stores
 * them uncut and the icon view puts them into its own 24-unit svg. Names that show the same
 * picture share one constant. In this one evenodd turns the rounded box inside the disc into a
 * hole, and stroke='none' keeps an inherited outline off.
 */
const logo =
  "<path stroke='none' fill='currentColor' fill-rule='evenodd' d='M12 1.5a10.5 10.5 0 1 0 0 21 10.5 10.5 0 0 0 0-21zM7.4 8.2h9.2a1.2 1.2 0 0 1 1.2 1.2v5.2a1.2 1.2 0 0 1-1.2 1.2H7.4a1.2 1.2 0 0 1-1.2-1.2V9.4a1.2 1.2 0 0 1 1.2-1.2z'/>";
const play =
  "<path fill='currentColor' d='M6 5.2a1.9 1.9 0 0 1 2.86-1.64l11.4 6.8a1.9 1.9 0 0 1 0 3.28l-11.4 6.8A1.9 1.9 0 0 1 6 18.8z'/>";
/**
 * The ring inherits its fill while the dot sets its own. The dot comes second because SVG paints
 * later shapes over earlier ones.
 */
const record = "<circle cx='12' cy='12' r='9'/><circle cx='12' cy='12' r='3.5' fill='currentColor'/>";

/** Shapes on a grid of 24 units, with round ends, in the hand of the package. */
export const drawn = {
  corner: "<path d='M5 20V11a6 6 0 0 1 6-6h9'/>",
  "in-progress": "<circle cx='12' cy='12' r='8.5'/><path d='M12 7.5a4.5 4.5 0 0 1 0 9z' fill='currentColor'/>",
  logo: logo,
  none: "<circle cx='12' cy='12' r='8.5' stroke-dasharray='3 2.340'/>",
  ostrel: logo,
  "ostrel-logo": logo,
  play: play,
  "play-medium-filled": play,
  "play-medium-filled-player": play,
  record: record,
  "recording-block-outline-medium": record,
  "slide-link": "<rect x='3' y='5' width='18' height='14' rx='2'/><path d='M8.5 12h7M13 9.5l2.5 2.5-2.5 2.5'/>",
  "slide-link-deleted": "<rect x='3' y='5' width='18' height='14' rx='2'/><path d='m10 10 4 4M14 10l-4 4'/>",
  "stack-area-chart": "<path d='M3 3v16a2 2 0 0 0 2 2h16M7 12l4-4 4 3 5-5M7 17h13v-5l-5 3-4-2-4 2.5z'/>",
  status: "<circle cx='12' cy='12' r='9' stroke-dasharray='3.2 2.455'/>",
  todo: "<circle cx='12' cy='12' r='8.5'/>",
  "video-5-rewind":
    "<path d='M4 5v5h5M4.5 10A8 8 0 1 1 4 14'/><path d='M13.7 10h-3l-.5 2.8c1.9-.8 3.9 0 3.9 1.7 0 1.9-2.4 2.5-4 1.3'/>",
  "video-5-skip":
    "<path d='M20 5v5h-5M19.5 10A8 8 0 1 0 20 14'/><path d='M13.7 10h-3l-.5 2.8c1.9-.8 3.9 0 3.9 1.7 0 1.9-2.4 2.5-4 1.3'/>",
  "video-play": play,
};
