/*
 * Runs the real updater against a small HTTP server on this machine, with a real archive, real
 * signatures and a temporary folder as user data. updaterWith builds package, key and feed for one
 * test, and a Feed names what differs from a good release. Tests then look at the events in
 * `heard` and at `installed`, which tells what the next start would run.
 */
import { execFileSync } from "node:child_process";
import { createHash, generateKeyPairSync, sign } from "node:crypto";
import { once } from "node:events";
import fs from "node:fs";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import path from "node:path";
import { createUpdater } from "host/updater";
import { newerInstalledStart } from "host/updater/installed";
import { entry } from "lib/config";
import { isNewerVersion } from "lib/version";
import { expect, onTestFinished, test } from "vitest";
import { stringify } from "yaml";

const publisher = generateKeyPairSync("ed25519");

/**
 * With no field set, the feed offers a properly signed 2.0.0 to a running 1.0.0.
 */
interface Feed {
  readonly version?: string;
  readonly signedVersion?: string;
  readonly signer?: typeof publisher;
  readonly tampered?: boolean;
  readonly withoutKey?: boolean;
  readonly startScript?: string;
}

/**
 * signedVersion follows the version unless a test sets it, which makes signature and manifest
 * disagree.
 */
async function updaterWith({ version = "2.0.0", signedVersion = version, signer = publisher, ...feed }: Feed) {
  const folder = fs.mkdtempSync(path.join(tmpdir(), "ostrel-update-"));
  fs.mkdirSync(path.join(folder, "package/scripts"), { recursive: true });
  // Setting up runs this script and expects status 0; a mere comment ends that way at once.
  fs.writeFileSync(path.join(folder, "package/scripts/start.js"), feed.startScript ?? "// new");
  // The publisher's key in every case, so that another signer's signature can't match it.
  fs.writeFileSync(path.join(folder, "key.pem"), publisher.publicKey.export({ type: "spki", format: "pem" }));
  const archive = execFileSync("tar", ["-czf", "-", "-C", folder, "package"]);
  // Taken from the good archive. The tampered one is the same bytes reversed, so it keeps within
  // the size limit and fails at the checksum.
  const sha512 = createHash("sha512").update(archive).digest("base64");
  const server = createServer(({ url = "" }, response) => {
    if (url.endsWith(".yml"))
      response.end(stringify({ version, files: [{ url: "new.tgz", sha512, size: archive.length }] }));
    else if (url.endsWith(".sig"))
      response.end(sign(null, Buffer.from(`${signedVersion} ${sha512}`), signer.privateKey));
    else response.end(feed.tampered ? archive.toReversed() : archive);
  });
  // Port 0 lets the system pick a free one, which is known only once the server listens.
  await once(server.listen(0, "127.0.0.1"), "listening");
  const feedUrl = `http://127.0.0.1:${(server.address() as AddressInfo).port}/releases`;
  onTestFinished(() => {
    server.close();
    fs.rmSync(folder, { recursive: true });
  });

  const publicKeyFile = feed.withoutKey ? undefined : path.join(folder, "key.pem");
  const updater = createUpdater({
    version: "1.0.0",
    feedUrl: () => feedUrl,
    publicKeyFile,
    userDataPath: folder,
    quit() {},
  });
  const heard: string[] = [];
  for (const name of ["update-available", "update-not-available", "update-downloaded"] as const) {
    updater.on(name, (update) => heard.push(`${name} ${update.version}`));
  }
  return { updater, heard, server, folder, installed: () => newerInstalledStart(folder, "1.0.0") };
}

test("a signed update is downloaded only when asked, and is what the next start runs", async () => {
  const { updater, heard, folder, installed } = await updaterWith({});
  // 0.9.0 is older than the running version and goes with the download; 1.0.0 is the running one
  // and stays.
  for (const version of ["0.9.0", "1.0.0"]) fs.mkdirSync(path.join(folder, "versions", version), { recursive: true });
  await updater.check();
  // Checking alone installs nothing, and the 1.0.0 folder doesn't count because it isn't newer.
  expect([heard, installed()]).toEqual([["update-available 2.0.0"], undefined]);
  await updater.download();
  expect(heard.at(-1)).toBe("update-downloaded 2.0.0");
  expect(fs.readFileSync(installed() ?? "", "utf8")).toBe("// new");
  expect(fs.readdirSync(path.join(folder, "versions"))).toEqual(["1.0.0", "2.0.0"]);
});

// The last column is a part of the expected message. The cases fail at different steps: the path
// already in check, "not newer" in download, the absent key only in quitAndInstall.
test.each<[string, Feed, string]>([
  ["changed on the way", { tampered: true }, "checksum"],
  ["signed by somebody else", { signer: generateKeyPairSync("ed25519") }, "not signed"],
  ["an old one under a new number", { signedVersion: "0.9.0" }, "not signed"],
  ["with a path for a version", { version: "../../9.0.0" }, "no release manifest"],
  ["that can't be set up", { startScript: 'console.error("No registry."); process.exit(1)' }, "set up. No registry."],
  ["not newer", { version: "1.0.0" }, "No update"],
  ["that nobody has the key for", { withoutKey: true }, "OSTREL_UPDATE_KEY"],
])("a package %s is not installed", async (_, feed, complaint) => {
  const { updater, installed } = await updaterWith(feed);
  // Each step runs only if the one before succeeded, so the complaint comes from the first that
  // fails.
  await expect(updater.check().then(updater.download).then(updater.quitAndInstall)).rejects.toThrow(complaint);
  // Also after a failed set-up, since a version gets its folder only once that has succeeded.
  expect(installed()).toBeUndefined();
});

test("a feed out of reach is a failure of the network", async () => {
  const { updater, server } = await updaterWith({});
  // Nothing listens on the port any more, so the connection is refused, and that goes by the
  // browser's name for it.
  await once(server.close(), "close");
  await expect(updater.check()).rejects.toThrow("net::ERR_ADDRESS_UNREACHABLE");
});

test("the application knows the version of its package, or an update would offer itself for ever", () => {
  // A 2.0.0 that took itself for 1.0.0 would find 2.0.0 newer at every check.
  expect(entry("version")).toBe(JSON.parse(fs.readFileSync("package.json", "utf8")).version);
});

test("versions are ordered semantically", () => {
  const rising = [
    "1.9.0",
    "1.10.0-canary",
    "1.10.0-canary.2",
    "1.10.0-canary.10",
    "1.10.0-stable.1+ci7",
    "1.10.0",
    "2.0.0",
  ];
  // Compares every pair: the versions older than the one at an index must be just those before it.
  // "1.10.0-canary.10" at index 3 has three, "1.10.0-canary.2" among them, as numbers don't
  // compare as text.
  rising.forEach((version, index) => {
    expect(rising.filter((other) => isNewerVersion(version, other))).toEqual(rising.slice(0, index));
  });
  // What follows the plus sign doesn't count in the order.
  expect(isNewerVersion("1.0.0+ci9", "1.0.0+ci1")).toBe(false);
});
