// How the file format describes an outline: the standard's table of named shapes and a file's own free forms alike.
import type { Guide } from "app/import-export/importer/pptx/formulas";
import type { PresetDefinition, PresetPath } from "app/import-export/importer/pptx/presets";
import { attribute, child, children, flag, integer } from "app/import-export/importer/pptx/xml";

/**
 * Elements with other names are dropped by `command`.
 */
const LETTERS = new Map([
  ["moveTo", "M"],
  ["lnTo", "L"],
  ["quadBezTo", "Q"],
  ["cubicBezTo", "C"],
  ["arcTo", "A"],
  ["close", "Z"],
]);

/** Modes of filling a path; another one counts as the usual. */
const FILLS: readonly PresetPath["fill"][] = ["none", "lighten", "lightenLess", "darken", "darkenLess"];

/**
 * Values stay strings, as they may be names of guides that get a number only once the shape's size
 * is known.
 */
const values = (element: Element, ...names: readonly string[]) => names.map((name) => attribute(element, name) ?? "0");

/**
 * An arc with the radii "w" and "h", start "0" and swing "cd4" becomes "A w h 0 cd4"; a quadratic
 * curve lists its two points, and "close" gives a bare "Z".
 */
function command(element: Element): readonly string[] {
  const letter = LETTERS.get(element.localName);
  const operands =
    letter === "A"
      ? values(element, "wR", "hR", "stAng", "swAng")
      : children(element, "pt").flatMap((point) => values(point, "x", "y"));
  // An array, so that flatMap leaves out what has no letter.
  return letter ? [[letter, ...operands].join(" ")] : [];
}

/**
 * `w` and `h` are the path's own space and stay undefined if not given.
 */
function path(element: Element): PresetPath {
  return {
    commands: children(element).flatMap(command),
    w: integer(element, "w"),
    h: integer(element, "h"),
    fill: FILLS.find((mode) => mode === attribute(element, "fill")) ?? "norm",
    stroke: flag(element, "stroke") ?? true,
  };
}

/**
 * A missing formula becomes "0", which `evaluate` reads as a plain value.
 */
function guide(element: Element): Guide {
  const [name = "", formula = ""] = values(element, "name", "fmla");
  return [name, formula];
}

export function parseOutline(shape: Element): PresetDefinition {
  const rect = child(shape, "rect");
  // Adjustments go before the other guides, because environmentOf evaluates them in order and the
  // latter refer to the former.
  return {
    guides: ["avLst", "gdLst"].flatMap((list) => children(child(shape, list), "gd")).map(guide),
    textRect: rect && values(rect, "l", "t", "r", "b"),
    paths: children(child(shape, "pathLst"), "path").map(path),
  };
}
