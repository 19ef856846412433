// Undo in a text that colleagues write in, too. The history knows places: it would take along what they have put between
// one's own words, and join the lines that they have gone on with. So what it leaves is compared with what each step wrote.
import { normalizeLists } from "app/text/editor/commands";
import { docToHtml, htmlToDoc } from "app/text/editor/html";
import { difference, takeOver } from "app/text/editor/replace";
import { cleanMerge } from "model/entities/merge";
import { closeHistory, isHistoryTransaction, redo, redoDepth, undo, undoDepth } from "prosemirror-history";
import type { Node } from "prosemirror-model";
import { type EditorState, Plugin, PluginKey, Selection, type Transaction } from "prosemirror-state";

/** What one has written while nobody else did. */
interface Piece {
  readonly before: Node;
  readonly after: Node;
}

type Step = readonly Piece[];

/** Those of the history, which drops the oldest by itself. */
interface Steps {
  readonly done: readonly Step[];
  readonly undone: readonly Step[];
}

const MOST_STEPS = 120;

const key = new PluginKey<Steps>("shared-undo");

function extend(steps: readonly Step[], piece: Piece): readonly Step[] {
  const step = steps.at(-1) ?? [];
  const last = step.at(-1);
  const isNext = last?.after === piece.before;
  const longer = isNext ? [...step.slice(0, -1), { ...last, after: piece.after }] : [...step, piece];
  return [...steps.slice(0, -1), longer];
}

const isRedo = (old: EditorState, now: EditorState) => redoDepth(now) < redoDepth(old);

function follow(transaction: Transaction, steps: Steps, old: EditorState, now: EditorState): Steps {
  const { before, doc: after, docChanged } = transaction;
  const piece = { before, after };
  if (isHistoryTransaction(transaction)) {
    const [from, to] = isRedo(old, now) ? (["undone", "done"] as const) : (["done", "undone"] as const);
    return { ...steps, [from]: steps[from].slice(0, -1), [to]: docChanged ? [...steps[to], [piece]] : steps[to] };
  }
  if (!docChanged) return steps;
  const corrected = transaction.getMeta(key) as keyof Steps | undefined;
  if (corrected) return { ...steps, [corrected]: extend(steps[corrected], piece) };
  if (transaction.getMeta("addToHistory") === false) return steps;
  const isSameStep = undoDepth(now) === undoDepth(old);
  return { done: isSameStep ? extend(steps.done, piece) : [...steps.done.slice(-MOST_STEPS), [piece]], undone: [] };
}

function withoutPiece(doc: Node, { before, after }: Piece): Node {
  if (doc.eq(after)) return before;
  const [oldValue, value] = [docToHtml(after), docToHtml(before)];
  const rest = cleanMerge(docToHtml(doc), { attribute: "body", oldValue, value });
  return rest ? htmlToDoc(rest.value) : doc;
}

/** Behind the history. */
export const sharedUndo = () =>
  new Plugin<Steps>({ key, state: { init: () => ({ done: [], undone: [] }), apply: follow } });

/** The state after a change of one's own, or after undo and redo. */
export function applyOwn(state: EditorState, transaction: Transaction): EditorState {
  // Words that are put back as soon as they are cut would else be one step, which changes nothing.
  if (transaction.getMeta("uiEvent") === "paste") closeHistory(transaction);
  if (!isHistoryTransaction(transaction)) return state.apply(normalizeLists(transaction));
  const next = state.apply(transaction);
  const redoes = isRedo(state, next);
  const step = key.getState(state)?.[redoes ? "undone" : "done"].at(-1);
  if (!step || !(transaction.docChanged || redoes)) return next;
  const wanted = step.toReversed().reduce(withoutPiece, state.doc);
  const correction = takeOver(next, wanted);
  const isAlone = step.length === 1 && step[0]?.after.eq(state.doc);
  if (isAlone && !correction.docChanged) return next;
  // Where the history has lost the place of what comes back, it keeps no step for it, and no later one goes for it.
  if (transaction.docChanged) correction.setMeta(key, redoes ? "done" : "undone");
  const changed = difference(state.doc, wanted);
  if (changed) return next.apply(correction.setSelection(Selection.near(correction.doc.resolve(changed.endNew), -1)));
  // Nothing is left of this step that one would see go.
  let further = next.apply(correction);
  (redoes ? redo : undo)(further, (another) => {
    further = applyOwn(further, another);
  });
  return further;
}
