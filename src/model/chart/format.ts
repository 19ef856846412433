import { memoLimit } from "lib/collections/memo";
import { clamp } from "lib/number";
import type { ChartBlock, ChartType, ValueFormat } from "model/types";

/** A cell of the data, read. */
export interface ChartCell {
  /** Only numbers are drawn. */
  readonly type: "category-label" | "number" | "blank" | "invalid";
  readonly raw: string;
  /** As shown. */
  readonly text: string;
  /** Of numbers. */
  readonly value?: number;
}

// Fixed, not the reader's: a slide reads the same for everybody.
const DEFAULT_LOCALE = "en-US";
const DEFAULT_CURRENCY = "USD";
/** Sums and spans of larger ones could leave the range of numbers. */
const LARGEST_VALUE = 1e100;

const knownLocale = memoLimit((locale: string | undefined): string => {
  try {
    return Intl.NumberFormat.supportedLocalesOf(locale?.replace("_", "-") ?? [])[0] ?? DEFAULT_LOCALE;
  } catch {
    return DEFAULT_LOCALE;
  }
}, 50);

export interface Separators {
  readonly group: string;
  readonly decimal: string;
}

export const separators = memoLimit((locale: string | undefined): Separators => {
  const parts = new Intl.NumberFormat(knownLocale(locale)).formatToParts(1234567.5);
  const of = (type: string) => parts.find((part) => part.type === type)?.value;
  return { group: of("group") ?? "", decimal: of("decimal") ?? "." };
}, 50);

/** The format of all values, with its defaults. */
export function valueFormat(formats: ChartBlock["formats"]): ValueFormat {
  return { kind: "number", decimals: 0, style: "with-thousand-sep", multiplier: 1, ...formats?.[1] };
}

export function currencyOf({ locale, currencyCode = DEFAULT_CURRENCY }: ValueFormat) {
  const isCode = /^[A-Za-z]{3}$/.test(currencyCode);
  const currency = isCode ? currencyCode : DEFAULT_CURRENCY;
  const parts = new Intl.NumberFormat(knownLocale(locale), { style: "currency", currency }).formatToParts(1);
  const symbol = isCode ? parts.find((part) => part.type === "currency")?.value : undefined;
  return { isCode, currency, symbol: symbol ?? currencyCode, before: parts[0]?.type === "currency" };
}

function localeFormatter(format: ValueFormat, options?: Intl.NumberFormatOptions): (value: number) => string {
  const digits = Math.round(clamp(format.decimals || 0, 0, 20));
  const isShort = format.style === "short-form" && format.kind !== "percentage";
  const formatter = new Intl.NumberFormat(knownLocale(format.locale), {
    minimumFractionDigits: isShort ? 0 : digits,
    maximumFractionDigits: digits,
    useGrouping: format.style !== "without-thousand-sep",
    notation: isShort ? "compact" : "standard",
    signDisplay: "negative",
    ...options,
  });
  return (value) => formatter.format(value);
}

function currencyFormatter(format: ValueFormat): (value: number) => string {
  const { isCode, currency, symbol, before } = currencyOf(format);
  if (isCode && format.style !== "short-form") return localeFormatter(format, { style: "currency", currency });
  const number = localeFormatter(format);
  return (value) => (before ? symbol + number(value) : `${number(value)} ${symbol}`);
}

export function valueFormatter(format: ValueFormat): (value: number) => string {
  if (format.kind === "none") return String;
  if (format.kind === "currency") return currencyFormatter(format);
  if (format.kind !== "percentage") return localeFormatter(format);
  const percent = localeFormatter(format, { style: "percent" });
  const multiplier = Number.isFinite(format.multiplier) ? (format.multiplier ?? 1) : 1;
  return (value) => percent(value * multiplier);
}

const CURRENCY_NAMES = new Set([...Intl.supportedValuesOf("currency"), "kr", "zł", "Kč", "Ft", "lei", "R$"]);
const NAME_BEFORE = /^([-+\u2212\s]*)(\p{L}+\$?)\.?(?=\s*[-+\u2212\d])/u;
const NAME_AFTER = /(?<=\d)(\s*)(\p{L}+)\.?\s*$/u;

/** The currency that stands in words beside an amount, as in "EUR 20" or "20 kr". */
export function currencyName(text: string): string | undefined {
  const name = (NAME_BEFORE.exec(text) ?? NAME_AFTER.exec(text))?.[2];
  return name && CURRENCY_NAMES.has(name) ? name : undefined;
}

/** What was typed or imported, in the format's source locale. Currency and percent are passed over. */
export function readValue(text: string, format: ValueFormat): number | undefined {
  const { group, decimal } = separators(format.sourceLocale ?? format.locale);
  const amount = currencyName(text) ? text.replace(NAME_BEFORE, "$1").replace(NAME_AFTER, "") : text;
  const marked = amount.replace(/[\s%'’\p{Sc}]/gu, "").replace("\u2212", "-");
  // As spreadsheets and accountants write a loss.
  const bare = marked.replace(/^\((\d[^()]*)\)$/, "-$1");
  // A mark that groups no thousands is another notation's: "1,5" must not pass for 15.
  const [whole = "", fraction = ""] = bare.split(decimal);
  const groups = group ? whole.split(group) : [];
  const isGrouped = /^[+-]?[1-9]\d{0,2}(?: \d{2,3})* \d{3}$/.test(groups.join(" "));
  if (groups.length > 1 ? !isGrouped : group && fraction.includes(group)) return undefined;
  const plain = bare.replace(whole, () => groups.join("") || whole).replace(decimal, ".");
  const value = /^[+-]?(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?$/i.test(plain) ? Number(plain) : Number.NaN;
  return Math.abs(value) <= LARGEST_VALUE ? value : undefined;
}

/** What a chart of this type makes of a value's text. A pie takes values above zero only. */
export function drawnValue(text: string, format: ValueFormat, chartType: ChartType): number | "blank" | "invalid" {
  if (text.trim() === "") return "blank";
  const value = readValue(text, format);
  return value === undefined || (chartType === "pie" && value <= 0) ? "invalid" : value;
}
