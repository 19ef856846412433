/*
 * Checks when the manager runs, skips, gives up and reports. Each test steers it through a mocked
 * `inputFn`, whose answer is swapped between or during runs, and reads the outcome from the
 * returned value and the two callbacks.
 */
import { options, slide, text } from "slide-design/layout-suggestions/fixtures";
import { createManager, type ManagerInput } from "slide-design/layout-suggestions/manager";
import { expect, test, vi } from "vitest";

function inputOf(words: string, skip?: boolean): ManagerInput {
  const sourceSlide = slide("source", [text("title", "headline-big", [0, 0, 900, 200], words)]);
  return { sourceSlide, targetSlides: [], templateId: "template", skip };
}

function setUp() {
  // The input is built afresh on every call, so "nothing-changed" can't rest on the identity of
  // objects.
  const [inputFn, onResult, onFailed] = [vi.fn(() => inputOf("First")), vi.fn(), vi.fn()];
  return { inputFn, onResult, onFailed, manager: createManager({ ...options, inputFn, onResult, onFailed }) };
}

test("it runs once for an input, and for an edit only after the typing", async () => {
  const { manager, inputFn, onResult } = setUp();
  // Neither call waits for the other, yet the pair may report only once; the second of the two
  // results counted below belongs to the edit.
  await Promise.all([manager.runOnce(), manager.runOnce()]);
  expect(await manager.runOnce()).toBe("nothing-changed");
  inputFn.mockReturnValue(inputOf("Second", true));
  expect(await manager.runOnce()).toBe("skipped");
  inputFn.mockReturnValue(inputOf("Second"));
  expect(await manager.runOnce()).toMatchObject({ sourceSlide: inputOf("Second").sourceSlide });
  expect(onResult).toHaveBeenCalledTimes(2);
});

test("a run that is overtaken tells nothing", async () => {
  const { manager, inputFn, onResult } = setUp();
  const older = manager.runOnce();
  // Swapped before the older run is awaited, so both are under way together and only the newer may
  // report.
  inputFn.mockReturnValue(inputOf("Second"));
  await Promise.all([older, manager.runOnce()]);
  expect(onResult.mock.calls.map(([{ sourceSlide }]) => sourceSlide)).toEqual([inputOf("Second").sourceSlide]);
});

test("a run gives way when somebody starts to drag, and is made up for afterwards", async () => {
  const { manager, inputFn, onFailed } = setUp();
  const running = manager.runOnce();
  // The run has begun by now, so it can notice the skip only by asking for the input again.
  inputFn.mockReturnValue(inputOf("First", true));
  expect(await running).toBe("given-up");
  inputFn.mockReturnValue(inputOf("First"));
  expect(await manager.runOnce()).toHaveProperty("suggestions");
  expect(onFailed).not.toHaveBeenCalled();
});

test("a run that fails says so, and the next tick tries again", async () => {
  const { manager, onResult, onFailed } = setUp();
  // Throws on the first call only. The input stays the same, so the retry shows that a failed run
  // doesn't count as done.
  onResult.mockImplementationOnce(() => {
    throw new Error("Broken");
  });
  manager.start({ intervalMs: 1 });
  await vi.waitFor(() => expect(onResult).toHaveBeenCalledTimes(2));
  // Without this the interval would go on ticking after the test.
  manager.stop();
  expect(onFailed).toHaveBeenCalledOnce();
});
