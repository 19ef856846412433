/*
 * Tests schemas for entities, events and stored objects with values that fit and values that
 * don't, then the warning for props. The last test switches the build mode midway, so the order of
 * its steps matters.
 */
import { schemaForScope } from "api/rules/objects";
import { eventSchemas } from "app/services/specs/application";
import { checkProps } from "app/services/specs/check-props";
import { id, textBlock } from "model/entities/fixtures";
import { entitySchema } from "model/specs/entities";
import { expect, it, onTestFinished, vi } from "vitest";

it("hands a good value on as it is, and says where a bad one is wrong", () => {
  const block = { ...textBlock(id(5)), fromTheFuture: true };
  // toBe asks for the very same object, not a copy, so the key that the schema doesn't know is
  // kept as well.
  expect(entitySchema.parse(block)).toBe(block);
  expect(() => entitySchema.parse({ ...block, textColor: "red" })).toThrow(/textColor: .*expected object/);
});

/**
 * Fits a workspace but not a document, which the last case below relies on.
 */
const folder = { data: { name: "Plans", entryType: "folder" }, meta: { type: "dirent" } };
const workspace = schemaForScope("workspace");

it.each([
  [eventSchemas["history/undo"], [], true],
  [eventSchemas["history/undo"], [{ via: "keyboard", source: "title-bar" }], true],
  [eventSchemas["history/undo"], [{ via: "telepathy" }], false],
  [workspace, { a: folder, b: { data: {}, meta: { type: "font", deletedAt: 1 } } }, true],
  [workspace, { a: { ...folder, data: { ...folder.data, name: "x".repeat(501) } } }, false],
  [schemaForScope("document"), { a: folder }, false],
])("judges case %#", (schema, value, fits) => {
  // An event without a schema gives undefined here, which is neither true nor false, so its case
  // fails instead of passing unnoticed.
  expect(schema?.matches(value)).toBe(fits);
});

it("warns of props that don't fit in development builds, and in no others", async () => {
  const warn = vi.spyOn(console, "warn").mockImplementation(() => undefined);
  // Registered before the mode is changed, so that it is put back even when an expectation fails.
  onTestFinished(() => void vi.unstubAllEnvs());
  // Vitest's own mode isn't "development", so this misfit has to stay silent.
  await checkProps("measure", { sampleRate: 50 });
  vi.stubEnv("MODE", "development");
  await checkProps("button", { className: ["action", false], onClick: () => undefined });
  // Covers both calls so far: a misfit outside development, and good props within it.
  expect(warn).not.toHaveBeenCalled();
  await checkProps("measure", { sampleRate: 50 });
  expect(warn.mock.calls.flat().join()).toContain("sampleRate");
});
