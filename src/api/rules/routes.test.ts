/*
 * Checks one address: "Q3 / Board?" splits into q3 and board, and hyphens join them to the slug.
 */
import { managedLinkUrl } from "api/rules/routes";
import { expect, it } from "vitest";

it("keeps a managed link's name out of the address's structure", () => {
  expect(managedLinkUrl("https://x.example/", { name: "Q3 / Board?", slug: "k9" })).toBe(
    "https://x.example/link/q3-board-k9",
  );
});
