/*
 * A background has a colour or a gradient, never both.
 */
import type { Color, Gradient } from "app/entities/types";

export type SlideBackground =
  | { readonly color: Color; readonly gradient?: undefined }
  | { readonly gradient: Gradient; readonly color?: undefined };
