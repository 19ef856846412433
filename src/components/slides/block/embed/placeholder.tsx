import { SvgIcon } from "components/kit/icon/views";
import { contentId } from "components/slides/block/common";
import type { EmbedBlock } from "model/types";
import type { Children, View } from "views";
import "./styles.css";

const MARKS = import.meta.glob<string>("./marks/*.svg", { eager: true, import: "default" });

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
        {name ? (
          <div className="provider-mark" style={{ maskImage: `url("${MARKS[`./marks/${provider}.svg`]}")` }} />
        ) : (
          <SvgIcon name="embed" />
        )}
        {name && <div className={`logo placeholder-${provider}`}>{name}</div>}
        {children && <div className="embed-address">{children}</div>}
      </div>
    </div>
  );
};
