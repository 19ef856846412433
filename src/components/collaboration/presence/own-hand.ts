import { dispatch } from "store/events";
import { readSub } from "store/subs";

/** Who takes a hand in the work, or reads on by themselves, is no longer led by another. */
export function stopFollowing(): void {
  if (readSub("presence/followed-user")) dispatch(["presence/stop-following"]);
}
