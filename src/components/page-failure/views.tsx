import { t } from "app/l10n";
import type { PageFailure } from "app/page/db";
import { Button } from "components/button/views";
import { ErrorPageLayout } from "components/error-page/views";
import { dispatch } from "store/events";
import type { View } from "views";

/** In the place of a page that did not open. Its address stays, so that trying again leads there. */
export const PageFailureView: View<{ failure: PageFailure }> = ({ failure }) => (
  <ErrorPageLayout
    content={{ headline: t(`page/${failure}-title`), description: t(`page/${failure}-text`) }}
    action={{ label: t("common/try-again"), handler: () => dispatch(["page/retry"]) }}
    footer={
      failure === "unknown" && (
        <Button className="transparent" onClick={() => dispatch(["router/navigate", { name: "app" }])}>
          {t("page/go-to-dashboard")}
        </Button>
      )
    }
  />
);
