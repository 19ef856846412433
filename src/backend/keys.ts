/*
 * Loads the signing keys of a data directory from keys.json and makes them when there are none. A
 * file that can't be read, parsed or matched with the schema is renamed, and new keys are written,
 * then read back the same way as stored ones.
 */
import { createPrivateKey, createPublicKey, generateKeyPairSync, type KeyObject, randomUUID } from "node:crypto";
import { existsSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { logFailure } from "backend/log";
import { randomToken } from "backend/secrets";
import { z } from "zod";

export interface Keys {
  readonly keyId: string;
  /** Signs access and id tokens. */
  readonly privateKey: KeyObject;
  readonly publicKey: KeyObject;
  /** Behind every other signature. */
  readonly secret: string;
}

const keysFile = z.object({ keyId: z.string(), privateKey: z.string(), secret: z.string().min(32) });

/** Keys that can't be read are replaced: that costs only the tokens of the last hour. */
export function loadKeys(dataDir: string): Keys {
  const path = join(dataDir, "keys.json");
  if (existsSync(path)) {
    try {
      return readKeys(path);
    } catch {
      // The error itself may quote the file.
      logFailure("keys.json can't be read", "it is set aside, and new keys are made");
      renameSync(path, `${path}.unreadable-${Date.now()}`);
    }
  }
  writeKeys(path);
  return readKeys(path);
}

function readKeys(path: string): Keys {
  const stored = keysFile.parse(JSON.parse(readFileSync(path, "utf8")));
  const privateKey = createPrivateKey(stored.privateKey);
  // Only the private key is stored; the public one is derived from it, so the two can't disagree.
  return { ...stored, privateKey, publicKey: createPublicKey(privateKey) };
}

function writeKeys(path: string): void {
  const { privateKey } = generateKeyPairSync("ec", { namedCurve: "P-256" });
  const stored = {
    keyId: randomUUID(),
    privateKey: privateKey.export({ type: "pkcs8", format: "pem" }),
    secret: randomToken(),
  };
  // A crash while writing can spoil only the .new file, since keys.json is replaced by a rename
  // after the content is flushed. Mode 0o600 leaves a newly created file to its owner.
  writeFileSync(`${path}.new`, JSON.stringify(stored), { mode: 0o600, flush: true });
  renameSync(`${path}.new`, path);
}
