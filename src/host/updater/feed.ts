/*
 * Fetches releases over HTTP and checks what arrives. fetchLatestRelease turns the feed's manifest
 * into a Release, from which fetchPackage takes address, size and checksum, and checkSignature the
 * text that was signed. The signature covers the checksum and not the bytes, so it says something
 * about a package only after fetchPackage has accepted those bytes. All downloads go through get,
 * which limits their size and time.
 */
import { createHash, verify } from "node:crypto";
import { readFile } from "node:fs/promises";
import { appendPath } from "lib/net/url";
import { errorCode } from "lib/system/files/node";

export interface Release {
  readonly version: string;
  /** Of its package, as `git archive --prefix=ostrel/ -o ostrel.tgz HEAD` makes it; `npm pack` drops the lock file. */
  readonly url: string;
  /** Base64. */
  readonly sha512: string;
  readonly size: number;
}

/**
 * Follows the channel in the manifest's name: "latest-mac.yml", "latest.yml" on Windows,
 * "latest-linux.yml" everywhere else.
 */
const MANIFEST_ENDINGS: Partial<Record<NodeJS.Platform, string>> = { darwin: "-mac.yml", win32: ".yml" };
const TIMEOUT_MS = 15 * 60_000;

/** Failures of the network go by the names that a browser gives them. */
const NETWORK_ERRORS: Readonly<Record<string, string>> = {
  ENETDOWN: "net::ERR_INTERNET_DISCONNECTED",
  ENETUNREACH: "net::ERR_INTERNET_DISCONNECTED",
  ETIMEDOUT: "net::ERR_TIMED_OUT",
  UND_ERR_CONNECT_TIMEOUT: "net::ERR_TIMED_OUT",
  UND_ERR_BODY_TIMEOUT: "net::ERR_TIMED_OUT",
  ECONNRESET: "net::ERR_CONNECTION_RESET",
  UND_ERR_SOCKET: "net::ERR_CONNECTION_CLOSED",
  ENOTFOUND: "net::ERR_NAME_NOT_RESOLVED",
  EAI_AGAIN: "net::ERR_NAME_NOT_RESOLVED",
  EHOSTUNREACH: "net::ERR_ADDRESS_UNREACHABLE",
  ECONNREFUSED: "net::ERR_ADDRESS_UNREACHABLE",
};

async function get(url: string, limit: number, onBytes?: (count: number) => void): Promise<Buffer> {
  try {
    const answer = await fetch(url, { signal: AbortSignal.timeout(TIMEOUT_MS) });
    if (!answer.ok || !answer.body) throw new Error(`The release feed answered ${answer.status} for ${url}.`);
    const chunks: Uint8Array[] = [];
    let count = 0;
    for await (const chunk of answer.body) {
      count += chunk.length;
      // Checked before the chunk is kept, so that an endless answer can't fill the memory.
      if (count > limit) throw new Error(`${url} is larger than it should be.`);
      chunks.push(chunk);
      onBytes?.(count);
    }
    return Buffer.concat(chunks);
  } catch (error) {
    // fetch puts the system's error in the cause of its own: ECONNREFUSED is found there and
    // becomes "net::ERR_ADDRESS_UNREACHABLE". Errors without a known code are thrown on unchanged.
    const name = error instanceof Error && NETWORK_ERRORS[errorCode(error.cause) ?? ""];
    throw name ? new Error(name, { cause: error }) : error;
  }
}

export async function fetchLatestRelease(feedUrl: string, channel = "latest"): Promise<Release> {
  const { readManifest } = await import("host/updater/manifest");
  const address = appendPath(feedUrl, channel + (MANIFEST_ENDINGS[process.platform] ?? "-linux.yml"));
  const manifest = readManifest(String(await get(address, 1_000_000)));
  if (!manifest) throw new Error(`${address} is no release manifest.`);
  const { version, files } = manifest;
  const [first = { url: "", sha512: "", size: 0 }] = files;
  // A relative address counts from the manifest's: "new.tgz" in "/releases/latest.yml" leads to
  // "/releases/new.tgz".
  return { ...first, version, url: new URL(first.url, address).href };
}

export async function fetchPackage(release: Release, onPercent: (percent: number) => void): Promise<Buffer> {
  // The size is also the limit, so the count can't pass it and the percentage stays within 100:
  // 1000 of 1500 bytes give 66.
  const bytes = await get(release.url, release.size, (count) => onPercent(Math.floor((100 * count) / release.size)));
  if (createHash("sha512").update(bytes).digest("base64") !== release.sha512) {
    throw new Error(`The package of version ${release.version} doesn't match its checksum.`);
  }
  return bytes;
}

/**
 * Beside a package lies "<package>.sig": the Ed25519 signature of "<version> <sha512>". The version is signed too, so
 * that an old package can't be offered as a new one.
 */
export async function checkSignature({ version, url, sha512 }: Release, publicKeyFile: string): Promise<void> {
  const [key, signature] = await Promise.all([readFile(publicKeyFile), get(`${url}.sig`, 1000)]);
  // No digest is named because Ed25519 does its own hashing.
  if (!verify(null, Buffer.from(`${version} ${sha512}`), key, signature)) {
    throw new Error(`The package of version ${version} is not signed by the publisher.`);
  }
}
