/*
 * Checks the keychain's fallback to files against a disk that is full for one write.
 */
import fs from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { createKeychain } from "host/system/keychain";
import { writeFileAtomically } from "lib/system/files/node";
import { expect, onTestFinished, test, vi } from "vitest";

// Constructing an undefined entry throws, which makes the system's keychain reject and the files
// take over.
vi.mock("@napi-rs/keyring", () => ({ AsyncEntry: undefined }));
vi.mock("lib/system/files/node", { spy: true });

test("without a keychain, a secret outlasts a full disk and is written once there is room", async () => {
  const userDataPath = fs.mkdtempSync(path.join(tmpdir(), "ostrel-keychain-"));
  onTestFinished(() => fs.rmSync(userDataPath, { recursive: true }));
  // Each start has its own memory, so it sees what is on disk.
  const start = () => createKeychain({ userDataPath, allowSecretsFile: true });
  const keychain = start();
  await keychain.set("service", "account", "old");

  vi.mocked(writeFileAtomically).mockRejectedValueOnce(Object.assign(new Error("No space"), { code: "ENOSPC" }));
  await keychain.set("service", "account", "renewed");
  expect(await start().get("service", "account")).toBe("old");
  // This read also retries the write, which the next line depends on.
  expect(await keychain.get("service", "account")).toBe("renewed");
  expect(await start().get("service", "account")).toBe("renewed");
});
