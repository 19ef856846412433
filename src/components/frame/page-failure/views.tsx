import type { PageFailure } from "app/frame/page/db";
import { t } from "app/services/l10n";
import { ErrorPageLayout } from "components/frame/error-page/views";
import { Link } from "components/kit/controls/link/views";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/** In the place of a page that did not open. Its address stays, so that trying again leads there. */
export const PageFailureView: View<{ failure: PageFailure }> = ({ failure }) => {
  const hasDashboard = useSub("workspaces/list").length > 0;
  return (
    <ErrorPageLayout
      content={{ headline: t(`page/${failure}-title`), description: t(`page/${failure}-text`) }}
      action={{ label: t("common/try-again"), handler: () => dispatch(["page/retry"]) }}
      footer={
        hasDashboard && (
          <Link onClick={() => dispatch(["router/navigate", { name: "app" }])}>{t("frame/all-presentations")}</Link>
        )
      }
    />
  );
};
