import { fontDescriptors, isUsableFamily } from "app/slides/fonts/core";
import { declareFontFaces } from "app/slides/fonts/faces";
import { useWindow } from "headless/window";
import type { FontFamily } from "model/types";
import { useLayoutEffect } from "react";

/** Installs the families in the page of the view that calls it. */
export function useSlideFonts(families: readonly FontFamily[]): void {
  const page = useWindow().document;
  const usable = families.filter(isUsableFamily);
  const faces = usable.map((family) => [fontDescriptors(family), family.updatedAt]).join();
  // biome-ignore lint/correctness/useExhaustiveDependencies: `faces` stands for the families, which are a new list each time
  useLayoutEffect(() => void declareFontFaces(page, usable), [page, faces]);
}
