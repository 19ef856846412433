/** How far a colour may be from the background's, over all three channels, to go whole; up to twice that it fades. */
const TOLERANCE = 36;

/** Makes transparent, in RGBA pixels, the colour that touches the edges: the one that most edge pixels have. */
export function clearBackground(pixels: Uint8Array, width: number, height: number): void {
  const edge = edgePixels(width, height);
  const channel = (pixel: number, index: number) => pixels[pixel * 4 + index] ?? 0;
  const opaque = edge.filter((pixel) => channel(pixel, 3) > 0);
  // A picture that is mostly open at its edges has no background left.
  if (opaque.length < edge.length / 2) return;
  const [red = 0, green = 0, blue = 0] = [0, 1, 2].map((index) => median(opaque.map((pixel) => channel(pixel, index))));

  const queued = new Uint8Array(width * height);
  const waiting = new Uint32Array(width * height);
  let count = 0;
  function visit(pixel: number): void {
    if (pixel < 0 || pixel >= queued.length || queued[pixel]) return;
    queued[pixel] = 1;
    waiting[count++] = pixel;
  }
  edge.forEach(visit);
  while (count > 0) {
    const pixel = waiting[--count] ?? 0;
    const [r, g, b] = [channel(pixel, 0) - red, channel(pixel, 1) - green, channel(pixel, 2) - blue];
    const away = Math.sqrt(r * r + g * g + b * b) / TOLERANCE;
    pixels[pixel * 4 + 3] = channel(pixel, 3) * Math.min(1, Math.max(0, away - 1));
    if (away > 1) continue;
    if (pixel % width > 0) visit(pixel - 1);
    if (pixel % width < width - 1) visit(pixel + 1);
    visit(pixel - width);
    visit(pixel + width);
  }
}

function edgePixels(width: number, height: number): number[] {
  const across = Array.from({ length: width }, (_, x) => [x, (height - 1) * width + x]);
  const down = Array.from({ length: height }, (_, y) => [y * width, y * width + width - 1]);
  return [...across, ...down].flat();
}

function median(values: readonly number[]): number | undefined {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)];
}
