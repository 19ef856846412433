/*
 * Reads release manifests below a base address in two independent ways. fetchDownloadUrls collects
 * one link per manifest and leaves out those that fail, while checkUpdateManifest reads a single
 * JSON file and ends in either a dispatched event or a reported error. In both, the data passes a
 * schema before a value from it is used.
 */
import type { ManifestName, UpdateManifest } from "api/releases";
import { reportError } from "app/services/error-reporting";
import { entry, type Platform } from "lib/config";
import { AppError } from "lib/error";
import { logger } from "lib/logging";
import { ensureOk } from "lib/net/fetch";
import { readLink } from "model/links";
import { dispatch } from "store/events";
import * as z from "zod/mini";

const log = logger("app/frame/app-download/fx");

/**
 * An empty list means that fetchDownloadUrls gives an empty object without a request.
 */
const manifests: Readonly<Record<Platform, readonly ManifestName[]>> = {
  win: ["latest.yml"],
  mac: ["latest-mac.yml"],
  linux: ["latest-linux.yml"],
  web: ["latest.yml", "latest-mac.yml", "latest-linux.yml"],
  ios: [],
  android: [],
};

/**
 * The tuple demands a first file with a url and lets the rest have any shape, as they aren't read.
 * An empty list fails here, which is why `file` can be used below without a check.
 */
const releaseManifest = z.object({ files: z.tuple([z.object({ url: z.string() })], z.unknown()) });
/**
 * The link has to be one that readLink classes as "url", which the test shows refusing
 * "javascript:alert(1)".
 */
const updateManifest = z.object({
  link: z.string().check(z.refine((link) => readLink(link)?.kind === "url")),
  version: z.string().check(z.minLength(1)),
});

async function fetchDownloadUrl(name: ManifestName, base: string): Promise<string> {
  const url = `${base}/${name}`;
  log.debug("Fetching", url);
  // The parser is loaded only when a manifest is wanted, at the same time as the request. If
  // either fails, the whole call rejects.
  const [{ parse }, response] = await Promise.all([import("yaml"), fetch(url).then((answer) => ensureOk(answer))]);
  const [file] = releaseManifest.parse(parse(await response.text())).files;
  return `${base}/${file.url}`;
}

/** Addresses of the newest builds for a platform; those that can't be had are missing. */
export async function fetchDownloadUrls(platform: Platform): Promise<{ readonly [Name in ManifestName]?: string }> {
  const found = await Promise.all(
    manifests[platform].map(async (name) => {
      try {
        // The await has to stay inside the try: without it the pair would hold a promise, and its
        // failure would get past the catch.
        return [[name, await fetchDownloadUrl(name, entry("auto_updater_base_url"))]];
      } catch (error) {
        log.debug("Failed to download app manifest:", error);
        return [];
      }
    }),
  );
  // Each manifest gave a list with one pair or none. Flattening by one level drops the empty lists
  // and leaves the pairs whole for fromEntries.
  return Object.fromEntries(found.flat());
}

async function readUpdateManifest(response: Response): Promise<UpdateManifest> {
  const data: unknown = await (await ensureOk(response)).json();
  const checked = updateManifest.safeParse(data);
  // The data goes along in the error, so that the report shows what was received.
  if (!checked.success) throw new AppError("Invalid auto-updater manifest", { manifest: data });
  return checked.data;
}

/** Tells the newest version and its link by "app-download/update-manifest-loaded". Never fails. */
export async function checkUpdateManifest(platform: Platform, base: string): Promise<void> {
  const url = `${base}/update.json`;
  log.debug("Checking for updates", platform, url);
  // Being offline is nothing to report.
  const response = await fetch(url).catch((error) => log.debug("The update manifest can't be reached", error));
  // Only a request without any answer ends here. A status such as 404 is still a response and is
  // checked in readUpdateManifest, within the try.
  if (!response) return;
  try {
    dispatch(["app-download/update-manifest-loaded", platform, await readUpdateManifest(response)]);
  } catch (error) {
    reportError("app-download/manifest-error", { url, platform }, error);
  }
}
