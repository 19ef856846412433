/** The ways to save what is typed and not yet saved, of all views that hold such. */
const saves = new Set<() => void>();

/** Gives the way to take it out again. */
export function registerSave(save: () => void): () => void {
  saves.add(save);
  return () => saves.delete(save);
}

export function saveTyped(): void {
  for (const save of [...saves]) save();
}
