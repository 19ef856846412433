/**
 * Lists the services whose content can be put on a slide, each with the name, address hint and
 * sentence to show for it. The rows of a fixed table become a map from key to provider when the
 * module loads, and the map keeps their order.
 */
export interface EmbedProvider {
  readonly name: string;
  /** Of the address field. */
  readonly placeholder: string;
  readonly text: string;
}

/**
 * Addresses stand here without the scheme, which is put in front when the map is built, with an
 * ellipsis behind. Keys must differ, since a later row would replace an earlier one with the same
 * key. The embed popover falls back to "any", so that row has to stay.
 */
const TABLE: readonly (readonly [key: string, name: string, address: string, text: string])[] = [
  ["any", "Any link", "", "Show a web page on the slide, and use it while you present."],
  ["youtube", "YouTube", "www.youtube.com/watch?v=", "Play a video without leaving the presentation."],
  ["vimeo", "Vimeo", "vimeo.com/", "Play a video without leaving the presentation."],
  ["loom", "Loom", "www.loom.com/share/", "Let a screen recording explain it."],
  ["googlemaps", "Google Maps", "www.google.com/maps/place/", "Show a place on a map that can be moved."],
  ["twitter", "Twitter", "twitter.com/", "Quote a post as it was written."],
  ["instagram", "Instagram", "www.instagram.com/p/", "Show a post or a reel."],
  ["airtable", "Airtable", "airtable.com/shr", "Show a shared view with its latest records."],
  ["googledata", "Google Data Studio", "datastudio.google.com/reporting/", "Show a live report."],
  ["tableau", "Tableau", "public.tableau.com/views/", "Explore a public dashboard on the slide."],
  ["lucidchart", "Lucidchart", "lucid.app/", "Show a diagram that stays up to date."],
  ["gliffy", "Gliffy", "go.gliffy.com/go/publish/", "Show a diagram that stays up to date."],
  ["github", "GitHub Gist", "gist.github.com/", "Show code with its colours."],
  ["sketchfab", "Sketchfab", "sketchfab.com/3d-models/", "Turn a 3D model while you speak of it."],
  ["soundcloud", "SoundCloud", "soundcloud.com/", "Play a track or a playlist."],
];

/** In the order shown; "any" takes every address. */
export const embedProviders: ReadonlyMap<string, EmbedProvider> = new Map(
  TABLE.map(([key, name, address, text]) => [key, { name, text, placeholder: `https://${address}…` }]),
);
