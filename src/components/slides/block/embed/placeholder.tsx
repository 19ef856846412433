import { contentId } from "components/slides/block/common";
import { ProviderMark } from "components/slides/block/embed/mark";
import type { EmbedBlock } from "model/types";
import type { Children, View } from "views";
import "./styles.css";

/**
 * The keys must match the provider strings stored in blocks, and they also end up in the class
 * name, as in "placeholder-vimeo". A provider that isn't listed loses its name line but still gets
 * a mark.
 */
const PROVIDER_NAMES = new Map([
  ["airtable", "Airtable"],
  ["googledata", "Google Data Studio"],
  ["lucidchart", "Lucidchart"],
  ["tableau", "Tableau"],
  ["github", "GitHub"],
  ["googlemaps", "Google Maps"],
  ["sketchfab", "Sketchfab"],
  ["twitter", "Twitter"],
  ["gliffy", "Gliffy"],
  ["instagram", "Instagram"],
  ["soundcloud", "SoundCloud"],
  ["vimeo", "Vimeo"],
  ["youtube", "YouTube"],
]);

/** An embed without address; the canvas puts its address field inside. */
export const EmbedPlaceholder: View<{ block: EmbedBlock; preview?: boolean; children?: Children }> = ({
  block,
  preview,
  children,
}) => {
  const provider = block.placeholder?.img ?? "";
  const name = PROVIDER_NAMES.get(provider);
  return (
    <div id={contentId({ block, preview })} className="block embed-placeholder">
      <div className="wrapper">
        <ProviderMark provider={provider} />
        {name && <div className={`logo placeholder-${provider}`}>{name}</div>}
        {children && <div className="embed-address">{children}</div>}
      </div>
    </div>
  );
};
