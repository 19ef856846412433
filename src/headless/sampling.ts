import { useState } from "react";

/** True with that probability; drawn once for each mounted view. */
export function useSampled(rate: number): boolean {
  return useState(() => Math.random() < rate)[0];
}
