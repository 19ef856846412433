import type { Dirent } from "api/objects";
import type { WithId } from "app/objects/core";

/** An entry with marks for where it was found. */
export type ListedDirent = WithId<Dirent> & {
  /** In the person's private space. */
  readonly private?: boolean;
  /** By a share link. */
  readonly shared?: boolean;
  readonly inSharedFolder?: boolean;
};
