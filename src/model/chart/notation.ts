// Figures of a chart whose notation changes: only windows that edit need it.
import { readValue, type Separators, separators, valueFormat } from "model/chart/format";
import type { ChartBlock, ValueFormat } from "model/types";

/** The text as somebody would write the same value in another notation. What can't be read stays as it is. */
function inNotation(text: string, format: ValueFormat, locale: string | undefined): string {
  const value = readValue(text, format);
  if (value === undefined || readValue(text, { locale }) === value) return text;
  const [from, to] = [format.sourceLocale ?? format.locale, locale].map(separators) as [Separators, Separators];
  const marks = new Map([
    [from.group, to.group],
    [from.decimal, to.decimal],
  ]);
  const written = text.replace(/./gu, (mark) => marks.get(mark) ?? mark);
  return readValue(written, { locale }) === value ? written : String(value).replace(".", to.decimal);
}

/** The locale in which the values are typed. */
export function notationOf(formats: ChartBlock["formats"]): string | undefined {
  const { sourceLocale, locale } = valueFormat(formats);
  return sourceLocale ?? locale;
}

export function dataInNotation(
  { data, formats }: Pick<ChartBlock, "data" | "formats">,
  locale: string | undefined,
): ChartBlock["data"] {
  const format = valueFormat(formats);
  return data.map(([category = "", ...values]) => [
    category,
    ...values.map((text) => inNotation(text, format, locale)),
  ]);
}

export function areShares(data: ChartBlock["data"]): boolean {
  const values = data.flatMap((row) => row.slice(1)).filter((text) => text.trim());
  return values.length > 0 && values.every((text) => text.includes("%"));
}
