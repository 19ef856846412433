/*
 * Turns a list of reactions into one line of names for display.
 */
import type { Reaction } from "api/objects";
import { t } from "app/editor/option-panels/texts";
import type { EditorId } from "model/types";

/** "Mira, Tomás and you": oldest first, oneself last. */
export function reactorNames(reactions: readonly Reaction[], ownId: EditorId | undefined): string {
  const isOwn = ({ editorId }: Reaction) => editorId === ownId;
  // As numbers, one's own reaction is 1 and others' are 0, so time decides only where these are
  // equal.
  const names = reactions
    .toSorted((a, b) => Number(isOwn(a)) - Number(isOwn(b)) || a.createdAt - b.createdAt)
    .map((reaction) => (isOwn(reaction) ? t(reactions.length > 1 ? "bar/you" : "bar/you-alone") : reaction.name));
  const last = names.pop() ?? "";
  return names.length > 0 ? `${names.join(", ")} ${t("bar/and")}\u00a0${last}` : last;
}
