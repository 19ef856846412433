import { table } from "app/services/l10n/table";

type Placeholder<Text> = Text extends `${string}{${infer Name}}${infer Rest}` ? Name | Placeholder<Rest> : never;
type ParamsOf<Text> = Text extends (params: infer Params) => string
  ? Params
  : { readonly [Name in Placeholder<Text>]: string | number };

/** "{name}" stands for a parameter; where the words depend on one, the text is a function of its parameters. */
type Table = Readonly<Record<string, string | ((params: never) => string)>>;
type Values = Readonly<Record<string, unknown>>;
type Params<Text> = {} extends ParamsOf<Text> ? [params?: ParamsOf<Text>] : [params: ParamsOf<Text>];

/** Key of a common text: its parameters. */
export type Texts = { readonly [Key in keyof typeof table]: ParamsOf<(typeof table)[Key]> };
export type TextKey = keyof Texts;

/** The `t` of an area or feature: it knows these texts and the common ones, and is loaded with whatever calls it. */
export function translator<const Own extends Table>(own: Own) {
  type All = Own & Omit<typeof table, keyof Own>;
  return <Key extends keyof All & string>(key: Key, ...[params]: Params<All[Key]>): string => {
    // Some keys end in a value of a document, which other people's files fill with anything.
    const text = (own[key] ?? (table as Table)[key] ?? "") as string | ((values: Values) => string);
    const values = (params ?? {}) as Values;
    return typeof text === "function" ? text(values) : text.replace(/\{(\w+)\}/g, (_, name) => String(values[name]));
  };
}

/** For the texts that every page has. */
export const t = translator(table);
