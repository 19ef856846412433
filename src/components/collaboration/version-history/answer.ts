import { useEventCallback } from "headless/refs";
import { useEffect, useRef, useState } from "react";

export interface Answer<Value> {
  /** The last that has come, perhaps to an earlier question. */
  readonly value?: Value;
  readonly isCurrent: boolean;
  readonly failed: boolean;
  readonly retry: () => void;
}

/** Asks whenever the key changes, one question at a time: of those that pile up meanwhile only the last is asked. */
export function useLastAnswer<Value>(key: string | undefined, ask: () => Promise<Value>): Answer<Value> {
  const [last, setLast] = useState<{ key?: string; value?: Value; failed?: boolean }>({});
  const isAsking = useRef(false);
  const latest = useEventCallback(ask);
  useEffect(() => {
    if (key === undefined || key === last.key || isAsking.current) return;
    isAsking.current = true;
    function settle(outcome: { value?: Value; failed?: boolean }): void {
      isAsking.current = false;
      setLast({ key, value: last.value, ...outcome });
    }
    latest().then(
      (value) => settle({ value }),
      () => settle({ failed: true }),
    );
  }, [key, last, latest]);
  const isAnswered = key === last.key;
  return {
    value: last.value,
    isCurrent: isAnswered && !last.failed,
    failed: isAnswered && Boolean(last.failed),
    retry: () => setLast({ value: last.value }),
  };
}
