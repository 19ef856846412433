/*
 * Turns a space-separated shortcut such as "mod shift z" into key caps, as elements or as plain
 * text. ShortcutKeys gives each token to Glyph, which tries a line break, an arrow icon and a
 * joining word before it falls back to a cap. keyCaps skips those cases and sends every token
 * through capOf.
 */
import { isMac } from "app/frame/shortcuts/keyboard";
import { t } from "app/services/l10n";
import { SvgIcon } from "components/kit/icon/views";
import type { View } from "views";
import "./styles.css";

function capOf(token: string): string {
  // Outside a Mac, alt and enter have no entry and are just capitalised: "alt" becomes "Alt".
  const caps: Readonly<Record<string, string>> = {
    ...(isMac() ? { mod: "⌘", alt: "Opt", enter: "Return" } : { mod: "Ctrl" }),
    win: "Windows Key",
    slash: "/",
    backspace: "⌫",
  };
  return caps[token] ?? token.charAt(0).toUpperCase() + token.slice(1);
}

function wordOf(token: string): string | undefined {
  // Quotes mark literal text: "'drag'" shows as drag.
  if (token.startsWith("'")) return token.slice(1, -1);
  if (token === ">") return t("shortcuts/then");
  if (token === "|") return t("shortcuts/or");
  return token === "/" || token === "," ? token : undefined;
}

const Glyph: View<{ token: string }> = ({ token }) => {
  if (token === "\\") return <span className="shortcut-line-break" />;
  if (token === "up" || token === "down" || token === "left" || token === "right") {
    return (
      <kbd className="key">
        <SvgIcon name={`keyboard-${token}`} size="tiny" role="img" aria-label={capOf(token)} />
      </kbd>
    );
  }
  const word = wordOf(token);
  return word === undefined ? <kbd className="key">{capOf(token)}</kbd> : <span className="shortcut-word">{word}</span>;
};

/** Key caps for "mod shift z". */
export const ShortcutKeys: View<{ keys: string }> = ({ keys }) => (
  <span className="shortcut-keys">
    {keys.split(" ").map((token, index) => {
      // The index keeps keys distinct when a token occurs twice.
      const key = `${index} ${token}`;
      return token && <Glyph key={key} token={token} />;
    })}
  </span>
);

/** "mod shift g" as a hint takes it. */
export function keyCaps(keys: string): string {
  return keys.split(" ").map(capOf).join(" ");
}
