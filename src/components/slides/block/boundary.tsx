import { ErrorBoundary } from "headless/views";
import { useEffect, useRef } from "react";
import type { Children, View } from "views";

interface Props {
  /** What is drawn: when it changes, drawing is tried again. */
  readonly subject: unknown;
  readonly fallback: Children;
  readonly onError?: (error: unknown) => void;
  readonly children: Children;
}

const UntilChanged: View<{ subject: unknown; retry: () => void; children: Children }> = ({
  subject,
  retry,
  children,
}) => {
  const failed = useRef(subject);
  useEffect(() => {
    if (subject === failed.current) return;
    failed.current = subject;
    retry();
  });
  return children;
};

/** Keeps a failure to one block or slide, for as long as that stays as it is. */
export const DrawBoundary: View<Props> = ({ subject, fallback, onError, children }) => (
  <ErrorBoundary
    onError={onError}
    fallback={(_error, _info, reset) => (
      <UntilChanged subject={subject} retry={reset}>
        {fallback}
      </UntilChanged>
    )}
  >
    {children}
  </ErrorBoundary>
);
