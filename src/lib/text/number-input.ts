import { clamp } from "lib/number";

export interface NumberLimits {
  readonly min?: number;
  readonly max?: number;
}

/** Reads numbers in the notation of a language; the person's own when none is named. */
export function numberReader(locale?: string): (text: string) => number | undefined {
  const format = new Intl.NumberFormat(locale);
  const parts = format.formatToParts(1234567.8);
  const decimal = parts.find(({ type }) => type === "decimal")?.value ?? ".";
  const digits = Array.from({ length: 10 }, (_, digit) => format.format(digit));
  const group = parts.find(({ type }) => type === "group")?.value.trim() || " ";
  const grouped = new RegExp(`^[+-]?[1-9]\\d{0,2}(?:[${group}]\\d{2,3})*[${group}]\\d{3}(?:[${decimal}]\\d*)?$`);
  return (text) => {
    const plain = [...text.trim().replace(/\s/g, " ").replace("−", "-")]
      .map((letter) => (digits.includes(letter) ? digits.indexOf(letter) : letter))
      .join("");
    // A point or comma that groups no thousands stands before decimals, whatever the language: keypads have but one.
    const number = (grouped.test(plain) ? plain.replaceAll(group, "") : plain).replace(decimal, ".").replace(",", ".");
    return /^[+-]?(?:\d+\.?\d*|\.\d+)$/.test(number) && Number.isFinite(Number(number)) ? Number(number) : undefined;
  };
}

const readNumber = numberReader();

/** A number as people write it in their language; nothing for anything else. Out of range: the limit. */
export function parseNumber(text: string, { min = -Infinity, max = Infinity }: NumberLimits = {}): number | undefined {
  const number = readNumber(text);
  return number === undefined ? undefined : clamp(number, min, max);
}

/** With or without "%". */
export function parsePercent(text: string, options?: NumberLimits): number | undefined {
  return parseNumber(text.replaceAll("%", ""), options);
}

export function parseWholeNumber(text: string, options?: NumberLimits): number | undefined {
  const number = parseNumber(text, options);
  return number && Math.round(number);
}
