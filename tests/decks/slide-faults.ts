/** Runs in the page: what is wrong with the slide that the selector names, once it shows. */
export function slideFaults(selector: string): string[] {
  const slide = document.querySelector(selector);
  if (!slide) return ["The slide doesn't show"];
  const all = <Found extends HTMLElement>(parts: string) => [...slide.querySelectorAll<Found>(parts)];
  const bounds = slide.getBoundingClientRect();
  const unquoted = (family: string) => family.replaceAll('"', "");
  // A family can come with quotes from the font set as well as from the computed style, so both
  // sides lose them before they are compared.
  const loadedFonts = [...document.fonts]
    .filter(({ status }) => status === "loaded")
    .map(({ family }) => unquoted(family));

  function textFaults(text: HTMLElement): string[] {
    // Text with neither ancestor is its own room: both differences are then 0 and the first check
    // passes.
    const room = text.closest<HTMLElement>(".text-in-shape, .position") ?? text;
    const { left, right, top, bottom } = text.getBoundingClientRect();
    // Just the first family of the list counts. For `"Inter", serif` that is Inter, so text drawn
    // in the fallback is still reported.
    const [font = ""] = unquoted(getComputedStyle(text).fontFamily).split(",");
    // One pixel of tolerance keeps rounding from being a fault: text 101 high in a room of 100
    // passes, 102 doesn't.
    const checks = {
      "overflows its frame": Math.max(text.offsetHeight - room.offsetHeight, text.offsetWidth - room.offsetWidth) > 1,
      "leaves the slide":
        Math.max(bounds.left - left, right - bounds.right, bounds.top - top, bottom - bounds.bottom) > 1,
      [`lacks its font ${font}`]: !loadedFonts.includes(font),
    };
    return Object.entries(checks).flatMap(([fault, found]) => (found ? `"${text.textContent}" ${fault}` : []));
  }

  return [
    ...all(".read-only-text, .block.table").flatMap(textFaults),
    ...all(".block-fallback, .dummy-block, [class*=placeholder]").map(({ className }) => `A placeholder: ${className}`),
    ...all(".position.chart:not(:has(.chart-surface))").map(() => "A chart isn't drawn"),
    ...all<HTMLImageElement>("img").flatMap(({ naturalWidth, src }) => (naturalWidth ? [] : `Not loaded: ${src}`)),
    ...all<HTMLVideoElement>("video").flatMap(({ videoWidth }) => (videoWidth ? [] : "A video isn't loaded")),
  ];
}
