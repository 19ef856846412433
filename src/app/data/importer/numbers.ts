// How the numbers of imported data are written.
import { mostFrequent } from "app/data/importer/files";
import { currencyName, readValue } from "model/chart/format";
import type { ValueFormat } from "model/types";

const [POINT, COMMA] = ["en-US", "de-DE"];
const MOST_DECIMALS = 3;
const SAMPLE = 2000;
const CURRENCIES = { $: "USD", "€": "EUR", "£": "GBP", "¥": "JPY", "₹": "INR", "₩": "KRW" };

/**
 * The notation that reads most of them, and enough decimals that none is rounded away. "1.234" can be either:
 * `commaLikely` decides when nothing else does. All are drawn with one sign, that of the first series: shares beside
 * a revenue don't make it a share. Nor are a hundred beds beside a share 100 %: only shares alone have their sign.
 */
export function detectFormat(rows: readonly (readonly string[])[], commaLikely = false): ValueFormat {
  const texts = rows
    .flat()
    .filter((text) => text.trim())
    .slice(0, SAMPLE);
  const readable = (sourceLocale: string) => texts.filter((text) => readValue(text, { sourceLocale }) !== undefined);
  const lead = readable(COMMA).length - readable(POINT).length;
  const sourceLocale =
    lead > 0 || (lead === 0 && commaLikely && texts.some((text) => /[.,]/.test(text))) ? COMMA : POINT;
  const numbers = readable(sourceLocale);
  const fraction = sourceLocale === COMMA ? /,(\d*[1-9])/ : /\.(\d*[1-9])/;
  const digits = Math.min(MOST_DECIMALS, Math.max(0, ...numbers.map((text) => fraction.exec(text)?.[1]?.length ?? 0)));
  const series = (rows[0] ?? []).map((_, index) =>
    rows
      .flatMap((row) => row.slice(index, index + 1))
      .filter((text) => readValue(text, { sourceLocale }) !== undefined),
  );
  const [first = []] = series;
  const mostHave = (sign: string, numbers = first) =>
    numbers.filter((text) => text.includes(sign)).length * 2 > numbers.length;
  const areShares = mostHave("%") && series.every((numbers) => numbers.length === 0 || mostHave("%", numbers));
  const [, signed] = Object.entries(CURRENCIES).find(([sign]) => mostHave(sign)) ?? [];
  const [named] = mostFrequent(first.map(currencyName));
  const currencyCode = signed ?? named;
  return {
    sourceLocale,
    ...(sourceLocale === COMMA && { locale: COMMA }),
    decimals: currencyCode && digits > 0 ? Math.max(2, digits) : digits,
    ...(currencyCode && { kind: "currency", currencyCode }),
    ...(areShares && { kind: "percentage", multiplier: 0.01 }),
  };
}
