/*
 * Registers how views read feature flags, dev flags and configuration from the store's state. Flag
 * checks look at the merged layer alone, and `isEnabledIn` gives the same answer to callers that
 * already hold such a layer.
 */
import type { FeatureFlags, FlagLayer, FlagName } from "app/services/feature-flags/core";
import { logger } from "lib/logging";
import { regSub } from "store/subs";

const log = logger("app/services/feature-flags/subs");

/** False, without a word, while the flags aren't there yet. */
export function isEnabledIn(merged: FlagLayer, flag: FlagName): boolean {
  const value = merged[flag];
  // A flag that is present but switched off is still an object, so only a missing one is warned
  // about.
  if (!value && Object.keys(merged).length > 0) log.warn(`Checking a non-configured feature flag: ${flag}`);
  return value?.enabled === true;
}

regSub("feature-flags/state", ({ select }) => select((db) => db.featureFlags));

regSub("feature-flags/enabled", ({ select }, flag) =>
  isEnabledIn(
    select((db) => db.featureFlags.merged),
    flag,
  ),
);

// Undefined comes back alike for an unknown flag, a flag without a variant and a variant without a
// value.
regSub(
  "feature-flags/variant",
  ({ select }, flag) => select((db) => db.featureFlags.merged[flag]?.variant?.value) as FeatureFlags[FlagName],
);

regSub("dev-flags/state", ({ select }) => select((db) => db.devFlags));

regSub("config/value", ({ select }, key) => select((db) => db.config[key]));
