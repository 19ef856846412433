/*
 * Lets nested views read which onboarding step is shown and how its sending stands.
 */
import type { StepName } from "app/account/onboarding/core";
import { createContext } from "react";

export interface StepStatus {
  readonly step?: StepName;
  readonly status?: "submitting" | "error";
}

export const StepContext = createContext<StepStatus>({});
