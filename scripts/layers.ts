/*
 * Judges the imports between the folders of src/ by two tables, one for imports of any kind and a
 * wider one for types alone. layerViolations indexes the files by module name, reads each file's
 * imports from its text and turns the first rule that an import breaks into a sentence. An empty
 * result means that the rows are kept.
 */
import { byModuleName, type Import, importsOf, type SourceFile } from "./source-files";

const GROUND = ["lib", "model", "api"];
/**
 * Each list contains the one before, so a folder added to GROUND is opened to the later lists and
 * to the rows that use them.
 */
const LOGIC = [...GROUND, "store", "runtime", "sync", "slide-design", "app"];
const VIEWS = [...LOGIC, "headless", "components"];
const PAGE = [...VIEWS, "playground", "modules"];

/** Folder of src/: the other folders that its files may import from. */
const MAY_KNOW: Readonly<Record<string, readonly string[]>> = {
  lib: [],
  model: ["lib"],
  api: ["lib", "model"],
  store: ["lib"],
  runtime: ["lib"],
  sync: GROUND,
  "slide-design": ["lib", "model"],
  app: LOGIC,
  headless: VIEWS,
  components: VIEWS,
  playground: PAGE,
  modules: PAGE,
  host: ["lib"],
  shell: [...GROUND, "host"],
  backend: GROUND,
};

/** Folder of src/: the modules and folders beyond its rows whose types it may know. */
const MAY_KNOW_TYPES: Readonly<Record<string, readonly string[]>> = {
  store: ["app/state"],
  api: ["store/registry", "host/types"],
  runtime: ["headless/types"],
  app: ["components", "headless/types"],
  components: ["host/types"],
};

const RUNS_IN_NODE = ["host", "shell", "backend"];

const folderOf = (path: string) => path.split("/")[0] ?? "";

/** One sentence for each import that breaks the rows of the house. */
export function layerViolations(files: readonly SourceFile[]): readonly string[] {
  const byModule = byModuleName(files);

  function complaint(file: SourceFile, { module: name, typesOnly }: Import): string | undefined {
    // "views" is judged as headless/types, which is why model/ may not import it and runtime/ may
    // take types from it.
    const module = name === "views" ? "headless/types" : name;
    const [from, to] = [folderOf(file.path), folderOf(module)];
    // A relative path passes if it ends in an extension, with or without a query: "./a.svg?raw"
    // does, "../app/a/core" doesn't.
    if (/^\.(?!.*\.\w+(?:\?\w+)?$)/.test(module)) return "modules are named from src/, not relatively";
    const isNodeFile = RUNS_IN_NODE.includes(from) || /(?:^|[/-])node\.ts$/.test(file.path);
    if (module.startsWith("node:") && !isNodeFile) return "what needs Node says so by its name, node.ts";
    // Packages aren't among the files and pass here, as does a module that doesn't exist.
    if (!byModule.has(module) || from === to || MAY_KNOW[from]?.includes(to)) return undefined;
    // An entry opens a whole folder or one module: store/ gets types from app/state, but not from
    // app/a/core.
    if (typesOnly && MAY_KNOW_TYPES[from]?.some((known) => known === module || known === to)) return undefined;
    return `${from}/ may not know of ${to}/`;
  }

  return files.flatMap((file) => {
    // An empty row, as that of lib, still counts as a room; only a folder without a row ends here,
    // and its imports aren't judged.
    if (!MAY_KNOW[folderOf(file.path)]) return [`${file.path} lies in no room of the house.`];
    return importsOf(file).flatMap((imported) => {
      const why = complaint(file, imported);
      return why ? [`${file.path} imports "${imported.module}": ${why}.`] : [];
    });
  });
}
