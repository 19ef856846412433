/*
 * Checks how a configuration comes about and where it goes: the derived keys, the environment's
 * overrides, the files and host values of a process, the script that picks a group in the page,
 * the log and the identity address. Most cases are tables of input and expected output. Those on
 * files write a real temporary folder, and the script runs in a context of its own, as text.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { runInNewContext } from "node:vm";
import {
  type Config,
  type ConfigFile,
  deriveConfig,
  envOverrides,
  identityUrl,
  logConfig,
  readConfigEnv,
  stageConfigScript,
} from "lib/config";
import { readProcessSources } from "lib/config/node";
import { afterEach, describe, expect, it, onTestFinished, vi } from "vitest";

// The tests below silence `console`; without this their spies would stay in place for the next
// test.
afterEach(() => vi.restoreAllMocks());

describe("derived keys", () => {
  // Self-update must be asked for explicitly, so the cases that share this differ only in the
  // platform and the folder.
  const updating = { auto_updating: true };
  it.each<[string, object, Partial<Config>]>([
    [
      "nothing given",
      {},
      { web: true, "local-dev": true, "desktop-app": false, "base-platform-url": "http://localhost:8077" },
    ],
    [
      "a desktop",
      { platform: "win" },
      { win: true, web: false, platform_group: "desktop", "base-platform-url": "ostrel://-" },
    ],
    [
      "either spelling",
      { "release-stage": "ui_tests" },
      { release_stage: "ui-tests", "ui-tests": true, "local-dev": false },
    ],
    ["an unknown stage", { release_stage: "nightly" }, { stable: true }],
    ["no self-update", { platform: "mac" }, { "auto-updater": { state: "disabled" } }],
    [
      "a Mac outside its applications folder",
      { ...updating, platform: "mac" },
      { "auto-updater": { state: "error", errorMessage: "error--auto-updating-not-in-applications-folder" } },
    ],
    [
      "a Mac inside it",
      { ...updating, platform: "mac", in_applications_folder: true },
      { "auto-updater": { state: "enabled", fx: "desktop-shell-ipc" } },
    ],
    ["the web, which can't update", updating, { "auto-updater": { state: "disabled" } }],
  ])("%s", (_, sources, expected) => {
    // Compares just the keys that a case names; the defaults fill in many more. The empty runtime
    // keeps the machine that runs the test out of the result.
    expect(deriveConfig(sources, {})).toMatchObject(expected);
  });

  // Chrome OS reports a Linux platform, so only the user agent tells it apart. "MacIntel" and
  // "Win32" are matched by how they begin, and a system that isn't listed gives no key.
  it.each([
    ["MacIntel", "", "mac"],
    ["Win32", "", "win"],
    ["Linux x86_64", "Mozilla/5.0 (X11; CrOS x86_64)", "chrome-os"],
    ["FreeBSD", "", undefined],
  ])("the machine %s", (navigatorPlatform, userAgent, expected) => {
    expect(deriveConfig({}, { navigatorPlatform, userAgent })["runtime-platform"]).toBe(expected);
  });
});

it("takes overrides from the environment, and marks them", () => {
  // One value of each sort: "0" becomes false, "300" stays a text, the client id fills two keys
  // from one variable, and the empty platform must leave no trace, not even a marker.
  const environment = { OSTREL_IPC: "0", OSTREL_AUTH_LEEWAY: "300", OSTREL_AUTH_CLIENT_ID: "id", OSTREL_PLATFORM: "" };
  expect(readConfigEnv(environment, envOverrides)).toEqual({
    ipc: false,
    "ipc-overridden-from-env": true,
    auth_leeway: "300",
    "auth_leeway-overridden-from-env": true,
    auth_client_id: "id",
    "auth_client_id-overridden-from-env": true,
    auth_client_id_web_2: "id",
    "auth_client_id_web_2-overridden-from-env": true,
  });
});

describe("a process's sources", () => {
  it("lays the host over the first file there is, and the environment over both", () => {
    const folder = mkdtempSync(join(tmpdir(), "ostrel-config-"));
    onTestFinished(() => rmSync(folder, { recursive: true }));
    // `app_name` is in all three sources, `version` in two and `session_name` in the file alone,
    // so each result shows which layer won.
    const prod = { app_name: "file", version: "file", session_name: "file" };
    const path = join(folder, "config.json");
    // The file brings its own table of variables: NAME is read for `app_name` because it says so
    // here.
    writeFileSync(path, JSON.stringify({ default: "prod", prod, env_overrides: { app_name: "NAME" } }));
    const hostValues = { app_name: "host", version: "host" };
    expect(
      readProcessSources({ files: [join(folder, "missing.json"), path], hostValues, environment: { NAME: "env" } }),
    ).toMatchObject({ app_name: "env", version: "host", session_name: "file" });
  });

  it("says when CONFIG_PATH can't be read, and goes on", () => {
    const error = vi.spyOn(console, "error").mockImplementation(() => undefined);
    expect(readProcessSources({ environment: { CONFIG_PATH: "/nowhere.json" } })).toEqual({});
    // Only the first argument is compared; whatever else is logged beside the message is left
    // open.
    expect(error.mock.calls[0]?.[0]).toBe("Couldn't load /nowhere.json!");
  });
});

describe("the stage configuration script", () => {
  const file: ConfigFile = { default: "prod", prod: { version: "p" }, dev: { version: "d" }, env_overrides: {} };
  // The script sees no globals but these two and the language's own, and leaves its result on the
  // `window` object passed in, where it is read back.
  function run(hostname: string, window: Partial<Window> = {}) {
    runInNewContext(stageConfigScript(file), { window, location: { hostname } });
    return window.ostrel_config?.version;
  }

  // The development domain counts only at the end of the host name, so the third case stays with
  // "p". An exported base address is judged in place of "localhost", and a group given outright
  // works even with no host name.
  it.each<[string, Partial<Window>, string]>([
    ["localhost", {}, "p"],
    ["pr-7.try-dev.ostrel.example", {}, "d"],
    ["pr-7.try-dev.ostrel.example.evil.example", {}, "p"],
    ["localhost", { __ostrel_export_base_web_url__: "a.platform-dev.ostrel.example" }, "d"],
    ["", { ostrel_release_stage_group_override: "dev" }, "d"],
  ])("chooses a group at %j with %j", (hostname, window, version) => {
    expect(run(hostname, window)).toBe(version);
  });

  // Unlike the last case above, nothing here names a group, so the empty host name can't be passed
  // over.
  it("needs a host name", () => {
    expect(() => run("")).toThrow("hostname was not expected to be null");
  });
});

it("prints no credential", () => {
  const log = vi.spyOn(console, "log").mockImplementation(() => undefined);
  const secrets = {
    auth_client_id_web_2: "s3cret",
    segment_api_write_key: "s3cret",
    datadog_rum_client_token: "s3cret",
  };
  logConfig(deriveConfig({ ...secrets, version: "9.9.9" }, {}));
  // Proves that something was printed; otherwise the next check would also pass on an empty log.
  expect(JSON.stringify(log.mock.calls)).toContain("9.9.9");
  expect(JSON.stringify(log.mock.calls)).not.toContain("s3cret");
});

// A bare host gets https and a remote http address is raised to it, while localhost keeps its
// scheme, port and path.
it.each([
  ["id.example", "https://id.example/logout"],
  ["http://id.example", "https://id.example/logout"],
  ["http://localhost:1/identity", "http://localhost:1/identity/logout"],
])("sends tokens in the clear only to this machine: %s", (endpoint, url) => {
  expect(identityUrl("/logout", endpoint)).toBe(url);
});
