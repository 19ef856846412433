import { useEffect, useEffectEvent, useState } from "react";
import { watchSub } from "store/subs";

interface Resolved<Value> {
  readonly value?: Value;
  readonly failed?: boolean;
}

/**
 * What `resolve` gives for a question; empty while it is on its way. Equal questions are one, a late answer is dropped,
 * and after a failure it is asked again when the network is back.
 */
export function useResolved<Value>(question: unknown, resolve: () => Promise<Value> | undefined): Resolved<Value> {
  const [attempt, setAttempt] = useState(0);
  const key = JSON.stringify([question, attempt]);
  const [answer, setAnswer] = useState<Resolved<Value> & { readonly key?: string }>({});
  const ask = useEffectEvent(resolve);
  useEffect(() => {
    let wanted = true;
    ask()?.then(
      (value) => wanted && setAnswer({ key, value }),
      () => wanted && setAnswer({ key, failed: true }),
    );
    return () => {
      wanted = false;
    };
  }, [key]);
  useEffect(
    () => (answer.failed ? watchSub("page/reconnections", [], () => setAttempt((count) => count + 1)) : undefined),
    [answer.failed],
  );
  return answer.key === key ? answer : {};
}
