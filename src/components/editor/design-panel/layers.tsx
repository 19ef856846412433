/*
 * Loads the layer list only when the flag "show-layers" is on, and shows nothing in the meantime.
 */
import { lazyView } from "components/frame/page/pieces";
import { useSub } from "store/views";
import type { View } from "views";

const Layers = lazyView(
  () => import("components/editor/design-panel/layer-list").then((module) => module.Layers),
  () => null,
);

/** For developers. */
export const LayersList: View = () => useSub("dev-flags/state")["show-layers"] && <Layers />;
