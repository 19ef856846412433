import sanitizeHtml from "sanitize-html";

const words = (list: string) => list.trim().split(/\s+/);

const ELEMENTS = words(`
  svg g defs path rect circle ellipse line polyline polygon text tspan linearGradient radialGradient stop clipPath mask`);

const ATTRIBUTES = words(`
  xmlns id viewBox preserveAspectRatio width height x y x1 y1 x2 y2 dx dy cx cy r rx ry fx fy d points transform
  opacity fill fill-opacity fill-rule clip-rule clip-path mask paint-order offset stop-color stop-opacity
  gradientUnits gradientTransform stroke stroke-width stroke-opacity stroke-dasharray stroke-linecap stroke-linejoin
  font-family font-size font-style font-weight text-anchor dominant-baseline`);

/** An escape could spell "url" too. */
const isOutsideReference = (value: string) => /\\|url\((?!["']?#)|image/i.test(value);

/** A drawing's styles have attributes of the same names, which are easier to check. */
function withStyleAsAttributes({ style = "", ...attributes }: sanitizeHtml.Attributes): (readonly [string, string])[] {
  const declarations = style.split(";").map((declaration) => {
    const [name = "", ...value] = declaration.split(":");
    return [name.trim(), value.join(":").trim()] as const;
  });
  return [...Object.entries(attributes), ...declarations.filter(([name, value]) => name && value)];
}

const OPTIONS: sanitizeHtml.IOptions = {
  allowedTags: ELEMENTS,
  allowedAttributes: { "*": ATTRIBUTES },
  nonTextTags: ["script", "style", "foreignObject", "title", "desc", "metadata"],
  parser: { lowerCaseTags: false, lowerCaseAttributeNames: false, recognizeSelfClosing: true },
  transformTags: {
    "*": (tagName, attributes) => ({
      tagName,
      attribs: Object.fromEntries(withStyleAsAttributes(attributes).filter(([, value]) => !isOutsideReference(value))),
    }),
  },
};

/** The gate for vector markup, such as the snapshot of a chart: drawing elements only, no script, no outside address. */
export function sanitizeSvg(markup: string): string {
  return sanitizeHtml(markup, OPTIONS);
}
