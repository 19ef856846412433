// What the exports share.
import { ownObjects } from "app/account/auth";
import { preference } from "app/dashboard/workspace/list";
import type { AppState } from "app/state";
import type { EffectEntry } from "store/effects";

const OFFER_DELAY = 500;
/** Leaves room for the extension, and for letters of several bytes. */
const LONGEST_NAME = 120;

/** A title may hold what no file system takes, and the save dialog refuses such a name. */
export function fileName(title: string, extension: string): string {
  const safe = [...title.replace(/[\\/:*?"<>|\p{Cc}]/gu, "_").trim()].slice(0, LONGEST_NAME);
  return `${safe.join("")}.${extension}`;
}

const OFFER = "export-incentive";

/** The dialog that offers a link in the file's place, unless the person has turned it off or can't share. */
export function offerLinkInstead(db: AppState, format: "pdf" | "pptx"): EffectEntry | undefined {
  const isDismissed = preference(ownObjects(db), "dismissedHints").includes(`export-incentive-${format}`);
  const canShare = db.document?.meta?.permissions.has("link:create");
  return isDismissed || !canShare
    ? undefined
    : ["dispatch-debounce", { key: OFFER, ms: OFFER_DELAY, dispatch: ["modal/open", OFFER, { format }] }];
}

/** It says that the file is on its way; when none comes, it goes, or doesn't appear. */
export const withdrawOffer: EffectEntry = [
  "dispatch-debounce",
  { key: OFFER, ms: 0, dispatch: ["modal/close", OFFER] },
];
