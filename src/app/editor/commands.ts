import type { Block, GroupEntity, GroupId, ResolvedSlide } from "app/entities/types";

export interface GroupingContext {
  readonly groupId: GroupId;
  readonly groupable: readonly Block[];
  /** Embeds, clips, the slide's background. */
  readonly notGroupable: readonly Block[];
  readonly groups: readonly GroupEntity[];
  readonly slide: ResolvedSlide;
}
