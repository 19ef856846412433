import { owners } from "app/documents/resources/owners";
import { logger } from "lib/logging";
import { holdResources } from "lib/resource-proxy";

const log = logger("app/services/shutdown");
const stops: (() => unknown)[] = [];
let running: Promise<void> | undefined;

/** Adds to what a shutdown stops. */
export function bindShutdown(stop: () => unknown): void {
  stops.push(stop);
}

/** Stops the router and lets go of all resources; a second call gives the first one's promise. Never rejects. */
export function shutdown(): Promise<void> {
  if (running) log.info("Shutdown already in progress, continuing.");
  running ??= stopEverything();
  return running;
}

async function stopEverything(): Promise<void> {
  const releases = Object.values(owners).map((owner) => () => holdResources(owner, []));
  const outcomes = await Promise.allSettled([...stops, ...releases].map(async (step) => step()));
  for (const outcome of outcomes) {
    if (outcome.status === "rejected") log.error("A step of the shutdown failed", outcome.reason);
  }
  log.info("Shutdown complete.");
}
