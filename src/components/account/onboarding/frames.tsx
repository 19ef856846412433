/*
 * Provides the two page frames of onboarding, one for numbered steps and one for single cards.
 * Both sit in the same screen, which sets the window title and offers one way out, either back to
 * the app or signing out. The step frame reads its step and status from a context and draws
 * progress, errors and footer buttons itself. The card frame knows no status, so its content must
 * show errors and buttons.
 */
import { stepNames } from "app/account/onboarding/core";
import { t } from "app/account/onboarding/texts";
import { ErrorText } from "components/account/onboarding/controls";
import { StepContext } from "components/account/onboarding/step-context";
import { useWindowTitle } from "components/frame/page/pieces";
import { Button } from "components/kit/controls/button/views";
import { LoadingView } from "components/kit/display/spinner/views";
import { SvgIcon } from "components/kit/icon/views";
import { classes } from "headless/attributes";
import { type MouseEvent, useContext, useEffect, useRef } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";
import "./styles.css";
import "./cards/styles.css";

/**
 * `header` is used twice, as the visible heading and as the window title, so it has to be plain
 * text.
 */
interface FrameProps {
  readonly header: string;
  readonly description?: Children;
  readonly aboveHeader?: Children;
  readonly children?: Children;
}

/** A field that loses the focus may grow by a line, and the control would move away between press and release. */
export const keepFocus = (event: MouseEvent) => event.preventDefault();

/** Somebody who came with the wrong account has no workspace menu yet to leave by. */
const Screen: View<{ title: string; wayBack?: boolean; children: Children }> = ({ title, wayBack, children }) => {
  useWindowTitle(title);
  return (
    <main className="main onboarding-main">
      <div className="onboarding-page-header">
        <div className="onboarding-page-header-left">
          <SvgIcon name="ostrel" className="logo" />
        </div>
        {wayBack ? (
          <Button className="transparent" onClick={() => dispatch(["router/navigate", { name: "app" }])}>
            {t("onboarding/back")}
          </Button>
        ) : (
          <Button className="transparent" testId="sign-out" onClick={() => dispatch(["auth/logout"])}>
            {t("frame/sign-out")}
          </Button>
        )}
      </div>
      <div className="content center">{children}</div>
    </main>
  );
};

/**
 * Built once when the module loads. The start page remains in the list but is marked hidden, so it
 * is neither drawn nor counted.
 */
const progressEntries = stepNames.map((id) => ({ id, hidden: id === "onboarding/start" }));

const ProgressSteps: View<{ entries: typeof progressEntries }> = ({ entries }) => {
  const { step } = useContext(StepContext);
  // Outside a step, and on the start page, there is no progress to show. The check also keeps the
  // start page out of the `indexOf` below, which would not find it.
  if (!step || step === "onboarding/start") return null;
  const shown = entries.filter(({ hidden }) => !hidden).map(({ id }) => id);
  // Positions count from 1 among the shown steps. With the start page and four others, the count
  // is 4 and the first of those four is step 1.
  const label = t("onboarding/steps", { step: shown.indexOf(step) + 1, count: shown.length });
  return (
    <ul className="onboarding-progress-steps" aria-label={label}>
      {shown.map((id) => (
        <li key={id} className={classes("onboarding-progress-step", id === step && "active")} />
      ))}
    </ul>
  );
};

/**
 * The footer depends on the callbacks: each button appears only if its handler is given.
 * `submitDisabled` affects the next button alone; skipping remains possible until a request is
 * running.
 */
interface PageProps extends FrameProps {
  readonly onNext?: () => void;
  readonly onSkip?: () => void;
  readonly submitDisabled?: boolean;
  readonly submitButton?: { readonly label?: string; readonly className?: string };
  readonly containerClassName?: string;
}

/** Frame of a step. Without onNext and onSkip it has no footer. */
export const OnboardingPage: View<PageProps> = (props) => {
  const { header, onNext, onSkip, submitButton } = props;
  const { status } = useContext(StepContext);
  // The heading has a `tabIndex` of -1, so a script can focus it although the Tab key passes it
  // by.
  const heading = useRef<HTMLHeadingElement>(null);
  // The button that led here is gone. Unless a field has taken the focus, keyboards and screen readers go on from the question.
  useEffect(() => {
    // An element with `autoFocus` is focused before this effect runs, so it is already the active
    // element here and keeps the focus. The body is active only when nothing else is. The empty
    // dependency list limits this to mounting, so later renders do not pull the focus away.
    const page = heading.current?.ownerDocument;
    if (page && page.activeElement === page.body) heading.current?.focus();
  }, []);

  return (
    <Screen title={header}>
      <ProgressSteps entries={progressEntries} />
      <div className={classes("onboarding-container", props.containerClassName)}>
        <div className="onboarding-above-header">{props.aboveHeader}</div>
        <h2 ref={heading} className="onboarding-head" tabIndex={-1}>
          {header}
        </h2>
        <p className="onboarding-description">{props.description}</p>
        {props.children}
        {status === "error" && <ErrorText>{t("onboarding/failed")}</ErrorText>}
        {(onNext || onSkip) && (
          <div className={classes("onboarding-footer", onSkip && "skip-button-visible")}>
            {onSkip && (
              <Button
                className="onboarding-skip-button transparent big"
                disabled={status === "submitting"}
                onMouseDown={keepFocus}
                onClick={onSkip}
              >
                {t("onboarding/skip")}
                <SvgIcon name="command-seq-arrow" className="action small" />
              </Button>
            )}
            {onNext && (
              <Button
                className={classes("onboarding-submit-button action big", submitButton?.className)}
                disabled={props.submitDisabled}
                aria-busy={status === "submitting"}
                onMouseDown={keepFocus}
                onClick={onNext}
              >
                {submitButton?.label ?? t("onboarding/continue")}
              </Button>
            )}
          </div>
        )}
      </div>
    </Screen>
  );
};

interface CardProps extends FrameProps {
  /**
   * Stands between the description and the content, outside the box that `maxWidth` narrows.
   */
  readonly extra?: Children;
  /**
   * Replaces everything inside the card, children included, so local state of the children is lost
   * when this turns true. The window title and the button at the top remain.
   */
  readonly loading?: boolean;
  /** There is no way around it, but to sign out. */
  readonly required?: boolean;
  /**
   * A CSS length with its unit, passed on as an inline style; undefined sets no limit.
   */
  readonly maxWidth?: string;
  readonly testId?: string;
}

/** Frame of the pages that are no steps. */
export const OnboardingCard: View<CardProps> = ({
  header,
  description,
  aboveHeader,
  extra,
  loading,
  required,
  maxWidth,
  testId,
  children,
}) => {
  // Without a workspace there is no app to go back to, so the button signs out. With one workspace
  // it leads back, unless `required` is set, in which case it signs out as well.
  const hasWorkspace = useSub("workspaces/list").length > 0;
  return (
    <Screen title={header} wayBack={!required && hasWorkspace}>
      <div className="onboarding-card" data-test-id={testId}>
        {loading ? (
          <LoadingView />
        ) : (
          <div className="onboarding-card-inner">
            {aboveHeader}
            <h1 className="onboarding-card-header">{header}</h1>
            <p className="onboarding-card-description">{description}</p>
            {extra}
            <div className="onboarding-card-content" style={{ maxWidth }}>
              {children}
            </div>
          </div>
        )}
      </div>
    </Screen>
  );
};
