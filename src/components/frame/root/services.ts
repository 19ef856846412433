// What runs for the life of the window and draws nothing.

import { bindShortcuts } from "app/frame/shortcuts";
import { dropKeysOfLostField } from "app/frame/shortcuts/lost-field";
import { windowShortcuts } from "app/frame/shortcuts/tables";
import { bringTypedAhead } from "app/frame/shortcuts/typed-ahead";
import { reportMeasure } from "app/services/performance";
import { useSampled } from "headless/sampling";
import { readConfig } from "lib/config";
import { isOwnOrigin } from "lib/net/url";
import { useEffect } from "react";
import { useSub } from "store/views";

/**
 * The shortcuts hold for as long as the calling component is mounted; its clean-up binds an empty
 * table in their place. The configuration is read once, on mounting, so a later change to it
 * doesn't reach the table.
 */
export function useWindowShortcuts(): void {
  useEffect(() => {
    dropKeysOfLostField();
    bringTypedAhead();
    bindShortcuts(windowShortcuts(readConfig()));
    return () => bindShortcuts({});
  }, []);
}

export function reportResource({ initiatorType, name: url, duration, transferSize }: PerformanceResourceTiming): void {
  // The name comes from the path alone, so "/assets/index.js?v=2" is reported as "index.js".
  const { origin, pathname } = new URL(url);
  if (initiatorType !== "script" || !isOwnOrigin(origin)) return;
  reportMeasure({
    name: "measure/resource",
    duration,
    data: { size: transferSize, url, name: pathname.split("/").at(-1) },
  });
}

/** One window in five tells how long its scripts took to load. */
export function useResourceTiming(): void {
  const sampled = useSampled(0.2);
  const enabled = useSub("performance/reporting-enabled");
  // The browser keeps a list of what it has loaded, so scripts from before this effect are
  // reported too. Those that load after it has run aren't seen.
  useEffect(() => {
    if (!sampled || !enabled) return;
    for (const entry of performance.getEntriesByType("resource")) reportResource(entry as PerformanceResourceTiming);
  }, [sampled, enabled]);
}
