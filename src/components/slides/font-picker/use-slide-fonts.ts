import { fontDescriptors, isUsableFamily } from "app/slides/fonts/core";
import { declareFontFaces, retryFontFaces } from "app/slides/fonts/faces";
import { useWindow } from "headless/window";
import type { FontFamily } from "model/types";
import { useEffect, useEffectEvent, useLayoutEffect } from "react";
import { watchSub } from "store/subs";

/** Installs the families in the page of the view that calls it. */
export function useSlideFonts(families: readonly FontFamily[]): void {
  const page = useWindow().document;
  const usable = families.filter(isUsableFamily);
  const faces = usable.map((family) => [fontDescriptors(family), family.updatedAt]).join();
  // biome-ignore lint/correctness/useExhaustiveDependencies: `faces` stands for the families, which are a new list each time
  useLayoutEffect(() => void declareFontFaces(page, usable), [page, faces]);
  const retry = useEffectEvent(() => void retryFontFaces(page, usable));
  useEffect(() => watchSub("page/reconnections", [], () => retry()), []);
}
