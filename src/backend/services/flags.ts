/*
 * Answers a client that asks which feature flags are on, from a settings file that is read at each
 * request. Flags set to false are left out of the answer, and posted metrics get an empty reply
 * without being looked at.
 */
import type { FlagAnswer, FlagToggle } from "api/flags";
import type { Backend } from "backend/context";
import type { Feature } from "backend/feature";
import { jsonReply, textReply } from "backend/http/route";
import { readSettings } from "backend/settings";
import { z } from "zod";

/** A text switches the flag on with that variant. */
const flagValues = z.record(z.string(), z.union([z.boolean(), z.string()]));

function flagAnswer(backend: Backend): FlagAnswer {
  const switchedOn = Object.entries(readSettings(backend, "flags.json", flagValues)).filter(([, value]) => value);
  return { toggles: switchedOn.map(([name, value]) => ({ name, enabled: true, variant: variantOf(value) })) };
}

function variantOf(value: boolean | string): FlagToggle["variant"] {
  // The flag itself stays on: a plain true merely has no variant to report.
  if (typeof value === "boolean") return { name: "disabled", enabled: false };
  return { name: value, enabled: true, payload: { type: "string", value } };
}

export const flags: Feature = {
  routes: [
    { method: "GET", path: "/flags", handle: (backend) => jsonReply(flagAnswer(backend)) },
    { method: "POST", path: "/flags/client/metrics", handle: () => textReply("") },
  ],
};
