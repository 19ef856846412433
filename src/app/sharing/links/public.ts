/*
 * Registers the events that publish or unpublish a document and those that copy its links or embed
 * code. Enabling and disabling send a request and dispatch the answer as "public-link/changed",
 * which is where the document's meta gets its new `public` value. The copy handlers merely return
 * effects: a clipboard write that carries the alert to show, and a tracking event.
 */
import { embedCode } from "api/rules/routes";
import { tellFailure } from "app/dashboard/failures";
import { request } from "app/services/api-client";
import { askingFor } from "app/sharing/db";
import { t } from "app/sharing/texts";
import type { EffectMap } from "store/effects";
import { regEventFx } from "store/events";

const COPIED_MS = 4000;

/** Puts it on the clipboard and says so. */
export function copying(text: string, message: string): EffectMap {
  return { "clipboard/write": { text, event: ["alerts/show", { type: "share/copied", message, timeout: COPIED_MS }] } };
}

// The switch follows the backend's answer, so it never says that something is private before it is.
for (const [event, verb, name] of [
  ["public-link/enable", "publish", "Publishing the document"],
  ["public-link/disable", "unpublish", "Unpublishing the document"],
] as const) {
  regEventFx(event, ({ db }, documentId?: string) => ({
    "sharing/call": {
      name,
      // The verb builds both the path and the failure text: "publish" gives "/publish-document"
      // and "error/publish-failed".
      send: async () => [
        ["public-link/changed", await request({ path: `/${verb}-document`, params: askingFor(db, documentId) })],
      ],
      failed: [tellFailure(t(`error/${verb}-failed`)).dispatch],
    },
  }));
}

regEventFx("public-link/changed", ({ db }, { documentId, public: isPublic }) => {
  // The answer can arrive after another document was opened. Then `meta` is undefined and nothing
  // is dispatched, though the change is still tracked.
  const meta = db.document?.id === documentId ? db.document.meta : undefined;
  return {
    dispatch: meta && ["document/set-meta", documentId, { ...meta, public: isPublic }],
    "analytics/track": [isPublic ? "public-document/published" : "public-document/unpublished", { documentId }],
  };
});

regEventFx("presentation-analytics/copy-link", (_, url, details) => ({
  ...copying(url, t("copied/link")),
  "analytics/track": ["public-link/copied", { ...details }],
}));

regEventFx("public-link/copy-embed-code", ({ db }, documentId) => ({
  "clipboard/write": {
    text: embedCode(db.config.base_web_url, documentId),
    event: ["alerts/show", { type: "embed-copied", timeout: COPIED_MS }],
  },
  "analytics/track": ["embed/code-copied", { documentId }],
}));
