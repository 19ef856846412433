/*
 * Keeps the remote flags and three layers of overrides, and merges them into one set of values.
 * Stored overrides are read once on creation; after that, each change passes through `update`,
 * which merges anew and tells `onChange` if something differs. `change` prepares an edit for
 * `update` and writes it to storage on the way.
 */
import { without } from "lib/collections";
import { isEqual, isPlainObject } from "lib/equal";
import type { FlagValue, Layer, Layers, OverrideKind, OverrideResult } from "lib/flags/types";
import { stored } from "lib/storage/local";

const STORAGE_KEY = "com.ostrel.vudo.local-overrides";
const KINDS: readonly OverrideKind[] = ["local", "session", "runtime"];

export interface FlagStoreOptions {
  readonly storages: { readonly local?: () => Storage; readonly session?: () => Storage };
  /** After every change that leaves other values. */
  readonly onChange: (layers: Layers) => void;
}

export interface FlagStore {
  setRemote(flags: Layer): void;
  /** `override` comes from a developer: a bare boolean, or a variant's value. */
  registerOverride(flag: string, override: unknown, kind: OverrideKind): OverrideResult;
  removeOverride(flag: string, kind: OverrideKind): void;
}

export const noLayers: Layers = {
  merged: {},
  flags: {},
  localOverrides: {},
  sessionOverrides: {},
  runtimeOverrides: {},
};

/**
 * A single entry that isn't an object with `enabled` makes the whole layer fail; an empty layer
 * passes.
 */
function isLayer(value: unknown): value is Layer {
  return isPlainObject(value) && Object.values(value).every((flag) => isPlainObject(flag) && "enabled" in flag);
}

export function createFlagStore({ storages, onChange }: FlagStoreOptions): FlagStore {
  const kept = {
    local: storages.local && stored(STORAGE_KEY, isLayer, storages.local),
    session: storages.session && stored(STORAGE_KEY, isLayer, storages.session),
    runtime: undefined,
  };
  // `merged` is still empty here. The first `update` works it out, so stored overrides reach
  // `onChange` even if the remote layer is empty.
  let layers: Layers = {
    ...noLayers,
    localOverrides: kept.local?.current ?? {},
    sessionOverrides: kept.session?.current ?? {},
  };

  function update(changes: Partial<Layers>): void {
    const next = { ...layers, ...changes };
    // Later spreads win, and whole values replace each other: a local `{ enabled: true }` over a
    // remote flag with a variant leaves no variant.
    next.merged = { ...next.flags, ...next.localOverrides, ...next.sessionOverrides, ...next.runtimeOverrides };
    if (isEqual(next, layers)) return;
    layers = next;
    onChange(layers);
  }

  function change(kind: OverrideKind, edit: (layer: Layer) => Layer): Partial<Layers> {
    const cell = kept[kind];
    // Read again, since another window may have written meanwhile.
    if (cell) cell.current = edit(cell.current ?? {});
    // The edit runs a second time, on the layer in memory, so it must build a new layer and leave
    // its argument alone.
    return { [`${kind}Overrides`]: edit(layers[`${kind}Overrides`]) };
  }

  return {
    setRemote: (flags) => update({ flags }),
    registerOverride(flag, override, kind) {
      // Comes before `toFlagValue`, which would take `{ enabled: false, value: 1 }` for a variant
      // and turn the flag on.
      if (isPlainObject(override) && "enabled" in override) {
        return { success: false, message: "Override not registered. To enable/disable a flag, use a bare boolean." };
      }
      // Without this, an unknown kind would pass for "runtime", as `kept` has no cell for it.
      if (!KINDS.includes(kind)) return { success: false, message: `"${kind}" is not one of ${KINDS.join(", ")}` };
      const value = toFlagValue(override);
      if (!value) return { success: false, message: "An override is a boolean, or an object with a variant's value" };
      // A runtime value of the same flag would hide a stored one, so it goes. If the new value is
      // itself kept at run time, both changes give `runtimeOverrides`, and the second, which has
      // the flag, wins.
      update({
        ...change("runtime", (layer) => without(layer, flag)),
        ...change(kept[kind] ? kind : "runtime", (layer) => ({ ...layer, [flag]: value })),
      });
      return { success: true, message: ["Registered override", { [flag]: value }] };
    },
    removeOverride: (flag, kind) => update(change(kind, (layer) => without(layer, flag))),
  };
}

function toFlagValue(override: unknown): FlagValue | undefined {
  if (typeof override === "boolean") return { enabled: override };
  // Only the key counts, so `{ value: undefined }` is a variant too.
  if (!isPlainObject(override) || !("value" in override)) return undefined;
  return { enabled: true, variant: { name: "override", value: override.value } };
}
