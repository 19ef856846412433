/** The tokens --person-1 to --person-8; as values, since they are stored with workspaces and sent to other people. */
const PALETTE = ["#0B7A75", "#C0501B", "#8A3FB5", "#2E7D32", "#B8336A", "#9A6700", "#00748C", "#B3392F"] as const;

/** One of the avatar palette, always the same for an id. */
export function avatarColor(id: string): string {
  const hash = [...id].reduce((sum, character) => (sum * 31 + character.charCodeAt(0)) % 65521, 0);
  return PALETTE[hash % PALETTE.length] ?? PALETTE[0];
}

/** The first letters of the first and the last word, in upper case. */
export function initials(name: string): string {
  const letters = name.split(/\s+/).flatMap((word) => word.match(/[\p{L}\p{N}]\p{M}*/u) ?? []);
  if (letters.length === 0) return [...name.trim()][0] ?? "";
  return (letters.length === 1 ? letters : [letters[0], letters.at(-1)]).join("").toUpperCase();
}
