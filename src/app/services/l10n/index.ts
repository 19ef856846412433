import { table } from "app/services/l10n/table";

type Placeholder<Text> = Text extends `${string}{${infer Name}}${infer Rest}` ? Name | Placeholder<Rest> : never;
type ParamsOf<Text> = Text extends (params: infer Params) => string
  ? Params
  : { readonly [Name in Placeholder<Text>]: string | number };

/** Key of a text: its parameters. */
export type Texts = { readonly [Key in keyof typeof table]: ParamsOf<(typeof table)[Key]> };
export type TextKey = keyof Texts;
type Params<Key extends TextKey> = {} extends Texts[Key] ? [params?: Texts[Key]] : [params: Texts[Key]];

type Values = Readonly<Record<string, unknown>>;

export function t<Key extends TextKey>(key: Key, ...[params]: Params<Key>): string {
  const text = table[key] as string | ((values: Values) => string);
  const values = (params ?? {}) as Values;
  return typeof text === "function" ? text(values) : text.replace(/\{(\w+)\}/g, (_, name) => String(values[name]));
}
