/*
 * Tests the rules for imports twice: on the real sources, which must give no complaint, and on
 * small made-up files whose verdict is known. The second part shows that the rules still catch
 * something when the first is silent.
 */
import { expect, it } from "vitest";
import { layerViolations } from "./layers";
import { sourceFiles } from "./source-files";

it("every import stays within the rows of the house", () => {
  expect(layerViolations(sourceFiles())).toEqual([]);
});

/**
 * Imports of modules that aren't among the files pass without complaint, so the targets of the
 * cases must exist here; their text is never looked into for the verdict and may be empty.
 */
const HOUSE = ["app/state.ts", "app/a/core.ts", "model/a.ts", "headless/types.ts", "components/a/views.tsx"].map(
  (path) => ({ path, text: "" }),
);

it.each([
  ["lib/x.ts", 'import type { A } from "model/a";', "lib/ may not know of model/"],
  ["model/x.ts", 'import type { Style } from "views";', "model/ may not know of headless/"],
  ["store/x.ts", 'import type { AppState } from "app/state";', undefined],
  ["store/x.ts", 'import { state } from "app/state";', "store/ may not know of app/"],
  ["store/x.ts", 'import type { A } from "app/a/core";', "store/ may not know of app/"],
  ["app/x.ts", 'import type { A } from "components/a/views";', undefined],
  ["app/x.ts", 'const load = () => import("components/a/views");', "app/ may not know of components/"],
  ["backend/x.ts", 'import {\n  a,\n} from "app/a/core";', "backend/ may not know of app/"],
  ["backend/x.ts", 'import { a } from "model/a";', undefined],
  ["lib/x.ts", 'import fs from "node:fs";', "node.ts"],
  ["lib/x.ts", 'import { a } from "../app/a/core";', "not relatively"],
])("judges %s with %j", (path, text, complaint) => {
  // A case without a complaint expects an empty list, the others exactly one sentence.
  expect(layerViolations([...HOUSE, { path, text }])).toEqual(complaint ? [expect.stringContaining(complaint)] : []);
});
