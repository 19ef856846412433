// All that the editor knows of layout ideas. Their script comes only for a presentation that gets some.
import { lazyView } from "components/frame/page/pieces";
import { isActivatedTemplate } from "slide-design/templates/activated";
import { loadAreas } from "store/areas";
import { useSub } from "store/views";
import type { View } from "views";

const Loaded = lazyView(
  async () => {
    await loadAreas(["suggestions"]);
    return (await import("components/editor/suggestions/views")).LayoutIdeas;
  },
  () => null,
);

export const LayoutIdeasEntry: View = () => {
  const templateId = useSub("document/template-id");
  const enabled = useSub("feature-flags/enabled", "layout-suggestions");
  return enabled && templateId && isActivatedTemplate(templateId) ? (
    <Loaded key={templateId} templateId={templateId} />
  ) : null;
};
