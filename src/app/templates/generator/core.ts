import type { Color, FontFamilyName, ResolvedSlide } from "model/types";

/** With what the brand service leaves out filled in; addresses have passed readLink. */
export interface GeneratorBrand {
  readonly name: string;
  readonly domain: string;
  readonly colors: readonly { readonly type: string; readonly color: Color }[];
  readonly links: readonly { readonly kind: string; readonly url: string }[];
  readonly logoUrl: string;
}

export interface GeneratorLook {
  readonly color: Color;
  readonly logoUrl: string;
  readonly font: FontFamilyName;
}

export interface GeneratorState {
  readonly searching: boolean;
  readonly brand?: GeneratorBrand;
  readonly look?: GeneratorLook;
  readonly slides: readonly ResolvedSlide[];
}
