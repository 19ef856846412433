// @vitest-environment happy-dom
import type { Modifiers } from "app/editor/canvas/interaction";
import { memberTakesPress } from "app/editor/canvas/presses";
import { block, group, numberOf, openEditor, run, select, selected } from "app/editor/operations/fixtures";
import { html, id } from "model/entities/fixtures";
import type { AppEvent } from "store/registry";
import { getState } from "store/state";
import { readSub } from "store/subs";
import { beforeEach, expect, it } from "vitest";

const lock = { type: "position" } as const;
/**
 * The second members of the groups, 12 and 22, are never clicked and so have no name.
 */
const [SHAPE, IMAGE, LOCKED, GROUP, MEMBER, LOCKED_GROUP, LOCKED_MEMBER] = [4, 2, 3, 10, 11, 20, 21];
const GROUPS = new Map([
  [MEMBER, GROUP],
  [LOCKED_MEMBER, LOCKED_GROUP],
]);

beforeEach(() =>
  openEditor([
    block(SHAPE, [0, 0, 100, 100]),
    block(IMAGE, [200, 0, 100, 100], { type: "image", url: "https://example.org/a.png" }),
    block(LOCKED, [400, 0, 100, 100], { lock }),
    group(GROUP, [0, 200, 300, 100], [block(MEMBER, [0, 0, 100, 100]), block(12, [200, 0, 100, 100])]),
    group(LOCKED_GROUP, [0, 400, 300, 100], [block(LOCKED_MEMBER, [0, 0, 100, 100]), block(22, [200, 0, 100, 100])], {
      lock,
    }),
  ]),
);

/** Press and release, sent where the wrappers send them. */
async function click(number: number, held = ""): Promise<void> {
  const keys: Modifiers = {
    shift: held.includes("shift"),
    alt: held.includes("alt"),
    mod: held.includes("mod"),
    contextClick: held.includes("right"),
  };
  // Asked before the press changes the selection. A plain click on 11 goes to group 10, with Alt
  // to 11 itself; with mod on 21 it still goes to group 20, since that is locked. Blocks outside
  // groups take their own press.
  const holder = memberTakesPress(getState(), id(number), keys) ? undefined : GROUPS.get(number);
  // The lock travels with the press. A member of the locked group is sent as unlocked, because
  // only its group carries the lock.
  const events: AppEvent[] = holder
    ? [
        ["editor/group-pointer-down", id(holder), keys, { locked: holder === LOCKED_GROUP }],
        ["editor/group-pointer-up", id(holder), keys],
      ]
    : [
        ["editor/block-pointer-down", id(number), keys, { locked: number === LOCKED }],
        ["editor/block-pointer-up", id(number), keys],
      ];
  // No drag comes between the two, so the release can still toggle or open what was pressed.
  await run(...events);
}

// Blocks are listed before groups, whatever the order of clicks. Shift on one of several drops it
// only at the release: the press merely marks it as touched, so that a drag could still take them
// all. Alt outweighs mod, so "alt mod" is no toggle and a locked block stays unselected. Mod on a
// member of a selected group puts the member in the group's place.
it.each<[before: number[], target: number, keys: string, after: number[]]>([
  [[IMAGE, GROUP], SHAPE, "", [SHAPE]],
  [[IMAGE], SHAPE, "shift", [IMAGE, SHAPE]],
  [[IMAGE, GROUP], SHAPE, "mod", [IMAGE, SHAPE, GROUP]],
  [[IMAGE, SHAPE], SHAPE, "shift", [IMAGE]],
  [[IMAGE, SHAPE], IMAGE, "", [IMAGE, SHAPE]],
  [[IMAGE, SHAPE], SHAPE, "right", [IMAGE, SHAPE]],
  [[IMAGE], SHAPE, "right", [SHAPE]],
  [[IMAGE], LOCKED, "", [IMAGE]],
  [[IMAGE], LOCKED, "alt", [LOCKED]],
  [[IMAGE], LOCKED, "alt mod", [IMAGE]],
  [[IMAGE], LOCKED, "mod", [IMAGE, LOCKED]],
  [[IMAGE], LOCKED, "right", [LOCKED]],
  [[IMAGE], MEMBER, "", [GROUP]],
  [[IMAGE], MEMBER, "shift", [IMAGE, GROUP]],
  [[IMAGE], MEMBER, "alt", [MEMBER]],
  [[IMAGE, GROUP], MEMBER, "mod", [IMAGE, MEMBER]],
  [[IMAGE, GROUP], MEMBER, "shift", [IMAGE]],
  [[IMAGE, GROUP], MEMBER, "right", [IMAGE, GROUP]],
  [[IMAGE], LOCKED_MEMBER, "", [IMAGE]],
  [[IMAGE], LOCKED_MEMBER, "shift", [IMAGE]],
  [[IMAGE], LOCKED_MEMBER, "mod", [IMAGE, LOCKED_GROUP]],
])("with %j selected, a click on %i with '%s' leaves %j", async (before, target, keys, after) => {
  await run(select(...before));
  await click(target, keys);
  expect(selected()).toEqual(after);
});

it("writes at the second click, and Escape takes back one thing at a time", async () => {
  const editing = () => numberOf(readSub("editor/editing-block") ?? "0");
  await click(IMAGE);
  await click(IMAGE);
  expect(editing()).toBe(0);
  // This click only selects: opening at the release needs a press on what was active before.
  await click(SHAPE);
  expect(editing()).toBe(0);
  await click(SHAPE);
  expect(editing()).toBe(SHAPE);
  await run(["editor/escape"]);
  expect([editing(), selected()]).toEqual([0, [SHAPE]]);
  await run(["editor/escape"]);
  expect(selected()).toEqual([]);
});

const card = block(SHAPE, [0, 0, 300, 300]);
const icon = block(IMAGE, [100, 100, 100, 100], { type: "image" });
/**
 * Takes the image's id, which is free in these slides. The card ends at 300, so 400 lies beside it
 * and 20 on it.
 */
const wordsAt = (left: number) =>
  block(IMAGE, [left, 20, 200, 40], { type: "text", textStyle: "paragraph", body: html("<p>Revenue</p>") });

// The last two cases differ only in the order of the children, where later ones lie on top.
it.each([
  ["words beside it", [card, wordsAt(400)], true],
  ["words on it", [card, wordsAt(20)], false],
  ["an icon on it", [card, icon], false],
  ["a picture below it", [icon, card], true],
])("asks to write in a shape only where that can be read: with %s", async (_, children, invites) => {
  openEditor(children);
  await run(select(SHAPE));
  expect(readSub("editor/shows-text-hint")).toBe(invites);
});

// The two answers are separate: the small square takes typing though it shows no hint, while the
// other two do neither.
it.each([
  ["a small square", [160, 160], true],
  ["a dot", [60, 60], false],
  ["a background", [900, 600], false],
] as const)("writes what is typed in %s or not, without a hint", async (_, [width, height], isWritten) => {
  openEditor([block(SHAPE, [0, 0, width, height])]);
  await run(select(SHAPE));
  expect([readSub("editor/invites-text"), readSub("editor/shows-text-hint")]).toEqual([isWritten, false]);
});
