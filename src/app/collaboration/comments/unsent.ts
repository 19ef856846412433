// What is typed and not posted outlives the page, and is the same in all windows. Signing out clears it.
import type { Html } from "api/ids";
import { fieldKey } from "app/collaboration/comments/core";
import { commentsPlace } from "app/collaboration/comments/db";
import { regEventDbIn, regEventFxIn } from "app/events";
import { without } from "lib/collections";
import { isPlainObject } from "lib/equal";
import { isText, stored } from "lib/storage/local";
import { isBlankHtml } from "model/rich-html";
import { regFx } from "store/effects";
import { dispatch } from "store/events";

type Texts = Readonly<Record<string, Html>>;

declare module "store/registry" {
  interface Events {
    "comments/unsent-texts-read": [texts: Texts];
  }
  interface Effects {
    "comments/keep-unsent-text": readonly [key: string, text: Html];
  }
}

const STORAGE_KEY = "ostrel/unsent-comments";
/**
 * Storage can hold anything, so the guard accepts only a plain object whose values are all texts.
 */
const kept = stored(STORAGE_KEY, (value): value is Texts => isPlainObject(value) && Object.values(value).every(isText));

/**
 * Blank text removes its key instead of keeping an empty entry, so a field that has been emptied
 * reads like one never typed in.
 */
function withText(texts: Texts = {}, key: string, text: Html): Texts {
  return isBlankHtml(text) ? without(texts, key) : { ...texts, [key]: text };
}

regFx("comments/keep-unsent-text", ([key, text]) => {
  // Adds to what is kept, not to this window's state, and touches one key only.
  kept.current = withText(kept.current, key, text);
});

// One event changes state and storage alike. The key is made once for both, so what is later read
// back from storage fits the state.
regEventFxIn(commentsPlace)("comments/set-unsent-text", ({ db }, documentId, field, text) => {
  const key = fieldKey(documentId, field);
  return { db: { ...db, unsent: withText(db.unsent, key, text) }, "comments/keep-unsent-text": [key, text] };
});

// Replaces the whole record instead of merging, since a key that another window has removed has to
// go here too.
regEventDbIn(commentsPlace)("comments/unsent-texts-read", (db, unsent) => ({ ...db, unsent }));

/**
 * To be called once, as each call adds a listener that is never removed. The browser sends
 * "storage" only to the other windows, so a window doesn't read back its own writes.
 */
export function followUnsentTexts(): void {
  const read = () => dispatch(["comments/unsent-texts-read", kept.current ?? {}]);
  read();
  window.addEventListener("storage", ({ key }) => key === STORAGE_KEY && read());
}
