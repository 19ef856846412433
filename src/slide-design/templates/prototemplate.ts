// "prototemplate.json" is written by scripts/templates/build.ts.
import type { DocumentId } from "model/types";
import type { FlatSlide } from "slide-design/slides";
import shipped from "slide-design/templates/data/prototemplate.json";

export interface BuiltInTemplate {
  readonly id: DocumentId;
  readonly name: string;
  readonly slides: readonly FlatSlide[];
}

/** Twenty slides, each the model of the type that it is annotated with. */
export const prototemplate = shipped as unknown as BuiltInTemplate;
