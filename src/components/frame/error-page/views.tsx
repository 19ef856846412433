/*
 * Draws the page that takes the application's place after an error. ErrorPageView derives texts,
 * button, picture and footer from the error and hands them to ErrorPageLayout, which knows no
 * error codes and so also serves callers that bring their own texts. The buttons do nothing
 * themselves: each dispatches a store event.
 */
import type { ErrorPage } from "app/frame/error-page/core";
import { t } from "app/services/l10n";
import { useAlertsHeight } from "components/frame/alerts/views";
import { type ErrorTexts, errorTexts } from "components/frame/error-page/texts";
import { Button } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { Avatar } from "components/kit/display/avatar/views";
import { Hero } from "components/kit/display/hero/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tcomp } from "components/services/l10n/views";
import { classes } from "headless/attributes";
import { useEffect } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, ClassName, View } from "views";
import "./styles.css";

export { errorScreens } from "components/frame/error-page/texts";

interface Action {
  readonly label: string;
  readonly handler: () => void;
}

interface LayoutProps {
  readonly content: ErrorTexts;
  /**
   * Without an action the page has no button, so the footer may be all there is to click.
   */
  readonly action?: Action;
  readonly illustration?: Children;
  /**
   * A falsy value such as false or an empty string counts as no footer: both the element and the
   * "with-footer" class are left out.
   */
  readonly footer?: Children;
  readonly className?: ClassName;
}

/** It may hold the only way out, so alerts keep above it. */
const Footer: View<{ children: Children }> = ({ children }) => (
  <footer ref={useAlertsHeight()} className="content-footer">
    {children}
  </footer>
);

export const ErrorPageLayout: View<LayoutProps> = ({ content, action, illustration, footer, className }) => (
  <main className="main error-page">
    <SvgIcon name="logo" className="error-page-mark" />
    <div className={classes("content", Boolean(footer) && "with-footer")}>
      <Hero
        role="alert"
        className={className}
        title={content.headline}
        description={content.description}
        illustration={illustration}
      />
      {action && (
        <div className="error-page-cta-button-container">
          <Button className="action big full" testId="error-action-btn" onClick={() => action.handler()}>
            {action.label}
          </Button>
        </div>
      )}
    </div>
    {footer && <Footer>{footer}</Footer>}
  </main>
);

/**
 * The action decides which event is dispatched, while the code can only change the label. For
 * example, "reload" with "storage-failed" reads "common/try-again" but dispatches the same event
 * as any other reload.
 */
function actionOf({ action, code }: ErrorPage): Action {
  switch (action) {
    case "reload":
      return {
        label: t(code === "storage-failed" ? "common/try-again" : "frame/reload"),
        handler: () => dispatch(["error-page/reload"]),
      };
    case "dashboard":
      // Of the three events, this is the one that carries the error code along.
      return { label: t("frame/all-presentations"), handler: () => dispatch(["error-page/go-to-dashboard", code]) };
    case "home":
      return {
        label: t(code === "public-document-unavailable" ? "error-page/home" : "frame/all-presentations"),
        handler: () => dispatch(["error-page/return"]),
      };
  }
}

const OtherAccount: View<{ email: string }> = ({ email }) => (
  <Tcomp
    tkey="error-page/signed-in-as"
    components={{
      email: <b>{email}</b>,
      link: (
        <Link className="error-page-footer-log-in-link" onClick={() => dispatch(["auth/logout"])}>
          {t("error-page/other-account")}
        </Link>
      ),
    }}
  />
);

export const ErrorPageView: View<ErrorPage> = (page) => {
  const { code, workspace } = page;
  const email = useSub("user/current")?.email;
  // Depends on the code alone, so a render caused by something else, such as the user's email
  // changing, reports nothing twice. If the code changes while the page stays mounted, both events
  // go out again with the new one.
  useEffect(() => {
    dispatch(["error-page/shown", code]);
    dispatch(["app/report-error", { source: "editor", message: code }]);
  }, [code]);

  // With these two codes, signing in as somebody else may help. The footer also needs an email, so
  // a visitor who isn't signed in gets no offer to change accounts.
  const wrongAccount = code === "access-error" || code === "no-access";
  return (
    <ErrorPageLayout
      content={errorTexts(page)}
      action={actionOf(page)}
      illustration={
        workspace?.name && (
          <Avatar
            className="squared large"
            id={workspace.workspaceId}
            name={workspace.name}
            picture={workspace.picture}
          />
        )
      }
      footer={wrongAccount && email && <OtherAccount email={email} />}
    />
  );
};
