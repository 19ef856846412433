/*
 * Runs the analytics modal with a sidebar and one page per category. The current selection lives
 * in component state here: the sidebar replaces it through a tracked handler, while pages get the
 * setter itself and can also select a link. Pages fetch through loaders made once for each pair of
 * document and user.
 */
import type { AnalyticsCategory, AnalyticsSelection } from "app/sharing/presentation-analytics/core";
import { analyticsLoaders } from "app/sharing/presentation-analytics/loaders";
import { useModalProps } from "components/kit/overlays/modal/views";
import { AnalyticsFrame } from "components/sharing/presentation-analytics/frame";
import { LinksPage } from "components/sharing/presentation-analytics/links-page";
import { MembersPage } from "components/sharing/presentation-analytics/members-page";
import { Sidebar, track } from "components/sharing/presentation-analytics/pieces";
import { PublicPage } from "components/sharing/presentation-analytics/public-page";
import { t } from "components/sharing/presentation-analytics/texts";
import { useMemo, useState } from "react";
import { useSub } from "store/views";
import type { View } from "views";

const ID = "presentation-analytics-modal";

const pages = { "managed-link": LinksPage, "public-link": PublicPage, workspace: MembersPage };
/**
 * Labels are added during render, so the texts are looked up then and not when the module loads.
 */
const categories = [
  { id: "managed-link", icon: "link" },
  { id: "public-link", icon: "globe" },
  { id: "workspace", icon: "members" },
] as const;

const Analytics: View = () => {
  const { category = "managed-link", linkId } = useModalProps(ID) ?? {};
  // The modal's props set only the starting selection; later changes to them have no effect while
  // this component stays mounted.
  const [selection, setSelection] = useState<AnalyticsSelection>({ category, linkId });
  const documentId = useSub("document/current-id") ?? "";
  const userId = useSub("user/current")?.userId ?? "";
  // Pages build their load callbacks on this object, so a new one on every render would change
  // those callbacks each time.
  const loaders = useMemo(() => analyticsLoaders(documentId, userId), [documentId, userId]);
  const Page = pages[selection.category];

  // Tracks the category being left as the source. The new selection has no linkId, so a link
  // chosen earlier isn't carried over.
  function select(target: AnalyticsCategory): void {
    track("category-changed", { source: selection.category, target });
    setSelection({ category: target });
  }

  // The key remounts the page when category or link changes, so its state, such as a chosen
  // timeframe, starts afresh.
  return (
    <>
      <Sidebar
        categories={categories.map((one) => ({ ...one, label: t(`category/${one.id}`) }))}
        selected={selection.category}
        onSelect={select}
      />
      <div key={`${selection.category} ${selection.linkId}`} className="presentation-analytics-v2--content">
        <Page selection={selection} onSelect={setSelection} loaders={loaders} />
      </div>
    </>
  );
};

export const AnalyticsModal: View = () => (
  <AnalyticsFrame id={ID} size={[960, 660]}>
    <Analytics />
  </AnalyticsFrame>
);
