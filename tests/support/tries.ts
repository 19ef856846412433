import { afterAll, beforeAll, beforeEach } from "vitest";

/**
 * What the tests of a file or group share. A further try of a test gets it anew, since the accounts, folders and names
 * that the last one has left would be in its way.
 */
export function shareInTests(setUp: () => Promise<unknown>, tearDown: () => Promise<unknown>): void {
  beforeAll(async () => void (await setUp()));
  beforeEach(async ({ task }) => {
    if (!task.result?.retryCount) return;
    await tearDown();
    await setUp();
  });
  afterAll(async () => void (await tearDown()));
}
