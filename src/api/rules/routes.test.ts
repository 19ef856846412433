import { managedLinkUrl, parseAppLink } from "api/rules/routes";
import { expect, it } from "vitest";

const [a, b, c] = [1, 2, 3].map((n) => `0000000${n}-0000-4000-8000-000000000000`);

it.each([
  [
    `https://x.example/app/presentation/${a}/${b}/${c}?live=true`,
    { type: "presentation", workspaceId: a, documentId: b, slideId: c },
  ],
  [`ostrel://-/app/player/${a}/${b}`, { type: "presentation", workspaceId: a, documentId: b }],
  [`/app/public/presentation/${b}/${c}`, { type: "presentation", documentId: b, slideId: c }],
  [`/app/dashboard/${a}/folder/${b}`, { type: "folder", workspaceId: a, space: "workspace", folderId: b }],
  [`/app/dashboard/${a}/home`, { type: "folder", workspaceId: a, space: "workspace" }],
  [`/app/dashboard/shared/${a}/folder/${b}`, { type: "folder", workspaceId: a, space: "shared", folderId: b }],
  [`/app/dashboard/${a}/new-presentation/${b}`, { type: "workspace", workspaceId: a }],
  [`https://x.example/blog/${a}/${b}`, undefined],
  ["/app/last-workspace", undefined],
])("%s", (url, link) => {
  expect(parseAppLink(url)).toEqual(link);
});

it("keeps a managed link's name out of the address's structure", () => {
  expect(managedLinkUrl("https://x.example/", { name: "Q3 / Board?", slug: "k9" })).toBe(
    "https://x.example/link/q3-board-k9",
  );
});
