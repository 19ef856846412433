import { useEffect, useEffectEvent, useState } from "react";

interface Resolved<Value> {
  readonly value?: Value;
  readonly failed?: boolean;
}

/** What `resolve` gives for a question; empty while it is on its way. Equal questions are one, and a late answer is dropped. */
export function useResolved<Value>(question: unknown, resolve: () => Promise<Value> | undefined): Resolved<Value> {
  const key = JSON.stringify(question);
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
  return answer.key === key ? answer : {};
}
