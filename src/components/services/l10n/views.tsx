import { type TextKey, type Texts, t } from "app/services/l10n";
import { logger } from "lib/logging";
import { Fragment } from "react";
import type { Children, View } from "views";

const log = logger("app/services/l10n");
const MARKER = /#\[([\w|-]+)\]/;

/** A common text by its key, or as `text` what an area's own `t` gave. */
type TcompProps = { readonly components: Readonly<Record<string, Children>> } & (
  | { readonly tkey: TextKey; readonly params?: Texts[TextKey]; readonly text?: undefined }
  | { readonly text: string; readonly tkey?: undefined; readonly params?: undefined }
);

/** A text in which "#[name]" is the component of that name. */
export const Tcomp: View<TcompProps> = ({ tkey, params, text: given, components }) => {
  const text = tkey === undefined ? given : t(tkey, params);
  // Splitting leaves the markers' names at the odd places.
  return text.split(MARKER).map((piece, index) => {
    if (index % 2 === 0) return piece;
    if (Object.hasOwn(components, piece)) {
      const key = `${piece}-${(index - 1) / 2}`;
      return <Fragment key={key}>{components[piece]}</Fragment>;
    }
    log.error("Missing child component", piece, "for tcomp", tkey, `"${text}"`);
    return `#[${piece}]`;
  });
};
