/*
 * Draws a workspace's presentations as cards, in one section per space. WorkspaceOverview reads
 * the current workspace and a list for each space from the store, drops the empty lists and passes
 * every remaining entry, along with the workspace's id, to a PresentationCard. The card links to
 * the document and measures its own preview box, because the thumbnail needs a width in pixels.
 * When no list has entries, EmptyWorkspace takes the place of the sections.
 */
import type { ListedPresentation, Space } from "app/dashboard/overview/subs";
import { t } from "app/services/l10n";
import { endMeasures, startNavigationMeasure } from "app/services/performance";
import { EmptyWorkspace } from "components/dashboard/overview/empty";
import { lazyView } from "components/frame/page/pieces";
import { Link } from "components/kit/controls/link/views";
import { Card } from "components/kit/display/card/views";
import { useResizeObserver } from "components/kit/hooks";
import { capitalize } from "lib/text/string";
import { relativeTime } from "lib/time";
import type { WorkspaceId } from "model/types";
import { useEffect } from "react";
import { useSub } from "store/views";
import type { View } from "views";

// The names show at once; what draws slides is large and comes after them.
const Thumbnail = lazyView(
  async () => (await import("components/slides/slide/views")).PresentationThumbnail,
  () => null,
);

const PresentationCard: View<ListedPresentation & { workspaceId: WorkspaceId }> = (props) => {
  const { workspaceId, documentId, name, updatedAt, excerptId, firstSlide } = props;
  // The preview box is rendered even while size is unset, since it is the element being measured.
  // The thumbnail follows once there is a width and the presentation has an excerptId.
  const [ref, size] = useResizeObserver();
  const title = name || t("frame/untitled");
  const preview = (
    <div ref={ref} className="presentation-preview" aria-hidden="true" data-document>
      {size && excerptId && (
        <Thumbnail {...{ documentId, excerptId, firstSlide }} width={size[0]} scrollRoot=".dashboard" />
      )}
    </div>
  );
  return (
    <Link
      className="presentation-card"
      testId="presentation-card"
      route={{ name: "document", params: { workspaceId, documentId } }}
      onPointerUp={() => startNavigationMeasure("presentation", { trigger: "dashboard" })}
    >
      <Card
        preview={preview}
        title={<span title={title}>{title}</span>}
        subtitle={updatedAt && upperFirst(relativeTime(updatedAt))}
      />
    </Link>
  );
};

/**
 * Only the first character goes through capitalize, so capitals further on survive: "yesterday"
 * becomes "Yesterday".
 */
const upperFirst = (text: string) => capitalize(text.slice(0, 1)) + text.slice(1);

/** The workspace's presentations, each a link with its first slide. */
export const WorkspaceOverview: View = () => {
  const workspace = useSub("workspace/current");
  // The subscriptions are written out one by one and stand before the early return, because React
  // needs the same hooks in the same order at each rendering. Their order is also that of the
  // sections.
  const spaces: readonly (readonly [Space, readonly ListedPresentation[]])[] = [
    ["everyone", useSub("workspace-overview/presentations", "everyone")],
    ["shared-with-me", useSub("workspace-overview/presentations", "shared-with-me")],
    ["only-me", useSub("workspace-overview/presentations", "only-me")],
  ];
  const filled = spaces.filter(([, presentations]) => presentations.length > 0);
  // There is no dependency list, so this runs after every committed rendering, including one that
  // shows nothing for want of a workspace.
  useEffect(() => endMeasures("dashboard-shown"));
  if (!workspace) return null;
  return (
    <>
      <h1 className="dashboard-title">{t("frame/all-presentations")}</h1>
      {filled.map(([space, presentations]) => (
        <section key={space} className="dashboard-section">
          <h2>{t(`frame/${space}`)}</h2>
          <div className="dashboard-grid">
            {presentations.map((presentation) => (
              <PresentationCard key={presentation.documentId} {...presentation} workspaceId={workspace.workspaceId} />
            ))}
          </div>
        </section>
      ))}
      {filled.length === 0 && <EmptyWorkspace workspace={workspace} />}
    </>
  );
};
