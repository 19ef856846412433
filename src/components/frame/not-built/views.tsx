/*
 * Draws a placeholder that names the feature in its title and offers a button to leave by.
 */
import { workspaceRoute } from "app/frame/tabs/core";
import { type TextKey, t } from "app/services/l10n";
import { Hero } from "components/kit/display/hero/views";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/**
 * Takes the names from the translation keys: "not-built/x" gives "x", and other keys give never. A
 * feature without a text therefore doesn't compile.
 */
export type Feature = TextKey extends infer Key ? (Key extends `not-built/${infer Name}` ? Name : never) : never;

const nameOf = (feature: Feature) => ({ page: t(`not-built/${feature}`) });

/** What a route shows whose own content doesn't exist yet. */
export const NotBuilt: View<{ feature: Feature }> = ({ feature }) => {
  const workspace = useSub("workspace/current");
  return (
    <Hero
      className="not-built"
      testId="not-built"
      illustration={
        <svg width="96" height="64" viewBox="0 0 96 64" aria-hidden="true">
          <rect x="8" y="8" width="80" height="48" rx="6" strokeDasharray="4 5" />
          <path d="M22 26h30M22 36h18" />
        </svg>
      }
      title={t("frame/not-built", nameOf(feature))}
      description={t("frame/not-built-text")}
      action={{
        label: t("frame/all-presentations"),
        className: "medium",
        // Leads to the current workspace, or to the "app" route while there is none.
        onClick: () => dispatch(["router/navigate", workspace ? workspaceRoute(workspace) : { name: "app" }]),
      }}
    />
  );
};
