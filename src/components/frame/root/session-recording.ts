/*
 * Starts the FullStory recorder when it is first wanted, then switches it with a feature flag. One
 * effect loads the recorder and puts it into state; the other restarts it or shuts it down when
 * the flag or the recorder changes.
 */
import { entry } from "lib/config";
import { logger } from "lib/logging";
import { useEffect, useState } from "react";
import { useSub } from "store/views";

type Recorder = typeof import("@fullstory/browser");

const log = logger("components/frame/root/session-recording");
/**
 * Outside the hook, so that a remount, or a flag that goes off and on, finds the same start
 * instead of beginning another.
 */
let starting: Promise<Recorder> | undefined;

async function startRecorder(): Promise<Recorder> {
  const recorder = await import("@fullstory/browser");
  if (recorder.isInitialized()) return recorder;
  console.log("[FullStory Debug] Initialization");
  await new Promise((ready) => recorder.init({ orgId: entry("fullstory_org_id") }, ready));
  console.log("[FullStory Debug] Initialized");
  return recorder;
}

/** Records while the flag is on, and only for an organisation that is configured. The recorder starts once a page. */
export function useSessionRecording(): void {
  const possible = entry("fullstory_org_id") !== "" && (entry("web") || entry("desktop-app"));
  const wanted = useSub("feature-flags/enabled", "fullstory-integration") && possible;
  const [recorder, setRecorder] = useState<Recorder>();

  useEffect(() => {
    if (!wanted) return;
    starting ??= startRecorder();
    starting.then(setRecorder, (error) => log.warn("The session recorder didn't start", error));
  }, [wanted]);

  useEffect(() => {
    if (!recorder) return undefined;
    console.log("[FullStory Debug] ", wanted ? "Enabled" : "Disabled");
    recorder.FullStory(wanted ? "restart" : "shutdown");
    // Runs before the next switch and on unmounting, so recording doesn't outlast the component
    // that asked for it.
    return () => recorder.FullStory("shutdown");
  }, [recorder, wanted]);
}
