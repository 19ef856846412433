/*
 * Runs the share dialog and the share links of a document. Handlers put what shows at once into
 * the state and leave requests to "sharing/call", which queues them and dispatches the events that
 * send returns, or the failed ones if it rejects. Changing and revoking a link go through a wish,
 * so the confirmed list stays as it was until the backend answers. Errors come together in
 * "share-dialog/set-error", which picks the place to show them.
 */
import { presentationUrl } from "api/rules/routes";
import { tellFailure } from "app/dashboard/failures";
import { request } from "app/services/api-client";
import { outcome } from "app/sharing/calls";
import { askingFor, sharingOf, withList, withSharing } from "app/sharing/db";
import { errorText, type ShareDialogState, type ShareError } from "app/sharing/links/core";
import { t } from "app/sharing/texts";
import { wishing } from "app/sharing/wishes";
import type { AppState } from "app/state";
import { errorData } from "lib/error";
import { logger } from "lib/logging";
import { regEventDb, regEventFx } from "store/events";
import type { AppEvent } from "store/registry";
import { regSub } from "store/subs";

const log = logger("app/sharing/links/fx");
const COPIED_MS = 4000;
const UNDO_MS = 8000;

/**
 * Merges into the dialog's state, so what isn't named stays. An error goes away only when it is
 * set to undefined explicitly.
 */
const withDialog = (db: AppState, change: Partial<ShareDialogState>) =>
  withSharing(db, { dialog: { ...sharingOf(db).dialog, ...change } });
const setError = (error: ShareError): AppEvent => ["share-dialog/set-error", error];

// Before anything is loaded, sharingOf gives the same constant each time, so the selected value
// stays identical.
regSub("share-dialog/state", ({ select }) => select((db) => sharingOf(db).dialog));

// Undefined when there is no current workspace or it isn't among those known; the subscription
// below then counts public links as available.
regSub("share/workspace", ({ select }) => select((db) => db.workspaces.byId[db.workspaces.currentId ?? ""]));

// A guest isn't told, and may copy a public link that there is.
regSub("share/public-links-available", ({ read }) => read("share/workspace")?.publicLinksAvailable ?? true);

// Works without arguments too. An old error is cleared, but sending is left alone: a request from
// an earlier opening may still be running and must go on blocking a second one.
regEventFx("share-dialog/open", ({ db }, { tab = "invite", inviteOnly = false, source, via } = {}) => ({
  db: withDialog(db, { tab, inviteOnly, error: undefined }),
  "dispatch-after": [
    ["modal/close", "presentation-analytics"],
    ["modal/close", "presentation-analytics-modal"],
    ["popover/open", "title-bar/share"],
  ],
  "analytics/track": ["share-dialog/opened", { tab, source, via }],
}));

regEventFx("share-dialog/select-tab", ({ db }, tab) => ({
  db: withDialog(db, { tab }),
  "analytics/track": ["share-dialog/tab-selected", { tab }],
}));

// A change may fail after its tab has gone.
regEventFx("share-dialog/set-error", ({ db }, error) => {
  // The error has its place under the invite field, so both the popover and that tab must be open
  // for it to be seen.
  const isSeen = db.popover.open?.name === "title-bar/share" && sharingOf(db).dialog.tab === "invite";
  // Clearing, with no error given, goes on to the state in any case. Of the unseen errors a failed
  // fetch is dropped, as nobody is waiting for it, and the others become a notice.
  if (error && !isSeen) return error.type === "fetch-failed" ? undefined : tellFailure(errorText(error));
  return { db: withDialog(db, { error }) };
});

regEventDb("share-dialog/set-sending", (db, sending) => withDialog(db, { sending }));

// Without a slide the link is to the whole document. The alert is handed to the clipboard effect
// rather than dispatched here.
regEventFx("share-dialog/copy-link", ({ db, read }, documentId, slideId) => ({
  "clipboard/write": {
    text: presentationUrl(db.config.base_web_url, read("workspace/current-id") ?? "", documentId, slideId),
    event: ["alerts/show", { type: "share/link-copied", timeout: COPIED_MS }],
  },
  "analytics/track": ["document/link-copied", { documentId, toSlide: slideId !== undefined, source: "share-dialog" }],
}));

// Only the state of the entry changes, so links loaded earlier remain in it while the new list is
// on its way.
regEventFx("share-link/fetch", ({ db }, documentId) => ({
  db: withList(db, "shareLinks", documentId, { state: "pending" }),
  "sharing/call": {
    name: "Fetching share-link for document",
    async send() {
      const { shareLinks } = await request({ path: "/fetch-share-links", params: askingFor(db, documentId) });
      return [["share-link/fetched", documentId, shareLinks]];
    },
    failed: [["share-link/fetched", documentId]],
  },
}));

// Without data the fetch has failed, and links from before are kept beside the error. An empty
// list is still data, so a document without links ends as "ready".
regEventDb("share-link/fetched", (db, documentId, data) =>
  withList(db, "shareLinks", documentId, data ? { state: "ready", data } : { state: "error" }),
);

/** Somebody who is invited already is no failure. */
async function inviteToWorkspace(params: ReturnType<typeof askingFor>, emails: readonly string[]): Promise<boolean> {
  // Answers false instead of rejecting: it runs beside the request for the links, and a rejection
  // would make links that were created look as if they had failed.
  try {
    // With nobody to invite there is no request, and that counts as success.
    if (emails.length > 0) await request({ path: "/create-invitations", params: { ...params, emails } });
    return true;
  } catch (error) {
    if (errorData(error).status === 409) return true;
    log.error("Creating invitations failed", error);
    return false;
  }
}

regEventFx("share-link/create", ({ db, read }, { documentId, emails, privilege, slideId, onSuccess }) => {
  // Stops a second press from sending the same invitations again. The flag is lowered by the event
  // in sent, which must therefore end both the good and the bad outcome, or the dialog would stay
  // blocked.
  if (sharingOf(db).dialog.sending) return undefined;
  const asking = askingFor(db, documentId);
  const members = new Set(read("workspace/members").map(({ email }) => email));
  // Only the privilege "member" brings people into the workspace. If one of two addresses belongs
  // to a member already, just the other is invited, but both still get a link.
  const newcomers = privilege === "member" ? emails.filter((email) => !members.has(email.toLowerCase())) : [];
  const invitees = emails.map((email) => ({ email }));
  const sent: AppEvent = ["share-dialog/set-sending", false];
  async function send() {
    // Both requests run at once. Only the first can reject, which leads to "create-failed".
    const [{ created, failed }, invited] = await Promise.all([
      request({ path: "/create-share-link", params: { ...asking, slideId, privilege, invitees } }),
      inviteToWorkspace(asking, newcomers),
    ]);
    // Called once the backend has answered, even if it refused some of the addresses.
    onSuccess?.();
    const refused = failed.map(({ email }) => email);
    // One error is shown at most, and a failed workspace invitation comes before refused
    // addresses. With three addresses, one of them refused, two links are added and the error
    // names the third.
    const error: ShareError | false = invited
      ? refused.length > 0 && { type: "some-invitations-failed", emails: refused }
      : { type: "invitations-failed" };
    const made: AppEvent = ["share-link/created", documentId, created, newcomers.length > 0];
    // Entries that are false are skipped when the events are dispatched, so no link made means no
    // "created" event. The flag is lowered last.
    return outcome(created.length > 0 && made, error && setError(error), sent);
  }
  return {
    db: withDialog(db, { sending: true, error: undefined }),
    "sharing/call": { name: "Creating share-link", send, failed: outcome(setError({ type: "create-failed" }), sent) },
  };
});

regEventFx("share-link/created", ({ db }, documentId, created, toWorkspace) => {
  const ids = new Set(created.map(({ shareLinkId }) => shareLinkId));
  // A link that came back with a known id replaces the old one and moves to the end, so none is
  // listed twice. If no list was loaded, the created links are all there is.
  const others = sharingOf(db).shareLinks[documentId]?.data?.filter(({ shareLinkId }) => !ids.has(shareLinkId));
  return {
    db: withList(db, "shareLinks", documentId, { data: [...(others ?? []), ...created] }),
    "analytics/track": [
      "share-link/created",
      { documentId, count: created.length, privilege: created[0]?.access, toWorkspace },
    ],
  };
});

regEventFx("share-link/set-privilege", ({ db }, documentId, shareLinkId, privilege) => {
  const { editorId } = askingFor(db, documentId);
  // The wish carries the new access while the request runs. Should it fail, the confirmed list
  // still has the old one, and only the error is left to set.
  return wishing(
    db,
    "shareLinks",
    documentId,
    { id: shareLinkId, change: { access: privilege } },
    {
      name: "Setting share-link privilege",
      async send() {
        await request({ path: "/set-share-link-privilege", params: { editorId, shareLinkId, privilege } });
        return [["analytics/track-event", "share-link/privilege-set", { documentId, privilege }]];
      },
      failed: [setError({ type: "set-privilege-failed" })],
    },
  );
});

regEventFx("share-link/revoke", ({ db, read }, documentId, shareLinkId) => {
  // Read before the wish is made, as the alert that offers the undo needs the address. A link that
  // isn't found is left alone.
  const link = read("share-link/links", documentId)?.data?.find((one) => one.shareLinkId === shareLinkId);
  if (!link) return undefined;
  const params = { editorId: askingFor(db, documentId).editorId, shareLinkId };
  // Keeps the editor of this moment, so that undoing works on the same terms even after a change
  // of workspace.
  const undo = { ...params, documentId, email: link.shareeEmail };
  return wishing(
    db,
    "shareLinks",
    documentId,
    { id: shareLinkId },
    {
      name: "Revoking share-link",
      // The undo is offered only after the backend has revoked the link, so there is something to
      // take back.
      async send() {
        await request({ path: "/revoke-share-link", params });
        return [
          ["alerts/show", { type: "share-link-revoked", ...undo, timeout: UNDO_MS }],
          ["analytics/track-event", "share-link/revoked", { documentId }],
        ];
      },
      failed: [setError({ type: "revoke-failed" })],
    },
  );
});

regEventFx("share-link/unrevoke", (_, { documentId, editorId, shareLinkId }) => ({
  "sharing/call": {
    name: "Unrevoking share-link",
    async send() {
      await request({ path: "/unrevoke-share-link", params: { editorId, shareLinkId } });
      // The confirmed list may no longer have the link, so it is fetched anew. If the request
      // fails, the alert isn't closed from here.
      return [
        ["alerts/close", "share-link-revoked"],
        ["share-link/fetch", documentId],
      ];
    },
    failed: [tellFailure(t("error/unrevoke-failed")).dispatch],
  },
}));
