// @vitest-environment happy-dom
import "modules/features";
import { isAwaited, loadAllAreas } from "store/areas";
import { registeredEffects } from "store/effects";
import { registeredEvents } from "store/events";
import { registeredSubs } from "store/subs";
import { expect, it } from "vitest";
import { reachableFrom, sourceFiles } from "./source-files";

/**
 * Reads the registries anew at each call, so that one call before the areas load and one after
 * show what the areas added.
 */
const handledNames = () => [...registeredEvents(), ...registeredEffects()];
/**
 * Must be taken before loadAllAreas: later it would hold the areas' names as well, and the last
 * test would have nothing left to judge.
 */
const ofTheGround = handledNames();
const files = sourceFiles();
/**
 * declaredIn reads files, so this has to stay below that constant.
 */
const claimed = declaredIn("Events", "Effects", "ShellNotices").filter(isAwaited);
await loadAllAreas();
const loadedByThePage = reachableFrom("modules/app", files);

function declaredIn(...tables: readonly string[]): readonly string[] {
  // The closing brace must stand at the interface's own indent, so a table inside a "declare
  // module" block is read to its end and deeper braces don't cut it short.
  const table = new RegExp(`^( *)(?:export )?interface (?:${tables.join("|")}) \\{\\n(.*?)^\\1\\}`, "gms");
  return files
    .filter(
      ({ path, text }) =>
        /registry\.ts$|^api\/shell\.ts$/.test(path) || text.includes('declare module "store/registry"'),
    )
    .flatMap(({ text }) => [...text.matchAll(table)])
    .flatMap(([, indent, body = ""]) => [...body.matchAll(new RegExp(`^${indent}  "?([\\w/-]+)"?:`, "gm"))])
    .map(([, name = ""]) => name);
}

/** Some are registered only when a module starts or a view's chunk arrives. */
function registeredLater(call: string): readonly string[] {
  const registration = new RegExp(`\\b${call}\\(\\s*"([^"]+)"`, "g");
  return loadedByThePage.flatMap(({ text }) => [...text.matchAll(registration)].map(([, name = ""]) => name));
}

it.each([
  ["event", declaredIn("Events", "ShellNotices"), [...registeredEvents(), ...registeredLater("regEvent(?:Db|Fx)")]],
  ["effect", declaredIn("Effects"), [...registeredEffects(), ...registeredLater("regFx")]],
  ["subscription", declaredIn("Subs"), [...registeredSubs(), ...registeredLater("regSub")]],
])("every declared %s has its handler", (_, declared, handled) => {
  // Without this, a pattern that no longer fits the tables would find no names, and the next line
  // would pass on an empty list.
  expect(declared.length).toBeGreaterThan(0);
  expect(declared.filter((name) => !handled.includes(name))).toEqual([]);
});

it("what an area handles stands among the names of an area in modules/features, so that it can be waited for", () => {
  // A name that came with the areas passes when a table declares it and isAwaited knew it
  // beforehand.
  expect(handledNames().filter((name) => !ofTheGround.includes(name) && !claimed.includes(name))).toEqual([]);
});
