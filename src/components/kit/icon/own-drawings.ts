const logo =
  "<path stroke='none' fill='currentColor' fill-rule='evenodd' d='M12 1.5a10.5 10.5 0 1 0 0 21 10.5 10.5 0 0 0 0-21zM7.4 8.2h9.2a1.2 1.2 0 0 1 1.2 1.2v5.2a1.2 1.2 0 0 1-1.2 1.2H7.4a1.2 1.2 0 0 1-1.2-1.2V9.4a1.2 1.2 0 0 1 1.2-1.2z'/>";
const play =
  "<path fill='currentColor' d='M6 5.2a1.9 1.9 0 0 1 2.86-1.64l11.4 6.8a1.9 1.9 0 0 1 0 3.28l-11.4 6.8A1.9 1.9 0 0 1 6 18.8z'/>";
const record = "<circle cx='12' cy='12' r='9'/><circle cx='12' cy='12' r='3.5' fill='currentColor'/>";
const styleChanged =
  "<path d='M4 7V5h12v2M10 5v14M7.5 19h5'/><circle cx='18.5' cy='16.5' r='2.5' fill='currentColor'/>";
const lineStarts = {
  arrow: "<path d='M3 12h18M8 7l-5 5 5 5'/>",
  "arrow-alt": "<path d='M9 12h12'/><path fill='currentColor' d='M9 7.5v9L3 12z'/>",
  bar: "<path d='M4 7v10M4 12h17'/>",
  circle: "<circle cx='6' cy='12' r='3'/><path d='M9 12h12'/>",
  dot: "<circle cx='6' cy='12' r='3' fill='currentColor'/><path d='M9 12h12'/>",
  none: "<path d='M3 12h18'/>",
};

const mirrored = (shapes: string) => `<g transform='matrix(-1 0 0 1 24 0)'>${shapes}</g>`;

/** Shapes on a grid of 24 units, with round ends, in the hand of the package. */
export const drawn = {
  "align-vertical-bottom": "<path d='M4 20h16M12 4v12M8.5 12.5 12 16l3.5-3.5'/>",
  "align-vertical-center":
    "<path d='M4 12h4M16 12h4M12 3v6M9.5 6.8 12 9.2l2.5-2.4M12 21v-6M9.5 17.2 12 14.8l2.5 2.4'/>",
  "align-vertical-top": "<path d='M4 4h16M12 20V8M8.5 11.5 12 8l3.5 3.5'/>",
  corner: "<path d='M5 20V11a6 6 0 0 1 6-6h9'/>",
  "dash-style-dashed": "<path d='M3 12h4M10 12h4M17 12h4'/>",
  "dash-style-dotted": "<path d='M4 12h.01M9.3 12h.01M14.6 12h.01M20 12h.01'/>",
  "done-status": "<circle cx='12' cy='12' r='8.5'/><path d='m8.5 12.2 2.4 2.4 4.8-5'/>",
  "height-new": "<path d='M5 4h14M5 20h14M12 8v8M9.5 10.5 12 8l2.5 2.5M9.5 13.5 12 16l2.5-2.5'/>",
  "in-progress": "<circle cx='12' cy='12' r='8.5'/><path d='M12 7.5a4.5 4.5 0 0 1 0 9z' fill='currentColor'/>",
  "line-end-arrow": mirrored(lineStarts.arrow),
  "line-end-arrow-alt": mirrored(lineStarts["arrow-alt"]),
  "line-end-bar": mirrored(lineStarts.bar),
  "line-end-circle": mirrored(lineStarts.circle),
  "line-end-dot": mirrored(lineStarts.dot),
  "line-end-none": mirrored(lineStarts.none),
  "line-start-arrow": lineStarts.arrow,
  "line-start-arrow-alt": lineStarts["arrow-alt"],
  "line-start-bar": lineStarts.bar,
  "line-start-circle": lineStarts.circle,
  "line-start-dot": lineStarts.dot,
  "line-start-none": lineStarts.none,
  "link-locked": "<path d='M9 17H7A5 5 0 0 1 7 7h2M15 7h2a5 5 0 1 1 0 10h-2M8 12h8'/>",
  "link-unlocked": "<path d='M9 17H7A5 5 0 0 1 7 7h2M15 7h2a5 5 0 0 1 0 10h-2'/>",
  logo: logo,
  "new-style": "<path d='M4 7V5h12v2M10 5v14M7.5 19h5M18 13v6M15 16h6'/>",
  "new-style-changed": styleChanged,
  none: "<circle cx='12' cy='12' r='8.5' stroke-dasharray='3 2.340'/>",
  ostrel: logo,
  "ostrel-logo": logo,
  play: play,
  "play-medium-filled": play,
  "play-medium-filled-player": play,
  record: record,
  "recording-block-outline-medium": record,
  rotation: "<path d='M18 5 4 19h16M10.2 12.8A9 9 0 0 1 13 19'/>",
  "slide-link": "<rect x='3' y='5' width='18' height='14' rx='2'/><path d='M8.5 12h7M13 9.5l2.5 2.5-2.5 2.5'/>",
  "slide-link-deleted": "<rect x='3' y='5' width='18' height='14' rx='2'/><path d='m10 10 4 4M14 10l-4 4'/>",
  "slide-plus": "<path d='M21 11V7a2 2 0 0 0-2-2H5a2 2 0 0 0-2 2v10a2 2 0 0 0 2 2h7M18 15v6M15 18h6'/>",
  "stack-area-chart": "<path d='M3 3v16a2 2 0 0 0 2 2h16M7 12l4-4 4 3 5-5M7 17h13v-5l-5 3-4-2-4 2.5z'/>",
  status: "<circle cx='12' cy='12' r='9' stroke-dasharray='3.2 2.455'/>",
  "stop-record": "<rect x='6' y='6' width='12' height='12' rx='2' fill='currentColor'/>",
  "style-changed": styleChanged,
  "tidy-new": "<path d='M4 4v16M8 7h12v4H8zM8 15h7v3H8z'/>",
  todo: "<circle cx='12' cy='12' r='8.5'/>",
  "transpose-data":
    "<path d='M4 9V6a2 2 0 0 1 2-2h14v5zM4 9h5v11H6a2 2 0 0 1-2-2zM13 20a7 7 0 0 0 7-7M16.5 17.5 13 20l2.5 3' transform='translate(0 -1)'/>",
  unread: "<circle cx='12' cy='12' r='4' fill='currentColor'/>",
  "update-style": "<path d='M4 7V5h12v2M10 5v14M7.5 19h5M15 15.5l3-3 3 3M18 12.5V19'/>",
  "video-5-rewind":
    "<path d='M4 5v5h5M4.5 10A8 8 0 1 1 4 14'/><path d='M13.7 10h-3l-.5 2.8c1.9-.8 3.9 0 3.9 1.7 0 1.9-2.4 2.5-4 1.3'/>",
  "video-5-skip":
    "<path d='M20 5v5h-5M19.5 10A8 8 0 1 0 20 14'/><path d='M13.7 10h-3l-.5 2.8c1.9-.8 3.9 0 3.9 1.7 0 1.9-2.4 2.5-4 1.3'/>",
  "video-play": play,
  "view-edit-next-default": "<path d='M3 7v10M7 5h12a2 2 0 0 1 2 2v10a2 2 0 0 1-2 2H7z'/>",
  "view-edit-progress-line-default":
    "<path d='M3 12h8'/><path d='M14 12h7' opacity='.45'/><circle cx='11.5' cy='12' r='2.5' fill='currentColor'/>",
  "width-new": "<path d='M4 5v14M20 5v14M8 12h8M10.5 9.5 8 12l2.5 2.5M13.5 9.5 16 12l-2.5 2.5'/>",
};
