// Keys that come while the editor is still on its way wait for it.
import { editorState, updateEditor } from "app/editor/db";
import { regEventFx } from "store/events";

const CARET_KEYS: Readonly<Record<string, "start" | "end">> = {
  Home: "start",
  ArrowLeft: "start",
  ArrowUp: "start",
  End: "end",
  ArrowRight: "end",
  ArrowDown: "end",
};

regEventFx("editor/text-key-down", ({ db }, _id, { key, ctrlKey, metaKey }) => {
  const { typedText = "", typedAll } = editorState(db) ?? {};
  if (typedAll) return undefined;
  if (key === "Escape" && typedText) return { db: updateEditor(db, { typedAll: true }) };
  if (key === "Escape") return { dispatch: ["editor/stop-editing", { via: "keyboard" }] };
  const typed = [...typedText];
  const typedAt = typed.length === 0 ? CARET_KEYS[key] : undefined;
  if (typedAt) return { db: updateEditor(db, { typedAt }) };
  if (key === "Backspace") typed.pop();
  else if ([...key].length === 1 && !ctrlKey && !metaKey) typed.push(key);
  return { db: updateEditor(db, { typedText: typed.join("") }) };
});
