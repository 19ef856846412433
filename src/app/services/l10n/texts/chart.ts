/**
 * Describes a chart by its first five categories: seven give five names and " and 2 more", none
 * gives "Chart".
 */
const NAMED = 5;

export const chart = {
  "chart/description": ({ categories }: { readonly categories: readonly string[] }) => {
    const more = categories.length > NAMED ? ` and ${categories.length - NAMED} more` : "";
    return categories.length > 0 ? `Chart of ${categories.slice(0, NAMED).join(", ")}${more}` : "Chart";
  },
} as const;
