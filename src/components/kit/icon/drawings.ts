import * as own from "components/kit/icon/own-drawings";
import * as fromPackage from "components/kit/icon/package-drawings";
import type { IconName } from "components/kit/icon/types";

type Markup = Readonly<Record<string, string>>;

const shapes = new Map<string, string>();

function shapesIn(file: string): string {
  return file.slice(file.indexOf(">", file.indexOf("<svg")) + 1, file.lastIndexOf("</svg>")).trim();
}

export function addDrawings({ outlined, tinted, drawn }: Record<"outlined" | "tinted" | "drawn", Markup>): void {
  for (const [name, file] of Object.entries(outlined)) shapes.set(name, shapesIn(file));
  for (const [name, file] of Object.entries(tinted))
    shapes.set(name, `<g fill="currentColor" fill-opacity=".2">${shapesIn(file)}</g>`);
  for (const [name, markup] of Object.entries(drawn)) shapes.set(name, markup);
}

addDrawings({ ...fromPackage, ...own });

/** The shapes of an icon as markup. Nothing while it is one of the further ones and they aren't there. */
export const drawingOf = (name: IconName): string | undefined => shapes.get(name);
