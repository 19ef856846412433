export { EmbedHintLayer } from "components/editor/canvas/overlays/embed-hint";
export { FollowMarker } from "components/editor/canvas/overlays/follow-marker";
export { ImageLinkButtons } from "components/editor/canvas/overlays/link-buttons";

import "./styles.css";
