// A page that is reloaded or closed takes its unfinished database writes with it. Only the local storage can still be
// written then, so that is where they wait for the next window.

import { read, write } from "lib/codec/transit";
import { logger } from "lib/logging";
import type { CrateOp, Journal } from "lib/storage/crate";

const log = logger("lib/storage/idb/journal");

const prefixOf = (database: string) => `idb-journal\n${database}\n`;

/** The oldest first. None where the browser keeps the local storage from the page. */
function keysFrom(prefix: string): readonly string[] {
  try {
    return Object.keys(localStorage)
      .filter((key) => key.startsWith(prefix))
      .sort();
  } catch {
    return [];
  }
}

function readEntry(key: string): readonly CrateOp[] {
  try {
    const ops: readonly Record<string, string>[] = JSON.parse(localStorage.getItem(key) ?? "[]");
    return ops.map(({ id, opType, k, v }) => ({ id, opType, k: k && read(k), v: v && read(v) }) as CrateOp);
  } catch (error) {
    log.error("Could not read the writes that a closed window left", error);
    return [];
  }
}

function writeEntry(key: string, ops: readonly CrateOp[]): void {
  const asText = (op: CrateOp) => ({
    ...op,
    ...("k" in op && { k: write(op.k) }),
    ...("v" in op && { v: write(op.v) }),
  });
  try {
    if (ops.length === 0) localStorage.removeItem(key);
    else localStorage.setItem(key, JSON.stringify(ops.map(asText)));
  } catch (error) {
    log.error("Could not keep the unfinished writes", error);
  }
}

function removeEntries(keys: readonly string[]): void {
  for (const key of keys) localStorage.removeItem(key);
}

/** Of one crate. `isWanted`: false once the database is being deleted. */
export function openJournal(database: string, path: string, isWanted: () => boolean): Journal {
  const prefix = `${prefixOf(database)}${path}\n`;
  const found = keysFrom(prefix);
  let unwritten: readonly CrateOp[] = [];
  /** From the moment that the page goes; views still save what was being typed after that. */
  let ownKey: string | undefined;

  function save(): void {
    if (ownKey && isWanted()) writeEntry(ownKey, unwritten);
  }

  function onPageHide(): void {
    ownKey ??= `${prefix}${Date.now()} ${crypto.randomUUID()}`;
    save();
  }

  globalThis.addEventListener?.("pagehide", onPageHide);
  return {
    left: found.flatMap(readEntry),
    dropLeft: () => removeEntries(found),
    note(ops) {
      unwritten = ops;
      save();
    },
    close: () => globalThis.removeEventListener?.("pagehide", onPageHide),
  };
}

export function deleteJournals(database: string): void {
  removeEntries(keysFrom(prefixOf(database)));
}
