// What other pages show of templates. The feature itself is fetched only when one of these has something to show.
import { lazyView } from "components/frame/page/pieces";
import { isRegistered } from "store/subs";
import { useAreas, useSub } from "store/views";
import type { View } from "views";

const Info = lazyView(
  async () => (await import("components/templates/info")).TemplateInfo,
  () => null,
);

const IfTemplate: typeof Info = (props) => useSub("document/template") && <Info {...props} />;

/** Below the title bar of an open template. */
export const TemplateBar: View<{ variant: "editor" | "reader" }> = (props) => {
  useAreas();
  return isRegistered("document/template") && <IfTemplate {...props} />;
};
