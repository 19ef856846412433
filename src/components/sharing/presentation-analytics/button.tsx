// In the editor's title bar, so it brings nothing of the modals with it.
import { translator } from "app/services/l10n";
import { lazyView } from "components/frame/page/pieces";
import { IconButton } from "components/kit/controls/button/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Holds its own two texts, since importing the modals' shared texts would tie the title bar to
 * them.
 */
const t = translator({ title: "Who has looked", teaser: "Visits by link, person and slide" });

/**
 * The dynamic import keeps the counting button, and the pieces and styles it imports, apart from
 * the title bar's code.
 */
const CountingButton = lazyView(
  async () => (await import("components/sharing/presentation-analytics/older/button")).CountingButton,
  () => null,
);

export const ViewsButton: View = () => {
  // This and the next two subscriptions all run before the first return, which keeps the order of
  // hooks the same on each render.
  const isNewer = useSub("feature-flags/enabled", "advanced-analytics-mvp");
  const isOpen = useSub("modal/open", "presentation-analytics-modal");
  // Checked ahead of the flag, so it hides both kinds of button.
  if (!useSub("presentation-analytics/available")) return null;
  if (!isNewer) return <CountingButton />;
  return (
    <Tooltip title={t("title")} label={t("teaser")}>
      <IconButton
        name={isOpen ? "analytics-filled" : "analytics"}
        className={classes("presentation-views-toolbar-button", isOpen && "is-active")}
        testId="presentation-views-open-modal-btn"
        aria-label={t("title")}
        onClick={() => dispatch(["presentation-analytics/open", {}, { via: "click", source: "title-bar" }])}
      />
    </Tooltip>
  );
};
