import { drawn } from "components/kit/icon/own-drawings";
import { outlined, tinted } from "components/kit/icon/package-drawings";
import type { IconName } from "components/kit/icon/types";

function shapesOf(files: Readonly<Record<string, string>>, wrap = (shapes: string) => shapes) {
  const inside = (file: string) => file.slice(file.indexOf(">", file.indexOf("<svg")) + 1, file.lastIndexOf("</svg>"));
  return Object.fromEntries(Object.entries(files).map(([name, file]) => [name, wrap(inside(file).trim())]));
}

type Drawn = keyof typeof outlined | keyof typeof tinted | keyof typeof drawn;

/** The shapes of every icon as markup. An icon without a drawing doesn't compile. */
export const drawings: Readonly<Record<IconName, string>> = {
  ...shapesOf(outlined),
  ...shapesOf(tinted, (shapes) => `<g fill="currentColor" fill-opacity=".2">${shapes}</g>`),
  ...drawn,
} as Record<Drawn, string>;
