/*
 * Checks which commands stand before the lock entry for a given selection, and what a feature
 * flag's row shows and dispatches. Both tests hand plain data straight to the list builders.
 */
import { initialState } from "app/db";
import { type EditorSituation, editorRootCommands } from "app/frame/quick-menu/editor-commands";
import { featureFlagList } from "app/frame/quick-menu/flags";
import { expect, test } from "vitest";

/**
 * No block is selected, yet blockActions is filled, so the first case also proves that these ids
 * stay out until a block is selected.
 */
const resting: EditorSituation = {
  selectedSlides: 0,
  selectedBlocks: 0,
  selectedGroups: 0,
  styledBlocks: 0,
  typing: false,
  hasBackgroundImage: false,
  slideSkipped: false,
  inCall: false,
  notifications: false,
  blockActions: ["first", "second"],
  lock: ["lock"],
  general: [],
};

// With three blocks, grouping and aligning come first and "second" drops out of the block actions.
test.each<[Partial<EditorSituation>, string[]]>([
  [{}, []],
  [{ selectedBlocks: 1 }, ["first", "second"]],
  [{ selectedBlocks: 1, typing: true }, []],
  [{ selectedBlocks: 3 }, ["editor/group-selection", "sub-command/align", "first"]],
])("with %j the selection's commands come first: %j", (situation, first) => {
  const commands = editorRootCommands({ ...resting, ...situation });
  // "lock" marks the end of the selection's part and must be present: without it indexOf gives -1,
  // and slice(0, -1) would keep all but the last command.
  expect(commands.slice(0, commands.indexOf("lock"))).toEqual(first);
});

test("choosing a flag turns it the other way and keeps the palette open", () => {
  const db = initialState();
  const { commands } = featureFlagList({
    ...db,
    featureFlags: { ...db.featureFlags, merged: { trash: { enabled: true } } },
  });
  const entry = (id: string) => commands.find((one) => one.id === id);
  expect(entry("trash")).toMatchObject({
    iconText: "✔",
    keepOpen: true,
    event: ["feature-flags/set-override", "trash", false],
  });
  // merged holds no entry for this flag, which counts as off, so choosing it sends true.
  expect(entry("block-reveal")).toMatchObject({
    iconText: "",
    event: ["feature-flags/set-override", "block-reveal", true],
  });
});
