import { byModuleName, type Import, importsOf, type SourceFile } from "./source-files";

const HELPERS = ["lib", "util", "common", "color"];
const LOGIC = [...HELPERS, "api", "store", "runtime", "sync", "slide-design", "app"];
const VIEWS = [...LOGIC, "headless", "components"];
const RENDERER = [...VIEWS, "playground", "modules"];

/** Folder of src/: the other folders that its files may import from. */
const MAY_KNOW: Readonly<Record<string, readonly string[]>> = {
  ...Object.fromEntries(HELPERS.map((folder) => [folder, HELPERS])),
  api: HELPERS,
  store: HELPERS,
  runtime: HELPERS,
  sync: [...HELPERS, "api"],
  "slide-design": HELPERS,
  app: LOGIC,
  headless: VIEWS,
  components: VIEWS,
  playground: RENDERER,
  modules: RENDERER,
  host: HELPERS,
  shell: [...HELPERS, "api", "host"],
  backend: [...HELPERS, "api"],
};

/** These also compute with the pure files of app/. */
const USES_PURE_APP = ["backend", "slide-design"];
const RUNS_IN_NODE = ["host", "shell", "backend"];

const folderOf = (path: string) => path.split("/")[0] ?? "";

function holdsTypesOnly(file: SourceFile): boolean {
  const hasValues =
    /^(?:export )?(?:const|let|function|async|class|default)\b|^export (?:\*|\{ (?!type ))|^[a-z]\w*\(/m.test(
      file.text,
    );
  return !hasValues && importsOf(file).every(({ typesOnly }) => typesOnly);
}

/** One sentence for each import that breaks the rows of the house. */
export function layerViolations(files: readonly SourceFile[]): readonly string[] {
  const byModule = byModuleName(files);

  /** The first thing that it needs, however indirectly, which only a page has. */
  function pageNeed(file: SourceFile, seen = new Set<SourceFile>()): string | undefined {
    if (seen.has(file)) return undefined;
    seen.add(file);
    for (const { module, typesOnly } of importsOf(file)) {
      if (typesOnly) continue;
      if (/^(?:store\/|react)|\/dom$|\.css$/.test(module)) return module;
      const target = byModule.get(module);
      const need = target && pageNeed(target, seen);
      if (need) return need;
    }
    return undefined;
  }

  function complaint(file: SourceFile, { module, typesOnly }: Import): string | undefined {
    const [from, to] = [folderOf(file.path), folderOf(module)];
    const target = byModule.get(module);
    if (/^\.(?!.*\.\w+(?:\?\w+)?$)/.test(module)) return "modules are named from src/, not relatively";
    const isNodeFile = RUNS_IN_NODE.includes(from) || /(?:^|[/-])node\.ts$/.test(file.path);
    if (module.startsWith("node:") && !isNodeFile) return "what needs Node says so by its name, node.ts";
    if (!target || from === to || MAY_KNOW[from]?.includes(to)) return undefined;
    if (typesOnly && (holdsTypesOnly(target) || holdsTypesOnly(file))) return undefined;
    if (to !== "app" || !USES_PURE_APP.includes(from)) return `${from}/ may not know of ${to}/`;
    const need = typesOnly ? undefined : pageNeed(target);
    return need && `it isn't pure, since it needs "${need}"`;
  }

  return files.flatMap((file) => {
    if (!MAY_KNOW[folderOf(file.path)]) return [`${file.path} lies in no room of the house.`];
    return importsOf(file).flatMap((imported) => {
      const why = complaint(file, imported);
      return why ? [`${file.path} imports "${imported.module}": ${why}.`] : [];
    });
  });
}
