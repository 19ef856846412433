import * as further from "components/kit/icon/further-drawings";
import { drawn } from "components/kit/icon/own-drawings";
import { outlined, tinted } from "components/kit/icon/package-drawings";
import type { IconName } from "components/kit/icon/types";

/** An icon without a drawing doesn't compile. */
const files: Readonly<Record<IconName, string>> = {
  ...outlined,
  ...tinted,
  ...drawn,
  ...further.outlined,
  ...further.tinted,
  ...further.drawn,
};

/** For the pages that show them all. */
export const iconNames: readonly IconName[] = (Object.keys(files) as IconName[]).sort();
