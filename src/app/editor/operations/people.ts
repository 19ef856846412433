// Several people at one deck, for tests: each with an editor of their own, and between them what the backend does.
import "app/text/writing/fx";
import type { SlideChild } from "app/editor/operations/edit";
import { openEditor, run } from "app/editor/operations/fixtures";
import type { AppState } from "app/state";
import { applyTransactions } from "model/entities/apply";
import { documentId, idsFrom, transactionOf } from "model/entities/fixtures";
import { placeMendingOps } from "model/entities/races";
import type { EntityMap, Transaction } from "model/types";
import { regFx } from "store/effects";
import type { AppEvent } from "store/registry";
import { getState, setState } from "store/state";
import { regSub } from "store/subs";

interface Taken extends Transaction {
  readonly sender?: Person;
}

/** Of whoever acts. */
let unsent: Transaction[] = [];
/** In the order in which the backend has them. */
let taken: Taken[] = [];
let start: EntityMap = {};
regSub("document/title", ({ select }) => select(() => "Plans"));
// Both effects push into whichever list `unsent` points at, which is that of the person whose
// `does` ran last.
regFx("entities/hand-over", (transaction) => void (transaction && unsent.push(transaction)));
regFx("entities/replay", ([transaction]) => void (transaction && unsent.push(transaction)));

/** The state in which each of them begins. */
export function openTogether(children: readonly SlideChild[]): AppState {
  openEditor(children);
  taken = [];
  // Read once the editor is open, since the shared state is replayed from here: `start` with
  // `taken` applied to it.
  start = getState().document?.entities ?? {};
  return getState();
}

/**
 * The store is one for all, so `does` puts this person's state in, runs the events and takes the
 * result out again. Await each call before anyone else acts, or two people would write into one
 * state and one list.
 */
export class Person {
  private readonly changes: Transaction[] = [];

  /** `number`: another for each. */
  constructor(
    protected state: AppState,
    number: number,
  ) {
    this.state = { ...state, sources: { ...state.sources, newId: idsFrom(100_000 * number) } };
  }

  get entities(): EntityMap {
    return this.state.document?.entities ?? {};
  }

  get undoSteps(): number {
    return this.state.histories[documentId]?.undoStack.length ?? 0;
  }

  async does(...events: readonly AppEvent[]): Promise<void> {
    unsent = this.changes;
    setState(this.state);
    await run(...events);
    this.state = getState();
  }

  send(): void {
    // Emptied in place, since `unsent` may still point at this very list.
    for (const change of this.changes.splice(0)) {
      // Newest first, and built anew for each change, so that the second of a batch also finds the
      // first, as its sender's own.
      const earlier = taken.map((one) => ({ ...one, sessionId: "", isOwn: one.sender === this })).reverse();
      const before = applyTransactions(start, taken);
      const after = applyTransactions(before, [change]);
      const mending = placeMendingOps(before, after, change, () => earlier);
      taken.push({ ...change, sender: this });
      // It has no sender, so it counts as nobody's own change.
      if (mending.length > 0) taken.push(transactionOf(mending, { meta: { mended: true } }));
    }
  }

  receive(): Promise<void> {
    // Own changes that aren't sent yet go on top, so that receiving doesn't drop them here.
    return this.does(["entities/document-changed", documentId, applyTransactions(start, [...taken, ...this.changes])]);
  }
}
