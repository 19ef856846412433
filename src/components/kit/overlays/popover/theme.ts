/**
 * What floats is drawn elsewhere in the page, and takes its anchor's theme along. The page's own theme is inherited
 * instead: it may change while a menu is open.
 */
export function themeAround(anchor: Element): string | undefined {
  return anchor.closest<HTMLElement>("[data-theme]:not(:root)")?.dataset.theme;
}
