import type { Point } from "lib/geometry";

export interface Segment {
  /** Lower case: relative to the point reached. */
  readonly command: string;
  readonly values: readonly number[];
}

/** What each value of a command is: a length across (x) or down (y), an angle (a) or a flag (f). */
const VALUES: Readonly<Record<string, string>> = {
  m: "xy",
  l: "xy",
  h: "x",
  v: "y",
  c: "xyxyxy",
  s: "xyxy",
  q: "xyxy",
  t: "xy",
  a: "xyaffxy",
  z: "",
};

const NUMBER = /^[\s,]*([+-]?(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?)/i;
/** Flags may stand without a blank after them. */
const FLAG = /^[\s,]*([01])/;

const kindsOf = (command: string) => VALUES[command.toLowerCase()] ?? "";

function readValues(text: string, kinds: string): number[] {
  const values: number[] = [];
  let rest = text;
  while (kinds) {
    const match = (kinds[values.length % kinds.length] === "f" ? FLAG : NUMBER).exec(rest);
    if (!match) break;
    values.push(Number(match[1]));
    rest = rest.slice(match[0].length);
  }
  return values;
}

/** One segment for each set of values; what is incomplete is left out. */
export function parsePath(path: string): readonly Segment[] {
  return [...path.matchAll(/([mlhvcsqtaz])([^mlhvcsqtaz]*)/gi)].flatMap(([, command = "", text = ""]) => {
    const count = kindsOf(command).length;
    if (count === 0) return { command, values: [] };
    const values = readValues(text, kindsOf(command));
    // Further points after a move are lines.
    const repeated = command.replace("m", "l").replace("M", "L");
    return Array.from({ length: Math.floor(values.length / count) }, (_, index) => ({
      command: index === 0 ? command : repeated,
      values: values.slice(index * count, (index + 1) * count),
    }));
  });
}

export function scalePath(path: string, [x, y]: Point): string {
  const factors: Readonly<Record<string, number>> = { x, y };
  return parsePath(path)
    .flatMap(({ command, values }) => [
      command,
      ...values.map((value, index) => value * (factors[kindsOf(command).charAt(index)] ?? 1)),
    ])
    .join(" ");
}
