/*
 * Checks that progress reads as a percentage with a total, and as a size without one.
 */
import { progressText } from "app/import-export/downloads/core";
import { expect, it } from "vitest";

it.each([
  [{ loaded: 512, total: 2048 }, "25%"],
  [{ loaded: 500 }, "500"],
  [{ loaded: 1536 }, "1.5KB"],
  [{ loaded: 1024 ** 2 }, "1MB"],
])("shows the progress %j as %s", (progress, expected) => expect(progressText(progress)).toBe(expected));
