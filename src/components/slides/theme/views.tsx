import { useWindow, windowOf } from "headless/window";
import { isEqual } from "lib/equal";
import { builtInTheme, themeClass, themeCss } from "model/theme/core";
import type { DocumentId, ResolvedTheme } from "model/types";
import { useInsertionEffect, useMemo } from "react";
import type { View } from "views";

interface Sheet {
  readonly element: HTMLStyleElement;
  /** One for each view that needs the sheet; the last one is written in it. */
  readonly themes: ResolvedTheme[];
  written?: ResolvedTheme;
}

/** By their scopes. */
type Sheets = Map<string, Sheet>;
const sheetsByPage = new WeakMap<Document, Sheets>();

/** Every sheet that goes holds the page up, so they go together, once no slide has gone for so long. */
const TIDY_AFTER_MS = 3000;
const tidying = new WeakMap<Sheets, () => void>();

function tidySoon(page: Document, sheets: Sheets): void {
  tidying.get(sheets)?.();
  const view = windowOf(page.head);
  const timer = view.setTimeout(() => {
    for (const [scopeClass, { element, themes }] of sheets) {
      if (themes.length > 0) continue;
      element.remove();
      sheets.delete(scopeClass);
    }
  }, TIDY_AFTER_MS);
  tidying.set(sheets, () => view.clearTimeout(timer));
}

function write(sheet: Sheet, scopeClass: string): void {
  const theme = sheet.themes.at(-1);
  if (!theme || isEqual(theme, sheet.written)) return;
  sheet.written = theme;
  const rules = themeCss(theme, scopeClass);
  // Any write makes the browser work out the styles of the whole page again.
  if (sheet.element.textContent !== rules) sheet.element.textContent = rules;
}

/** Gives the way to let go. */
function holdSheet(page: Document, scopeClass: string, theme: ResolvedTheme): () => void {
  const sheets = sheetsByPage.get(page) ?? new Map<string, Sheet>();
  const sheet = sheets.get(scopeClass) ?? { element: page.head.appendChild(page.createElement("style")), themes: [] };
  sheetsByPage.set(page, sheets.set(scopeClass, sheet));
  sheet.element.dataset.scope = scopeClass;
  sheet.themes.push(theme);
  write(sheet, scopeClass);
  return () => {
    sheet.themes.splice(sheet.themes.indexOf(theme), 1);
    write(sheet, scopeClass);
    if (sheet.themes.length === 0) tidySoon(page, sheets);
  };
}

/** Puts a theme's rules into the page, once for each scope. */
export const ThemeStyle: View<{ theme: ResolvedTheme; scopeClass: string }> = ({ theme, scopeClass }) => {
  const page = useWindow().document;
  useInsertionEffect(() => holdSheet(page, scopeClass, theme), [page, scopeClass, theme]);
  return null;
};

/** Presentations share the sheet of a built-in theme: each one that comes or goes has the page's styles worked out again. */
export function useScopeClass(theme: ResolvedTheme, documentId: DocumentId | undefined): string {
  return useMemo(
    () => themeClass(theme.id, isEqual(theme, builtInTheme(theme.id)) ? "built-in" : documentId),
    [theme, documentId],
  );
}
