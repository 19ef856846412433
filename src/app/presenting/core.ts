import type { ClientId } from "api/ids";

/** Several people present one deck. Whoever took the lead last has it; the others follow, but for those who stopped or chose somebody else. */
export interface FollowState {
  /** A window; this one when it leads itself. */
  readonly leader?: ClientId;
  readonly leading: boolean;
  /** Whose slides this window shows. */
  readonly followed?: ClientId;
}
