import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import type axe from "axe-core";
import type { Browser, Locator, Page } from "playwright-core";
import { startBackend, type TestBackend } from "tests/support/backend";
import {
  type AppWindow,
  builtPage,
  eventually,
  launchBrowser,
  type OpenOptions,
  openWindow,
} from "tests/support/browser";
import { afterAll, beforeAll, expect, onTestFinished } from "vitest";

/** For a test that leaves its window changed, as by stopping its clock. */
export const OWN_WINDOW: OpenOptions = {};

/**
 * The catalogue is the test bed: its stories show what their components report. A file's tests share one window,
 * since opening one takes longer than most of them; one that gives options gets its own.
 */
export function setUpCatalogue() {
  let backend: TestBackend;
  let browser: Browser;
  let shared: AppWindow | undefined;
  beforeAll(async () => {
    [backend, browser] = await Promise.all([startBackend({ webDir: builtPage() }), launchBrowser()]);
  });
  afterAll(() => Promise.all([browser?.close(), backend?.stop()]));

  async function show(window: AppWindow, id: string): Promise<void> {
    await window.dispatch(["router/navigate-to-path", `/app/playbook/${id}`]);
    await window.page.locator(`[data-story="${id}"] > *`).waitFor();
  }

  return async function openStory(id: string, options?: OpenOptions) {
    const window =
      (!options && shared) || (await openWindow(browser, backend.url, { at: `/app/playbook/${id}`, ...options }));
    await window.page.locator("[data-story] > *").waitFor();
    if (!options) {
      shared = window;
      await show(window, id);
    }
    onTestFinished(async ({ task }) => {
      // A failure leaves the window as it was then, which no other test should begin with.
      const hasFailed = Boolean(task.result?.errors?.length);
      if (options || hasFailed) await window.context.close();
      if (hasFailed) shared = undefined;
      else if (!options) {
        await window.page.mouse.move(0, 0);
        await window.dispatch(["modal/close", "all"]);
        await show(window, "introduction");
      }
      expect(window.errors.splice(0)).toEqual([]);
    });
    return Object.assign(window, toolsFor(window.page));
  };
}

export function toolsFor(page: Page) {
  return {
    button: (name: string) => page.getByRole("button", { name, exact: true }),
    menu: page.locator('[data-test-id="popover-contents-wrapper"]'),
    async press(...keys: string[]): Promise<void> {
      for (const key of keys) await page.keyboard.press(key);
    },
    /** Waits until the focus is on the element. */
    focusIsOn: (element: Locator) =>
      eventually(() => element.evaluate((node) => node === node.ownerDocument.activeElement)).toBe(true),
    /** What the story, or one of its sections, has been told. */
    reports: (section = "") => eventually(() => page.locator(`${section} .story-reports`).first().textContent()),
  };
}

export const countOf = (elements: Locator) => eventually(() => elements.count());

/** Its rectangle once neither it nor what it lies in moves any more. */
export async function restingBox(element: Locator) {
  return element.evaluate(async (node) => {
    const place = () => {
      const { left, top, right, bottom, width, height } = node.getBoundingClientRect();
      return { left, top, right, bottom, width, height };
    };
    for (let before = place(); ; before = place()) {
      const moving = node.ownerDocument.getAnimations().filter(({ effect }) => {
        const target = (effect as KeyframeEffect | null)?.target;
        return target?.contains(node) && effect?.getTiming().iterations !== Infinity;
      });
      await Promise.allSettled(moving.map((animation) => animation.finished));
      await new Promise(requestAnimationFrame);
      const now = place();
      if (now.left === before.left && now.top === before.top && now.width === before.width) return now;
    }
  });
}

/** Presses at the first fraction of its width, moves over the others and lets go. */
export async function drag(
  page: Page,
  element: Locator,
  [first = 0, ...fractions]: readonly number[],
  afterMove?: (fraction: number) => Promise<unknown>,
) {
  const { left, top, width, height } = await restingBox(element);
  await page.mouse.move(left + width * first, top + height / 2);
  await page.mouse.down();
  for (const fraction of fractions) {
    await page.mouse.move(left + width * fraction, top + height / 2);
    await afterMove?.(fraction);
  }
  await page.mouse.up();
}

export async function expectInWindow(element: Locator): Promise<void> {
  const box = await restingBox(element);
  const { width, height } = await element.evaluate(() => ({ width: innerWidth, height: innerHeight }));
  expect(Math.min(box.left, box.top, width - box.right, height - box.bottom)).toBeGreaterThanOrEqual(0);
}

const axeSource = readFileSync(createRequire(import.meta.url).resolve("axe-core/axe.min.js"), "utf8");

/** What fails WCAG 2.1 AA. The colours of documents are their authors' own, so those are left out. */
export async function violations(
  page: Page,
  within: readonly string[],
  rules: readonly string[] = ["wcag2a", "wcag2aa", "wcag21a", "wcag21aa"],
): Promise<readonly string[]> {
  if (!(await page.evaluate(() => "axe" in window))) await page.evaluate(axeSource);
  const options = { include: [...within], runOnly: [...rules] };
  return page.evaluate(async ({ include, runOnly }) => {
    const ending = document.getAnimations().filter(({ effect }) => effect?.getTiming().iterations === 1);
    for (const animation of ending) animation.finish();
    const { violations } = await (window as unknown as { axe: typeof axe }).axe.run(
      { include, exclude: ["[data-document]"] },
      { runOnly, resultTypes: ["violations"] },
    );
    // A button with a slide or an emoji on it is named for what it does, not for the words in the picture.
    const hasPicture = (target: unknown) => Boolean(document.querySelector(`${target} :is(.slide, .emoji)`));
    return violations.flatMap(({ id, nodes }) =>
      nodes
        .filter(({ target }) => id !== "label-content-name-mismatch" || !hasPicture(target[0]))
        .map(({ html, failureSummary }) => `${id}: ${html.slice(0, 160)} ${failureSummary}`),
    );
  }, options);
}
