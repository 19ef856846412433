import type { Excerpt } from "api/objects";
import type { DashboardEntry } from "app/dashboard/core";
import { t } from "components/dashboard/texts";
import { lazyView } from "components/frame/page/pieces";
import { ErrorCard } from "components/kit/display/error-card/views";
import { ErrorBoundary } from "headless/views";
import { idle } from "lib/async/idle";
import { useSub } from "store/views";
import type { View } from "views";

// The names show at once. What draws slides is large: even asking for all its files would hold them back.
const FirstSlide = lazyView(
  async () => {
    await idle(100);
    return (await import("components/slides/slide/thumbnails")).PresentationThumbnail;
  },
  () => null,
);

export const Thumbnail: View<{ entry: DashboardEntry; width: number }> = ({ entry, width }) => {
  const { documentId, keyspace, excerptId = "" } = entry;
  // Only the workspace's own list comes without its slides.
  const excerpt = useSub("objects/object", keyspace, excerptId);
  const firstSlide = (excerpt as Excerpt | undefined)?.firstSlide;
  return (
    <div className="presentation-thumbnail" id={`pres-preview-${documentId}`} inert data-document>
      <ErrorBoundary fallback={() => <ErrorCard width={width}>{t("kit/card-failed")}</ErrorCard>}>
        <FirstSlide {...{ documentId, excerptId, firstSlide, width }} scrollRoot=".dashboard" />
      </ErrorBoundary>
    </div>
  );
};
