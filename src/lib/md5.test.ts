/*
 * Holds `md5` against Node's own digest.
 */
import { createHash } from "node:crypto";
import { md5 } from "lib/md5";
import { expect, test } from "vitest";

// 27 letters, 54 bytes, still pad to one block; 28 need two.
test.each([0, 1, 27, 28, 32, 500])("agrees with Node's for %i two-byte letters", (length) => {
  const text = "ø".repeat(length);
  expect(md5(text)).toBe(createHash("md5").update(text).digest("hex"));
});
