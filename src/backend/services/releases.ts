/*
 * Answers requests below /releases/ with a file from the data folder or, if there is none, with a
 * manifest made up on the spot. The made-up manifests name the running version from the
 * configuration, as JSON for update.json and as YAML for the names in yamlManifests. Any other
 * name is refused as not found.
 */
import { join } from "node:path";
import type { ManifestName, ReleaseManifest, UpdateManifest } from "api/releases";
import { configOf } from "backend/config";
import type { Backend } from "backend/context";
import { fact } from "backend/database/facts";
import type { Feature } from "backend/feature";
import { jsonReply, type Reply, textReply, type WebRequest } from "backend/http/route";
import { fileReply } from "backend/http/send-file";
import { notFound } from "backend/refusal";
import { fileBelow } from "lib/system/files/node";

const yamlManifests: readonly ManifestName[] = ["latest.yml", "latest-mac.yml", "latest-linux.yml"];

/** What is put into "releases" in the data folder is offered as it is. Until then the running version is the newest. */
async function releaseFile(backend: Backend, request: WebRequest): Promise<Reply> {
  const name = request.params.rest ?? "";
  const file = await fileBelow(join(backend.options.dataDir, "releases"), encodeURI(name));
  if (file) return fileReply(request, file);

  const { version, ostrel_download_uri: link } = configOf(backend);
  if (name === "update.json") return jsonReply({ link, version } satisfies UpdateManifest);
  if (!yamlManifests.some((manifest) => manifest === name)) throw notFound("The release feed has no such file.");
  // The date comes from a stored fact and not from the clock, so repeated requests get the same
  // manifest. The fact must convert to a number of milliseconds, because toISOString throws on an
  // invalid date.
  const releaseDate = new Date(Number(fact(backend.db, "first-start"))).toISOString();
  const { stringify } = await import("yaml");
  return textReply(stringify({ version, files: [], releaseDate } satisfies ReleaseManifest));
}

export const releases: Feature = { routes: [{ method: "GET", path: "/releases/*", handle: releaseFile }] };
