/*
 * Registers the event that changes the logging settings and the subscriptions that read them.
 */
import { regEventDbIn, slice } from "app/events";
import { regSub } from "store/subs";

// The merge is shallow: a change that brings `levels` or `domains` replaces that whole record.
regEventDbIn(slice("logging"))("logging/set", (settings, changes) => ({ ...settings, ...changes }));

regSub("logging/settings", ({ select }) => select((db) => db.logging));
regSub("logging/analytics-logging-allowed", ({ select }) => select((db) => db.config.dev_panel_enabled));
