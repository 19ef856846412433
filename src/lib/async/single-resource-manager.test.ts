/*
 * Plays strings of wishes against a manager whose resources only write down their opening and
 * closing. Each row compares those steps, and what is held at the end, with what is expected.
 */
import { createSingleResourceManager } from "lib/async/single-resource-manager";
import { expect, it, vi } from "vitest";

/** Wishes: a letter opens it, "-" closes, "." waits for what is under way. Opening "X" fails, and closing "Y". */
async function play(wishes: string) {
  const steps: string[] = [];
  const manager = createSingleResourceManager(async (id: string) => {
    steps.push(`+${id}`);
    if (id === "X") throw new Error("It didn't open");
    async function close() {
      steps.push(`-${id}`);
      if (id === "Y") throw new Error("It didn't close");
    }
    return { close };
  });
  // Wishes without a dot between them are sent in one go, before any opening has begun. The added
  // dot lets the last step finish before the result is read.
  for (const wish of `${wishes}.`) {
    if (wish === ".") await vi.waitFor(() => expect(["idle", "open"]).toContain(manager.state));
    else if (wish === "-") manager.send("close-requested");
    else manager.send("open-requested", { id: wish, opts: wish });
  }
  return { steps: steps.join(" "), manager };
}

// In "ABC", A is already on its way when B and C arrive; C replaces B as the target, so A opens,
// closes, and B never appears.
it.each([
  ["-", "", undefined],
  ["ABC", "+A -A +C", "C"],
  ["A-", "+A -A", undefined],
  ["A.A", "+A", "A"],
  ["A.B", "+A -A +B", "B"],
  ["A.B-", "+A -A", undefined],
  ["A.-A", "+A -A +A", "A"],
  ["XB", "+X", undefined],
  ["Y.B", "+Y -Y", undefined],
])("the wishes %s lead to %j", async (wishes, expected, held) => {
  const { steps, manager } = await play(wishes);
  expect(steps).toBe(expected);
  expect([manager.currentId, manager.target?.id, manager.state]).toEqual([held, held, held ? "open" : "idle"]);
});

it("refuses the end of a step that isn't under way", async () => {
  const { manager } = await play("A");
  // An open resource has no closing under way, so the event is refused before anything changes.
  expect(() => manager.send("closed")).toThrow(expect.objectContaining({ event: "closed", state: "open" }));
  expect(manager.state).toBe("open");
});
