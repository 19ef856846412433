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

export function isSafari(): boolean {
  return /Safari/.test(userAgent()) && !/Chrom|CriOS|FxiOS|Edg|Android/.test(userAgent());
}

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
