const STEP = 5;

/** Heights shrink with the percentage; a height of nothing means that the text isn't laid out. */
function largestFitting(heightAt: (percent: number) => number, target: number): number {
  for (let percent = 100; percent > STEP; percent -= STEP) {
    const height = heightAt(percent);
    if (height === 0 || target === 0) return 1;
    if (height <= target) return percent / 100;
  }
  return STEP / 100;
}

/** The largest font scale, 1 down to 0.05 in steps of 0.05, at which the text inside a shape fits the height (px); the smallest when none does. */
export function fitFontScale(text: HTMLElement, target?: { readonly height?: number }): number {
  const area = text.closest<HTMLElement>(".text-in-shape");
  if (!area) return 1;
  const before = { fontSize: area.style.fontSize, transform: area.style.transform };
  const ownSize = text.style.fontSize;
  // Neither the last scale nor the turning back in a mirrored shape may count.
  Object.assign(area.style, { fontSize: "", transform: "rotate(0deg)" });
  const scale = largestFitting((percent) => {
    text.style.fontSize = `${((Number.parseFloat(ownSize) || 1) * percent) / 100}em`;
    return text.clientHeight;
  }, target?.height ?? area.clientHeight);
  text.style.fontSize = ownSize;
  Object.assign(area.style, before);
  return scale;
}
