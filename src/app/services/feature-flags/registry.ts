import type { DevFlagName } from "app/services/dev-flags";
import type { FeatureFlags, FlagLayers, FlagName } from "app/services/feature-flags/core";
import type { AppState } from "app/state";
import type { Config } from "lib/config";

declare module "store/registry" {
  interface Events {
    "feature-flags/state-changed": [layers: FlagLayers];
    /** For this browser; a variant is given by its value. */
    "feature-flags/set-override": [flag: FlagName, override: boolean | { readonly value: unknown }];
    "feature-flags/reset-override": [flag: FlagName];
    "feature-flags/refetch": [];
    "feature-flags/copy-state": [];
    /** The list of flags, in the command palette. */
    "feature-flags/open": [];
    "dev-flags/toggle": [flag: DevFlagName];
    /** Until the page is reloaded. */
    "config/set": { [Key in keyof Config]: [key: Key, value: Config[Key]] }[keyof Config];
  }

  interface Effects {
    /** Without an override the flag is the service's again. */
    "feature-flags/override": readonly [flag: FlagName, override?: boolean | { readonly value: unknown }];
    "feature-flags/refetch": true;
    "feature-flags/copy": FlagLayers;
    "dev-flags/store": AppState["devFlags"];
    "config/replace": Config;
  }

  interface Subs {
    "feature-flags/state": [[], FlagLayers];
    "feature-flags/enabled": [[flag: FlagName], boolean];
    "feature-flags/variant": { [Name in FlagName]: [[flag: Name], FeatureFlags[Name] | undefined] }[FlagName];
    "dev-flags/state": [[], { readonly [Name in DevFlagName]?: boolean }];
    /** `entry` of "lib/config" for views. */
    "config/value": { [Key in keyof Config]: [[key: Key], Config[Key]] }[keyof Config];
  }
}
