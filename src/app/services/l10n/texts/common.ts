/**
 * Holds short texts without parameters, which `table` spreads in for every page.
 */
export const common = {
  "common/cancel": "Cancel",
  "common/close": "Close",
  "common/try-again": "Try again",
  "common/deleted-account": "Deleted account",
} as const;
