import type { IconName } from "components/kit/icon/types";

export interface EmbedProvider {
  readonly name: string;
  readonly icon: IconName;
  /** Of the address field. */
  readonly placeholder: string;
  readonly text: string;
}

const TABLE: readonly (readonly [key: string, name: string, icon: IconName, address: string, text: string])[] = [
  ["any", "Any link", "link", "", "Show a web page on the slide, and use it while you present."],
  ["youtube", "YouTube", "video", "www.youtube.com/watch?v=", "Play a video without leaving the presentation."],
  ["vimeo", "Vimeo", "video", "vimeo.com/", "Play a video without leaving the presentation."],
  ["loom", "Loom", "screen-share", "www.loom.com/share/", "Let a screen recording explain it."],
  ["googlemaps", "Google Maps", "globe", "www.google.com/maps/place/", "Show a place on a map that can be moved."],
  ["twitter", "Twitter", "comments-bubble", "twitter.com/", "Quote a post as it was written."],
  ["instagram", "Instagram", "image", "www.instagram.com/p/", "Show a post or a reel."],
  ["airtable", "Airtable", "table", "airtable.com/shr", "Show a shared view with its latest records."],
  ["googledata", "Google Data Studio", "line-chart", "datastudio.google.com/reporting/", "Show a live report."],
  ["tableau", "Tableau", "bar-chart", "public.tableau.com/views/", "Explore a public dashboard on the slide."],
  ["lucidchart", "Lucidchart", "shape", "lucid.app/", "Show a diagram that stays up to date."],
  ["gliffy", "Gliffy", "shape", "go.gliffy.com/go/publish/", "Show a diagram that stays up to date."],
  ["github", "GitHub Gist", "embed", "gist.github.com/", "Show code with its colours."],
  ["sketchfab", "Sketchfab", "stack", "sketchfab.com/3d-models/", "Turn a 3D model while you speak of it."],
  ["soundcloud", "SoundCloud", "headphones", "soundcloud.com/", "Play a track or a playlist."],
];

/** In the order shown; "any" takes every address. */
export const embedProviders: ReadonlyMap<string, EmbedProvider> = new Map(
  TABLE.map(([key, name, icon, address, text]) => [key, { name, icon, text, placeholder: `https://${address}…` }]),
);
