/** What floats is drawn elsewhere in the page, and takes its anchor's theme along. */
export function themeAround(anchor: Element): string | undefined {
  return anchor.closest<HTMLElement>("[data-theme]")?.dataset.theme;
}
