// @vitest-environment happy-dom
import { connectFlags } from "lib/flags/remote";
import { createFlagStore, noLayers } from "lib/flags/store";
import type { FlagClient, Layer } from "lib/flags/types";
import { beforeEach, describe, expect, it, vi } from "vitest";

describe("overrides", () => {
  // `local` is a function so that a test can pass one that throws. A second call opens a new store
  // over the same browser storage, which stands for a reload.
  function openStore(local: () => Storage = () => localStorage) {
    const seen = { layers: noLayers, changes: 0 };
    const store = createFlagStore({
      storages: { local, session: () => sessionStorage },
      // Changes `seen` in place, so the reference a test took at the start shows the latest
      // layers.
      onChange: (layers) => Object.assign(seen, { layers, changes: seen.changes + 1 }),
    });
    // This is the first counted change. Its variant lets a test see whether an override replaces
    // the whole value or merges into it.
    store.setRemote({ trash: { enabled: true, variant: { name: "a", value: 1 } } });
    return { store, seen };
  }

  // Stored overrides would otherwise reach the next test.
  beforeEach(() => {
    localStorage.clear();
    sessionStorage.clear();
  });

  // Registered in another order than their rank, so the order of calls can't explain the result.
  it("replace the whole value: runtime over session over local over the service's", () => {
    const { store, seen } = openStore();
    store.registerOverride("trash", { value: "session" }, "session");
    store.registerOverride("trash", false, "local");
    store.registerOverride("trash", { value: "runtime" }, "runtime");
    // Reads the winner, then removes it, so the next round shows the layer below. The local
    // override has no variant, so there the whole flag is returned.
    const values = (["runtime", "session", "local"] as const).map((kind) => {
      const { trash } = seen.layers.merged;
      store.removeOverride("trash", kind);
      return trash?.variant?.value ?? trash;
    });
    expect(values).toEqual(["runtime", "session", { enabled: false }]);
    // With all three overrides gone, the service's value shows again.
    expect(seen.layers.merged.trash?.variant?.value).toBe(1);
  });

  it("that are stored end a runtime one, and are there after a reload", () => {
    const { store, seen } = openStore();
    store.registerOverride("trash", true, "runtime");
    expect(store.registerOverride("trash", false, "local")).toEqual({
      success: true,
      message: ["Registered override", { trash: { enabled: false } }],
    });
    expect(seen.layers.merged).toEqual({ trash: { enabled: false } });
    expect(localStorage.getItem("com.ostrel.vudo.local-overrides")).toBe('{"trash":{"enabled":false}}');
    // The new store also gets the service's enabled value, and the stored override still wins over
    // it.
    expect(openStore().seen.layers.merged).toEqual({ trash: { enabled: false } });
  });

  it.each([[{ enabled: true }], ["on"], [null]])("refuse %j and change nothing", (override) => {
    const { store, seen } = openStore();
    expect(store.registerOverride("trash", override, "local").success).toBe(false);
    // The same content in a new object. The count stays at 1, from `openStore`, so neither the
    // refused override nor this repeated layer may call `onChange`.
    store.setRemote({ trash: { enabled: true, variant: { name: "a", value: 1 } } });
    expect(seen.changes).toBe(1);
  });

  it("hold in memory where the browser refuses its storage", () => {
    // The access itself throws here, before there is any storage object to call.
    const { store, seen } = openStore(() => {
      throw new Error("denied");
    });
    store.registerOverride("trash", false, "local");
    expect(seen.layers.merged.trash).toEqual({ enabled: false });
  });
});

describe("the service's values", () => {
  function connect(variant: ReturnType<FlagClient["getVariant"]>, fetchServerFlags = true) {
    // Keeps the handlers that `connectFlags` registers, so the test decides when the client counts
    // as initialized.
    const listeners = new Map<string, () => void>();
    const client = {
      isEnabled: () => true,
      getVariant: () => variant,
      updateContext: vi.fn(async () => undefined),
      start: vi.fn(async () => undefined),
      stop: () => undefined,
      on: (event: string, listener: () => void) => listeners.set(event, listener),
    };
    const [layers, errors]: [Layer[], string[]] = [[], []];
    const remote = connectFlags({
      client,
      flagNames: ["f"],
      fetchServerFlags,
      onUpdate: (layer) => layers.push(layer),
      onError: (message) => errors.push(message),
    });
    listeners.get("initialized")?.();
    return { client, remote, layers, errors };
  }

  // Each row holds the variant's name, its payload, the variant expected in the layer and the
  // first error. Broken JSON keeps the name without a value, an unsupported type keeps the raw
  // text, and the name "disabled" means no variant and no error.
  it.each([
    ["disabled", undefined, undefined, undefined],
    ["v", { type: "json", value: '{"n":1}' }, { name: "v", value: { n: 1 } }, undefined],
    ["v", { type: "json", value: "{" }, { name: "v" }, "Variant payload parse error, flag: f, variant: v, type: json"],
    [
      "v",
      { type: "csv", value: "1" },
      { name: "v", value: "1" },
      "Variant payload unsupported type, flag: f, variant:v, type:csv",
    ],
    ["v", undefined, undefined, "Variant lacks payload, flag: f, variant:v"],
  ])("the variant %s with %j", (name, payload, variant, error) => {
    const { layers, errors } = connect({ name, payload });
    // `toEqual` ignores keys that are undefined, so a flag without a variant matches whether or
    // not the key is there.
    expect(layers).toEqual([{ f: { enabled: true, variant } }]);
    expect(errors[0]).toBe(error);
  });

  it.each([
    [true, 1],
    [false, 0],
  ])("are fetched (%s) from the first context on", async (fetchServerFlags, starts) => {
    const { client, remote } = connect({ name: "disabled" }, fetchServerFlags);
    // Both updates begin before either is awaited, so the client must be started once for the two
    // of them, or not at all when fetching is off.
    await Promise.all(["a", "b"].map((userId) => remote.updateContext({ appName: "app", userId, properties: {} })));
    expect(client.start).toHaveBeenCalledTimes(starts);
    // The context is passed on in both cases, and the later person's comes last.
    expect(client.updateContext).toHaveBeenLastCalledWith(expect.objectContaining({ userId: "b" }));
  });
});
