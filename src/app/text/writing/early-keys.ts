// Keys that come while the editor is still on its way wait for it.
import { type EarlyWords, earlyWords, editingBlockId, setEarlyWords } from "app/editor/db";
import { regEventFx } from "store/events";

/**
 * Where the caret goes when one of these comes before any letter.
 */
const CARET_KEYS: Readonly<Record<string, "start" | "end">> = {
  Home: "start",
  ArrowLeft: "start",
  ArrowUp: "start",
  End: "end",
  ArrowRight: "end",
  ArrowDown: "end",
};

regEventFx("editor/text-key-down", ({ db }, id, { key, ctrlKey, metaKey }) => {
  const early = earlyWords(db, id);
  // After an Escape that closed some words, further keys are dropped until those are taken.
  if (early.ended) return undefined;
  const keep = (changes: Partial<EarlyWords>) => ({ db: setEarlyWords(db, id, { ...early, ...changes }) });
  // With words waiting, the editor can't close yet: they would be lost. The end is only noted, and
  // carried out once they are taken.
  if (key === "Escape" && early.text) return keep({ ended: true });
  if (key === "Escape") return { dispatch: ["editor/stop-editing", { via: "keyboard" }] };
  // Spreading splits by code point, so Backspace takes away a whole emoji, not half of its
  // surrogate pair.
  const typed = [...early.text];
  const at = typed.length === 0 ? CARET_KEYS[key] : undefined;
  if (at) return keep({ at });
  if (key === "Backspace") typed.pop();
  else if ([...key].length === 1 && !ctrlKey && !metaKey) typed.push(key);
  return keep({ text: typed.join("") });
});

regEventFx("editor/early-words-taken", ({ db }, id) => {
  // Read from the old state, as the next line resets the early words.
  const ends = earlyWords(db, id).ended && editingBlockId(db) === id;
  return { db: setEarlyWords(db, id), dispatch: ends ? ["editor/stop-editing", { via: "keyboard" }] : undefined };
});
