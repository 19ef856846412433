import { defineConfig } from "vitest/config";
import type { Reporter } from "vitest/node";

/** A test that passes on another try shows a fault, too. The usual report counts its tries, and keeps its errors to itself. */
const tries: Reporter = {
  onTestCaseResult(test) {
    const errors = test.diagnostic()?.flaky ? (test.result().errors ?? []) : [];
    for (const { stack, message } of errors) console.error(`"${test.name}" needed another try: ${stack || message}`);
  },
};

export default defineConfig({
  resolve: { tsconfigPaths: true },
  test: {
    reporters: ["default", tries],
    projects: [
      {
        extends: true,
        // Only ends what hangs: some play through thousands of cases, for which a busy machine takes half a minute.
        test: { name: "unit", include: ["{src,scripts}/**/*.test.{ts,tsx}"], testTimeout: 120_000 },
      },
      {
        extends: true,
        test: {
          name: "system",
          include: ["tests/**/*.test.ts"],
          globalSetup: ["tests/support/build-page.ts", "tests/support/build-backend.ts"],
          // Only ends what hangs: what a test waits for has a limit of its own, and a busy machine takes minutes.
          testTimeout: 300_000,
          // Real browsers and processes now and then race with a test; the log names what needed another try.
          retry: process.env.CI ? 2 : 0,
          hookTimeout: 120_000,
        },
      },
      {
        extends: true,
        test: {
          name: "bench",
          globalSetup: ["tests/support/build-page.ts", "tests/support/build-backend.ts"],
          include: ["{src,tests}/**/*.bench.{ts,tsx}"],
          testTimeout: 300_000,
          hookTimeout: 120_000,
          fileParallelism: false,
        },
      },
    ],
  },
});
