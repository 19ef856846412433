// The small language in which the file format describes its shapes.
import { logger } from "lib/logging";

/** "adj", "val 50000" */
export type Guide = readonly [name: string, formula: string];
/**
 * Values of guides by name, in the units of the size that environmentOf was given, or as angles.
 */
export type Environment = ReadonlyMap<string, number>;

const log = logger("app/import-export/importer");

/** Angles are 60000ths of a degree. */
export const FULL_TURN = 21_600_000;
/**
 * 5,400,000 is a quarter turn and gives π / 2.
 */
export const toRadians = (angle: number): number => (angle / FULL_TURN) * 2 * Math.PI;

const OPERATORS = new Map<string, (x: number, y: number, z: number) => number>([
  ["val", (x) => x],
  ["max", (x, y) => Math.max(x, y)],
  ["min", (x, y) => Math.min(x, y)],
  ["*/", (x, y, z) => (x * y) / z],
  ["+-", (x, y, z) => x + y - z],
  ["+/", (x, y, z) => (x + y) / z],
  ["?:", (x, y, z) => (x > 0 ? y : z)],
  ["abs", (x) => Math.abs(x)],
  ["at2", (x, y) => ((Math.atan2(y, x) / (2 * Math.PI) + 1) % 1) * FULL_TURN],
  ["cat2", (x, y, z) => x * Math.cos(Math.atan2(z, y))],
  ["cos", (x, y) => x * Math.cos(toRadians(y))],
  ["mod", (x, y, z) => Math.hypot(x, y, z)],
  ["pin", (x, y, z) => (y < x ? x : Math.min(y, z))],
  ["sat2", (x, y, z) => x * Math.sin(Math.atan2(z, y))],
  ["sin", (x, y) => x * Math.sin(toRadians(y))],
  ["sqrt", (x) => Math.sqrt(x)],
  ["tan", (x, y) => x * Math.tan(toRadians(y))],
]);

/** A number, or the name of a guide; "3cd4" is a name. */
export function operand(token: string, environment: Environment): number {
  const value = /^-?\d+(?:\.\d+)?$/.test(token) ? Number(token) : environment.get(token);
  if (value === undefined) log.warn("Cannot find in env:", token);
  // An unknown name counts as 0 after a warning, so one bad reference doesn't end the import.
  return value ?? 0;
}

export function evaluate(formula: string, environment: Environment): number {
  const tokens = formula.trim().split(/\s+/);
  // A lone token is a value: "hc" is read like "val hc".
  const [name = "", ...operands] = tokens.length === 1 ? ["val", ...tokens] : tokens;
  const operator = OPERATORS.get(name);
  // Unlike an unknown operand, an unknown operator throws.
  if (!operator) throw new Error(`No matching clause: ${name}`);
  const [x = 0, y = 0, z = 0] = operands.map((token) => operand(token, environment));
  return operator(x, y, z);
}

/**
 * For 200 × 100, ss is 100, wd2 is 100, ssd8 is 12.5 and cd4 is 5,400,000.
 */
function builtInGuides(w: number, h: number): Map<string, number> {
  const ss = Math.min(w, h);
  const sides = { w, h, l: 0, t: 0, r: w, b: h, hc: w / 2, vc: h / 2, ss, ls: Math.max(w, h) };
  const parts = Object.entries({ wd: w, hd: h, ssd: ss, cd: FULL_TURN }).flatMap(([name, whole]) =>
    [2, 3, 4, 5, 6, 8, 10, 12, 16, 32].map((divisor) => [`${name}${divisor}`, whole / divisor] as const),
  );
  const angles = Object.entries({ "3cd4": 3 / 4, "3cd8": 3 / 8, "5cd8": 5 / 8, "7cd8": 7 / 8 }).map(
    ([name, share]) => [name, share * FULL_TURN] as const,
  );
  return new Map([...Object.entries(sides), ...parts, ...angles]);
}

/** The value of every guide for a shape of this size; an adjustment takes the place of the guide of its name. */
export function environmentOf(
  guides: readonly Guide[],
  adjustments: readonly Guide[],
  [width, height]: readonly [number, number],
): Environment {
  const adjusted = new Map(adjustments);
  const environment = builtInGuides(width, height);
  // The order matters: a formula sees the built-in names and the guides before it. If "adj" is
  // "val 50000" and its adjustment "val 25000", later guides reckon with 25000. An adjustment
  // without a guide of its name has no effect.
  for (const [name, formula] of guides) environment.set(name, evaluate(adjusted.get(name) ?? formula, environment));
  return environment;
}
