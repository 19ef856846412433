/*
 * Checks where a click on a notification leads, comparing the returned effects as plain data, so
 * nothing is opened or sent.
 */
import type { Notification } from "api/objects";
import { navigationFor } from "app/collaboration/notifications/core";
import { expect, it } from "vitest";

/**
 * Has no commentId, unlike the document below. Rows that expect this one show that kinds which
 * aren't about a comment drop it, even though the notification carries it; toEqual lets a key that
 * is undefined pass as absent.
 */
const deck = { documentId: "d", workspaceId: "w", slideId: "s" };
const document = { ...deck, commentId: "c" };
const opens = (place: object) => ({ dispatch: ["documents/open", { ...place, source: "notification-center" }] });
const join = { name: "workspace-join", params: { invitationToken: "t" } };

// Each row is the attributes, whether it is a phone, and the effects. An invitation without a
// token falls back on actionUrl.
it.each([
  [{ type: "comment-reply", document }, false, opens(document)],
  [{ type: "comment-reply", document }, true, { "router/navigate": { name: "reader-comment", params: document } }],
  [{ type: "slide-assignment", document }, false, opens(deck)],
  [{ type: "document-share", document }, true, { "router/navigate": { name: "reader-slide", params: deck } }],
  [{ type: "workspace-invite", document, invitationToken: "t" }, false, { "router/navigate": join }],
  [{ type: "workspace-invite", invitationToken: "t" }, true, { "router/navigate-replace": join }],
  [{ type: "workspace-invite", document }, false, { dispatch: ["app/open-url", "https://example.com/"] }],
  [
    { type: "document-deleted", document },
    false,
    { dispatch: ["support/contact", expect.stringContaining("ID: d. Thanks!")] },
  ],
] as const)("%j on a phone: %s", (customAttributes, isPhone, effects) => {
  expect(navigationFor({ actionUrl: "https://example.com/", customAttributes } as Notification, isPhone)).toEqual(
    effects,
  );
});

it("a link that would run code leads nowhere", () => {
  // Without an invitation token only the link is left to go by.
  const notification = { actionUrl: "javascript:alert(1)", customAttributes: { type: "workspace-invite" } };
  expect(navigationFor(notification as Notification, false)).toEqual({});
});
