export const common = {
  "common/cancel": "Cancel",
  "common/close": "Close",
  "common/try-again": "Try again",
} as const;
