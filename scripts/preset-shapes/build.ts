// Turns the table of shapes of ECMA-376 into the file that the PowerPoint import reads, which is kept in the repository.
// Debian's libapache-poi-java has the table:
//   unzip -j /usr/share/java/poi.jar '*/presetShapeDefinitions.xml'
//   npx tsx scripts/preset-shapes/build.ts presetShapeDefinitions.xml
import { readFileSync, writeFileSync } from "node:fs";
import type { Guide } from "app/import-export/importer/pptx/formulas";
import type { PresetDefinition, PresetPath } from "app/import-export/importer/pptx/presets";
import { attribute, child, children, flag, integer } from "app/import-export/importer/pptx/xml";
import { Window } from "happy-dom";
import { write } from "lib/codec/edn";

const LETTERS: Readonly<Record<string, string>> = {
  moveTo: "M",
  lnTo: "L",
  quadBezTo: "Q",
  cubicBezTo: "C",
  arcTo: "A",
  close: "Z",
};

const values = (element: Element, ...names: readonly string[]) => names.map((name) => attribute(element, name) ?? "0");

function command(element: Element): string {
  const operands =
    element.localName === "arcTo"
      ? values(element, "wR", "hR", "stAng", "swAng")
      : children(element, "pt").flatMap((point) => values(point, "x", "y"));
  return [LETTERS[element.localName], ...operands].join(" ");
}

function path(element: Element): PresetPath {
  return {
    commands: children(element).map(command),
    w: integer(element, "w"),
    h: integer(element, "h"),
    fill: (attribute(element, "fill") ?? "norm") as PresetPath["fill"],
    stroke: flag(element, "stroke") ?? true,
  };
}

function guide(element: Element): Guide {
  const [name = "", formula = ""] = values(element, "name", "fmla");
  return [name, formula];
}

const turned = (name: string): Guide => ["turned", `+- ${name} 21600000 0`];
const clockwise = (name: string): readonly Guide[] => [turned(name), [name, `?: ${name} ${name} turned`]];

/** These count on angles from -180° to 180°, where ours run from 0° to 360°: an arc of theirs would go the long way round. */
function corrections(preset: string, guides: readonly Guide[]): readonly Guide[] {
  if (preset === "moon") return [turned("swAng1"), ["swAng1", "val turned"]];
  return preset.startsWith("gear") ? guides.flatMap(([name]) => (name.startsWith("swAng") ? clockwise(name) : [])) : [];
}

function definition(shape: Element): PresetDefinition {
  const rect = child(shape, "rect");
  const guides = ["avLst", "gdLst"].flatMap((list) => children(child(shape, list), "gd")).map(guide);
  return {
    guides: [...guides, ...corrections(shape.localName, guides)],
    textRect: rect && values(rect, "l", "t", "r", "b"),
    paths: children(child(shape, "pathLst"), "path").map(path),
  };
}

const [table] = process.argv.slice(2);
if (!table) throw new Error("Name the file presetShapeDefinitions.xml.");
const parsed = new new Window().DOMParser().parseFromString(readFileSync(table, "utf8"), "application/xml");
const lines = children(parsed.documentElement as unknown as Element).map((shape) =>
  write([shape.localName, definition(shape)]),
);
writeFileSync(new URL("../../resources/public/pptx-preset-shapes.edn", import.meta.url), `[${lines.join("\n ")}]\n`);
console.log(`${lines.length} shapes`);
