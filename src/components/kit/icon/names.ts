import { drawings } from "components/kit/icon/drawings";
import type { IconName } from "components/kit/icon/types";

/** For the pages that show them all. */
export const iconNames: readonly IconName[] = (Object.keys(drawings) as IconName[]).sort();
