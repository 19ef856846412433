/** A value kept as JSON under one key of a web storage. Nothing removes the key. */
export interface Stored<Value> {
  current: Value | undefined;
}

/**
 * A browser may refuse its storage or fill it, and anything may stand in it: none of that throws. A value that could
 * not be written holds until the page is left.
 */
export function stored<Value>(
  key: string,
  isValid: (value: unknown) => value is Value,
  storage: () => Pick<Storage, "getItem" | "setItem" | "removeItem"> = () => localStorage,
): Stored<Value> {
  let unwritten: Value | undefined;
  return {
    get current() {
      if (unwritten !== undefined) return unwritten;
      try {
        const value: unknown = JSON.parse(storage().getItem(key) ?? "null");
        return isValid(value) ? value : undefined;
      } catch {
        return undefined;
      }
    },
    set current(value) {
      try {
        if (value === undefined) storage().removeItem(key);
        else storage().setItem(key, JSON.stringify(value));
        unwritten = undefined;
      } catch {
        unwritten = value;
      }
    },
  };
}

export function isText(value: unknown): value is string {
  return typeof value === "string";
}

/** A test for objects that hold a text under each of these keys. */
export function hasTexts<Value extends object>(...keys: readonly (keyof Value & string)[]) {
  return (value: unknown): value is Value =>
    typeof value === "object" && value !== null && keys.every((key) => isText(Reflect.get(value, key)));
}
