import { logger } from "lib/logging";

const log = logger("lib/dom");
const LINE_HEIGHT = 16;

let measured: { readonly layer: Element; readonly stop: () => void; rect?: DOMRect } | undefined;

/** The slide on the canvas, in px of the window; measured again when the window or the canvas changes. */
export function editLayerRect(): DOMRect | undefined {
  const layer = document.getElementById("edit-layer");
  if (measured?.layer !== layer) {
    measured?.stop();
    measured = layer ? { layer, stop: watchEditLayer(layer) } : undefined;
  }
  if (!measured) return undefined;
  measured.rect ??= measured.layer.getBoundingClientRect();
  return measured.rect;
}

function watchEditLayer(layer: Element): () => void {
  const forget = () => {
    if (measured) measured.rect = undefined;
  };
  const observer = new ResizeObserver(forget);
  for (const element of [layer, document.getElementById("canvas")]) if (element) observer.observe(element);
  const listening = new AbortController();
  window.addEventListener("resize", forget, { signal: listening.signal });
  window.addEventListener("scroll", forget, { signal: listening.signal, capture: true });
  return () => {
    observer.disconnect();
    listening.abort();
  };
}

const PX_PER_UNIT: Readonly<Record<string, number>> = {
  "": 1,
  px: 1,
  pt: 96 / 72,
  pc: 16,
  in: 96,
  cm: 96 / 2.54,
  mm: 96 / 25.4,
};

/** 0 for a length that depends on its surroundings, such as "100%". */
function lengthInPx(text: string | null): number {
  const [, amount, unit = ""] = text?.trim().match(/^(\d*\.?\d+)([a-z]*)$/) ?? [];
  return Number(amount ?? 0) * (PX_PER_UNIT[unit] ?? 0);
}

/** px, from width and height or else the viewBox; [0, 0] for what is no SVG. Parses inertly. */
export function svgSize(markup: string): readonly [width: number, height: number] {
  const parsed = new DOMParser().parseFromString(markup, "text/html");
  // Some programs write the name with its prefix.
  const svg = parsed.querySelector("svg") ?? parsed.getElementsByTagName("svg:svg")[0];
  if (!svg) {
    log.warn("This is no SVG, so it has no size");
    return [0, 0];
  }
  const width = lengthInPx(svg.getAttribute("width"));
  const height = lengthInPx(svg.getAttribute("height"));
  if (width && height) return [Math.round(width), Math.round(height)];
  const box = (svg.getAttribute("viewBox") ?? "").trim().split(/[\s,]+/);
  return [Math.round(Number(box[2]) || 0), Math.round(Number(box[3]) || 0)];
}

/** Each byte as one character; none of a dropped folder, which can't be read. */
export async function firstBytes(file: Blob, count: number): Promise<string> {
  const bytes = await file
    .slice(0, count)
    .arrayBuffer()
    .catch(() => new ArrayBuffer(0));
  return String.fromCharCode(...new Uint8Array(bytes));
}

/** The browser asks before the window goes, and with it `work`. */
export function askBeforeLeaving<Result>(work: Promise<Result>): Promise<Result> {
  const running = new AbortController();
  window.addEventListener("beforeunload", (event) => event.preventDefault(), running);
  return work.finally(() => running.abort());
}

/** Made with the pointer, not by Enter on a focused button. */
export function isPointerClick(event: Pick<MouseEvent, "detail">): boolean {
  return event.detail > 0;
}

/** The browser would open the link elsewhere. */
export function isModifiedClick(
  event: Pick<MouseEvent, "button" | "ctrlKey" | "metaKey" | "shiftKey" | "altKey">,
): boolean {
  return event.button !== 0 || event.ctrlKey || event.metaKey || event.shiftKey || event.altKey;
}

/** By px, or by a turn of a wheel that moves up and down, in px or in lines. */
export function scrollHorizontally(element: Element, by: number | Pick<WheelEvent, "deltaY" | "deltaMode">): void {
  if (typeof by === "number") element.scrollLeft += by;
  else element.scrollLeft += by.deltaY * ([1, LINE_HEIGHT, element.clientWidth][by.deltaMode] ?? 1);
}
