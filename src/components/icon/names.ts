import { drawings } from "components/icon/drawings";
import type { IconName } from "components/icon/types";

/** For the pages that show them all. */
export const iconNames: readonly IconName[] = (Object.keys(drawings) as IconName[]).sort();
