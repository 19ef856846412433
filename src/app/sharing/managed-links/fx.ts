/*
 * Handles the managed links' form, and the changes and copies made from a list of links. Saving
 * sets `saving` to "running", sends a create or an update, and on success reloads the list and
 * closes the form, which clears `saving` again. Switching and deleting go through `wishing`
 * instead, which receives the intended change together with the call that asks the backend for it.
 * The copy handlers send no request to change a link.
 */
import { tellFailure } from "app/dashboard/failures";
import { request } from "app/services/api-client";
import { outcome } from "app/sharing/calls";
import { askingFor, sharingOf, withSharing } from "app/sharing/db";
import { copying } from "app/sharing/links/public";
import { changedFields, urlOfLink } from "app/sharing/managed-links/core";
import "app/sharing/managed-links/load";
import { t } from "app/sharing/texts";
import { wishing } from "app/sharing/wishes";
import { regEventFx } from "store/events";
import type { AppEvent } from "store/registry";
import { regSub } from "store/subs";

regSub("managed-link/saving", ({ select }) => select((db) => sharingOf(db).saving));

// No dialog stands over another: the one that asked makes room, and comes back afterwards.
regEventFx("managed-link/open-form", ({ db }, form) => ({
  db: withSharing(db, { saving: undefined }),
  "dispatch-after": [
    ["popover/close"],
    ["modal/close", "presentation-analytics"],
    ["modal/close", "presentation-analytics-modal"],
    ["modal/open", "managed-link-modal", form],
  ],
  "analytics/track": ["managed-link/form-opened", { ...form }],
}));

regEventFx("managed-link/close-form", ({ db }) => {
  // Read here, because the props are gone from `db.modals` once the close event below has run.
  const form = db.modals.find((modal) => modal.id === "managed-link-modal")?.props;
  const back: AppEvent =
    form?.source === "share-dialog"
      ? ["share-dialog/open", { tab: "external", source: "managed-link-modal" }]
      : ["presentation-analytics/open", { category: "managed-link", linkId: form?.shownLinkId }];
  // Without an open form `form && back` is undefined, so a save that ends after the dialog was
  // closed doesn't bring up the dialog it came from.
  return {
    db: withSharing(db, { saving: undefined }),
    "dispatch-after": [["modal/close", "managed-link-modal"], form && back],
  };
});

regEventFx("managed-link/save", ({ db }, form, stored) => {
  // A second click while a save is under way would otherwise create the same link twice.
  if (sharingOf(db).saving === "running") return undefined;
  const { documentId, editorId } = askingFor(db);
  async function store(): Promise<AppEvent> {
    if (!stored) {
      const { linkId } = await request({ path: "/create-managed-link", params: { documentId, editorId, ...form } });
      const { accessCodeEnabled, advancedTracking } = form;
      return ["analytics/track-event", "managed-link/created", { linkId, accessCodeEnabled, advancedTracking }];
    }
    const { linkId } = stored;
    // With a stored name "A", a form name "B" and all else equal, only `name` is sent and tracked
    // as changed.
    const changes = changedFields(form, stored);
    await request({ path: "/update-managed-link", params: { linkId, editorId, ...changes } });
    return ["analytics/track-event", "managed-link/updated", { linkId, changed: Object.keys(changes) }];
  }
  return {
    db: withSharing(db, { saving: "running" }),
    "sharing/call": {
      name: "Saving the managed link",
      // `store` has to finish first: the reload would otherwise fetch the list without the change,
      // and the form would close before the save is known to have worked.
      send: async () => outcome(await store(), ["managed-links/load", documentId], ["managed-link/close-form"]),
      failed: [["managed-link/save-failed"]],
    },
  };
});

// With the form still open the failure is kept in `saving`, where the form can read it; otherwise
// an alert has to tell it.
regEventFx("managed-link/save-failed", ({ db }) =>
  db.modals.some(({ id }) => id === "managed-link-modal")
    ? { db: withSharing(db, { saving: "failed" }) }
    : tellFailure(t("error/save-failed")),
);

regEventFx("managed-link/set-disabled", ({ db }, linkId, disabled) => {
  const { documentId, editorId } = askingFor(db);
  // One verb serves three names: "disable" gives "/disable-managed-link", "managed-link/disabled"
  // and "error/disable-failed".
  const verb = disabled ? "disable" : "enable";
  return wishing(
    db,
    "managedLinks",
    documentId,
    { id: linkId, change: { disabled } },
    {
      name: "Switching the managed link",
      async send() {
        await request({ path: `/${verb}-managed-link`, params: { linkId, editorId } });
        return [["analytics/track-event", `managed-link/${verb}d`, { linkId }]];
      },
      failed: [tellFailure(t(`error/${verb}-failed`)).dispatch],
    },
  );
});

regEventFx("managed-link/delete", ({ db }, linkId) => {
  const { documentId, editorId } = askingFor(db);
  // Unlike the wish for switching, this one has an id but no `change`: the whole link is to go.
  return wishing(
    db,
    "managedLinks",
    documentId,
    { id: linkId },
    {
      name: "Deleting the managed link",
      async send() {
        await request({ path: "/delete-managed-link", params: { linkId, editorId } });
        return [["analytics/track-event", "managed-link/deleted", { linkId }]];
      },
      failed: [tellFailure(t("error/delete-failed")).dispatch],
    },
  );
});

regEventFx("managed-link/copy-link", (_, link, details) => {
  const { linkId, accessCodeEnabled } = link;
  return {
    ...copying(urlOfLink(link), t(accessCodeEnabled ? "copied/link-with-code" : "copied/link")),
    "analytics/track": ["managed-link/copied", { linkId, accessCodeEnabled, ...details }],
  };
});

regEventFx("managed-link/copy-access-code", (_, { linkId, accessCode }, details) => ({
  ...copying(accessCode, t("copied/code")),
  "analytics/track": ["managed-link/access-code-copied", { linkId, ...details }],
}));
