/** Release feed, static files below `auto_updater_base_url`. */
export type ManifestName = "latest.yml" | "latest-mac.yml" | "latest-linux.yml" | "update.json";

/**
 * Shape of the YAML manifests, with one entry in `files` for each file of the release;
 * "update.json" has the shape of UpdateManifest instead.
 */
export interface ReleaseManifest {
  readonly version: string;
  readonly files: readonly { readonly url: string; readonly sha512: string; readonly size: number }[];
  readonly releaseDate: string;
}

/** "update.json". */
export interface UpdateManifest {
  readonly link: string;
  readonly version: string;
}
