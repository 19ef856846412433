/** Notes in the query of every stored image URL; servers pass them by. */
export interface AssetUrlMetadata {
  "ostrel-bytes": string;
  "ostrel-content-type": string;
  "ostrel-gifm"?: "true";
  "ostrel-transp"?: "true";
}
