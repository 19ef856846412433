// What both modals say about the public link.
import { publicUrl } from "api/rules/routes";
import { OffCallout, Placeholder } from "components/sharing/presentation-analytics/pieces";
import { t } from "components/sharing/presentation-analytics/texts";
import { entry } from "lib/config";
import { dispatchSync } from "store/events";
import { readSub } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Runs as a click handler, outside rendering, so it takes the document id with readSub; the hook
 * useSub can't be called here.
 */
export function copyPublicLink(): void {
  const url = publicUrl(entry("base_web_url"), readSub("document/current-id") ?? "");
  dispatchSync(["presentation-analytics/copy-link", url, { via: "click", source: "public-views" }]);
}

/**
 * An empty list has two meanings: a public document offers its link for copying, any other offers
 * to be made public. Metadata that isn't there yet counts as not public.
 */
export const NoPublicVisits: View<{ onMakePublic: () => void }> = ({ onMakePublic }) =>
  useSub("document/meta")?.public ? (
    <Placeholder
      icon="globe"
      title={t("link/no-visits")}
      text={t("public/no-visits-text")}
      action={{ label: t("analytics/copy-link"), icon: "link", onClick: copyPublicLink }}
    />
  ) : (
    <Placeholder
      icon="lock-locked"
      title={t("public/not-public")}
      text={t("public/not-public-text")}
      action={{ label: t("public/make-public"), onClick: onMakePublic }}
    />
  );

export const NoLongerPublic: View<{ onMakePublic: () => void }> = ({ onMakePublic }) => {
  const meta = useSub("document/meta");
  if (meta?.public) return null;
  // Without the publish permission, or without metadata, the handler is undefined; the callout
  // then keeps its statement but drops the link.
  const onAction = meta?.permissions.has("document:publish") ? onMakePublic : undefined;
  return <OffCallout statement={t("public/no-longer")} action={t("link/switch-on")} onAction={onAction} />;
};
