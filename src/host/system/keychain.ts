import { rm } from "node:fs/promises";
import path from "node:path";
import type { HostOptions, Keychain } from "host/types";
import { errorMessage } from "lib/error";
import { logger } from "lib/logging";
import { errorCode, readTextIfThere, writeFileAtomically } from "lib/system/files/node";

const log = logger("host/system/keychain");

/** Rejects where the system has no keychain. One that refuses access fails later, in its calls. */
async function systemKeychain(): Promise<Keychain> {
  const { AsyncEntry } = await import("@napi-rs/keyring");
  // Left to itself the library falls back to the kernel's keyring, which forgets everything at a reboot.
  const entry = (service: string, account: string) =>
    new AsyncEntry(service, account, { linux: { store: "secret-service" } });
  entry("ostrel", "probe");
  return {
    get: async (service, account) => (await entry(service, account).getPassword()) ?? undefined,
    set: (service, account, secret) => entry(service, account).setPassword(secret),
    delete: async (service, account) => void (await entry(service, account).deleteCredential()),
  };
}

function fileKeychain(folder: string): Keychain {
  const fileOf = (service: string, account: string) => path.join(folder, encodeURIComponent(`${service}.${account}`));
  /** A full disk is no refused access, which would end the application: these wait here until there is room. */
  const unwritten = new Map<string, string>();

  async function write(file: string, secret: string): Promise<void> {
    try {
      await writeFileAtomically(file, secret);
      unwritten.delete(file);
    } catch (error) {
      if (errorCode(error) !== "ENOSPC") throw error;
      unwritten.set(file, secret);
    }
  }

  return {
    async get(service, account) {
      const file = fileOf(service, account);
      const waiting = unwritten.get(file);
      if (waiting === undefined) return readTextIfThere(file);
      await write(file, waiting);
      return waiting;
    },
    set: (service, account, secret) => write(fileOf(service, account), secret),
    delete(service, account) {
      unwritten.delete(fileOf(service, account));
      return rm(fileOf(service, account), { force: true });
    },
  };
}

/** The system's keychain; without one, where that is allowed, files that only their owner can read. */
export function createKeychain(options: Pick<HostOptions, "userDataPath" | "allowSecretsFile">): Keychain {
  let chosen: Promise<Keychain> | undefined;

  function keychain(): Promise<Keychain> {
    chosen ??= systemKeychain().catch((error) => {
      if (!options.allowSecretsFile) throw error;
      const folder = path.join(options.userDataPath, "secrets");
      log.warn(
        `This system has no keychain, so the sign-in is kept in ${folder}, in a file that only you can read.`,
        `(${errorMessage(error)})`,
      );
      return fileKeychain(folder);
    });
    return chosen;
  }

  return {
    get: async (service, account) => (await keychain()).get(service, account),
    set: async (service, account, secret) => (await keychain()).set(service, account, secret),
    delete: async (service, account) => (await keychain()).delete(service, account),
  };
}
