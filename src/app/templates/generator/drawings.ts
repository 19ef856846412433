/**
 * Draws the default logo and the link icons as SVG and packs them into data addresses, so showing
 * them needs no request. All share one grid of 48 by 48. btoa throws on characters beyond Latin-1,
 * so the drawings must keep to those.
 */
const svgUrl = (body: string) =>
  `data:image/svg+xml;base64,${btoa(`<svg xmlns="http://www.w3.org/2000/svg" width="96" height="96" viewBox="0 0 48 48">${body}</svg>`)}`;

export const DEFAULT_LOGO = svgUrl(
  '<rect width="48" height="48" rx="11" fill="#151517"/><circle cx="19" cy="24" r="9" fill="#fff"/><circle cx="30" cy="24" r="8" fill="none" stroke="#fff" stroke-width="2"/>',
);

/** Signs for what each service is for; their own marks aren't ours to draw. */
const LINK_SIGNS: Readonly<Record<string, string>> = {
  twitter: '<path d="M15 17h18v12H23l-5 4v-4h-3z"/>',
  facebook: '<circle cx="24" cy="19" r="4.5"/><path d="M15.5 33a8.5 7 0 0 1 17 0"/>',
  instagram: '<path d="M14 19h5l2-3h6l2 3h5v13H14z"/><circle cx="24" cy="25" r="3.5"/>',
  linkedin: '<path d="M14 19h20v13H14zM20 19v-4h8v4M14 25h20"/>',
  youtube: '<path d="M20 16l13 8-13 8z"/>',
};

/**
 * Taken from the signs, so a new sign also lets its kind through normalizeBrand.
 */
export const LINK_KINDS: readonly string[] = Object.keys(LINK_SIGNS);

/**
 * The second argument names the ground: a bright one gets dark lines, a dark one white lines. An
 * unknown kind gets the bare ring.
 */
export function linkIcon(kind: string, on: "bright" | "dark"): string {
  const stroke = on === "bright" ? "#151517" : "#fff";
  return svgUrl(
    `<g fill="none" stroke="${stroke}" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"><circle cx="24" cy="24" r="22"/>${LINK_SIGNS[kind] ?? ""}</g>`,
  );
}
