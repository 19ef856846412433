/*
 * Shows an error page in place of a presentation, with a link to ask for a review and another to
 * contact support. UnsafeDocumentPage puts both links into translated sentences through Tcomp, so
 * each translation decides where they stand. ReviewRequest keeps its own state and replaces its
 * link with a confirmation once the request has gone through.
 */
import { request } from "app/services/api-client";
import { t } from "app/services/l10n";
import { ErrorPageLayout } from "components/frame/error-page/views";
import { Link } from "components/kit/controls/link/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tcomp } from "components/services/l10n/views";
import { entry } from "lib/config";
import type { DocumentId } from "model/types";
import { useState } from "react";
import { dispatch, dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const ReviewRequest: View<{ documentId: DocumentId }> = ({ documentId }) => {
  // Held only in this view: after a new mount the link is offered again.
  const [asked, setAsked] = useState(false);
  const signedIn = useSub("user/current");
  async function ask() {
    // Only an account can ask the backend; everybody else writes to support.
    if (!signedIn) return dispatchSync(["support/contact", location.href]);
    // The confirmation waits for the request to resolve. If it fails, an alert appears and the
    // link stays, so that the reader can try again.
    try {
      await request({ path: "/request-document-review", params: { documentId } });
      setAsked(true);
    } catch {
      dispatch(["alerts/show", { type: "error", message: t("unsafe/review-failed"), timeout: 8000 }]);
    }
  }
  return asked ? t("unsafe/review-asked") : <Link onClick={ask}>{t("unsafe/review")}</Link>;
};

/** In place of a presentation marked unsafe. */
export const UnsafeDocumentPage: View<{ documentId: DocumentId }> = ({ documentId }) => {
  // Signed out, the page gets no button to the presentations.
  const signedIn = useSub("user/current");
  // Unlike the review link for those signed out, this one passes no address of the page.
  const contact = <Link onClick={() => dispatchSync(["support/contact"])}>{t("unsafe/contact")}</Link>;
  return (
    <ErrorPageLayout
      className="unsafe-page-hero"
      illustration={<SvgIcon name="warning" size="big" className="error" />}
      content={{
        headline: t("unsafe/title"),
        description: <Tcomp tkey="unsafe/text" components={{ action: <ReviewRequest documentId={documentId} /> }} />,
      }}
      action={signedIn && { label: t("frame/all-presentations"), handler: () => dispatch(["tabs/go-to-dashboard"]) }}
      footer={
        <>
          <Tcomp tkey="unsafe/footer" components={{ action: contact }} />
          <br />
          <Link href={entry("legal_tou_uri")} target="_blank">
            {t("help/terms")}
          </Link>
        </>
      }
    />
  );
};
