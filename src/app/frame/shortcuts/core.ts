export type KeyPress = Pick<KeyboardEvent, "key" | "code" | "ctrlKey" | "metaKey" | "altKey" | "shiftKey">;

const modifierNames: Readonly<Record<string, string>> = { command: "meta", option: "alt" };
const keyNames: Readonly<Record<string, string>> = { " ": "space", esc: "escape" };

/** Where a modifier changes the character (⌥A gives "å", Shift+1 gives "!"), the key's place says which one it is. */
function namesOf({ key, code, ctrlKey, metaKey, altKey }: KeyPress): readonly string[] {
  const name = key.toLowerCase().replace(/^arrow/, "");
  const place = /^(?:Key|Digit)(.)$/.exec(code)?.[1]?.toLowerCase();
  const byPlace = place && (ctrlKey || metaKey || altKey) && !/^[a-z0-9]$/.test(name);
  return byPlace ? [name, place] : [keyNames[name] ?? name];
}

/** "mod+shift+z", where "mod" is Command on macOS and Ctrl elsewhere. */
export function matchesCombo(combo: string, press: KeyPress, mac: boolean): boolean {
  const parts = combo.split(/\+(?=.)/);
  const key = parts.pop() ?? "";
  const held = new Set(parts.map((part) => (part === "mod" ? (mac ? "meta" : "ctrl") : (modifierNames[part] ?? part))));
  // Whether "?" or "1" needs Shift depends on the keyboard's layout.
  const anyShift = key.length === 1 && !/[a-z]/.test(key) && press.key === key && !held.has("shift");
  return (
    namesOf(press).includes(key) &&
    press.ctrlKey === held.has("ctrl") &&
    press.metaKey === held.has("meta") &&
    press.altKey === held.has("alt") &&
    (anyShift || press.shiftKey === held.has("shift"))
  );
}
