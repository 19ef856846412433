import { t } from "app/l10n";
import type { PageFailure } from "app/page/db";
import { Button } from "components/button/views";
import { ErrorPageLayout } from "components/error-page/views";
import { useEffect } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const retry = () => dispatch(["page/retry"]);

/** In the place of a page that did not open. Its address stays, so that trying again leads there. */
export const PageFailureView: View<{ failure: PageFailure }> = ({ failure }) => {
  const offline = useSub("app/offline");
  const isBackOnline = failure === "offline" && !offline;
  useEffect(() => {
    if (isBackOnline) retry();
  }, [isBackOnline]);

  return (
    <ErrorPageLayout
      className="page-failure"
      content={{ headline: t(`page/${failure}-title`), description: t(`page/${failure}-text`) }}
      action={{ label: t("common/try-again"), handler: retry }}
      footer={
        failure === "unknown" && (
          <Button onClick={() => dispatch(["router/navigate", { name: "app" }])}>{t("page/go-to-dashboard")}</Button>
        )
      }
    />
  );
};
