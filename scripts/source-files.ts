/*
 * Reads the sources below src/ as plain text and finds their imports with a pattern, without
 * compiling or running them. sourceFiles gives the list that the other functions work on;
 * byModuleName and importsOf link its files, and reachableFrom follows those links.
 */
import { readdirSync, readFileSync } from "node:fs";
import { join, resolve, sep } from "node:path";

/**
 * Depends on the working directory, so the scripts must run from the project's root.
 */
const SOURCE_ROOT = resolve("src");

export interface SourceFile {
  /** Below src/, with forward slashes. */
  readonly path: string;
  readonly text: string;
}

/** What the product is made of: no tests, benches or their helpers. */
export function sourceFiles(): readonly SourceFile[] {
  return readdirSync(SOURCE_ROOT, { recursive: true, encoding: "utf8" })
    .map((path) => path.replaceAll(sep, "/"))
    .filter(
      (path) => /\.tsx?$/.test(path) && !/\.(?:test|bench)\.tsx?$|(?:^|[/.-])(?:testing|test-support)[/.]/.test(path),
    )
    .map((path) => ({ path, text: readFileSync(join(SOURCE_ROOT, path), "utf8") }));
}

/**
 * A static import must start its line and end in a semicolon. A capital after import("model/a")
 * marks a type, as in import("model/a").Deck, while .then marks a real load.
 */
const IMPORT = /^(?:import|export)\s+(type\s+)?(?:[^;"]*?\sfrom\s+)?"([^"]+)";|\bimport\("([^"]+)"\)(\.[A-Z])?/gm;

export interface Import {
  readonly module: string;
  /**
   * False for import { type A } from "x", as the word must follow "import" or "export" directly.
   */
  readonly typesOnly: boolean;
}

export function importsOf({ text }: SourceFile): readonly Import[] {
  return [...text.matchAll(IMPORT)].map(([, type, named, loaded, typeOfLoaded]) => ({
    module: named ?? loaded ?? "",
    typesOnly: Boolean(type ?? typeOfLoaded),
  }));
}

/**
 * "store/index.ts" becomes "store", and "app/state.ts" becomes "app/state", as imports name them.
 */
export function byModuleName(files: readonly SourceFile[]): ReadonlyMap<string, SourceFile> {
  return new Map(files.map((file) => [file.path.replace(/(?:\/index)?\.tsx?$/, ""), file]));
}

/** The module's file and all that it loads, at once or later. */
export function reachableFrom(module: string, files: readonly SourceFile[]): readonly SourceFile[] {
  const byModule = byModuleName(files);
  const found = new Set([byModule.get(module)]);
  // A set's loop also visits what is added meanwhile, and adds nothing twice, so circular imports
  // come to an end.
  for (const file of found) {
    for (const imported of file ? importsOf(file) : [])
      if (!imported.typesOnly) found.add(byModule.get(imported.module));
  }
  // Packages and unknown modules have left one undefined in the set.
  return [...found].filter((file) => file !== undefined);
}
