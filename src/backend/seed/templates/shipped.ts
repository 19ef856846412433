// The files that the page gets from the templates' source. scripts/templates/build.ts writes them.
import { galleryTemplates } from "backend/seed/templates/gallery";
import { keyLayouts } from "backend/seed/templates/layouts";
import { annotationsOf, slidesOf } from "backend/seed/templates/template";
import { write } from "lib/codec/transit";

const annotated = galleryTemplates.filter((template) => template.annotated);

/** By their path in the repository. */
export const shippedFiles: Readonly<Record<string, string>> = {
  "resources/public/key-layouts.transit": write(slidesOf(keyLayouts).map((slide) => ({ ...slide, index: -1 }))),
  "src/slide-design/templates/data/annotations.json": JSON.stringify(
    Object.fromEntries(annotated.map((one) => [one.id, { name: one.name, slides: annotationsOf(one) }])),
  ),
};
