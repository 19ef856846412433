// @vitest-environment happy-dom
import "modules/features";
import { isAbsent, loadAllAreas } from "store/areas";
import { registeredEffects } from "store/effects";
import { registeredEvents } from "store/events";
import { registeredSubs } from "store/subs";
import { expect, it } from "vitest";
import { reachableFrom, sourceFiles } from "./source-files";

const handledNames = () => [...registeredEvents(), ...registeredEffects()];
/**
 * Stands before the loading of the areas, because the last test takes these names away from those
 * registered afterwards.
 */
const ofTheGround = handledNames();
const files = sourceFiles();
/**
 * Asked while the areas are still to be loaded; the last test compares the answer with what they
 * then register.
 */
const claimed = declaredIn("Events", "Effects", "ShellNotices").filter(isAbsent);
await loadAllAreas();
/**
 * Follows imports from the page's entry, so a registration in a file that it doesn't reach doesn't
 * count as a handler.
 */
const loadedByThePage = reachableFrom("modules/app", files);

/**
 * Reads the names from the source text, since interfaces leave nothing behind at run time. A key
 * counts when it stands two spaces deeper than its interface, so the keys of nested types are
 * passed over.
 */
function declaredIn(...tables: readonly string[]): readonly string[] {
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
  // Finds names written as literals in double quotes, also on the line after the parenthesis; one
  // passed as a constant goes unseen.
  const registration = new RegExp(`\\b${call}\\(\\s*"([^"]+)"`, "g");
  return loadedByThePage.flatMap(({ text }) => [...text.matchAll(registration)].map(([, name = ""]) => name));
}

function list(declared: readonly string[], handled: readonly string[]): string {
  // Sorting keeps the text independent of the order in which files are read. With b, a, b declared
  // and a handled, just one b is left.
  const left = [...new Set(declared)].filter((name) => !handled.includes(name)).sort();
  return `[\n${left.map((name) => `    "${name}",\n`).join("")}  ]`;
}

it("store/pending lists just the names without a handler (`npm run pending` brings it up to date)", async () => {
  // The whole file is compared, its header included, so a name that has gained a handler fails the
  // test until the file is written anew. The comparison is asynchronous and has to be awaited.
  await expect(`import type { EffectId } from "store/effects";
import type { EventId } from "store/events";
import type { SubId } from "store/subs";

/** Declared names that nothing handles yet: using one warns and does nothing. The lists only shrink. */
// biome-ignore format: written by a script
export const pending: {
  readonly events: readonly EventId[];
  readonly effects: readonly EffectId[];
  readonly subs: readonly SubId[];
} = {
  events: ${list(declaredIn("Events", "ShellNotices"), [...registeredEvents(), ...registeredLater("regEvent(?:Db|Fx)")])},
  effects: ${list(declaredIn("Effects"), [...registeredEffects(), ...registeredLater("regFx")])},
  subs: ${list(declaredIn("Subs"), [...registeredSubs(), ...registeredLater("regSub")])},
};
`).toMatchFileSnapshot("../src/store/pending.ts");
});

it("what an area handles stands among the names of an area in modules/features, so that it can be waited for", () => {
  expect(handledNames().filter((name) => !ofTheGround.includes(name) && !claimed.includes(name))).toEqual([]);
});
