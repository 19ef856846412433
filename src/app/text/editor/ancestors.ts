import { difference, mergeDocs } from "app/text/editor/replace";
import type { Node } from "prosemirror-model";

/** After so long a colleague has seen what was typed, and means it if it is gone. */
const CROSSING_MS = 5000;

function distance(a: Node, b: Node): number {
  const changed = difference(a, b);
  return changed ? changed.endOld + changed.endNew - 2 * changed.start : 0;
}

/**
 * A text is stored whole, so of two saves that cross the later one lacks the other's keys. These are the states that a
 * colleague's text may have been made from; what was typed here since is laid over it.
 */
export class Ancestors {
  /** Oldest first, each with the time at which a later one was stored. */
  private states: readonly { readonly doc: Node; readonly left: number }[] = [];
  private colleagueWrote = -Infinity;

  leave(doc: Node): void {
    this.states = [...this.recent(), { doc, left: Date.now() }];
  }

  forget(): void {
    this.states = [];
  }

  private recent() {
    return this.states.filter(({ left }) => Date.now() - left < CROSSING_MS);
  }

  /** `theirs` has taken the place of `stored`. */
  merge(stored: Node, shown: Node, theirs: Node): Node {
    const states = [...this.recent(), { doc: stored, left: Date.now() }];
    const distances = states.map(({ doc }) => distance(doc, theirs));
    const least = Math.min(...distances);
    if (least > 0) this.colleagueWrote = Date.now();
    // A text that only lacks keys is an undo or a deletion, unless somebody is writing along.
    const mayHaveCrossed = Date.now() - this.colleagueWrote < CROSSING_MS;
    const base = (mayHaveCrossed && states[distances.lastIndexOf(least)]?.doc) || stored;
    const since = states.slice(states.findIndex(({ doc }) => doc.eq(base)));
    this.states = since.map(({ doc, left }) => ({ doc: mergeDocs(base, doc, theirs), left }));
    return mergeDocs(base, shown, theirs);
  }
}
