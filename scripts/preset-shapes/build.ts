// Turns the table of shapes of ECMA-376 into the file that the PowerPoint import reads, which is kept in the repository.
// Debian's libapache-poi-java has the table:
//   unzip -j /usr/share/java/poi.jar '*/presetShapeDefinitions.xml'
//   npx tsx scripts/preset-shapes/build.ts presetShapeDefinitions.xml
import { readFileSync, writeFileSync } from "node:fs";
import type { Guide } from "app/import-export/importer/pptx/formulas";
import { parseOutline } from "app/import-export/importer/pptx/outlines";
import type { PresetDefinition } from "app/import-export/importer/pptx/presets";
import { children } from "app/import-export/importer/pptx/xml";
import { Window } from "happy-dom";
import { write } from "lib/codec/edn";

const turned = (name: string): Guide => ["turned", `+- ${name} 21600000 0`];
const clockwise = (name: string): readonly Guide[] => [turned(name), [name, `?: ${name} ${name} turned`]];

/** These count on angles from -180° to 180°, where ours run from 0° to 360°: an arc of theirs would go the long way round. */
function corrections(preset: string, guides: readonly Guide[]): readonly Guide[] {
  if (preset === "moon") return [turned("swAng1"), ["swAng1", "val turned"]];
  return preset.startsWith("gear") ? guides.flatMap(([name]) => (name.startsWith("swAng") ? clockwise(name) : [])) : [];
}

function definition(shape: Element): PresetDefinition {
  const outline = parseOutline(shape);
  return { ...outline, guides: [...outline.guides, ...corrections(shape.localName, outline.guides)] };
}

const [table] = process.argv.slice(2);
if (!table) throw new Error("Name the file presetShapeDefinitions.xml.");
const parsed = new new Window().DOMParser().parseFromString(readFileSync(table, "utf8"), "application/xml");
const lines = children(parsed.documentElement as unknown as Element).map((shape) =>
  write([shape.localName, definition(shape)]),
);
writeFileSync(new URL("../../resources/public/pptx-preset-shapes.edn", import.meta.url), `[${lines.join("\n ")}]\n`);
console.log(`${lines.length} shapes`);
