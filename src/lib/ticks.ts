import { between } from "lib/number";

/** 1, 2 or 5 times a power of ten, so that about `count` steps fill the span. */
function roundStep(span: number, count: number) {
  const power = Math.floor(Math.log10(span / count));
  const times = span / count / 10 ** power;
  const factor = times >= Math.sqrt(50) ? 10 : times >= Math.sqrt(10) ? 5 : times >= Math.sqrt(2) ? 2 : 1;
  // Counted in tenths and then divided, 0.3 doesn't come out as 0.30000000000000004.
  return power < 0 ? { size: 1, parts: 10 ** -power / factor } : { size: 10 ** power * factor, parts: 1 };
}

/** Round numbers about `count` steps apart, the first and last of which enclose the span. */
export function roundTicks(low: number, high: number, count: number): readonly number[] {
  const span = high - low;
  // Beyond these, steps would be no numbers any more.
  if (!(span > 1e-300 && span < 1e300)) return [low, high];
  const { size, parts } = roundStep(span, count);
  const ticks = between(Math.floor((low * parts) / size), Math.ceil((high * parts) / size)).map(
    (step) => (step * size) / parts,
  );
  const [first = low, last = high] = [ticks[0], ticks.at(-1)];
  const wider = roundStep(last - first, count);
  // With its ends rounded, the span may have become long enough for larger steps.
  return wider.size === size && wider.parts === parts ? ticks : roundTicks(first, last, count);
}
