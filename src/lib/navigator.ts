import { memoLimit } from "lib/collections/memo";

let asked: Navigator | undefined;
let answer = "";

/** Asked once: the browser puts its answer together anew each time, and each drawn block wants to know. */
function userAgent(): string {
  const { navigator } = globalThis;
  if (navigator !== asked) [asked, answer] = [navigator, navigator?.userAgent ?? ""];
  return answer;
}

/** iPads present themselves as Macs, which have no touch screen. */
export function isIpad(): boolean {
  const { platform = "", maxTouchPoints = 0 } = globalThis.navigator ?? {};
  return userAgent().includes("iPad") || (platform.includes("MacIntel") && maxTouchPoints > 2);
}

const isSafariAgent = memoLimit(
  (agent: string) => /Safari/.test(agent) && !/Chrom|CriOS|FxiOS|Edg|Android/.test(agent),
);

export const isSafari = (): boolean => isSafariAgent(userAgent());

export function isSafariOrIos(): boolean {
  return isSafari() || isIpad() || /iPhone|iPod/.test(userAgent());
}

export function isPhone(): boolean {
  return /iPhone|iPod|Android.*Mobile/.test(userAgent());
}

/** Driven by touch. */
export function isMobileDevice(): boolean {
  return isPhone() || isIpad() || userAgent().includes("Android");
}
