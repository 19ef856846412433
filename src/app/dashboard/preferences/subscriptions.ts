// The presentations that the person follows.
import { typeCodes } from "api/objects";
import { ownObjects } from "app/account/auth";
import { compareNames } from "app/dashboard/catalogue";
import { objectsOfKind } from "app/documents/objects/core";
import { typedUuid } from "lib/id";
import { regEventFx } from "store/events";
import { regSub } from "store/subs";

// The order is by the name saved with the subscription, and toSorted returns a new array instead
// of reordering the one it is given.
regSub("subscriptions/list", ({ select }) =>
  objectsOfKind(select(ownObjects), "subscription").toSorted((a, b) => compareNames(a.name, b.name)),
);

regSub("subscriptions/subscribed", ({ read }, documentId) =>
  read("subscriptions/list").some((one) => one.documentId === documentId),
);

regEventFx("subscriptions/subscribe", ({ db, read }, documentId, details) => {
  const userId = db.session.user?.userId;
  const workspaceId = db.workspaces.currentId;
  // Each subscription gets a fresh id, so a second one would not overwrite the first but lie
  // beside it. Hence the question whether there is one already.
  if (!userId || !workspaceId || read("subscriptions/subscribed", documentId)) return undefined;
  // The name is copied at the moment of subscribing, and is empty when the dashboard has no entry
  // for the document.
  const name = read("dashboard/document-entry", documentId)?.name ?? "";
  const data = { documentId, workspaceId, name, justification: "manual-subscription" } as const;
  return {
    dispatch: ["objects/set", ["user-vspace", userId], ["subscription", typedUuid(typeCodes.subscription), data]],
    "analytics/track": ["subscriptions/subscribed", { ...details, documentId }],
  };
});

regEventFx("subscriptions/unsubscribe", ({ db, read }, documentId, details) => {
  const userId = db.session.user?.userId;
  // Every object for this document is collected, not just the first: a single one left over would
  // keep "subscriptions/subscribed" true.
  const keys = read("subscriptions/list")
    .filter((one) => one.documentId === documentId)
    .map(({ id }) => ["subscription", id] as const);
  if (!userId || keys.length === 0) return undefined;
  return {
    dispatch: ["objects/delete-many", ["user-vspace", userId], ...keys],
    "analytics/track": ["subscriptions/unsubscribed", { ...details, documentId }],
  };
});
