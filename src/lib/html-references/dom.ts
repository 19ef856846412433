const NAMED = /&(?!(?:amp|lt|gt|quot|apos);)[a-z][a-z\d]{1,31};/gi;

/** "&eacute;" becomes "&#233;", by the browser's own table of names. What is no name stays. */
export function withNumericReferences(html: string): string {
  return html.replace(NAMED, (reference) => {
    const field = Object.assign(document.createElement("textarea"), { innerHTML: reference });
    // "&notit;" begins with a name, which is read even without its semicolon.
    if (field.value.endsWith(";") && reference !== "&semi;") return reference;
    return Array.from(field.value, (character) => `&#${character.codePointAt(0)};`).join("");
  });
}
