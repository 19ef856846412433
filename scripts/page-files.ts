// How the page's modules are put together into files.
import { join } from "node:path";
import type { ChunkingContext } from "rolldown";
import { normalizePath } from "vite";

/** The areas that a person's first page shows. */
const firstAreas = ["dashboard", "editor", "presenting"];

const areaFile = (area: string) => normalizePath(join(import.meta.dirname, `../src/modules/areas/${area}.ts`));

/** By module, the first areas that need it, and how soon. Nothing for what all of them can do without at first. */
function findNeeds({ getModuleInfo }: Pick<ChunkingContext, "getModuleInfo">): ReadonlyMap<string, string> {
  const withImports = (starts: readonly string[]): ReadonlySet<string> => {
    const found = new Set(starts);
    for (const id of found) for (const imported of getModuleInfo(id)?.importedIds ?? []) found.add(imported);
    return found;
  };
  const needs = new Map<string, string>();
  const neededAtFirst = new Set<string>();
  for (const area of firstAreas) {
    const atFirst = withImports([areaFile(area)]);
    const asked = [...atFirst].flatMap((id) => getModuleInfo(id)?.dynamicallyImportedIds ?? []);
    const later = withImports(asked.filter((id) => !firstAreas.some((other) => id === areaFile(other))));
    for (const id of atFirst) neededAtFirst.add(id);
    for (const id of new Set([...atFirst, ...later]))
      needs.set(id, [needs.get(id), atFirst.has(id) ? area : `${area}-later`].filter(Boolean).join("-"));
  }
  return new Map([...needs].filter(([id]) => neededAtFirst.has(id)));
}

/**
 * Modules that the same areas need go into one file: left to the bundler they were a hundred, and each takes the browser
 * a moment. What an area asks for later keeps apart, or a small view would bring all of another area along.
 */
export function fileOfAreas(): (id: string, context: ChunkingContext) => string | undefined {
  let needs: ReadonlyMap<string, string> | undefined;
  return (id, context) => {
    needs ??= findNeeds({ getModuleInfo: (one) => context.getModuleInfo(one) });
    return needs.get(id);
  };
}
