import { expect, it } from "vitest";
import { layerViolations } from "./layers";
import { sourceFiles } from "./source-files";

it("every import stays within the rows of the house", () => {
  expect(layerViolations(sourceFiles())).toEqual([]);
});

const HOUSE = [
  { path: "app/a/types.ts", text: "export interface A {}" },
  { path: "app/a/core.ts", text: "export const a = 1;" },
  { path: "app/a/index.ts", text: 'export * from "app/a/fx";' },
  { path: "app/a/fx.ts", text: 'import { dispatch } from "store/events";\nexport const b = 1;' },
  { path: "components/a/views.tsx", text: "export const A = 1;" },
];

it.each([
  ["lib/x.ts", 'import { a } from "app/a/core";', "lib/ may not know of app/"],
  ["lib/x.ts", 'import type { B } from "app/a/core";\nexport const x = 1;', "lib/ may not know of app/"],
  ["lib/x.ts", 'import type { A } from "app/a/types";\nexport const x = 1;', undefined],
  ["app/x.ts", 'const load = () => import("components/a/views");', "app/ may not know of components/"],
  ["backend/x.ts", 'import {\n  a,\n} from "app/a/core";', undefined],
  ["backend/x.ts", 'import { b } from "app/a";', 'needs "store/events"'],
  ["shell/x.ts", 'import { a } from "app/a/core";', "shell/ may not know of app/"],
  ["lib/x.ts", 'import fs from "node:fs";', "node.ts"],
  ["lib/x.ts", 'import { a } from "../app/a/core";', "not relatively"],
])("judges %s with %j", (path, text, complaint) => {
  expect(layerViolations([...HOUSE, { path, text }])).toEqual(complaint ? [expect.stringContaining(complaint)] : []);
});
