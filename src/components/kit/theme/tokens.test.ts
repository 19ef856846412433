/*
 * Compares the colours held in code with those parsed out of tokens.css, both in lower case so
 * that spelling doesn't count.
 */
import { readFileSync } from "node:fs";
import { avatarColor } from "components/kit/display/avatar/core";
import { appThemes } from "lib/color/app-themes";
import { expect, test } from "vitest";

// Code and style sheet each hold these colours, and must not drift apart.
const tokens = readFileSync(new URL("tokens.css", import.meta.url), "utf8").toLowerCase();

/**
 * Reads up to the block's first closing brace; a theme without a block gives an empty record.
 */
function declaredFor(theme: string): Record<string, string | undefined> {
  const block = tokens.split(`[data-theme="${theme}"] {`)[1]?.split("}")[0] ?? "";
  return Object.fromEntries([...block.matchAll(/--([\w-]+): (#\w+);/g)].map(([, name, value]) => [name, value]));
}

test.each(Object.entries(appThemes))("the style sheet has the colours of the theme %s", (theme, { colors }) => {
  // The theme's values lie over the light ones, so its block need only declare what differs.
  expect({ ...declaredFor("light"), ...declaredFor(theme) }).toEqual(JSON.parse(JSON.stringify(colors).toLowerCase()));
});

test("ids spread over exactly the people's colours", () => {
  const given = new Set(Array.from({ length: 100 }, (_, id) => avatarColor(`editor-${id}`).toLowerCase()));
  expect(given).toEqual(new Set([...tokens.matchAll(/--person-\d: (#\w+)/g)].map(([, value]) => value)));
});
