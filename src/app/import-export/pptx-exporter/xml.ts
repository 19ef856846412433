type Attributes = Readonly<Record<string, string | number | boolean | undefined>>;
/** Markup. Text becomes markup by `escapeXml`. */
export type Content = string | false | undefined | readonly Content[];

export const DECLARATION = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n';

const FORMAT = "http://schemas.openxmlformats.org";
export const NAMESPACES = {
  a: `${FORMAT}/drawingml/2006/main`,
  c: `${FORMAT}/drawingml/2006/chart`,
  p: `${FORMAT}/presentationml/2006/main`,
  r: `${FORMAT}/officeDocument/2006/relationships`,
  sheet: `${FORMAT}/spreadsheetml/2006/main`,
  table: `${FORMAT}/drawingml/2006/table`,
  package: `${FORMAT}/package/2006`,
};

export function declare(...prefixes: readonly (keyof typeof NAMESPACES)[]): Attributes {
  return Object.fromEntries(prefixes.map((prefix) => [`xmlns:${prefix}`, NAMESPACES[prefix]]));
}

/** One of these, pasted into a text, would make the whole file unreadable. */
const NOT_IN_XML = /[^\t\n\r\u0020-\ud7ff\ue000-\ufffd\u{10000}-\u{10ffff}]/gu;
const ENTITIES: Readonly<Record<string, string>> = { "&": "&amp;", "<": "&lt;", ">": "&gt;", '"': "&quot;" };

export function escapeXml(text: string): string {
  return text.replace(NOT_IN_XML, "").replace(/[&<>"]/g, (sign) => ENTITIES[sign] ?? "");
}

/** The format has whole numbers nearly everywhere; a fraction is given as text. */
function attributeValue(name: string, value: string | number | boolean): string {
  if (typeof value === "string") return escapeXml(value);
  if (!Number.isFinite(Number(value))) throw new RangeError(`"${name}" is no number`);
  return String(Math.round(Number(value)));
}

function joined(content: Content): string {
  return typeof content === "object" ? content.map(joined).join("") : content || "";
}

export function el(name: string, attributes: Attributes = {}, ...content: readonly Content[]): string {
  const written = Object.entries(attributes).map(([key, value]) =>
    value === undefined ? "" : ` ${key}="${attributeValue(key, value)}"`,
  );
  const inner = joined(content);
  return `<${name}${written.join("")}${inner ? `>${inner}</${name}>` : "/>"}`;
}

/** An element that only holds others. */
export const wrap = (name: string, ...content: readonly Content[]) => el(name, {}, content);

/** An element that only holds a value. */
export const val = (name: string, value: string | number | boolean) => el(name, { val: value });
