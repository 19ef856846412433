import { useEffect, useState } from "react";

/** Asks again when `ask` is another function; the answer to an earlier question is dropped. */
export function useAnswer<Answer>(ask: () => Promise<Answer>) {
  const [attempt, setAttempt] = useState(0);
  const [outcome, setOutcome] = useState<{ ask: unknown; attempt: number; answer?: Answer; failed?: boolean }>();
  useEffect(() => {
    let isAsked = true;
    ask().then(
      (answer) => isAsked && setOutcome({ ask, attempt, answer }),
      () => isAsked && setOutcome({ ask, attempt, failed: true }),
    );
    return () => {
      isAsked = false;
    };
  }, [ask, attempt]);
  const { answer, failed = false } = outcome?.ask === ask && outcome.attempt === attempt ? outcome : {};
  return { answer, failed, retry: () => setAttempt(attempt + 1) };
}
